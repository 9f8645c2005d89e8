/*
 * Tests the rules of the club server inside one process. Tests log players in through /sync, send
 * protobuf messages straight to the handlers in the route tables, and check the reply or the
 * status of the Refusal that a handler throws. Moving world.shift lets hours or weeks pass at
 * once. One mutex guards the world: Ask takes it, so a test that uses the database or the chat
 * directly holds it only there and releases it before the next request.
 */
#include "net/protocol/Messages.pb.h"
#include "server/Chat.h"
#include "server/Routes.h"
#include "tests/support/TemporaryFolder.h"
#include <gtest/gtest.h>

namespace
{
// The server's rules without its network: requests go straight to their handlers, during a treasure cycle.
struct ClubServer : testing::Test
{
    ClubServer() { world.calendar = {{"treasure", 18, 1, world.Now() - 10, world.Now() + 86400}}; }

    // A Refusal passes on to the caller and releases the guard on its way. A path found in no
    // table runs no handler and gives an empty reply.
    template <class Reply> Reply Ask(long long player, std::string_view path, const google::protobuf::MessageLite &request = pb::Empty())
    {
        const std::lock_guard guard(lock);
        Reply reply;
        for(const Routes *routes : {&accountRoutes, &clubRoutes, &lifeRoutes, &rankRoutes, &treasureRoutes})
            for(const Route &route : *routes)
                if(route.path == path)
                    reply.ParseFromString(route.handler(world, world.Find(player), request.SerializeAsString()));
        return reply;
    }
    int Status(long long player, std::string_view path, const google::protobuf::MessageLite &request)
    {
        try
        {
            Ask<pb::Empty>(player, path, request);
            return 200;
        }
        catch(const Refusal &refusal)
        {
            return refusal.status;
        }
    }

    long long NewPlayer(int level = 1, const char *country = "")
    {
        pb::Player player;
        player.set_device_id("device-number-" + std::to_string(++devices));
        player.set_level(level);
        player.set_country(country);
        return Ask<pb::Player>(0, "/sync", player).id();
    }
    void Reach(long long id, int level)
    {
        pb::Player player;
        player.set_level(level);
        Ask<pb::Player>(id, "/async", player);
    }
    static pb::Club Named(const std::string &name)
    {
        pb::Club club;
        club.set_name(name);
        return club;
    }
    long long Found(long long player, const std::string &name) { return Ask<pb::Club>(player, "/club/new", Named(name)).id(); }
    void Join(long long player, long long id)
    {
        pb::Club club;
        club.set_id(id);
        Ask<pb::Club>(player, "/club/join", club);
    }
    pb::Treasure Treasure(long long player) { return Ask<pb::Treasure>(player, "/event/treasure"); }
    // Sends back the treasure just read, with one status changed. The chest must be an index that
    // exists in that reply, since set_reward_status changes an entry and adds none.
    int Claim(long long player, int chest)
    {
        pb::Treasure treasure = Treasure(player);
        treasure.set_reward_status(chest, pb::OPENED);
        return Status(player, "/event/treasure/reward", treasure);
    }

    // The order matters: the world opens its files in the folder, and the chat takes the world,
    // key, faults and lock. Destruction runs backwards, so the folder goes last.
    TemporaryFolder folder;
    const ServerKey key = ServerKey::LoadOrMake(folder / "server.key");
    World world{folder / "server.db", CONTENT_DIR "/server.bundle", 1, 0};
    Faults faults;
    std::mutex lock;
    Chat chat{world, key, faults, lock, 0};
    int devices = 0;
};
}

