/*
 * Registers, for each value worth backing up, a pair of functions: one reads it for the server,
 * the other writes a restored value into its record. It also reacts to login and to a known
 * campaign by updating the test groups and the tables that depend on them. Analytics gets one
 * function that collects the common properties from the records. The functions look values up when
 * called, so they see current data, and they need this object to be alive.
 */
#include "data/config/ConfigManager.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/InPurchaseData.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/PlayerHpData.h"
#include "data/player/RegionData.h"
#include "data/player/RewardGetData.h"
#include "data/player/TableVariants.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/analytics/AnalysisHelper.h"

// Connects the records to the server's backup and to the common properties of analytics events.

void DataManager::ShareWithServer()
{
    UserInfo &user = GameEntry::NetManager().User();
    AsyncPlayerData &saved = user.Saved;
    // Registers one number of the wallet. The inner functions outlive this call and therefore copy
    // the member pointer instead of referring to it.
    const auto wallet = [&](const char *name, auto member) {
        saved.Add(
            name, [=, this] { return PlayerGameData.*member; },
            [=, this](auto value) {
                // A restored value may be out of range, so it is clamped before it is saved.
                PlayerGameData.*member = value;
                PlayerGameData.ClampValues();
                PlayerGameData.SaveToLocal();
            });
    };
    using Wallet = ::PlayerGameData;
    wallet("Coins", &Wallet::GoldCnt);
    // Restored through the setter instead of the bare member, so that it takes the same path as a
    // grant from a reward.
    saved.Add(
        "NoAd", [this] { return PlayerGameData.NoAd; }, [this](bool owned) { PlayerGameData.SetNoAd(owned); });
    saved.Add(
        "DailyNoAd", [this] { return PlayerGameData.DailyNoAd; }, [this](bool owned) { PlayerGameData.SetDailyNoAd(owned); });
    wallet("AutoClearCnt", &Wallet::AutoClearCnt);
    wallet("ClockCnt", &Wallet::ClockCnt);
    wallet("RevertCnt", &Wallet::RevertCnt);
    wallet("RefreshCnt", &Wallet::RefreshCnt);
    wallet("TipCnt", &Wallet::TipCnt);
    wallet("StopTimeCnt", &Wallet::StopTimeCnt);
    wallet("AddOneTileCnt", &Wallet::AddOneTileCnt);
    wallet("PreAddOneTileCnt", &Wallet::PreAddOneTileCnt);

    // These records travel as a whole, as one text. Capturing `one` by reference is valid because
    // it refers to the record itself, not to something local.
    const auto record = [&](const char *name, auto &one) {
        saved.Add(
            name, [&one] { return one.DataToString(); }, [&one](const std::string &text) { one.SyncToLocal(text); });
    };
    record("PlayerHpData", PlayerHpData);
    record("RegionData", RegionData);
    record("RewardGetData", RewardGetData);
    record("AnalysisData", AnalysisData);
    saved.SetLevel([this] { return LevelData.levelIndex; }, [this](int level) { LevelData.SetLevelIndex(level); });

    user.LoggedIn.Add(this, [this, &user] {
        // A CreateTime of 0 means that none is known and must not replace the stored one.
        // Comparing first avoids a save at each login.
        if(user.CreateTime && user.CreateTime != AnalysisData.CreateTime)
        {
            AnalysisData.CreateTime = user.CreateTime;
            AnalysisData.SaveToLocal();
        }
        // The login state and the server's group are set first, so that the log and the choice of
        // tables below work with the new groups.
        ClassifyData.SetLogin(true);
        ClassifyData.SetN1(user.N1);
        ClassifyData.LogClassifyDataInfo();
        TableVariants.HandleLevelType();
        GameEntry::ConfigManager().ReplaceRewardAdConfigInfo();
    });
    user.CampaignKnown.Add(this, [this](const std::string &campaign) {
        // Stored before the checks, so that they run with the new campaign already in the record.
        AnalysisData.Campaign = campaign;
        AnalysisData.SaveToLocal();
        TableVariants.CheckCampaignExisted();
        ClassifyData.CheckAdControllerId(campaign);
    });
}

void DataManager::ShareWithAnalytics()
{
    // Evaluated on each call, not now, so an event carries the amounts of its own moment. The
    // destructor removes it.
    AnalysisHelper::CommonProperties = [this] {
        AnalysisProperties properties{
            {"level_id", LevelData.levelIndex},
            {"coins_amount", PlayerGameData.GoldCnt},
            {"heart", PlayerHpData.hp},
            {"prop0", PlayerGameData.TipCnt},
            {"prop1", PlayerGameData.RevertCnt},
            {"prop2", PlayerGameData.RefreshCnt},
            {"prop3", PlayerGameData.AutoClearCnt},
            {"prop4", PlayerGameData.AddOneTileCnt},
            {"prop5", PlayerGameData.PreAddOneTileCnt},
            {"total_amount", InPurchaseData.InPurchaseMoneyCnt},
            {"level_excel", TableVariants.LevelType},
            {"reward_excel", TableVariants.RewardType},
            {"config_excel", TableVariants.ConfigType},
            {"inpur_excel", TableVariants.InpurType},
            {"level_adapt_excel", TableVariants.AdaptDiffType},
            {"ad_excel", ClassifyData.IsN(18) ? 2 : 1},
            {"level_diff", ClassifyData.LevelDifficulty},
            {"campaign_server", AnalysisData.Campaign},
        };
        // Adds N1 to N31. Group 2 has its own rule; N18, for example, is IsN(18), the same test
        // that makes ad_excel 2 instead of 1.
        for(int group = 1; group <= 31; ++group)
            properties.emplace("N" + std::to_string(group), group == 2 ? ClassifyData.IsPropBuyVariation() : ClassifyData.IsN(group));
        return properties;
    };
}
