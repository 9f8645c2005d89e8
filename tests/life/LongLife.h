/*
 * Plays a player's days on the game's own clock and gathers what the tests check at the end.
 * BeginDay relaunches the game at a given time, PlayLevel plays one level, and EndDay reports the
 * day and compares the coins with the Ledger. The greeting and each level both end in ComeHome,
 * which closes the windows, returns those that opened unasked and notes which activities are open
 * or over. HasPaid learns of rewards in two ways: at once through DataManager::Granted, and from
 * the analytics file after EndDay has read it.
 */
#pragma once
#include "activities/chests/ActivityCollect.h"
#include "activities/core/ActivityBase.h"
#include "activities/core/Roles.h"
#include "activities/treasure_hunting/ActivityTreasureHunting.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardGetData.h"
#include "engine/base/LogListener.h"
#include "engine/base/Random.h"
#include "engine/gui/List.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/UISortingOrder.h"
#include "team/TeamManager.h"
#include "tests/life/Diary.h"
#include "tests/support/ServerPlayTest.h"
#include "tools/play/WindowCloser.h"
#include "ui/GuiGameStage/UI_ShopUI.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include <fstream>
#include <nlohmann/json.hpp>

using enum UISortingOrder;

// In seconds, so day is 86400.
inline constexpr double hour = 3600, day = 24 * hour;

// Only a missing variable gives the default. One that is set to text without a leading number
// counts as 0.
inline int Setting(const char *name, int otherwise) { return std::getenv(name) ? std::atoi(std::getenv(name)) : otherwise; }

inline DataManager &Data() { return GameEntry::DataManager(); }

// ComeHome passes this to GoHome as the condition to stop at, and clears the level if it holds.
inline bool IsPlaying()
{
    const GameController &levels = GameEntry::GameController();
    return levels.CanPropClick() || levels.GetGuides().HoldsAll();
}

// Each kind of activity grants its rewards for this reason, or for one that begins with it. "No ads" is missing, because the player buys
// it in the bundle.
inline const std::map<ActivityType, std::string> payReasons = {
    {ActivityType::StarChest, "星星宝箱"},
    {ActivityType::LevelChect, "等级宝箱"},
    {ActivityType::LittlePig, "piggy_bank"},
    {ActivityType::NoAdBundle, "免广告礼包"},
    {ActivityType::Race, "飞艇奖励"},
    {ActivityType::SignIn, "签到奖励"},
    {ActivityType::NewPlayerBundle, "新手礼包"},
    {ActivityType::LimitedGifts, "限时礼包"},
    {ActivityType::BattlePass, "通行证奖励"},
    {ActivityType::DailyChallenge, "每日挑战"},
    {ActivityType::DayOfWeek, "周中日活动"},
    {ActivityType::EndlessTreasure, "无尽的宝藏"},
    {ActivityType::ActivityDungeon, "副本宝箱"},
    {ActivityType::ActivityModeRace, "模型竞速活动"},
    {ActivityType::ActivityTeamShopping, "公会活动购物"},
    {ActivityType::ActivityStreakClimb, "连胜爬塔奖励"},
    {ActivityType::StreakRank, "连胜排行榜"},
    {ActivityType::ActivitySurprise, "内购获得"},
    {ActivityType::ActivityFestival, "节日礼包"},
    {ActivityType::ActivityWatchAds, "看广告给金币"},
    {ActivityType::ActivityPreroundBuff, "魔法增幅"},
    {ActivityType::TreasureHunting, "寻宝活动"},
    {ActivityType::NewTreasure, "新宝藏"},
    {ActivityType::CrossRiver, "过河活动"},
    {ActivityType::ActivityBreakIce, "破冰礼包"},
    {ActivityType::ActivityInstance, "大副本"},
    {ActivityType::ActivityTurnTable, "转盘领奖"},
    {ActivityType::ActivityCollect, "收集活动"},
};

// Kinds of which no period is expected to end during the run. The list has to be exact: the test
// fails for a kind in it that has ended, and for one outside it that has not.
inline const std::set<ActivityType> endlessKinds = {ActivityType::StarChest, ActivityType::LevelChect,     ActivityType::LittlePig,
                                                    ActivityType::SignIn,    ActivityType::DailyChallenge, ActivityType::ActivitySurprise};

// Needs at least one element in ascending order. With an even count it takes the upper of the two
// in the middle: {0, 1, 2, 5} gives 2.
inline int Median(const std::vector<int> &sorted) { return sorted[sorted.size() / 2]; }