TEST_F(ClubServer, AChestOpensOnceAndOnlyForMembersWhoContributed)
{
    // Ann founds Alpha at level 2 and reaches 92, so its treasure stands at 92 - 2 = 90. Ben sees
    // the 90 but added nothing and gets 403. Ann gets 403 for chest 2, 200 for chest 0, and 409
    // when she claims it again.
    const long long ann = NewPlayer(), ben = NewPlayer();
    Reach(ann, 2); // before she has a club
    const long long club = Found(ann, "Alpha");
    Reach(ann, 92);
    Join(ben, club);
    EXPECT_EQ(Treasure(ben).level(), 90);
    EXPECT_TRUE(Treasure(ben).members(0).club_leader());

    EXPECT_EQ(Claim(ben, 0), 403);
    EXPECT_EQ(Claim(ann, 2), 403);
    EXPECT_EQ(Claim(ann, 0), 200);
    EXPECT_EQ(Claim(ann, 0), 409);

    // Her points stay with the first club, and she has no share in the second one's treasure.
    Found(ann, "Beta");
    Reach(ann, 200);
    EXPECT_EQ(Treasure(ben).level(), 90);
    EXPECT_EQ(Treasure(ann).level(), 0);
    EXPECT_EQ(Treasure(ann).members(0).club_id(), club);
    EXPECT_EQ(Claim(ann, 1), 403);
}

TEST_F(ClubServer, OnlyNewLevelsCountAsWins)
{
    // Both rounds end at 31: the first 200 is only the starting point, 230 adds 30, the falls to 1
    // and the second 230 add nothing, and 231 adds 1.
    for(const int levelAtLogin : {0, 200}) // 0: the login named none
    {
        const long long player = NewPlayer(levelAtLogin);
        for(const int level : {200, 230, 1, 230, 1, 231})
            Reach(player, level);
        EXPECT_EQ(Ask<pb::Season>(player, "/rank/season").season_level(), 31);
    }
}

TEST_F(ClubServer, ADissolvedClubLeavesNothingToTheNext)
{
    const long long ann = NewPlayer(), first = Found(ann, "Alpha");
    Join(ann, 0);
    EXPECT_NE(Found(NewPlayer(), "Alpha"), first);
    const std::lock_guard guard(lock);
    EXPECT_EQ(world.db.Number("SELECT COUNT(*) FROM rows WHERE club = ?", first), 0);
}

TEST_F(ClubServer, TheChatOfYearsTakesNoMoreSpaceThanThatOfAWeek)
{
    const long long ann = NewPlayer(), ben = NewPlayer(), club = Found(ann, "Alpha");
    Join(ben, club);
    const auto stored = [&] {
        const std::lock_guard guard(lock);
        return world.db.Number("SELECT COUNT(*) FROM rows WHERE club = ?", club) + world.db.Number("SELECT COUNT(*) FROM gifts");
    };
    long long afterAWeek = 0;
    // Each round writes ten texts, an ask and a gift. The figure to compare with is taken after
    // nine rounds, and the 31 that follow must not raise it.
    for(int day = 0; day < 40; ++day)
    {
        pb::Message gift;
        gift.set_id(Ask<pb::Message>(ann, "/live/ask").id());
        Ask<pb::Message>(ben, "/live/help", gift);
        for(int text = 0; text < 10; ++text)
        {
            const std::lock_guard guard(lock);
            chat.Say(club, pb::Message::Chat, world.Find(ann), "Good morning");
        }
        world.shift += 86460; // the server's clock runs meanwhile, so no row is exactly as old as the limit
        afterAWeek = day == 8 ? stored() : afterAWeek;
    }
    // Without this lower bound a server that stored nothing would pass.
    EXPECT_GT(afterAWeek, 90);
    EXPECT_LE(stored(), afterAWeek);
    // The newest gift is 86460 seconds old by now, the sixth newest 518760 and the seventh newest
    // 605220, just more than the 604800 of a week.
    EXPECT_EQ(Ask<pb::Club>(ann, "/club/detail").help_count_weekly(), 6);
}

TEST_F(ClubServer, LivesAreAskedForOnceInFourHoursUnlessTheClockWasAhead)
{
    const long long ann = NewPlayer();
    Found(ann, "Alpha");
    // The refusal at hour 3 does not start the wait anew, so hour 4 is four hours after the first
    // ask. At -10'000 the last ask lies in the future and must not block the player, but that new
    // ask counts: one hour later the answer is 429 again.
    for(const auto &[hours, status] : {std::pair{0, 200}, {3, 429}, {4, 200}, {-10'000, 200}, {-9'999, 429}})
    {
        world.shift = hours * 3600;
        EXPECT_EQ(Status(ann, "/live/ask", pb::Empty()), status) << hours;
    }
}

