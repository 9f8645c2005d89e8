/*
 * Taps goods at a fixed rate through raw touch events and records each tap that leaves its good in
 * reach. PassFrames steps the game and counts how long each good has been reachable, Choose picks
 * from those seen long enough, and PlayQuickly turns the choice into a press and a release. Frames
 * must therefore pass through PassFrames while a level is played, or the counts fall behind. A
 * second test plays single effects over a good and taps through them.
 */
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "tests/support/PlayTest.h"
#include <map>
#include <sstream>

// Plays as a brisk person does: taps the middle of goods that have been in reach for a moment, at a steady pace, whatever flies over the
// board. The environment variable MAPS="24 84" chooses other levels.
struct QuickTapsTest : PlayTest, testing::WithParamInterface<int> // taps a second
{
    // At 60 frames a second this is a quarter of a second.
    static constexpr int reaction = 15; // frames that a person needs to see a good

    Goods InReach()
    {
        const Level &level = *Levels().GetLevel();
        Goods goods = level.board.FrontGoods();
        std::erase_if(goods, [&](const Block *good) { return !level.CanLift(*good); });
        // Goods on a belt are held apart from the board, so they are added while the belt's clock
        // puts them on the screen.
        if(level.belt)
            for(Block *good : level.belt->conveyorblocks)
                if(level.belt->IsConveyorBlockInScreen(*good, level.BeltClock()))
                    goods.push_back(good);
        return goods;
    }
    void PassFrames(int count)
    {
        for(; count > 0; --count)
        {
            game.Pass(Hand::frame);
            std::map<const Block *, int> now;
            // Only goods in reach now enter the new map, so one that was covered for a while
            // starts again at 1.
            for(const Block *good : InReach())
                now[good] = seen[good] + 1;
            seen.swap(now);
        }
    }

    // Prefers kinds that are in the tray already. When the tray gets full, a free hint makes room.
    const Block *Choose()
    {
        Level &level = *Levels().GetLevel();
        const Goods all = InReach();
        Goods goods = all;
        const float counters = game.app.stage.PixelsPerUnit() * Hud::countersHeight; // shelves also fall in from behind them
        const float highest = float(game.app.window.Height()) - counters;
        // ScreenPlace measures y from the bottom, so a larger y is higher and goods behind the
        // counters at the top drop out.
        std::erase_if(goods, [&](const Block *good) { return seen[good] < reaction || Levels().Picture().ScreenPlace(*good).y > highest; });
        // Each equal good in the tray counts 10, equal goods in reach add up to 3. Two in the tray
        // and one in reach make 21, one in the tray and three in reach 13, so the tray decides
        // first.
        const auto value = [&](const Block *good) {
            return 10 * std::ranges::count(level.tray.bottomBlocks, good->blockId, &Block::blockId) +
                   std::min<std::ptrdiff_t>(3, std::ranges::count(all, good->blockId, &Block::blockId));
        };
        const auto best = std::ranges::max_element(goods, {}, value);
        if(best == goods.end())
            return nullptr;
        const int room = level.GetGameOverNum() - level.GetUnCollectedGoodLogicNum() - level.tray.GetBottomBlockNum();
        // A tap also takes the linked goods, and one place must stay free. With a limit of 7, 5 in
        // the tray and 1 uncollected, room is 1, too little even for a single good; it is tapped
        // only with a value of 20 or more, when two of its kind already lie in the tray.
        if(room > int(level.functions->Linked(**best).size()) + 1 || value(*best) >= 20)
            return *best;
        level.MagnetBlock(false);
        return nullptr;
    }

    void Touch(InputEvent::Kind kind, Vec2 pixel)
    {
        game.app.Send({.kind = kind, .time = game.app.scheduler.RealNow(), .position = pixel});
    }