// The coins that the player should own, counted from the wins and from what the game reports to its analytics.
class Ledger
{
public:
    // Books only what was appended since the last call, so it can run after each day without
    // counting an event twice.
    void ReadEvents(const std::string &path)
    {
        std::ifstream file(path);
        // A file shorter than the offset cannot be the one read before. The rest of that one, now
        // named .old.jsonl, is booked first from the same offset, and then the new file from its
        // start. With read = 900 and a file of 200 bytes, the old file is read from byte 900 and
        // the new one from 0.
        if(std::filesystem::file_size(path) < read) // the game has begun a new file
        {
            ReadEvents(std::filesystem::path(path).replace_extension("old.jsonl"));
            read = 0;
        }
        file.seekg(std::streamoff(read));
        // getline drops the newline, so 1 is added to keep the offset at the start of a line. This
        // needs each line to end with one newline byte. The search for text spares parsing the
        // events that have nothing to do with coins.
        for(std::string line; std::getline(file, line); read += line.size() + 1)
            if(line.find("\"coin_") != line.npos)
                Book(nlohmann::json::parse(line));
    }
    // The reward for a win comes from the number of wins and not from an event. If the game also
    // reported it as coin_get, it would count twice.
    int Coins(int wins) const { return GameConfig::GoldCnt + wins * GameConfig::GoldRewardPerLevel + balance; }

    std::map<std::string, int> income; // by reason

private:
    void Book(const nlohmann::json &event)
    {
        // The text found by ReadEvents may stand anywhere in the line, so the name decides here.
        const bool gained = event["name"] == "coin_get";
        if(!gained && event["name"] != "coin_consume")
            return;
        const int amount = event["properties"]["change_amount"];
        // The sign comes from the name of the event: a coin_get of 300 and a coin_consume of 100
        // leave a balance of 200. Spending does not lower income.
        balance += gained ? amount : -amount;
        if(gained)
            income[event["properties"]["change_reason"]] += amount;
    }

    // Bytes of the current file that are booked, newlines included.
    std::uintmax_t read = 0;
    // Gains less spending, without the first coins and the wins. It may be negative.
    int balance = 0;
};

// A player who comes back day after day, with every activity, against the real server.
struct LongLife : ServerPlayTest
{
    explicit LongLife(const char *services = "ads=yes store=yes", int month = 12, int level = 1)
        : ServerPlayTest({.level = level,
                          .now = Noon(2026, month, 4),
                          .services = services,
                          .withGuides = true,
                          .allPopups = true,
                          .groups = 1 << 5,
                          .allActivities = true})
    {
        // The set keeps a reason once, however often it pays.
        DataManager::Granted.Add(this, [this](RewardType, int, const std::string &reason) { payments.insert(reason); });
        diary.Watch(game.app);
    }
    // Granted belongs to the class and outlives this object, while the listener holds a pointer to
    // it.
    ~LongLife() override { DataManager::Granted.Remove(this); }

    HomePage &Home() { return GameEntry::UIManager().GetUI<class MainMenu_UIView>()->Middle(); }

    // Closes everything on the way home. Returns the windows that opened there by themselves, without chests and their cards.
    std::vector<std::string> ComeHome()
    {
        static constexpr UISortingOrder chests[] = {OpenChestUI_UIView, GetCollectUI_UIView, CardDrewUI_UIView};
        std::vector<std::string> windows;
        std::optional<UISortingOrder> first; // windows that open over it are its own doing, or the player's
        // Runs at each step while the windows are being closed. As long as the window in first
        // shows, nothing else is recorded; once it has gone, the top window over the main menu
        // takes its place and is recorded once. If A opens, B opens over A and closes before it,
        // and C follows, the result is {A, C}.
        game.app.stepped.Add(&windows, [&](float) {
            if(first && Shows(*first))
                return;
            first = Shows(MainMenu_UIView) ? WindowCloser::TopWindow() : std::nullopt;
            // The player opens the instance map with the button of its greeting.
            const bool byButton = first == ActivityInstanceUI_UIView && std::ranges::count(windows, "GuiInstance/ActInsStartWin");
            // A chest or a window opened by button is not recorded, but it has become first all
            // the same, so what opens over it does not count either.
            if(first && !byButton && !std::ranges::count(chests, *first))
                windows.push_back(Shows(*first)->GetRootGcom()->Url());
        });
        for(player.GoHome(IsPlaying); IsPlaying(); player.GoHome(IsPlaying)) // an activity's guide may lead into its first level
            ClearLevel();
        // The listener refers to local variables and must be gone before they are.
        game.app.stepped.Remove(&windows);
        NoteActivities();
        return windows;
    }

