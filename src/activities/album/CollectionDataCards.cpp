/*
 * Draws cards from packs, adds them to the player's collection and turns duplicates into debris.
 * DrawCard picks a number of stars for each card, DrawStartCard chooses a card from what
 * DrawableCards offers, and AddCard books it and tells new from owned. The ids of one DrawCard
 * call then wait as one entry in waitTweenCardDic until the draw window has read and removed them.
 * Enough debris buys a legendary draw, which takes the same path. The remaining methods track what
 * the player has looked at.
 */
#include "activities/album/CollectionData.h"
#include "data/config/ConfigManager.h"
#include "data/player/Countdown.h"
#include "data/player/LevelData.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "data/tables/CardCcollectGroupInfo.h"
#include "data/tables/CardCcollectInfo.h"
#include "engine/base/Contains.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "platform/analytics/AnalysisHelper.h"
#include <algorithm>

// Cards are drawn when a reward is given, and belong to the player from then on. The draw window only shows them later.

// Chances of cards with one star to five, and the pack's name for analytics.
struct Pack
{
    // These are relative weights, not percentages: the three packs add up to 88, 30 and 2.
    std::vector<float> stars;
    const char *name;
};
// PackOf uses the enum value as index, so the order must match CardRewardType.
static const Pack packs[] = {{{48, 24, 12, 3, 1}, "common"}, {{5, 10, 10, 4, 1}, "rare"}, {{0, 0, 0, 1, 1}, "legendary"}};
static bool IsPack(CardRewardType type) { return int(type) >= 0 && int(type) < int(std::size(packs)); }
static const Pack &PackOf(CardRewardType type) { return packs[int(type)]; }

CardRewardType ToCardRewardType(RewardType pack)
{
    // Relies on the pack rewards following commonCard in the order of CardRewardType: commonCard
    // plus 2 becomes legendary. Rewards outside that range become common.
    const auto kind = CardRewardType(int(pack) - int(RewardType::commonCard));
    return IsPack(kind) ? kind : CardRewardType::common;
}

RewardType ToRewardType(CardRewardType pack) { return RewardType(int(RewardType::commonCard) + int(pack)); }

void CollectionData::DrawCard(int count, RewardType rarity, int activityId) { DrawCard(count, ToCardRewardType(rarity), activityId); }

std::vector<int> CollectionData::DrawCard(int count, CardRewardType pack, int activityId)
{
    // Must come before PackOf, which would read past the table for an unknown pack.
    if(!IsPack(pack))
    {
        Log::Debug("抽卡概率出错");
        pack = CardRewardType::common;
    }
    // The list drawn lasts for this call only, so repeats are avoided within one pack but not
    // between packs.
    std::vector<int> cards, drawn;
    // Weighted gives an index from 0, hence the 1 added to get stars. A result of 0 means no card
    // was available and is skipped.
    for(int i = 0; i < count; ++i)
        if(const int card = DrawStartCard(random.Weighted(PackOf(pack).stars) + 1, pack, activityId, drawn))
            cards.push_back(card);
    // An empty draw must not be queued, because GetWaitTweenCard takes the front entry without
    // checking.
    if(!cards.empty())
        waitTweenCardDic[pack].push_back(cards);
    Save();
    return cards;
}

std::vector<const CardCcollectGroupInfo *> CollectionData::ReachedGroups(int activityId) const
{
    std::vector<const CardCcollectGroupInfo *> groups;
    // An activityId of 0 or less accepts the groups of all activities.
    for(const auto &[id, group] : *GameEntry::ConfigManager().CardCcollectGroupInfoDic)
        if(group.Level >= 1 && group.Level <= GameEntry::DataManager().LevelData.levelIndex &&
           (activityId <= 0 || Contains(group.ActivityId, activityId)))
            groups.push_back(&group);
    return groups;
}

std::vector<const CardCcollectGroupInfo *> CollectionData::CardGroups()
{
    std::vector<const CardCcollectGroupInfo *> groups;
    for(const auto &[id, group] : *GameEntry::ConfigManager().CardCcollectGroupInfoDic)
        groups.push_back(&group);
    // The first half of the key is true just for level -1, and false sorts before true: levels 5,
    // -1, 1 become 1, 5, -1. Groups of equal level keep the table's order.
    std::ranges::stable_sort(groups, {}, [](const CardCcollectGroupInfo *group) { return std::pair(group->Level == -1, group->Level); });
    return groups;
}

