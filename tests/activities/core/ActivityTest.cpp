/*
 * Checks when an activity is shown, playable or listed, depending on level, account age, bundles
 * and end date. Plain passes over the answer of FakeActivity and asks the shared rules, while the
 * last test uses FakeActivity itself to fill the list.
 */
#include "activities/core/ActivityManager.h"
#include "data/tables/ActivityUnlockInfo.h"
#include "frame/AssetBundleManager.h"
#include "frame/ResBundleEnum.h"
#include "tests/support/FakeActivity.h"
#include "tests/support/LiveGame.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

namespace
{
// Shows by the rules that all activities share.
struct Plain : FakeActivity
{
    Plain() : FakeActivity(ActivityType::DailyChallenge) {}
    bool ActivityCanShow() const override { return Activity::ActivityCanShow(); }
    std::vector<ResBundleEnum> NeedAssetList() const override { return needed; }
    std::vector<ResBundleEnum> needed;
};
}

TEST(Activity, IsSeenBeforeItCanBePlayed)
{
    LiveGame live({.level = 11});
    const Plain daily;
    std::string story;
    // The win follows the body, so level 11 is judged first: hidden at 11, shown at 12 and 13,
    // playable at 14.
    for(int level = 11; level <= 14; ++level, live.Win(1))
        story += daily.ActivityCanOpen() ? "plays " : daily.ActivityCanShow() ? "shows " : "hidden ";
    EXPECT_EQ(story, "hidden shows shows plays ");
}

TEST(Activity, WaitsUntilTheAccountIsOldEnough)
{
    LiveGame live({.level = 20}, [](PlayerGame &game) { game.config.activityUnlockInfoDic.Change()[13].dataLife = 2; });
    const Plain daily;
    // Lands exactly two days after the account was created, which is still too early.
    live.game.Sleep(double(live.game.data.AnalysisData.GetCreateTime() + 2 * 86400 - TimeComponent::Ts()));
    EXPECT_FALSE(daily.IsCreateDaysReached());
    live.game.Pass(2.1);
    EXPECT_TRUE(daily.ActivityCanShow());
}

TEST(Activity, WaitsForItsBundleButNotForABrokenOne)
{
    LiveGame live({.level = 20});
    TemporaryFolder disk;
    const AssetBundleManager bundles(disk.path.string());
    const std::string name = BundleName(ResBundleEnum::GuiCardCollect).file + ".bundle";
    Plain patient, early;
    patient.needed = early.needed = {ResBundleEnum::GuiCardCollect};
    for(int i = 0; i < 10; ++i)
        EXPECT_FALSE(patient.ActivityCanShow());
    // The temporary stream closes with this statement, so the half file is written before early
    // looks at it. After these tries early stays refused even when the file is whole; patient was
    // not asked while it was broken.
    std::ofstream(disk / name) << "half of it";
    for(int i = 0; i < 4; ++i)
        EXPECT_FALSE(early.ActivityCanShow());
    std::filesystem::copy_file(CONTENT_DIR "/" + name, disk / name, std::filesystem::copy_options::overwrite_existing);
    EXPECT_TRUE(patient.ActivityCanShow());
    EXPECT_FALSE(early.ActivityCanShow()) << "until the next start";
}

TEST(Activity, OneThatIsOutOfDateIsNotListed)
{
    LiveGame live({.level = 1});
    FakeActivity dungeon(ActivityType::ActivityDungeon), river(ActivityType::CrossRiver);
    // The list does not follow the order of creation.
    EXPECT_EQ(Activity::GetCurrentActivities(), (std::vector{river.type, dungeon.type}));
    dungeon.outOfDate = true;
    EXPECT_EQ(Activity::GetCurrentActivities(), std::vector{river.type});
}
