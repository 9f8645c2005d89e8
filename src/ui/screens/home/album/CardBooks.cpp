/*
 * Draws the card books of the album and handles taps on them. ShowCards is the one full redraw: it
 * sorts the books, updates the total and the bar of pieces, and lets the list call SetBook for
 * each book. SetBook works out the state of a book and binds its tap to that state. Claiming a
 * prize and exchanging pieces both change the collection and then call ShowCards again, so no
 * widget has to be updated separately.
 */
#include "data/config/ConfigManager.h"
#include "data/player/LevelData.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include "ui/GuiGameStage/UI_CardGroupBookitem.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/album/CollectPage.h"
#include <algorithm>

// The cards' part of the album.

using GuiGameStage::UI_CardGroupBookitem;

static std::string Say(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }
static bool Contains(const std::vector<int> &list, int id) { return std::find(list.begin(), list.end(), id) != list.end(); }
static bool IsOpen(const CardCcollectGroupInfo &group)
{
    // A negative level never opens. A book for level 20 opens once levelIndex is 20.
    return group.Level >= 0 && group.Level <= GameEntry::DataManager().LevelData.levelIndex;
}

// Books that open early stand first, those without a date last.
static std::vector<const CardCcollectGroupInfo *> Books()
{
    std::vector<const CardCcollectGroupInfo *> books;
    for(const auto &[id, group] : *GameEntry::ConfigManager().CardCcollectGroupInfoDic)
        books.push_back(&group);
    std::stable_sort(books.begin(), books.end(), [](const auto *a, const auto *b) {
        // The first half of the pair is true only for level -1, and false sorts before true.
        // Levels -1, 30, 10 therefore come out as 10, 30, -1. Books of the same level keep the
        // order of the table.
        return std::pair(a->Level == -1, a->Level) < std::pair(b->Level == -1, b->Level);
    });
    return books;
}

void CollectPage::ShowCards()
{
    const auto books = Books();
    // The total also includes the cards of books that are still locked.
    int all = 0;
    for(const CardCcollectGroupInfo *book : books)
        all += int(book->Cards.size());
    page.m_CardsNum.SetText(Format("{0}/{1}", collection.haveCardLis.size(), all));
    page.m_CardBar.SetMaximum(CollectionData::DebrisForCard);
    page.m_CardBar.SetValue(float(collection.CardDebris));
    page.m_CardBar.OnClick([this] { ChangePieces(); });
    // ShowCards runs again after pieces are spent, so a ready animation from the previous drawing
    // has to be stopped explicitly.
    if(collection.CardDebris >= CollectionData::DebrisForCard)
        page.m_CardBar.m_Ready.Play({.times = -1});
    else
        page.m_CardBar.m_Ready.Stop();
    // The list gets its own copy of the vector, which therefore outlives this call. The pointers
    // in it lead into the configuration table, which must stay in place.
    page.m_CardsList.Show<UI_CardGroupBookitem>(int(books.size()),
                                                [this, books](int index, UI_CardGroupBookitem &book) { SetBook(book, *books[index]); });
    if(collection.newCard > 0)
        collection.EnterCardPage();
}

void CollectPage::SetBook(UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group)
{
    const bool open = IsOpen(group);
    // A locked book counts as zero for both known and new cards, whatever the collection holds.
    const auto count = [&](auto which) { return open ? int(std::count_if(group.Cards.begin(), group.Cards.end(), which)) : 0; };
    const int known = count([&](int card) { return collection.IsHaveCard(card); });
    const int news = count([&](int card) { return Contains(collection.newCardsThisTimeLst, card); });
    const bool claimed = Contains(collection.haveCardReward, group.id), ready = !claimed && known == int(group.Cards.size());

    // The number in the icon's name counts from 1 and the pages from 0, so a name ending in 12
    // selects page 11.
    book.m_Book.Select(int(ToInteger(group.Icon.substr(group.Icon.find_first_of("0123456789")), 1)) - 1);
    // The order matters: locked wins over everything.
    book.m_State.Select(!open ? "locked" : claimed ? "claimed" : ready ? "ready" : "open");
    book.m_title.SetText(Say(group.Name));
    book.m_Level.SetText(group.Level < 0 ? Say("Coming Soon") : Format("{0} {1}", Say("Level"), group.Level));
    book.m_Bar.SetMaximum(float(group.Cards.size()));
    book.m_Bar.SetValue(float(known));
    book.m_News.SetVisible(news > 0);
    book.m_BookNewNum.SetText(ToText(news));
    if(ready)
        book.m_Ready.Play({.times = -1});
    else
        book.m_Ready.Stop();
    // The tap acts on the state at the time of drawing, so any change to it needs a new ShowCards.
    book.OnClick([this, &book, &group, open, ready] {
        if(!open)
            return;
        if(ready)
            return TakePrize(book, group);
        book.m_Tip.Play();
        book.m_News.SetVisible(false);
        GameEntry::UIManager().OpenUI(UISortingOrder::CardGroupUI_UIView, group.id);
    });
}

void CollectPage::TakePrize(UI_CardGroupBookitem &book, const CardCcollectGroupInfo &group)
{
    // The claim is recorded before the prize is granted. A reward id that is not in the table
    // still leaves the book recorded, but grants nothing.
    collection.AddCardGroupId(group.id);
    collection.SaveHaveCardGroupReward(group.id);
    if(const RewardSetInfo *prize = GameEntry::ConfigManager().rewardSetInfoDic->Find(group.Reward))
    {
        GameEntry::DataManager().AddProp(*prize, "收集卡牌");
        GameEntry::Run(GameEntry::AnimationController().FlyRewards(GetRewardTypeCnt(*prize), book.m_Prize.Center()));
    }
    ShowCards();
}

// Pieces of doubles for one of the best cards.
void CollectPage::ChangePieces()
{
    // This call makes the exchange itself. On false nothing is redrawn and no window opens.
    if(!collection.CardDebrisDrawCard())
        return;
    ShowCards();
    // The newest waiting legendary card is shown at once, so it is taken off the waiting list. It
    // must be read before pop_back removes it.
    auto &drawn = collection.waitTweenCardDic[CardRewardType::legendary];
    GameEntry::UIManager().OpenUI(UISortingOrder::CardDrewUI_UIView, drawn.back());
    drawn.pop_back();
}
