/*
 * Shows one book of cards at a time and steps through the others without reopening. OnOpen builds
 * the list of books and settles the guide state, then InitCards fills the window from
 * groups[shown]; the arrows change shown and call InitCards again. Each card's click handler
 * either explains how to get a missing card or marks an owned one as viewed and opens it enlarged.
 */
#include "activities/core/ActivityBase.h"
#include "data/config/ConfigManager.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ResBundleEnum.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiCardCollect/UI_CardGroupUI.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include "ui/screens/home/album/CardFace.h"
#include "ui/screens/home/album/CollectPage.h"
#include "ui/screens/home/album/TipBubble.h"
#include <algorithm>

using GuiCardCollect::UI_CardItem;

// The cards of one book, with arrows to the other books that the player has reached. Opens with the id of the card group.
class CardGroupUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardGroupUI>
{
public:
    void OnOpen(int id);

private:
    void InitCards();
    void SetCardItem(UI_CardItem &item, const CardCcollectInfo &card);
    void MoveGroup(int step);

    std::vector<const CardCcollectGroupInfo *> groups; // those the arrows lead through
    int shown = 0;                                     // index into groups
};

static const Screen<CardGroupUI_UIView> screen(UISortingOrder::CardGroupUI_UIView);

static CollectionData &Collection() { return GameEntry::DataManager().Get<CollectionData>(); }

// Most stars first, then by id.
static std::vector<const CardCcollectInfo *> SortCards(const CardCcollectGroupInfo &group)
{
    std::vector<const CardCcollectInfo *> cards;
    // Ids without a config row are left out, so the list can be shorter than group.Cards.
    for(const int id : group.Cards)
        if(const CardCcollectInfo *card = GameEntry::ConfigManager().CardCcollectInfoDic->Find(id))
            cards.push_back(card);
    // The stars are negated to sort downwards: (-5, 12) comes before (-3, 4).
    std::ranges::sort(cards, {}, [](const CardCcollectInfo *card) { return std::pair(-card->Star, card->id); });
    return cards;
}

void CardGroupUI_UIView::OnOpen(int id)
{
    const CardCcollectGroupInfo &group = GameEntry::ConfigManager().CardCcollectGroupInfoDic[id];
    groups = CollectionData::CardGroups();
    // The opened book stays even if it is not reached, so that the search below finds it. Both
    // compare addresses, which needs CardGroups to return the config's own rows.
    std::erase_if(groups, [&group](const auto *other) { return other != &group && !CollectionData::IsReached(*other); });
    shown = int(std::ranges::find(groups, &group) - groups.begin());

    if(Collection().IsBookGuideDue()) // it ends where it began
        SetCloseAction([] {
            if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
                home->GoToPage(MainMenu_UIView::Home);
        });
    if(CollectPage *album = CollectPage::Showing())
        album->StopBookItemGuide();
    Collection().SetFirstGuide();
    // ViewGroup is called with card ids, one call for each card of the book.
    for(const int card : group.Cards)
        Collection().ViewGroup(card);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());

    auto &window = ui().m_CardGroupCom;
    window.m_CloseBnt.OnClick([this] { Close(); });
    window.m_LBtn.OnClick([this] { MoveGroup(-1); });
    window.m_RBtn.OnClick([this] { MoveGroup(1); });
    InitCards();
}

void CardGroupUI_UIView::InitCards()
{
    const CardCcollectGroupInfo &group = *groups[shown];
    auto &window = ui().m_CardGroupCom;
    window.m_title1.SetText(GetLang(group.Name));
    window.m_LBtn.SetVisible(shown > 0);
    window.m_RBtn.SetVisible(shown + 1 < int(groups.size()));
    window.m_GetWay.SetText(GetLang(group.getWay));
    // The go button needs exactly one activity, and one that is shown now; a book with none or
    // several falls back to "anywhere".
    const bool canGo = group.ActivityId.size() == 1 && ActivityBase::Shows(ActivityType(group.ActivityId[0]));
    window.m_BottomItem.Select(canGo ? "activity" : "anywhere");
    if(canGo)
    {
        window.m_ActivityIcon.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, group.ActivityIconName));
        window.m_GoBtn.OnClick([activity = ActivityType(group.ActivityId[0])] {
            if(auto *home = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>())
                home->OpenActivityUI(activity);
        });
    }
    const auto cards = SortCards(group);
    // The sorted cards are captured by value, so the filler does not depend on this local.
    window.m_Cards.Show<UI_CardItem>(int(cards.size()), [this, cards](int index, UI_CardItem &item) { SetCardItem(item, *cards[index]); });
}

void CardGroupUI_UIView::SetCardItem(UI_CardItem &item, const CardCcollectInfo &card)
{
    const bool owned = Collection().IsHaveCard(card.id);
    // A missing card never gets the new mark.
    ShowCard(item, card, owned, owned && !Collection().IsViewCard(card.id));
    item.OnClick([this, &item, owned, id = card.id] {
        if(!owned)
            return ShowTip(ui().m_TipsCom, item, GetLang(groups[shown]->getWay));
        Collection().ViewCard(id);
        // Clears the mark on this item alone, without filling the list again.
        item.m_isNew.Select("no");
        GameEntry::UIManager().OpenUI(UISortingOrder::CardLookUI_UIView, Weak(item));
    });
}

void CardGroupUI_UIView::MoveGroup(int step)
{
    // The clamp keeps shown a valid index: a step of 1 from the last of 3 books stays at 2.
    shown = std::clamp(shown + step, 0, int(groups.size()) - 1);
    InitCards();
    (step < 0 ? ui().m_CardGroupCom.m_TurnLeft : ui().m_CardGroupCom.m_TurnRight).Play();
}