bool CollectionData::IsReached(const CardCcollectGroupInfo &group)
{
    // An unscheduled group with level -1 is not reached at any level.
    return group.Level >= 0 && group.Level <= GameEntry::DataManager().LevelData.levelIndex;
}

// The cards with this number of stars. 0: four or five stars
std::vector<int> CollectionData::Candidates(int star, const std::vector<const CardCcollectGroupInfo *> &groups) const
{
    std::vector<int> cards;
    // Ids without a row in the card table are skipped. A card listed in two of the groups is added
    // twice, which makes it more likely to be picked.
    for(const CardCcollectGroupInfo *group : groups)
        for(const int id : group->Cards)
            if(const CardCcollectInfo *card = GameEntry::ConfigManager().CardCcollectInfoDic->Find(id))
                if(star ? card->Star == star : card->Star >= 4)
                    cards.push_back(id);
    return cards;
}

std::vector<int> CollectionData::DrawableCards(int star, CardRewardType pack, int activityId) const
{
    const bool best = pack == CardRewardType::legendary;
    std::vector<const CardCcollectGroupInfo *> groups = ReachedGroups(activityId);
    // The very first card comes from the first group of the album, whatever the activity or level.
    // Later draws use the activity's reached groups and fall back to all reached groups when there
    // are none.
    if(isGetFirstCard && !CardGroups().empty())
        groups = {CardGroups().front()};
    else if(groups.empty())
        groups = ReachedGroups(-1);

    // A legendary pack ignores the stars drawn and takes all cards with four or five. If nothing
    // fits, the loop goes up from one star and stops at the first number that has cards.
    std::vector<int> cards = Candidates(best ? 0 : star, groups);
    for(int other = 1; cards.empty() && other <= 5; ++other) // tries other numbers of stars if no group has such a card
        cards = Candidates(other, groups);
    if(best) // prefers cards that the player does not own
    {
        std::vector<int> missing;
        std::copy_if(cards.begin(), cards.end(), std::back_inserter(missing), [this](int id) { return !IsHaveCard(id); });
        if(!missing.empty())
            cards = missing;
    }
    return cards;
}

// Returns 0 if no card is available.
int CollectionData::DrawStartCard(int star, CardRewardType pack, int activityId, std::vector<int> &drawn)
{
    const std::vector<int> cards = DrawableCards(star, pack, activityId);
    if(cards.empty())
    {
        Log::Error("CardCcollectGroupInfo: the player has reached no group with cards");
        return 0;
    }
    int card = random.Pick(cards); // prefers a card that this pack does not contain yet
    // Tries again at most as many times as there are cards. The picks are random, so a repeat can
    // still remain, and with a single card it must.
    for(std::size_t tries = 0; Contains(drawn, card) && tries < cards.size(); ++tries)
        card = random.Pick(cards);
    if(!Contains(drawn, card))
    {
        drawn.push_back(card);
        // Has to be asked before AddCard, which puts the card into haveCardLis.
        if(!IsHaveCard(card))
            newCardCountLst.push_back(card);
    }
    // Cleared only after a card was found, so a failed draw leaves the first-card rule in force.
    // AddCard saves the change.
    isGetFirstCard = false;
    return AddCard(card, pack, activityId);
}

int CollectionData::AddCard(int card, CardRewardType pack, int activityId)
{
    const ConfigManager &config = GameEntry::ConfigManager();
    TotalGetCardCount = AddUp(TotalGetCardCount, 1);
    AnalysisHelper::ChangeUserProperties(1, "card_number", TotalGetCardCount);
    const ActivityUnlockInfo *activity = config.activityUnlockInfoDic->Find(activityId);
    std::string theme;
    // If several groups contain the card, the last one in the table names the theme.
    for(const auto &[id, group] : *config.CardCcollectGroupInfoDic)
        if(Contains(group.Cards, card))
            theme = group.Name;

    // Decided before the lists change, because the card would otherwise look like a duplicate of
    // itself.
    const bool isDouble = IsHaveCard(card);
    if(isDouble)
        CardToDebris(card);
    else
    {
        AnalysisHelper::ChangeUserProperties(1, "card", haveCardLis.size());
        newCard = AddUp(newCard, 1);
        for(std::vector<int> *list : {&newCardsThisTimeLst, &haveCardLis, &unViewCard})
            list->push_back(card);
        cardId = card;
    }
    const CardCcollectInfo *info = config.CardCcollectInfoDic->Find(card);
    AnalysisHelper::TraceEventWithData("card_get", {{"get_way", activity ? activity->name : "积分抽卡"},
                                                    {"card_theme", theme},
                                                    {"card_number", haveCardLis.size()},
                                                    {"if_repeat", isDouble},
                                                    {"card_starlevel", info ? info->Star : 0},
                                                    {"card_baglevel", PackOf(pack).name}});
    Save();
    // The sign carries the result to the draw window: card 17 comes back as 17 when new and as -17
    // when it became debris.
    return isDouble ? -card : card;
}

