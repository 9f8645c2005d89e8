#include "activities/collection/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "data/tables/CardCcollectInfo.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiCardCollect/UI_CardGroupUI.h"
#include "ui/screens/home/album/CardFace.h"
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
    const std::vector<int> news = collection.newCardsThisTimeLst;
    window.m_Cards.Show<UI_CardItem>(int(group.Cards.size()), [&](int index, UI_CardItem &item) {
        const CardCcollectInfo &card = GameEntry::ConfigManager().CardCcollectInfoDic[group.Cards[index]];
        ShowCard(item, card, collection.IsHaveCard(card.id), std::count(news.begin(), news.end(), card.id));
        item.OnClick([&item] { item.m_Click.Play(); });
        collection.ViewCard(card.id);
        collection.ViewGroup(card.id);
    });
    window.m_Cards.SetRenderer({});
}
