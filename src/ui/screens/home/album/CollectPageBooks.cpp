/*
 * Fills the card tab from the collection record and the table of card groups. OnCardLis draws
 * everything afresh, one book per group, and SetBook gives each book its state, cover and reward
 * button. A claim changes the record first and then calls OnCardLis again, so a book's look and
 * the action of its tap come from the same data. OnCardLis also starts OpenDrew when there is
 * enough debris, and keeps that coroutine in exchange to see whether it is still running.
 */
#include "data/player/RewardGetData.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_CardGroupBookitem.h"
#include "ui/GuiGameStage/UI_MainMenu.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/RewardCell.h"
#include "ui/screens/home/album/CollectPage.h"
#include "ui/screens/home/album/TipBubble.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <algorithm>
#include <array>

// The card tab of CollectPage: the books, their rewards, the debris bar and the first-card guide.

using GuiGameStage::UI_Bookitem, GuiGameStage::UI_CardGroupBookitem;

static std::string Say(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }

// How many of the group's cards are in the list. A locked group counts none.
static int CountIn(const std::vector<int> &list, const CardCcollectGroupInfo &group)
{
    // Goes through the group's cards and not through the list, so a card that the list holds twice
    // counts once: the list {4, 4, 9} and the cards {4, 5, 9} give 2. The result therefore stays
    // within Cards.size(), which SetBook compares it with.
    return CollectionData::IsReached(group) ? int(std::ranges::count_if(group.Cards, [&](int card) { return Contains(list, card); })) : 0;
}

void CollectPage::AwakeCardPage()
{
    page.m_HelpBtn.OnClick([] { GameEntry::UIManager().OpenUI(UISortingOrder::CardHelpUI_UIView); });
    // Full means exactly the debris that CanExchange asks for. Later code moves only the value.
    page.m_CardBar.SetMaximum(CollectionData::DebrisForCard);
    page.m_CardBar.OnClick([this] { page.m_ClickBar.Play([] { GameEntry::UIManager().OpenUI(UISortingOrder::CardDebrisUI_UIView); }); });
}

void CollectPage::OnCardLis()
{
    const auto groups = CollectionData::CardGroups();
    const auto reached = std::ranges::count_if(groups, [](const auto *group) { return CollectionData::IsReached(*group); });
    page.m_CardsNum.SetText(Format("{0}/{1}", reached, groups.size()));
    // The renderer holds its own copy of the groups, so it does not depend on this local after the
    // method returns.
    page.m_CardsList.Show<UI_CardGroupBookitem>(int(groups.size()), [this, groups](int index, UI_CardGroupBookitem &book) {
        book.m_Side.Select(index % 2); // one shelf carries two books
        SetBook(book, *groups[index]);
    });
    if(isDisplay)
        ClearNewCardMark();
    // OpenDrew spends most of its time suspended. Without the check of Done, a refresh in the
    // meantime would replace the running exchange.
    if(CanExchange() && exchange.Done())
        exchange = OpenDrew();
}

int CollectPage::NewCards() const
{
    int count = 0;
    for(const CardCcollectGroupInfo *group : CollectionData::CardGroups())
        count += CountIn(collection.newCardsThisTimeLst, *group);
    return count;
}

