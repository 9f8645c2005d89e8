/*
 * Drives CollectionData through a whole game: a test builds a LiveGame at a chosen level or day,
 * acts on the collection directly or by winning levels, and reads back its lists and ids. Where
 * something has to survive, two games share one file or one saved text. A TemporaryFolder is
 * declared before the games that write into it, so it outlives them.
 */
#include "activities/album/CollectionData.h"
#include "data/tables/BGCollectionInfo.h"
#include "data/tables/CardCcollectInfo.h"
#include "data/tables/UnlockModesInfo.h"
#include "net/UserInfo.h"
#include "tests/support/LiveGame.h"
#include <gtest/gtest.h>

// The win of level 3 adds three models, which count as unseen and set UnlockLevelId to 3.
// GetActivityModels then gets 901 twice and may add it once, so the list ends at before + 4.
TEST(Collection, GoodsBecomeKnownLevelByLevel)
{
    LiveGame live({.level = 3});
    auto &collection = live.game.data.Get<CollectionData>();
    EXPECT_TRUE(collection.GetUnViewedModeIds().empty()) << "those of old levels count as seen";
    const std::size_t before = collection.GetUnlockModelIds().size();
    live.Win(1);
    EXPECT_EQ(collection.GetUnlockModelIds().size(), before + 3);
    EXPECT_EQ(collection.GetUnViewedModeIds().size(), 3);
    EXPECT_EQ(collection.UnlockLevelId, 3);
    collection.GetActivityModels({901, 901});
    EXPECT_EQ(collection.GetUnlockModelIds().back(), 901);
    EXPECT_EQ(collection.GetUnlockModelIds().size(), before + 4);
}

TEST(Collection, PlacesOpenWithTheLevelsThatWerePassed)
{
    // announced is the UnlockLevelId after the win, 0 if that level opens no place. A win at 6
    // opens place 2 and announces 6; a win at 7 leaves the places at 1 and 2 and announces 0.
    const struct
    {
        int won, announced;
        std::vector<int> places;
    } cases[] = {{5, 0, {1}}, {6, 6, {1, 2}}, {7, 0, {1, 2}}, {12, 12, {1, 2, 3}}};
    for(const auto &[won, announced, places] : cases)
    {
        LiveGame live({.level = won});
        auto &collection = live.game.data.Get<CollectionData>();
        live.Win(1);
        EXPECT_EQ(collection.UnlockLevelId, announced) << won;
        EXPECT_EQ(collection.GetUnlockBGIds(), places) << won;
        EXPECT_EQ(collection.GetSelectBGID(), 1) << "the player chooses";
        collection.SetLatestUnlockBG();
        EXPECT_EQ(collection.GetSelectBGID(), places.back()) << won;
    }
}

TEST(Collection, ASeriesPaysOnce)
{
    LiveGame live({.level = 40});
    auto &collection = live.game.data.Get<CollectionData>();
    const int series = collection.GetUnlockModelSeries({101, 102}).at(0), before = live.game.wallet.GoldCnt;
    // The repeated id must pay nothing the second time, and 9999 must be neither paid nor
    // recorded.
    for(const int id : {series, series, 9999})
        collection.OnGetCollectAward(id);
    EXPECT_EQ(live.game.wallet.GoldCnt, before + 30);
    EXPECT_EQ(collection.awardLists, std::vector{series});
}

TEST(Collection, AFestivalShowsItsBackgroundOnlyAtItsFirstStart)
{
    TemporaryFolder disk;
    // Both rounds start on the same file and day. The first shows 102 and then chooses 3; the
    // second must respect that choice.
    for(const int shown : {102, 3})
    {
        LiveGame live({.file = disk / "player", .day = 2, .level = 40});
        EXPECT_EQ(live.game.data.Get<CollectionData>().GetSelectBGID(), shown);
        live.game.data.Get<CollectionData>().ChangeBg(3);
        live.game.Frame();
    }
}

