/*
 * Starts a player's whole game for a test and offers shortcuts for common moves. The constructor
 * builds the members, lets the caller prepare storage, device or tables, then starts the clock,
 * loads the data and runs a frame. Win, Lose and Sleep fire events and end with a frame, so their
 * effects can be checked on return.
 */
#pragma once
#include "data/config/ConfigManager.h"
#include "data/player/AdData.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/NoticeNRewardData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RegionData.h"
#include "data/player/RewardAdInfo.h"
#include "data/player/RewardGetData.h"
#include "data/player/TableVariants.h"
#include "frame/GameEvents.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "tests/frame/SmallGame.h"

// A game with a player in it, without activities, server or picture.
struct PlayerGame : SmallGame
{
    explicit PlayerGame(const std::string &file = "", const std::function<void(PlayerGame &)> &prepare = nullptr,
                        const std::string &content = CONTENT_DIR)
        : SmallGame(file), config(content)
    {
        // Runs before InitDataManager, so records put into the preferences here are the ones it
        // loads.
        if(prepare)
            prepare(*this);
        clock.StartTime();
        data.InitDataManager();
        Frame();
    }

    void Win(GameWinData win = {}) // a main level, from its start
    {
        events.Fire(LevelStartEventArg{.CostHp = true});
        Frame();
        events.Fire(LevelCompleteEventArg{win});
        Frame();
    }
    void Lose()
    {
        events.Fire(LevelStartEventArg{.CostHp = true});
        Frame();
        events.Fire(LevelGiveUpEventArg{});
        Frame();
    }
    void Sleep(double seconds) // the device is on, the game in the background
    {
        device.Pass(seconds);
        events.Fire(ReFocusEventArg{});
        Frame();
    }

    // The order matters: net takes user, and the references at the end are bound to parts of data,
    // so each must follow what it uses.
    ConfigManager config;
    UserInfo user{device};
    NetManager net{user, "", nullptr};
    DataManager data;
    PlayerGameData &wallet = data.PlayerGameData;
    PlayerHpData &lives = data.PlayerHpData;
    LevelData &level = data.LevelData;
};
