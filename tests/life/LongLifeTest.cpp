/*
 * Plays 40 of 53 days in a row and then judges the whole run. Each day goes through BeginDay, a
 * number of levels with a round of visits after the second, and EndDay, which checks the coins.
 * The final checks use what LongLife has collected: each activity must have opened, ended unless
 * it is endless, and paid, while windows that open by themselves stay few.
 */
#include "tests/life/LongLife.h"

// Six weeks of one player with every activity: through Christmas, a new year and a holiday.

TEST_F(LongLife, SixWeeksWithEverything)
{
    Log::SetLevel(Log::Level::Error);
    const double installed = game.device.utc;
    player.WinLevels(2);
    for(int today = 0; today < 53; ++today)
    {
        if(today == 5 || today == 19 || (today >= 30 && today < 41)) // days off, and a holiday
            continue;
        // Counted from the first start and not from the present clock, so the hours that PlayLevel
        // skips do not add up.
        ASSERT_NO_FATAL_FAILURE(BeginDay(installed + today * day + hour));
        std::printf("Windows after each level:");
        if(today == 9)
            JoinAClub();
        if(today == 2 || today == 21)
            BuyInTheShop();
        // Gives the kinds ten days to pay in ordinary play before the player makes an effort for
        // them.
        const auto isUnpaid = [&](ActivityType type) {
            return today > 10 && ActivityBase::Find(type)->ActivityCanOpen() && !HasPaid(type);
        };
        isRacing = isUnpaid(ActivityType::ActivityModeRace);
        isKeen = isRacing || isUnpaid(ActivityType::CrossRiver);
        if(today == 22)
            HesitateInTheStore();
        // The limit is worked out anew before each level. If the race pays in the eleventh, it
        // falls from 16 to 9 and the day ends.
        for(int level = 0; level < (isRacing && !HasPaid(ActivityType::ActivityModeRace) ? 16 : isKeen ? 9 : today < 8 ? 7 : 4); ++level)
        {
            PlayLevel();
            // The list is copied because a visit can change it.
            if(level == 1)
                for(const ActivityType type : std::vector(Home().buttons.currentActivities))
                    for(int visits = 0; visits == 0 || (visits < 8 && type == ActivityType::ActivityDungeon && isUnpaid(type)); ++visits)
                        Visit(type); // the dungeon takes several rooms
        }
        std::printf("\n");
        ASSERT_NO_FATAL_FAILURE(EndDay(today));
        if(today % 3 == 0) // killed in the middle of a level
            player.EnterNextLevel();
    }

    for(const ActivityBase *activity : ActivityBase::All())
    {
        const ActivityType type = activity->GetActivityType();
        EXPECT_TRUE(endTimes.contains(type)) << ToName(type) << " never opened";
        // Exactly one of the two must be true.
        EXPECT_NE(ended.contains(type), endlessKinds.contains(type))
            << ToName(type)
            << (ended.contains(type) ? " has ended: take it out of endlessKinds in LongLife.h"
                                     : " never ended: if that is right, add it to endlessKinds in LongLife.h");
        if(type == ActivityType::NoAd)
            continue;
        EXPECT_TRUE(payReasons.contains(type)) << ToName(type) << " has no line in payReasons in LongLife.h";
        // A missing line has failed above already, and HasPaid would throw for it.
        EXPECT_TRUE(!payReasons.contains(type) || HasPaid(type))
            << ToName(type) << " never paid under its reason in payReasons"
            << (inviting.contains(type) ? "" : "; its window has no button with a name that TapInvitation knows, such as Btn_Claim");
    }
    for(const auto &[reason, coins] : ledger.income)
        std::printf("%6d coins: %s\n", coins, reason.c_str());
    for(const auto &[reason, times] : reasonsToReturn)
        std::printf("%6d wins led home: %s\n", times, reason.c_str());
    // Median and back() below need ascending order.
    std::ranges::sort(windowsAtStarts);
    std::ranges::sort(windowsAfterLevels);
    std::printf("Level %d. Windows at a day's start: median %d, at most %d. After a level: median %d, at most %d. %d of %d wins lead "
                "straight on.\n",
                Data().LevelData.levelIndex, Median(windowsAtStarts), windowsAtStarts.back(), Median(windowsAfterLevels),
                windowsAfterLevels.back(), straightOn, wins);
    const std::string chance = "\nAnother SEED shows whether this is chance.";
    EXPECT_LE(Median(windowsAfterLevels), 1) << "windows that opened by themselves after a usual level" << chance;
    EXPECT_LE(windowsAfterLevels.back(), 4) << "windows that opened by themselves after one level: " + testing::PrintToString(busiestReturn)
                                            << chance;
    // Whole numbers avoid rounding: of 30 wins, 20 pass with 60 >= 60 and 19 fail with 57.
    EXPECT_GE(3 * straightOn, 2 * wins) << "two of three wins should lead straight on to the next level" << chance;
    EXPECT_EQ(log.errors, 0) << log.text;
}
