/*
 * Three small windows that explain the card album. The help window only acts when it goes away,
 * the debris window fills two sample cards and a bar, and the convert window just closes.
 */
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiCardCollect/UI_CardConvertUI.h"
#include "ui/GuiCardCollect/UI_CardDebrisUI.h"
#include "ui/GuiCardCollect/UI_CardHelpUI.h"
#include "ui/screens/home/album/CardFace.h"
#include "ui/screens/home/album/CollectPage.h"

// The rules of the card album. Closing it continues the first-card guide.
class CardHelpUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardHelpUI>
{
    // The guide goes on only if the album page is still showing.
    void OnDisable() override
    {
        if(CollectPage *album = CollectPage::Showing())
            album->PlayBookItemGuide();
    }
};

// Explains what duplicates are worth and shows the player's debris.
class CardDebrisUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardDebrisUI>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_Com;
        window.m_closeBtn.OnClick([this] { Close(); });
        ShowExample(window.m_BestCard, 5, "动物6", "卡牌图片1");
        ShowExample(window.m_PlainCard, 1, "动物7", "卡牌图片2");
        window.m_Bar.SetMaximum(CollectionData::DebrisForCard);
        // The bar is set to empty first, so that it fills up from 0 to the player's debris.
        window.m_Bar.SetValue(0);
        window.m_Bar.TweenValue(float(GameEntry::DataManager().Get<CollectionData>().CardDebris), 0.4f);
    }

private:
    static void ShowExample(GuiCardCollect::UI_CardItem &item, int stars, const char *picture, const char *nameKey)
    {
        // A made-up row that lives for this call only. ShowCard reads just these three fields, so
        // the others need no value.
        CardCcollectInfo card;
        card.Star = stars;
        card.Icon = picture;
        card.Name = nameKey;
        ShowCard(item, card, true, false);
    }
};

// Says that duplicates become debris. Both buttons only close it.
class CardConvertUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardConvertUI>
{
public:
    void OnOpen()
    {
        ui().m_Com.m_CloseBtn.OnClick([this] { Close(); });
        ui().m_Com.m_useBtn.OnClick([this] { Close(); });
    }
};

static const Screen<CardHelpUI_UIView> help(UISortingOrder::CardHelpUI_UIView);
static const Screen<CardDebrisUI_UIView> debris(UISortingOrder::CardDebrisUI_UIView);
static const Screen<CardConvertUI_UIView> convert(UISortingOrder::CardConvertUI_UIView);