TEST(Collection, AFestivalHasItsOwnBackground)
{
    TemporaryFolder disk;
    {
        LiveGame live({.file = disk / "player", .day = 2, .level = 40}); // Christmas lasts until January 5th
        auto &collection = live.game.data.Get<CollectionData>();
        EXPECT_EQ(collection.GetSelectBGID(), 102);
        collection.ChangeBg(3);
        EXPECT_EQ(collection.GetSelectBGID(), 3);
        // The festival background is the last choice made here, yet the start on day 10 expects 3:
        // choosing 102 must not overwrite the ordinary choice.
        collection.ChangeBg(102);
        EXPECT_EQ(collection.GetUnlockBGIds().front(), 102);
        const auto places = collection.GetCollectionListInfo();
        EXPECT_EQ(std::ranges::count_if(places, [](const auto *place) { return place->FestivalBG == 1; }), 1);
        live.game.Frame();
    }
    LiveGame live({.file = disk / "player", .day = 10});
    EXPECT_EQ(live.game.data.Get<CollectionData>().GetSelectBGID(), 3) << "the ordinary choice is back";
}

TEST(Collection, CardsAreDrawnByTheirStars)
{
    LiveGame live({.level = 5000});
    auto &collection = live.game.data.Get<CollectionData>();
    // A double comes back as a negative id, so the sign is dropped before the table is read.
    const auto star = [&](int card) { return live.game.config.CardCcollectInfoDic[std::abs(card)].Star; };
    EXPECT_LE(collection.DrawCard(1, CardRewardType::common)[0], 9) << "the first one comes from the first group";

    // Starts at 1 for the common card drawn above. If the legendary draws bring just the missing
    // best cards, drawn ends at best when that first card had four stars or more, and at best + 1
    // otherwise.
    int drawn = 1;
    while(collection.DrawCard(1, CardRewardType::legendary)[0] > 0)
        ++drawn;
    int best = 0;
    for(const auto &[id, card] : *live.game.config.CardCcollectInfoDic)
        best += card.Star >= 4;
    EXPECT_GE(drawn, best) << "no double while a best card is missing";
    EXPECT_GE(collection.CardDebris, 8);

    collection.CardDebris = CollectionData::DebrisForCard - 1;
    EXPECT_FALSE(collection.CardDebrisDrawCard());
    int stars[6] = {};
    for(int i = 0; i < 500; ++i)
        ++stars[star(collection.DrawCard(1, CardRewardType::common)[0])];
    EXPECT_GT(stars[1], stars[2]);
    EXPECT_GT(stars[2], stars[4]);
}

TEST(Collection, ComesBackFromTheServer)
{
    std::string saved;
    {
        LiveGame live({.level = 40});
        live.game.data.Get<CollectionData>().AddCards({1, 2, 2});
        saved = live.game.user.Saved.ToJson();
    }
    LiveGame live({.level = 2});
    // A level 2 player takes over a record of level 40. The second card 2 comes back as debris,
    // not as an entry in the list.
    live.game.user.Saved.Take(40, saved);
    auto &collection = live.game.data.Get<CollectionData>();
    EXPECT_EQ(collection.haveCardLis, (std::vector<int>{1, 2}));
    EXPECT_GT(collection.CardDebris, 0);
    EXPECT_EQ(collection.SelectBgID, 6) << "the newest that the player has earned";
    // The collection is a JSON text inside the JSON, and here its list is null and cardId has the
    // wrong type. Neither may touch the present cards, while the empty list further down does
    // clear them.
    live.game.user.Saved.Take(40, R"({"CollectString":"{\"haveCardLis\":null,\"cardId\":\"x\"}"})");
    EXPECT_EQ(collection.haveCardLis, (std::vector<int>{1, 2})) << "missing is not empty";
    live.game.user.Saved.Take(40, R"({"CollectString":"{\"haveCardLis\":[]}"})");
    EXPECT_TRUE(collection.haveCardLis.empty()) << "that account has no cards";
    EXPECT_LE(collection.DrawCard(1, CardRewardType::common)[0], 9) << "its first one comes from the first group";
}
