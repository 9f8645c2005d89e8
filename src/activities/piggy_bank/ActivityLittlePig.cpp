#include "activities/piggy_bank/ActivityLittlePig.h"
#include "activities/core/Registry.h"
#include "data/config/ConfigManager.h"
#include "data/player/Countdown.h"
#include "data/player/InPurchaseData.h"
#include "data/player/PlayerGameData.h"
#include "data/player/RewardAdInfo.h"
#include "data/tables/InPurchaseConfig.h"
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "platform/analytics/AnalysisHelper.h"
#include "platform/store/PlayerDataManager.h"
#include <algorithm>

static const RegisterActivity<ActivityLittlePig> activity(LoadOrder::LittlePig);

static DataManager &Data() { return GameEntry::DataManager(); }

// ---- loading ----

void ActivityLittlePig::Load()
{
    if(!ReadJson(PlayerSettingEnum::ActivityLittlePig, *this))
        NeedInit = true;
    CurrentProgress = std::max(CurrentProgress, 0);
    ShowingProgress = std::clamp(ShowingProgress, 0, CurrentProgress);
    SubscribeEvents();
}

void ActivityLittlePig::SubscribeEvents()
{
    GameEntry::Event().Subscribe<LevelCompleteEventArg>(*this, &ActivityLittlePig::AddLittlePigGold);
    GameEntry::Event().Subscribe<ActivityCrossDayEventArg>(*this, &ActivityLittlePig::CheckActivityCrossDay);
}

// The capacity depends on the player's region and purchases, so it is only checked after the login.
void ActivityLittlePig::CheckInfo()
{
    if(NeedInit)
        InitActivity();
    if(!IsConfigured())
        Log::Error("The piggy bank is hidden: it needs LittlePigMax in RewardADConfig and a product of type 2 in InPurchaseConfig");
    else if(CurrentProgress > CurrentMax())
        SetCurrentProgress(CurrentChestID, CurrentMax());
}

void ActivityLittlePig::InitActivity()
{
    CurrentProgress = ShowingProgress = 0;
    HasPopPigUI = HasPopUIReachedBuyable = HasPopPigFullUI = hasShowFullAni = NeedInit = HasWatchedVideos = false;
    SaveToLocal();
}

void ActivityLittlePig::CheckActivityCrossDay()
{
    if(!IsAdPig())
        return;
    if(HasWatchedVideos && CanClaim())
        TakeGold();
    InitActivity();
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

// ---- settings ----

int ActivityLittlePig::CurrentMax() const { return Data().RewardAdConfigData.LittlePigMax(); }
int ActivityLittlePig::EnableShopCnt() const { return Data().RewardAdConfigData.LittlePigEnablePurchaseCnt(); }
int ActivityLittlePig::AddAmountPerGame() const { return Data().RewardAdConfigData.LittlePigAddAmountPerGame(); }
bool ActivityLittlePig::IsAdPig() const { return Data().RewardAdInfo.GetRewardAdControllerData(RewardADType::LittlePig); }
bool ActivityLittlePig::IsConfigured() const { return CurrentMax() > 0 && (IsAdPig() || GetInPurchaseConfig()); }

const InPurchaseConfig *ActivityLittlePig::GetInPurchaseConfig() const
{
    for(const auto &[id, product] : *GameEntry::ConfigManager().inPurchaseConfigDic)
        if(InPurchaseType(product.type) == InPurchaseType::pig)
            return &product;
    return nullptr;
}

// ---- filling ----

// Once the day's videos are watched and the coins taken, the video variant hides until the next day.
bool ActivityLittlePig::ActivityCanShow() const
{
    if(!Activity::ActivityCanShow() || !IsConfigured())
        return false;
    return !IsAdPig() || CanClaim() || Data().RewardAdInfo.RewardAdCanShow(RewardADType::LittlePig);
}

void ActivityLittlePig::AddLittlePigGold()
{
    if(!ActivityCanShow())
        return;
    CurrentProgress = std::min(AddUp(CurrentProgress, AddAmountPerGame()), CurrentMax());
    SaveToLocal();
}

ButtonProgress ActivityLittlePig::TakeButtonProgress()
{
    const int added = CurrentProgress - ShowingProgress;
    if(added != 0)
        SetCurrentProgress(CurrentChestID, CurrentProgress);
    return {.count = std::max(added, 0)};
}

// ---- the window ----

bool ActivityLittlePig::CanPopWindow() const
{
    return ActivityCanShow() && (!HasPopPigUI || (!HasPopUIReachedBuyable && CanClaim()) || (!HasPopPigFullUI && IsFull()));
}

void ActivityLittlePig::SetPigHasShow()
{
    HasPopPigUI = true;
    HasPopUIReachedBuyable |= CanClaim();
    HasPopPigFullUI |= IsFull();
    SaveToLocal();
}

void ActivityLittlePig::SetHasShowPigFullAni(bool shown)
{
    hasShowFullAni = shown;
    SaveToLocal();
}

// ---- emptying ----

// The number of watched videos restarts at local midnight, perhaps before the coins are taken.
int ActivityLittlePig::VideosLeft() const
{
    return HasWatchedVideos ? 0 : Data().RewardAdConfigData.FreeLeftCount(RewardADType::LittlePig);
}

void ActivityLittlePig::OnVideoWatched()
{
    Data().RewardAdInfo.WatchRewardAd(RewardADType::LittlePig);
    HasWatchedVideos = VideosLeft() == 0;
    SaveToLocal();
    RefreshRewardAdCount();
}

void ActivityLittlePig::RefreshRewardAdCount() const { GameEntry::Event().Fire(LittlePigRewardAdSuccessEventArg{}); }

// The balance and the record change in the same frame, so they are saved together. The animation comes last.
void ActivityLittlePig::TakeGold()
{
    const int coins = CurrentProgress;
    InitActivity();
    HasPopPigUI = true; // the empty piggy bank does not introduce itself again
    SaveToLocal();

    // Reported before the coins, with the balance that includes them.
    AnalysisHelper::TraceEventWithData("piggy_bank", {{"piggy_amount", coins},
                                                      {"if_first", Data().InPurchaseData.InPurchaseCnt == 1},
                                                      {"coins_amount", Data().PlayerGameData.GoldCnt + coins}});
    Data().AddProp({{RewardType::GoldCnt, coins}}, "piggy_bank");
    GameEntry::PlayerDataManager().inAppPurchaseInfo.LittlePigBuyOver.Fire(coins);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg{});
}

std::optional<InPurchaseType> ActivityLittlePig::GetPurchaseType() const { return InPurchaseType::pig; }

// A payment can arrive after the piggy bank was reset, for example on a new installation. It was made for at least the threshold.
int ActivityLittlePig::PiggyBankCoins() const { return std::max(CurrentProgress, EnableShopCnt()); }

bool ActivityLittlePig::OnPurchased(const InPurchaseConfig &)
{
    CurrentProgress = PiggyBankCoins();
    TakeGold();
    return true;
}

std::optional<LevelOffer> ActivityLittlePig::GetLevelOffer() const
{
    if(!OnGameFailed() || !CanInPurchase())
        return {};
    const InPurchaseConfig &product = *GetInPurchaseConfig();
    return LevelOffer{.kind = FailedBoxType::Pig,
                      .title = GameEntry::LanguageData().GetLocalization("存钱罐标题"),
                      .purchaseId = product.id,
                      .discount = product.discount,
                      .coins = CurrentProgress};
}