    void PlayQuickly(int number)
    {
        Enter(number);
        // Blocks of a new level may get the addresses of old ones, whose counts would then pass
        // for theirs.
        seen.clear();
        // At 3 taps a second a turn has 20 frames: 4 held, 1 after the release and 15 of rest. At
        // 6 a second the rest is 5.
        const int period = 60 / GetParam(), held = 4; // frames
        for(int turn = 0; turn < 400 && !Levels().GetLevel()->isGameOver; ++turn)
        {
            const Block *const good = Choose();
            if(!good)
            {
                PassFrames(period);
                continue;
            }
            // Touches are measured from the top, so y is turned over: in a window 1920 high, 500
            // from the bottom becomes 1420.
            const Vec2 place = Levels().Picture().ScreenPlace(*good), pixel = {place.x, float(game.app.window.Height()) - place.y};
            Touch(InputEvent::Kind::TouchBegin, pixel);
            PassFrames(held);
            Touch(InputEvent::Kind::TouchEnd, pixel);
            PassFrames(1);
            ++taps;
            // The pointer is only compared, never followed, so it does not matter whether the
            // block still exists. Each lost tap adds one line, which lets the test count lines.
            if(std::ranges::count(InReach(), good))
                lost += Format("level {0}, tap {1} at {2} {3}\n", number, taps, int(pixel.x), int(pixel.y));
            PassFrames(period - held - 1);
        }
    }

    std::map<const Block *, int> seen; // frames since each good came into reach
    int taps = 0;
    std::string lost;
};

// On levels with gold foil, ice, falling shelves and belts.
TEST_P(QuickTapsTest, NoTapOnAGoodInReachIsLost)
{
    const char *chosen = std::getenv("MAPS");
    std::istringstream maps(chosen ? chosen : "13 16 20 25 44 49 58 71 83 88 91 104 115");
    // Stops at the first word that is not a number, so the numbers in MAPS are separated by spaces
    // alone.
    for(int map; maps >> map;)
        PlayQuickly(map);
    std::cout << Format("{0} taps, {1} lost\n", taps, std::ranges::count(lost, '\n'));
    EXPECT_EQ(lost, "");
    // Guards against a run that hardly taps at all; a chosen list may be short, so there a single
    // tap is enough.
    EXPECT_GT(taps, chosen ? 0 : 300);
}

TEST_F(PlayTest, AGoodIsTakenThroughEveryEffectThatPassesOverIt)
{
    Enter(16);
    Hud &hud = Levels().GetHud();
    const std::pair<const char *, std::function<void(Vec2)>> effects[] = {
        {"the burst of a triple", [&](Vec2 place) { hud.PlayEliminateAnimation(place); }},
        {"the star of a triple", [&](Vec2 place) { hud.PlayAddStarAnimation(place, 3, 3); }},
        {"gold foil", [&](Vec2 place) { hud.PlayGoldAnimation(place, 3, false); }},
        {"ice", [&](Vec2 place) { hud.PlayGoldAnimation(place, 3, true); }},
        {"an exploding bomb", [&](Vec2 place) { hud.PlayBombExplode(place); }},
        {"the sparkle of an undone good", [&](Vec2 place) { hud.PlayRevertAnimation(place); }},
        {"the hammer of a locked shelf", [&](Vec2 place) { hud.PlayBreakBoardAnimation(place); }},
        {"a stopwatch", [&](Vec2 place) { hud.PlayAddTimeAnimation(place, 0.45f); }},
        {"a collected wish", [&](Vec2 place) { hud.PlayClearConveyorAnimation(place); }},
        {"the slot booster", [&](Vec2 place) { hud.PlayStartAddOneZoneAnimation(place); }},
        {"frost", [&](Vec2) { hud.PlayFrostAnimation(15); }},
    };
    for(const auto &[name, play] : effects)
    {
        const Block *good = Next();
        ASSERT_TRUE(good);
        play(Levels().Picture().ScreenPlace(*good));
        // Lets the effect appear over the good before the tap, while it is still playing.
        game.Pass(0.1);
        Tap(*good);
        EXPECT_FALSE(std::ranges::count(Levels().GetLevel()->board.FrontGoods(), good)) << name << " caught the tap";
    }
}

INSTANTIATE_TEST_SUITE_P(TapsASecond, QuickTapsTest, testing::Values(3, 6));
