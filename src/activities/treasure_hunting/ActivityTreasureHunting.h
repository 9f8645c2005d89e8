#pragma once
#include "activities/core/Activity.h"
#include "activities/core/PastPeriods.h"
#include "activities/treasure_hunting/GemPlacement.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Random.h"
#include "frame/ResBundleEnum.h"

namespace PlayerSettingEnum
{
inline constexpr Text ActivityTreasureHunting = Record("ActivityTreasureHunting");
}

// Fired when a round of the dig is complete.
struct TreasureHuntingLevelCompleteEventArg
{
};

class BaseUIView;

// One cell of the map.
struct Lattice
{
    bool isWall = false;       // a gem lies here
    bool isExcavation = false; // dug
    static void Members(auto &&member)
    {
        member("isWall", &Lattice::isWall);
        member("isExcavation", &Lattice::isExcavation);
    }
};

// Wins earn hammers, and a hammer digs one cell of a map that hides gems. Finding all gems of a map earns that round's box. CurrentProgress
// is the number of hammers. A run goes through these states:
//   running    until ActivityEndTime: wins earn hammers
//   leftovers  it has ended, but hammers or boxes are left: its screen opens once more at home, and closing that drops them
//   settled    nothing is left, or it was dropped (ActivityEndTime is 0): the calendar's next period starts a new run
class ActivityTreasureHunting final : public Activity, public ITime, private PeriodRecord
{
public:
    static constexpr int notEarned = -1, claimable = 0, claimed = 1; // states of a box
    static constexpr int alreadyDug = -1, emptyCell = -2;            // results of OnClick

    int map_x = 5, map_y = 5;
    int Rounds = 1, totalRounds = 0; // Rounds counts from 1
    int RoundGemCount = 0;
    int RoundGemArea = 0, RoundArea = 0; // cells still covered: those over gems, and all
    std::int64_t ActivityStartTime = 0, ActivityEndTime = 0;
    std::int64_t nextPopTime = 0;
    bool isGuild = false; // the whole guide is done; the next four are its steps
    bool guideNeedClick = false, guideNeedSlide = false, guideNeedClickProp = false, guideNeedClickBox = false;
    bool isSayGoodBye = false;
    std::vector<Lattice> maps; // row by row
    std::vector<GemInfo> gemInfos;
    std::vector<int> rewardInfos; // a box state for each round

    ActivityType GetActivityType() const override { return ActivityType::TreasureHunting; }
    void Load() override;
    void SaveToLocal() const override { SaveJson(PlayerSettingEnum::ActivityTreasureHunting, *this); }
    void CheckInfo() override; // starts a new run once the old one is settled
    bool ActivityCanShow() const override { return !gemInfos.empty() && !AllBoxGet() && Activity::ActivityCanShow(); }
    std::vector<ResBundleEnum> NeedAssetList() const override { return {ResBundleEnum::GuiActivityTreasureHunting}; }
    ActivityFace Face() const override;
    ButtonProgress TakeButtonProgress() override { return {.count = CurrentProgress - ShowingProgress}; }
    void OnButtonProgressLanded() override { SynchronousProgress(); }
    bool NeedReturnToMainMenu() const override { return MastReturnMain(); }

    bool HasEnded() const;
    bool IsMaxRound() const { return Rounds >= totalRounds && RoundGemArea == 0; } // the last gem has been found
    bool IsFullProp() const { return CurrentProgress >= CellsLeft(); }
    bool GetMapLatticeInfo(int index) const { return maps[std::size_t(index)].isExcavation; } // true if it is dug
    int GetBoxState(int round) const;
    int GetBoxNotClaimed() const;
    bool AllBoxGet() const;
    bool HasLeftovers() const; // a box to claim, or hammers and gems to use them on

    // Digs a cell for one hammer. Returns the index of the gem under it, emptyCell or alreadyDug. The last gem cell earns the round's box.
    int OnClick(int index);
    void SetGemComplete(const std::string &name);
    void ToNextLevel();               // once every gem is complete; fires TreasureHuntingLevelCompleteEventArg
    RewardCounts ClaimBox(int round); // grants the box and returns what it held; empty if it cannot be claimed
    std::optional<RewardSetInfo> GetReward(int round) const;
    void SetBoxState(int index, int value); // index: the round - 1

    void SetGuild();
    void SetGuildProgress(int step);
    void SynchronousProgress();
    void SetUIState(bool isOpen) { closeOpening = isOpen; } // no new run starts under the open screen

    bool CanPopWindow() const;
    bool MastReturnMain() const;
    void SetPopState();
    BaseUIView *PopWindow() const;
    bool IsSayGoodBye(); // whether an ended run is shown once more; drops the leftovers of a player who never saw the guide
    void SetSayGoodBye();

    void ClampValues();
    static void Members(auto &&member)
    {
        using Self = ActivityTreasureHunting;
        Activity::Members(member);
        member("map_x", &Self::map_x);
        member("map_y", &Self::map_y);
        member("Rounds", &Self::Rounds);
        member("totalRounds", &Self::totalRounds);
        member("RoundGemCount", &Self::RoundGemCount);
        member("RoundGemArea", &Self::RoundGemArea);
        member("RoundArea", &Self::RoundArea);
        member("ActivityStartTime", &Self::ActivityStartTime);
        member("ActivityEndTime", &Self::ActivityEndTime);
        member("nextPopTime", &Self::nextPopTime);
        member("isGuild", &Self::isGuild);
        member("guideNeedClick", &Self::guideNeedClick);
        member("guideNeedSlide", &Self::guideNeedSlide);
        member("guideNeedClickProp", &Self::guideNeedClickProp);
        member("guideNeedClickBox", &Self::guideNeedClickBox);
        member("isSayGoodBye", &Self::isSayGoodBye);
        member("maps", &Self::maps);
        member("gemInfos", &Self::gemInfos);
        member("rewardInfos", &Self::rewardInfos);
    }

private:
    void PayOwed() override;
    void ReadRecord() override;
    void StartPeriod() override;
    void InitData();
    void InitMapInfo();
    void InitGemInfo();
    bool IsMapSound() const;
    bool HasPoppedToday() const;
    void CountCells();
    int CellsLeft() const; // in this and all later rounds
    void OnLevelComplete();
    void DropLeftovers();

    bool closeOpening = false;
    Random random;
};