void CollectionData::AddCards(const std::vector<int> &cards)
{
    // These cards skip DrawCard, so no draw waits to be shown for them.
    for(const int card : cards)
        AddCard(card, CardRewardType::common, -1);
}

// ---- debris ----

void CollectionData::CardToDebris(int card)
{
    const CardCcollectInfo *info = GameEntry::ConfigManager().CardCcollectInfoDic->Find(card);
    if(!info)
        return Log::Error("表内无卡片id：{0}", card);
    // A five-star duplicate gives 10 debris, so 20 of them pay for one legendary draw. A card
    // without a table row gives none.
    AddCardDebris(info->Star * 2);
}

void CollectionData::AddCardDebris(int count)
{
    CardDebris = AddUp(CardDebris, count);
    // EnterCollectCardPage also listens to this event and may reset newCard.
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

bool CollectionData::CardDebrisDrawCard()
{
    if(CardDebris < DebrisForCard)
        return false;
    // Paid before the draw, so that the save in DrawCard stores both together. With 450 debris,
    // one call leaves 250, plus what a duplicate gives back.
    CardDebris -= DebrisForCard;
    DrawCard(1, CardRewardType::legendary);
    return true;
}

// ---- draws waiting to be shown ----

std::vector<int> CollectionData::GetWaitTweenCard(CardRewardType pack) const
{
    const auto draws = waitTweenCardDic.find(pack);
    return draws == waitTweenCardDic.end() ? std::vector<int>() : draws->second.front();
}

std::optional<CardRewardType> CollectionData::NextWaitingPack() const
{
    if(waitTweenCardDic.empty())
        return std::nullopt;
    // The map is sorted by pack, so common draws come up before rare and legendary ones, whichever
    // was drawn first.
    return waitTweenCardDic.begin()->first;
}

void CollectionData::RemoveWaitTweenCardDic(CardRewardType pack)
{
    const auto draws = waitTweenCardDic.find(pack);
    if(draws == waitTweenCardDic.end())
        return;
    draws->second.erase(draws->second.begin());
    // Removing the empty list keeps the rule that front and NextWaitingPack rely on: a pack in the
    // map has at least one draw.
    if(draws->second.empty())
        waitTweenCardDic.erase(draws);
    Save();
}

// ---- what the player has looked at ----

bool CollectionData::IsHaveCard(int card) const { return Contains(haveCardLis, card); }
// Looks only at the list of unviewed cards, so a card the player does not own counts as viewed
// too.
bool CollectionData::IsViewCard(int card) const { return !Contains(unViewCard, card); }

void CollectionData::ViewCard(int card)
{
    if(std::erase(unViewCard, card))
        Save();
}

void CollectionData::ViewGroup(int card)
{
    // Takes a card id, not a group id, and writes the record only if the card was in the list.
    if(std::erase(newCardsThisTimeLst, card))
        Save();
}

void CollectionData::AddCardGroupId(int id)
{
    if(!Contains(playerCardGroupLst, id))
        playerCardGroupLst.push_back(id);
    // Reported even for a group already in the list; the number is then unchanged.
    AnalysisHelper::ChangeUserProperties(1, "cardset", playerCardGroupLst.size());
    Save();
}

void CollectionData::SaveHaveCardGroupReward(int id)
{
    if(!Contains(haveCardReward, id))
        haveCardReward.push_back(id);
    Save();
}

void CollectionData::EnterCollectCardPage()
{
    // The event is fired for many kinds of update, so the flag decides. Reading and clearing it in
    // one step makes the first event after it was set reset the count, and later ones do nothing.
    if(!std::exchange(isEnterCollectCard, false))
        return;
    newCard = 0;
    Save();
}

void CollectionData::SetFirstGuide()
{
    // The exchange returns the old value, so only the first call writes the record.
    if(!std::exchange(isFirstGetCardReward, true))
        Save();
}

void CollectionData::SetHomeCardGuide()
{
    if(!std::exchange(FirstPlayCardGuideEnd, true))
        Save();
}
