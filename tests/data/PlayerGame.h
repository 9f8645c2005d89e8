#pragma once
#include "data/ActivityAnswers.h"
#include "data/AdData.h"
#include "data/AnalysisData.h"
#include "data/ClassifyData.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/GameConfigData.h"
#include "data/InPurchaseData.h"
#include "data/LevelData.h"
#include "data/NoticeNRewardData.h"
#include "data/PlayerGameData.h"
#include "data/PlayerHpData.h"
#include "data/RegionData.h"
#include "data/RewardAdInfo.h"
#include "data/RewardGetData.h"
#include "data/TableVariants.h"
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

    ConfigManager config;
    UserInfo user{device};
    NetManager net{user, "", nullptr};
    DataManager data;
    PlayerGameData &wallet = data.PlayerGameData;
    PlayerHpData &lives = data.PlayerHpData;
    LevelData &level = data.LevelData;
};