TEST_F(ClubServer, ANewPlayerHasANameInTheLanguageOfTheCountry)
{
    for(const auto &[country, name] : {std::pair("FR", "Joueur1001"), {"JP", "プレイヤー1002"}, {"NZ", "Player1003"}})
    {
        pb::Player player;
        player.set_device_id(std::string("device-number-") + country);
        player.set_country(country);
        EXPECT_EQ(Ask<pb::Player>(0, "/sync", player).name(), name);
    }
}

TEST_F(ClubServer, FindsNamesInAnyAlphabetWhateverTheirCapitals)
{
    Found(NewPlayer(), "Коты и Чай");
    EXPECT_EQ(Ask<pb::Clubs>(NewPlayer(), "/club/qry", Named("коты")).clubs_size(), 1);
    EXPECT_EQ(Status(NewPlayer(), "/club/new", Named("КОТЫ И ЧАЙ")), 409);
}

TEST_F(ClubServer, RefusesNamesAndNumbersThatNoGameCanShow)
{
    const long long ann = NewPlayer();
    Found(NewPlayer(), "Alpha");
    // The length of 3 keeps the zero byte inside the name; without it the string would end after
    // the a.
    for(const std::string &name :
        {std::string("   "), std::string("　"), std::string("a\nb"), std::string("a\0b", 3), std::string("\x1b[2J")})
    {
        pb::Player player;
        player.set_name(name);
        EXPECT_EQ(Status(ann, "/async", player), 400) << name;
        EXPECT_EQ(Status(ann, "/club/new", Named(name)), 400) << name;
    }
    EXPECT_EQ(Status(ann, "/club/new", Named("alpha ")), 409);
    pb::Club badge = Named("Beta"), entry = Named("Beta");
    badge.set_photo(50);
    entry.set_entry_level(1LL << 40);
    EXPECT_EQ(Status(ann, "/club/new", badge), 400);
    EXPECT_EQ(Status(ann, "/club/new", entry), 400);
    EXPECT_EQ(Status(ann, "/club/new", Named("夜の棚")), 200);
}

TEST_F(ClubServer, RankingsAreCutAndTheLocalOneKeepsToACountry)
{
    const long long ann = NewPlayer(5000, "DE"), ben = NewPlayer(6000, "JP");
    {
        // The crowd is 2001 players, more than a ranking shows, with ids well above the few that
        // the logins of this test take. The block ends before Ask needs the same lock.
        const std::lock_guard guard(lock);
        world.db.Do("WITH RECURSIVE n(i) AS (SELECT 2000 UNION ALL SELECT i + 1 FROM n WHERE i < 4000) "
                    "INSERT INTO players(id, name, level) SELECT i, 'Crowd', 30 FROM n");
    }
    const auto all = Ask<pb::Rank>(ann, "/rank/player"), local = Ask<pb::Rank>(ann, "/rank/local");
    ASSERT_EQ(all.rkas_size(), 1000);
    EXPECT_EQ(all.rkas(0).id(), ben);
    EXPECT_EQ(local.rkas(0).id(), ann);
    EXPECT_LE(local.rkas_size(), 101);
}

TEST_F(ClubServer, RankingsAreKeptForAMinuteButShowTheCallerAsTheyAre)
{
    const long long ann = NewPlayer(5000), ben = NewPlayer(6000);
    const auto first = [this](long long caller) { return Ask<pb::Rank>(caller, "/rank/player").rkas(0).id(); };
    // This first request fills the kept ranking with Ben on top. Ann's 7000 then shows in her own
    // view at once, while Ben sees it only after the clock has moved on by 60 seconds.
    EXPECT_EQ(first(ann), ben);
    Reach(ann, 7000);
    EXPECT_EQ(first(ann), ann);
    EXPECT_EQ(first(ben), ben);
    world.shift += 60;
    EXPECT_EQ(first(ben), ann);
}
