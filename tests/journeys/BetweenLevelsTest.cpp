#include "activities/album/CollectionData.h"
#include "activities/battle_pass/ServerActivityBattlePass.h"
#include "activities/daily/ActivityDailyChallengeNew.h"
#include "tests/support/ServerPlayTest.h"
#include "tests/support/TestMaps.h"
#include "tools/play/WindowCloser.h"

// A beginner with every activity who comes home after each level, waits for all that opens there, and leaves what can be left.
struct FirstTwentyLevels : ServerPlayTest
{
    FirstTwentyLevels()
        : ServerPlayTest({.now = Noon(2026, 1, 10), .withGuides = true, .allPopups = true, .groups = 1 << 5, .allActivities = true})
    {
        UseTestMaps(GameEntry::ConfigManager().files); // the chests fill with the stars of each level, which depend on its map
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::ReviewTipPropted, false);
    }
};

TEST_F(FirstTwentyLevels, HaveAtMostElevenTapsBetweenThem)
{
    std::vector<std::string> taps;
    const auto note = [&](const InputEvent &event) {
        const auto window = WindowCloser::TopWindow();
        if(event.kind == InputEvent::Kind::TouchBegin)
            taps.push_back(window ? Shows(*window)->GetRootGcom()->Url() : "home");
    };
    player.pace = 4; // no tap comes too early to count
    for(int level = 1; level <= 20; ++level)
    {
        game.app.pointer.Add(this, note);
        if(level > 1)
            player.GoHome();
        player.EnterNextLevel();
        game.app.pointer.Remove(this);
        EXPECT_LE(taps.size(), 11) << "before level " << level << ": " << testing::PrintToString(taps);
        taps.clear();
        Win();
    }
    for(const bool seen : {GameEntry::DataManager().Get<ServerActivityBattlePass>().Data().BattlePassTipPropted,
                           GameEntry::DataManager().Get<ActivityDailyChallengeNew>().Data.DailyTipPropted,
                           GameEntry::DataManager().Get<CollectionData>().isFirstGetCardReward})
        EXPECT_TRUE(seen) << "a lesson has waited too long";
}