    // Compares the end time stored at an earlier visit with the present before it stores the new
    // one. If a period was to end at 1000, the time is 1200 and the next period already runs until
    // 5000, the kind goes into ended and 5000 is stored. In the other order that end would be
    // missed. A stored 0 means no end time, so such a kind ends only when it can no longer open.
    void NoteActivities()
    {
        for(const ActivityBase *activity : ActivityBase::All())
        {
            const ActivityType type = activity->GetActivityType();
            const auto last = endTimes.find(type);
            if(last != endTimes.end() && (!activity->ActivityCanOpen() || (last->second && last->second <= TimeComponent::Ts())))
                ended.insert(type);
            if(!activity->ActivityCanOpen())
                continue;
            const std::int64_t endTime = activity->Face().endTime;
            endTimes[type] = type == ActivityType::ActivityCollect ? Data().Get<ActivityCollect>().ActivityEndTime : endTime;
            diary.Note(std::string(ToName(type)), endlessKinds.contains(type) ? 0 : endTime);
        }
    }

    // Plays one level to a win or a loss and counts the windows that follow, after a loss too.
    // Range excludes its upper end, so luck is 0 to 11: one level in twelve is quit, one is failed
    // and ten are won. A keen player wins without drawing a number.
    void PlayLevel()
    {
        if(Data().PlayerHpData.hp == 0 && !Data().PlayerHpData.IsInfiniteHP())
            Skip(hour);
        player.EnterNextLevel();
        const int luck = isKeen ? 2 : random.Range(0, 12);
        lost += luck < 2;
        if(luck == 0)
            Quit();
        else if(luck == 1)
        {
            GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, true);
            FailLevel();
        }
        else
        {
            isRacing ? Win() : WinAtAHumanPace();
            ReturnHome(LevelSuccessUIWin_UIView);
            ++wins;
            // Has to be read before ComeHome closes the window. The same holds for NoteWhyHome,
            // which asks for reasons that may be gone once the player is home.
            const auto &window = static_cast<gui::Component &>(Part(LevelSuccessUIWin_UIView, "LevelSuccessCom"));
            if(window.FindController("IsMustReturn")->PageName() == "no")
                ++straightOn;
            else
                NoteWhyHome();
        }
        const std::vector<std::string> windows = ComeHome();
        std::printf(" %d", int(windows.size()));
        windowsAfterLevels.push_back(int(windows.size()));
        // Of equally busy returns the first is kept. Its size equals the greatest number in
        // windowsAfterLevels, so the test can name the windows behind that number.
        if(windows.size() > busiestReturn.size())
            busiestReturn = windows;
    }
    // One win can have several reasons, so their sum may exceed the number of wins that led home.
    void NoteWhyHome()
    {
        if(Data().LevelData.disposableLevelrewardID)
            ++reasonsToReturn["the prize of a first win"];
        if(Data().RewardGetData.ReachActivityUnlockLevel())
            ++reasonsToReturn["an activity is unlocked"];
        for(const ActivityBase *activity : ActivityBase::All())
            if(activity->NeedReturnToMainMenu())
                ++reasonsToReturn[std::string(ToName(activity->GetActivityType()))];
    }
    // ClearLevel alone keeps one combo to the end, and would earn three times the stars that the chests are sized for.
    void WinAtAHumanPace()
    {
        Level &level = *Levels().GetLevel();
        Levels().GetGuides().Stop();
        // Seven calls in a row are followed by 0.05 seconds and the eighth by 4.5, a pause long
        // enough to end a combo. The level may end during a call or a pause, so isGameOver is
        // asked after both.
        for(int triples = 1; !level.isGameOver && level.MagnetBlock(false) && !level.isGameOver; ++triples)
            game.Pass(triples % 8 ? 0.05 : 4.5);
        // The loop also stops when MagnetBlock finds nothing more to do. ClearLevel then finishes
        // the level.
        if(!level.isGameOver)
            ClearLevel();
    }
    void Quit()
    {
        Levels().GetGuides().Stop();
        Press(GameStageUI_UIView, "PauseBtn");
        // The second button is pressed only if the pause window still shows a second later, so
        // quitting works with and without a question.
        for(const char *button : {"PauseCom.Btn_Quit", "PauseCom.Btn_QuitConfirm"})
        {
            game.Pass(1);
            if(Shows(PauseUIWin_UIView))
                Press(PauseUIWin_UIView, button);
        }
    }
    // Buys the first item of the shop, which must contain coins. They are compared after ComeHome
    // has closed the windows of the purchase, and those windows are left out of the statistics.
    void BuyInTheShop()
    {
        const int coins = Data().PlayerGameData.GoldCnt;
        Press(MainMenu_UIView, "BottomCom.Btn_Bottom0");
        game.Pass(1);
        auto &shop = static_cast<GuiGameStage::UI_ShopUI &>(*static_cast<gui::List &>(Part(MainMenu_UIView, "MenuList")).RowAt(0));
        hand.Tap(*shop.m_List_ShopItem.RowAt(0));
        game.Pass(3);
        ComeHome();
        EXPECT_GT(Data().PlayerGameData.GoldCnt, coins);
    }

    // Opens an activity by its button and taps what looks inviting: starts rounds, claims rewards and wins the levels that come of it.
    void Visit(ActivityType type)
    {
        // A kind without a button, or whose button has no place to tap, is passed over without a
        // failure.
        const gui::Object *button = Home().buttons.GetButtonByType(type);
        const auto place = button ? PlaceToTap(*button) : std::nullopt;
        if(!place)
            return;
        hand.Tap(*place);
        // At most twelve taps, so a window that never closes cannot hold up the run. A level that
        // has begun is left to ComeHome, which clears it. Without a window the visit is over,
        // unless a change of scene still covers the menu.
        for(int taps = 0; taps < 12; ++taps)
        {
            game.Pass(1.5);
            if(Levels().GetLevel())
                break;
            // The break-ice offer can show during a visit to another kind. What is tapped then is
            // judged and noted under its own type.
            if(const auto window = WindowCloser::TopWindow())
                TapInvitation(*Shows(*window)->GetRootGcom(), Shows(BreakIceUI_UIView) ? ActivityType::ActivityBreakIce : type);
            else if(Shows(MainMenu_UIView) && !Shows(ChangeSceneUI_UIView))
                break;
        }
        ComeHome();
    }
    // Buys from each offer once.
    void TapInvitation(const gui::Object &window, ActivityType type)
    {
        if(Shows(TreasureHuntingUI_UIView) && Dig())
            return;
        std::vector<const char *> words = {"claim", "receive", "collect", "open",     "start", "join",     "play", "free",
                                           "spin",  "main",    "watch",   "btnvideo", "ok",    "continue", "take"};
        // Until the kind has paid, words for buying come before all others. The first test
        // protects HasPaid, which throws for a kind without a line in payReasons.
        if(payReasons.contains(type) && !HasPaid(type))
            words.insert(words.begin(), {"buy", "btn_full", "exchange"});
        // The order of the words is their rank: with a "claim" and a "play" button, "claim" wins.
        // Among several buttons for one word, chance decides, so repeated visits can reach each of
        // them.
        for(const char *word : words)
            if(const auto buttons = FindButtons(window, word); !buttons.empty())
            {
                inviting.insert(type);
                return hand.Tap(*PlaceToTap(*buttons[std::size_t(random.Range(0, int(buttons.size())))]));
            }
        hand.Tap({540, 960});
    }
    // Opens the first cell that is still closed and can be tapped, one for each call. False means
    // that nothing was tapped, and TapInvitation goes on to the buttons.
    bool Dig()
    {
        const auto &dig = Data().Get<ActivityTreasureHunting>();
        for(int cell = 0; dig.CurrentProgress > 0 && cell < int(dig.maps.size()); ++cell)
            if(!dig.GetMapLatticeInfo(cell))
                if(const auto place = PlaceToTap(Part(TreasureHuntingUI_UIView, Format("Com_TreasureHunting.MapCom.lIS.{0}", cell))))
                {
                    hand.Tap(*place);
                    return true;
                }
        return false;
    }
    bool HasPaid(ActivityType type) const
    {
        const std::string &reason = payReasons.at(type);
        // Strings that begin with the reason sort directly from the reason onwards, so if there is
        // one, lower_bound finds it. For "piggy_bank" among {"pay", "piggy_bank_2"} it stops at
        // "piggy_bank_2". Income is compared with the whole reason only, and is as old as the last
        // CheckLedger.
        const auto payment = payments.lower_bound(reason);
        return (payment != payments.end() && payment->starts_with(reason)) || ledger.income.contains(reason);
    }
    // Backs out of the store's own dialog, and accepts the better offer that home then makes.
    void HesitateInTheStore()
    {
        // The event must come before the level, because the offer is awaited on the way home from
        // it. This win bypasses PlayLevel and is missing from wins, but the ledger sees it through
        // levelIndex.
        GameEntry::Event().Fire(PurchaseSurRewardEventArg{.statusCode = 0, .InPurchaseConfigID = 2, .trackEvent = 1});
        player.EnterNextLevel();
        WinAtAHumanPace();
        ReturnHome(ActivitySurpriseUIWin_View);
        game.Pass(1);
        // Read after the level, so that coins added until now do not pass for the purchase.
        const int coins = Data().PlayerGameData.GoldCnt;
        Press(ActivitySurpriseUIWin_View, "mainCom.Buy_Btn");
        game.Pass(3);
        ComeHome();
        EXPECT_GT(Data().PlayerGameData.GoldCnt, coins);
    }

    void JoinAClub()
    {
        TeamManager &team = GameEntry::Team();
        team.RecommendTeam();
        ASSERT_TRUE(WaitFor([&] { return !team.RecommendList.empty(); }));
        // The club with the lowest limit is the likeliest to admit a player of low level. The id
        // is copied, so it stays valid if the list changes while joining.
        const auto club = std::ranges::min_element(team.RecommendList, {}, &TeamInfo::LevelLimit)->TeamId;
        team.JoinTeam(club);
        EXPECT_TRUE(WaitFor([&] { return team.MyTeamInfo.TeamId == club; }));
    }

    void CheckLedger(const std::string &when)
    {
        ledger.ReadEvents(saveFolder / "analytics.jsonl");
        // Coins in CoinGet are won but not yet in GoldCnt. levelIndex - 1 is the number of wins
        // only for a player who began at level 1: level 4 means three wins.
        ASSERT_EQ(Data().PlayerGameData.GoldCnt + Data().RewardGetData.CoinGet, ledger.Coins(Data().LevelData.levelIndex - 1)) << when;
    }

    const Log::Watch log;
    // The first start of a day.
    void BeginDay(double utc)
    {
        RelaunchAt(utc);
        // The diary has to watch again after each relaunch, and before Start, so that it does not
        // miss the greeting.
        diary.Watch(game.app);
        ASSERT_TRUE(game.Start());
        const std::vector<std::string> greetings = ComeHome();
        std::printf("%d: greeted by %s\n", TimeComponent::DateAsInt(TimeComponent::UTCNow()), testing::PrintToString(greetings).c_str());
        windowsAtStarts.push_back(int(greetings.size()));
    }

    // Resets lost for the next day. Pictures are taken on days divisible by 7, the first day
    // included.
    void EndDay(int today)
    {
        std::printf("Day %d: level %d, %d coins, %d levels lost. New: %s\n\n", today, Data().LevelData.levelIndex,
                    Data().PlayerGameData.GoldCnt, std::exchange(lost, 0), diary.TakeNews().c_str());
        std::fflush(stdout);
        if(today % 7 == 0)
            hand.TakePicture(Format("life/home-{0}", today));
        CheckLedger(Format("day {0}", today));
    }

    Diary diary;
    int lost = 0; // levels of today
    // The same seed repeats the same choices as long as the calls come in the same order.
    Random random{std::uint64_t(Setting("SEED", 2))};
    Ledger ledger;
    std::set<std::string> payments;                // the reasons of all rewards
    std::set<ActivityType> inviting;               // the kinds whose windows had a button for TapInvitation
    std::map<ActivityType, std::int64_t> endTimes; // of the latest period of each kind that has opened
    // A kind stays here when its next period opens.
    std::set<ActivityType> ended;
    // One entry for each BeginDay and one for each PlayLevel.
    std::vector<int> windowsAtStarts, windowsAfterLevels;
    std::vector<std::string> busiestReturn; // from a level
    std::map<std::string, int> reasonsToReturn;
    int wins = 0, straightOn = 0; // wins that offered "Next"
    bool isKeen = false;          // plays long and wins every level: the river takes seven wins in a row
    bool isRacing = false;        // plays by touch: the model race counts goods that vanish in the tray
};
