#include "tests/support/PlayTest.h"
#include <map>
#include <sstream>

// Plays as a brisk person does: taps the middle of goods that have been in reach for a moment, at a steady pace, whatever flies over the
// board. The environment variable MAPS="24 84" chooses other levels.
struct QuickTapsTest : PlayTest, testing::WithParamInterface<int> // taps a second
{
    static constexpr int reaction = 15; // frames that a person needs to see a good
    static constexpr std::string_view effects[] = {"ComboStarEffectCom", "EliminateAnimation", "GoldBreakAnimation", "IceBreakAnimation"};

    static bool Covers(const gui::Object &object, Vec2 place)
    {
        if(!object.OnScreen())
            return false;
        if(Rect{0, 0, object.Width(), object.Height()}.Contains(object.FromStage(place)))
            return true;
        const auto *component = dynamic_cast<const gui::Component *>(&object);
        for(int i = 0; component && i < component->ChildCount(); ++i)
            if(Covers(component->ChildAt(i), place))
                return true;
        return false;
    }
    void CountEffectsOver(Vec2 place)
    {
        const gui::Component &hud = *Shows(UISortingOrder::GameStageUI_UIView)->GetRootGcom();
        for(int i = 0; i < hud.ChildCount(); ++i)
            if(const auto *child = dynamic_cast<const gui::Component *>(&hud.ChildAt(i)))
                for(const std::string_view effect : effects)
                    if(child->Url().ends_with(effect) && Covers(*child, place))
                        ++tapsUnder[effect];
    }

    Goods InReach()
    {
        const Level &level = *Levels().GetLevel();
        Goods goods = level.board.FrontGoods();
        std::erase_if(goods, [&](const Block *good) { return !level.CanLift(*good); });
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
        std::erase_if(goods, [&](const Block *good) { return seen[good] < reaction; });
        const auto value = [&](const Block *good) {
            return 10 * std::ranges::count(level.tray.bottomBlocks, good->blockId, &Block::blockId) +
                   std::min<std::ptrdiff_t>(3, std::ranges::count(all, good->blockId, &Block::blockId));
        };
        const auto best = std::ranges::max_element(goods, {}, value);
        if(best == goods.end())
            return nullptr;
        const int room = level.GetGameOverNum() - level.GetUnCollectedGoodLogicNum() - level.tray.GetBottomBlockNum();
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
        seen.clear();
        const int period = 60 / GetParam(), held = 4; // frames
        for(int turn = 0; turn < 400 && !Levels().GetLevel()->isGameOver; ++turn)
        {
            const Block *const good = Choose();
            if(!good)
            {
                PassFrames(period);
                continue;
            }
            const Vec2 place = Levels().PlaceOf(*good), pixel = {place.x, float(game.app.window.Height()) - place.y};
            CountEffectsOver(pixel / game.app.stage.PixelsPerUnit());
            Touch(InputEvent::Kind::TouchBegin, pixel);
            PassFrames(held);
            Touch(InputEvent::Kind::TouchEnd, pixel);
            PassFrames(1);
            ++taps;
            if(std::ranges::count(InReach(), good))
                lost += Format("level {0}, tap {1} at {2} {3}\n", number, taps, int(pixel.x), int(pixel.y));
            PassFrames(period - held - 1);
        }
    }

    std::map<const Block *, int> seen; // frames since each good came into reach
    std::map<std::string_view, int> tapsUnder;
    int taps = 0;
    std::string lost;
};

// On levels with gold foil, ice, falling shelves and belts.
TEST_P(QuickTapsTest, NoTapOnAGoodInReachIsLost)
{
    const char *chosen = std::getenv("MAPS");
    std::istringstream maps(chosen ? chosen : "13 16 20 25 44 49 58 71 83 88 91 104 115");
    for(int map; maps >> map;)
        PlayQuickly(map);
    EXPECT_EQ(lost, "") << "of " << taps;
    for(const std::string_view effect : effects)
        EXPECT_TRUE(tapsUnder[effect] > 0 || chosen) << "no tap went through " << effect;
}

INSTANTIATE_TEST_SUITE_P(TapsASecond, QuickTapsTest, testing::Values(3, 6));
