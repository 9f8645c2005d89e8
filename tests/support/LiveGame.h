#pragma once
#include "activities/core/Activities.h"
#include "data/config/FestivalManager.h"
#include "frame/AssetBundleManager.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "tests/data/PlayerGame.h"
#include "tests/support/BasicActivities.h"
#include "tests/support/TemporaryFolder.h"

// A player's data with its activities, on a day of the real calendar.
struct LiveGame
{
    static constexpr double newYear = 1'767'225'600; // 2026, UTC

    struct Start
    {
        std::string file{};
        double day = 10; // of 2026, at noon
        int level = 1;
        std::string country = "US";
        std::set<ActivityType> activities{}; // besides BasicActivities
    };
    explicit LiveGame(const Start &start, const std::function<void(PlayerGame &)> &prepare = nullptr)
        : game(start.file, [&](PlayerGame &fresh) {
              fresh.device.utc = newYear + start.day * 86400 - 43200;
              fresh.device.sinceBoot = start.day * 86400; // the device was never switched off
              fresh.preferences.SetText("RegionData", Format(R"({"CurRegionCode":"{0}"})", start.country));
              if(!fresh.preferences.Has("LevelData"))
                  fresh.preferences.SetText("LevelData", Format(R"({"levelIndex":{0}})", start.level));
              festivals.InitFestivalManager();
              Activities::AddTo(fresh.data, ActivityFilter(start.activities));
              if(prepare)
                  prepare(fresh);
          })
    {
    }

    void Win(int stars, int gold = 0)
    {
        GameWinData win;
        win.starCount = stars;
        win.goldCollect = gold;
        game.Win(win);
    }
    void GoTo(double day) // moves the clock while the device stays on and the game is open
    {
        game.device.Pass(newYear + day * 86400 - 43200 - game.device.utc);
        game.Pass(1.1);
    }

    AssetBundleManager bundles{CONTENT_DIR, Worker::Mode::Immediate};
    LanguageDataComponent language{[](const std::string &key, Language) { return &key; }}; // every text is its own key
    FestivalManager festivals;
    PlayerGame game;
};
