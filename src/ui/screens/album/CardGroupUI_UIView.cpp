/*
 * Fills the window of one card book: two texts about the group and a cell for each of its cards,
 * which shows whether the player has it, its star and whether it is new. The list of new cards is
 * copied first; then each row reads the collection, fills its cell and reports the card as viewed.
 * The rows are filled once, while OnOpen runs.
 */
#include "activities/CollectionData.h"
#include "data/ConfigManager.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "data/tables/CardCcollectInfo.h"
#include "frame/GameUtils.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiCardCollect/UI_CardGroupUI.h"
#include "ui/GuiCardCollect/UI_CardItem.h"
#include <algorithm>

using GuiCardCollect::UI_CardItem;

// The cards of one book. What is new in it has been seen from now on.
class CardGroupUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardGroupUI>
{
public:
    void OnOpen(int id);
};

static const Screen<CardGroupUI_UIView> screen(UISortingOrder::CardGroupUI_UIView);

void CardGroupUI_UIView::OnOpen(int id)
{
    const CardCcollectGroupInfo &group = GameEntry::ConfigManager().CardCcollectGroupInfoDic[id];
    CollectionData &collection = GameEntry::DataManager().Get<CollectionData>();
    auto &window = ui().m_CardGroupCom;
    window.m_title1.SetText(GetLang(group.Name));
    window.m_GetTitle.SetText(GetLang(group.getWay));
    window.m_CloseBnt.OnClick([this] { Close(); });
    // A copy, so that the marks do not depend on what ViewCard does to the list between two rows.
    const std::vector<int> news = collection.newCardsThisTimeLst;
    window.m_Cards.Show<UI_CardItem>(int(group.Cards.size()), [&](int index, UI_CardItem &item) {
        const CardCcollectInfo &card = GameEntry::ConfigManager().CardCcollectInfoDic[group.Cards[index]];
        item.m_Have.Select(collection.IsHaveCard(card.id) ? "yes" : "no");
        item.m_Star.Select(card.Star - 1);
        item.m_isNew.Select(std::count(news.begin(), news.end(), card.id) ? "yes" : "no");
        item.m_icon.SetUrl(GameUtils::GetItemUrl(ResBundleEnum::GuiCardCollect, card.Icon));
        item.m_title.SetText(GetLang(card.Name));
        item.OnClick([&item] { item.m_Click.Play(); });
        collection.ViewCard(card.id);
        collection.ViewGroup(card.id);
    });
    // The renderer refers to locals of OnOpen such as news, so it must not outlive this call.
    window.m_Cards.SetRenderer({});
}