void CollectPage::ClearNewCardMark()
{
    // Reads and clears the count in one step. It is already 0 when the event goes out, so a
    // listener that leads back here returns at once.
    if(std::exchange(collection.newCard, 0) == 0)
        return;
    collection.isEnterCollectCard = true; // the record saves when it hears the event
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

// ---- books ----

void CollectPage::SetBook(UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group)
{
    const bool reached = CollectionData::IsReached(group), claimed = Contains(collection.haveCardReward, group.id);
    const int owned = CountIn(collection.haveCardLis, group);
    // With nine cards in the group, nine owned make it ready and eight leave it open. A locked
    // group has an owned count of 0, so reached is checked as well.
    const bool ready = reached && !claimed && owned == int(group.Cards.size());
    SetCover(book.m_BookItem, group);
    book.m_State.Select(!reached ? "locked" : claimed ? "claimed" : ready ? "ready" : "open");
    book.m_title.SetText(Say(group.Name));
    book.m_Level.SetText(group.Level < 0 ? Say("Coming Soon") : Format(Say("Level {0}"), group.Level));
    book.m_Bar.SetMaximum(float(group.Cards.size()));
    book.m_Bar.SetValue(float(owned));
    // The list is redrawn often, so an effect that is already playing goes on and does not start
    // over.
    if(!ready)
        book.m_Ready.Stop();
    else if(!book.m_Ready.Playing())
        book.m_Ready.Play({.times = 12});

    auto &button = book.m_RewardBtn;
    const RewardCounts rewards = RewardGetData::GetRewards(group.Reward);
    button.m_RewardCount.Select(rewards.size() == 1 ? "one" : "several");
    if(rewards.size() == 1)
    {
        button.m_icon.SetUrl(GuiExtension::GetRewardItemUrl(rewards[0].first));
        button.m_RewardText.SetText(RewardAmountText(rewards[0].first, rewards[0].second));
    }
    // The values of rewards and ready are those at drawing time, while button and group are
    // references that must outlive the handler. A tap on an unfinished book with a single reward
    // does nothing, as the button already shows that reward.
    button.OnClick([this, &button, &group, rewards, ready] {
        if(ready)
            ClaimBook(button, group);
        else if(rewards.size() > 1)
            ShowRewardTip(button, rewards);
    });
}

void CollectPage::SetCover(UI_Bookitem &cover, const CardCcollectGroupInfo &group)
{
    const int news = CountIn(collection.newCardsThisTimeLst, group);
    // For "Album3" the digit is at 5, the number is 3 and the selected page is 2, since pages
    // count from 0. Without a digit the search gives npos, which substr would reject with an
    // exception; min turns it into the length, which is allowed.
    const std::size_t number = std::min(group.Icon.find_first_of("0123456789"), group.Icon.size()); // "Album3"
    cover.m_Book.Select(int(ToInteger(group.Icon.substr(number), 1)) - 1);
    cover.m_haveNewCard.Select(news > 0 ? "yes" : "no");
    cover.m_BookNewNum.SetText(ToText(news));
    cover.OnClick([&cover, id = group.id] {
        cover.m_Tip.Play();
        GameEntry::UIManager().OpenUI(UISortingOrder::CardGroupUI_UIView, id);
    });
}

// The tip has room for four kinds of reward.
void CollectPage::ShowRewardTip(const gui::Object &button, const RewardCounts &rewards)
{
    static constexpr float cellWidth = 160, margins = 60;
    auto &tip = page.m_RewardTipCom;
    const std::array cells{&tip.m_RewardCom01, &tip.m_RewardCom02, &tip.m_RewardCom03, &tip.m_RewardCom04};
    for(std::size_t i = 0; i < cells.size(); ++i)
    {
        cells[i]->SetVisible(i < rewards.size());
        if(i < rewards.size())
            ShowReward(*cells[i], rewards[i].first, rewards[i].second, "08");
    }
    // Two rewards give 60 + 160 * 2 = 380, and six give 700, the width for four. This has to come
    // before PointTipAt, which reads the size of the ground to place the tip.
    tip.m_Ground.SetWidth(margins + cellWidth * float(std::min(rewards.size(), cells.size())));
    PointTipAt(tip, button);
}

// Marks the book as claimed and grants its reward before any animation. One kind flies from the book; several come in a chest.
void CollectPage::ClaimBook(const gui::Object &button, const CardCcollectGroupInfo &group)
{
    // The handler's ready may be out of date, so the record itself decides and a second tap grants
    // nothing.
    if(Contains(collection.haveCardReward, group.id))
        return;
    if(!GameEntry::DataManager().AddRewardSet(group.Reward, "收集卡牌"))
        return; // it can still be claimed once the table has it
    collection.AddCardGroupId(group.id);
    collection.SaveHaveCardGroupReward(group.id);

    const RewardCounts rewards = RewardGetData::GetRewards(group.Reward);
    if(rewards.size() == 1)
        flights.Run(FlyBookReward(rewards[0].first, rewards[0].second, button.Center()));
    else if(rewards.size() > 1)
    {
        screen.m_MenuType.Select("home");
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView,
                                      OpenedChest{.rewardId = group.Reward, .chestType = ChestType::Album});
    }
    // Gives the book its claimed look and replaces the click handler that still has ready set.
    OnCardLis();
}

Task<> CollectPage::FlyBookReward(RewardType type, int count, Vec2 from)
{
    if(IsCardPack(type))
        return OpenCardDrewUI(type);
    return GameEntry::AnimationController().FlyRewardToUI(from, 160, type, count);
}

// ---- debris ----

void CollectPage::TweenDebrisBar() { page.m_CardBar.TweenValue(float(collection.CardDebris), 0.5f); }

// Waits for the guide and for an open pack, because both need the player's taps. Each refreshes the page when it ends.
bool CollectPage::CanExchange() const
{
    return isDisplay && packsLeft > 0 && collection.CardDebris >= CollectionData::DebrisForCard && !collection.IsBookGuideDue() &&
           !GameEntry::UIManager().GetShowingUI(UISortingOrder::CardDrewUI_UIView);
}

// Empties the bar and draws a legendary card, for as long as the debris lasts.
Task<> CollectPage::OpenDrew()
{
    const CardTypeAndReward pack{RewardType::legendaryCard, page.m_CardBar.m_Pack};
    while(CanExchange())
    {
        {
            // The lock covers only the animation. It must end with this block, because the card
            // window below needs taps.
            const gui::InputLock lock;
            co_await Seconds(0.5); // the page slides in, or the bar is still filling
            page.m_CardBar.TweenValue(0, 0.5f);
            co_await Seconds(0.5);
        }
        // A second has passed since the loop's check, so the conditions are tested again before
        // any debris is spent.
        if(CanExchange() && collection.CardDebrisDrawCard())
        {
            --packsLeft;
            co_await OpenCardDrewUI(pack, true);
        }
        // The bar was emptied for show; this brings it back to the debris that is really left,
        // also when no card was drawn.
        TweenDebrisBar();
    }
}

// ---- the first-card guide ----

void CollectPage::PlayBookItemGuide()
{
    if(!collection.IsBookGuideDue() || bookGuide)
        return;
    // The guide points at the first book, so the list goes back to its start. The cover is looked
    // up on demand and may be null while that row does not exist.
    page.m_CardsList.SetOffset({});
    const auto findCover = [this]() -> gui::Object * {
        auto *first = static_cast<UI_CardGroupBookitem *>(page.m_CardsList.RowAt(0));
        return first ? &first->m_BookItem : nullptr;
    };
    bookGuide.emplace(screen, findCover, "Fill an album to win its prize");
}
