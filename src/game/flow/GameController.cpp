#include "game/flow/GameController.h"
#include "activities/collection/CollectionData.h"
#include "activities/core/Roles.h"
#include "data/config/ConfigManager.h"
#include "data/config/GameConfigData.h"
#include "data/levels/MapData.h"
#include "data/player/AnalysisData.h"
#include "data/player/ClassifyData.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "data/player/PlayerGameData.h"
#include "data/tables/GoodModelInfo.h"
#include "engine/app/App.h"
#include "engine/app/Window.h"
#include "engine/base/Log.h"
#include "frame/AssetBundleManager.h"
#include "frame/EffectConfig.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"
#include "game/flow/GoodModels.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "platform/ads/AdManager.h"
#include "platform/device/PlatformUtilityManager.h"

// Connects the level's rules with its display: each decision is passed to the scene first, then to the sounds and the HUD.
class GameController::Picture final : public LevelScene
{
public:
    explicit Picture(GameController &game) : LevelScene(GameEntry::GoodModels().Get()), game(game)
    {
        tray.merging.Set([] { PlatformUtilityManager::Vibrator(); });
        tray.eliminated.Set([&game](Vec2 pixel, int kind) {
            GameEntry::SoundComponent().PlaySound(SoundType::eliminate);
            game.guides.OnGoodEliminate();
            game.hud->PlayEliminateAnimation(pixel);
            game.GetComboAndStar(pixel);
            game.targets.OnEliminate(kind, pixel);
        });
        collected.Set([&game](Vec2 pixel) {
            game.hud->PlayEliminateAnimation(pixel);
            game.GetComboAndStar(pixel);
        });
        returned.Set([&game](Vec2 pixel) { game.hud->PlayRevertAnimation(pixel); });
        sounded.Set([](SoundType sound) { GameEntry::SoundComponent().PlaySound(sound); });
    }

private:
    void OnBlockClick() override { PlatformUtilityManager::Vibrator(); }
    void OnTriple(const Tray::Triple &triple) override
    {
        ActivityBase::Ask<ModeRaceRole>().AddModeRaceProgress(game.level->board.modeNames[triple[0]->blockId]);
    }
    void OnProgress(int left) override { game.hud->RefreshProgressBar(left); }
    void OnPropsChanged() override { game.hud->RefreshProp(); }
    void OnTargetsChanged() override
    {
        Log::Warning("!!!!!!!!"); // a magnet has reduced a collect target
        game.targets.OnTargetsChanged();
    }
    void OnCover(Block &block, Cover cover, int left) override
    {
        LevelScene::OnCover(block, cover, left);
        if(cover != Cover::Bomb)
            game.hud->PlayGoldAnimation(ScreenPlace(block), 0, cover == Cover::Ice);
    }
    void OnGoldCollected(Block &block, int count) override
    {
        LevelScene::OnGoldCollected(block, count);
        game.hud->PlayGoldAnimation(ScreenPlace(block), count, false);
    }
    void OnBombExplode(Block &block) override
    {
        LevelScene::OnBombExplode(block);
        game.hud->PlayBombExplode(ScreenPlace(block));
    }
    void OnSpecialTake(Block &block) override
    {
        const Vec2 pixel = ScreenPlace(block);
        LevelScene::OnSpecialTake(block);
        const bool isMagnet = block.blockType == BlockType::magnetBlock;
        GameEntry::SoundComponent().PlaySound(isMagnet ? SoundType::magnet : SoundType::clock);
        game.routines.Run(isMagnet ? Pull() : game.PlayGainTimeAnimation(pixel));
    }
    Task<> Pull() // after the take is complete
    {
        co_await NextFrame();
        game.level->AutoMagnetBlock();
    }

    GameController &game;
};

GameController::GameController(App &app)
    : random(std::uint64_t(app.clock.Utc() * 1000)), app(app), noHud(std::make_unique<Hud>()), hud(noHud.get())
{
    PreferenceData::store = &app.preferences;
    app.input.Add(this, [this](const InputEvent &event) { TakeInput(event); });
    app.stepped.Add(this, [this](float seconds) { Step(seconds); });
    app.drawScene.Add(this, [this] { Draw(); });
    GameEntry::Event().Subscribe<ChangeSceneEndEventArg>(*this, &GameController::OnStartAnimationComplete);
}

GameController::~GameController()
{
    PreferenceData::store = nullptr;
    app.input.Remove(this);
    app.stepped.Remove(this);
    app.drawScene.Remove(this);
}

void GameController::SetHud(Hud *shown) { hud = shown ? shown : noHud.get(); }

// ---- building a level ----

bool GameController::UseDynamicDifficulty() const
{
    return gameMode == GameMode::normal && GameEntry::DataManager().ClassifyData.IsNewDynamicDifficulty() &&
           levelInfo.DynamicDifficult != -1;
}

DealingRules GameController::MakeRules(const LevelEntry &wanted)
{
    const ConfigManager &config = GameEntry::ConfigManager();
    const DataManager &data = GameEntry::DataManager();
    const int playerLevel = data.LevelData.levelIndex;
    DealingRules rules;
    for(const auto &[id, model] : *config.goodModelInfoDic)
        if(GameEntry::GoodModels().FindGood(id))
            rules.models.push_back(&model);
        else
            Log::Warning("{0} is not dealt, because it has no model", model.modeName);
    rules.unlocked = data.Get<CollectionData>().GetUnlockModelIds();
    rules.allModels = gameMode == GameMode::dungeon || gameMode == GameMode::instance;
    rules.shuffleSeries = gameMode != GameMode::normal;
    if(const std::optional<RaceSeries> race = ActivityBase::Ask<ModeRaceRole>().GetRaceSeries(); race && gameMode == GameMode::normal)
    {
        rules.raceSeries = race->series;
        rules.raceSeriesFirst = random.Chance(race->probability);
    }
    rules.isFirstLevel = playerLevel == 1 && gameMode == GameMode::normal;
    if(UseDynamicDifficulty() && !rules.SetDifficulty(config, levelInfo.DynamicDifficult))
        Log::Error("动态难度设置出错，改用旧的关卡生成逻辑");
    rules.magnets = wanted.magnetPropState > 0 ? 3 : 0;
    // On these levels a guide points at a magnet, so all of them are placed where the player can see them.
    if(playerLevel == data.GameConfigData.AutoMagnetLevel || playerLevel == data.GameConfigData.AutoAddTimeLevel)
    {
        rules.magnetRowsFrom = 8;
        rules.magnetRowsTo = 40;
    }
    return rules;
}

void GameController::InitGame(int index, GameMode mode, const LevelEntry &wanted)
{
    levelIndex = index;
    gameMode = mode;

    if(!picture)
        picture = std::make_unique<Picture>(*this);
    const int dynamicDifficult = levelInfo.DynamicDifficult;
    MapData_Json::UseLogicMapData(GameEntry::ConfigManager().files, levelInfo.mapDataIndex, [&, this](MapData map) {
        levelInfo.DynamicDifficult = dynamicDifficult;
        BuildLevel(std::move(map), wanted);
    });
    FitPicture();
    picture->Show(*level, levelInfo, {mode, wanted.GetLookType(), wanted.difficulty, LockBoardAd::IsOffered(mode)});
    level->LoadBelt();
    clock.Start(levelInfo.gameTime);
    combo = {};
    allGoods = level->GetCurrentAllBlockNum();
    if(index == 1 && mode == GameMode::normal)
        GameEntry::PlayerSettingComponent().SaveSetting(PlayerSettingEnum::isNewPlayerFreeRevived, false); // the first revive is free
    levelFailedCount = 0;
    counts = {};
    waitsForCurtain = true;
}

void GameController::BuildLevel(MapData map, const LevelEntry &wanted)
{
    DataManager &data = GameEntry::DataManager();
    try
    {
        data.LevelData.ModDynamicDifficultyLevel(map, levelInfo);
    }
    catch(...) // use the difficulty of the level's row
    {
        Log::Exception("dynamic difficulty", std::current_exception());
    }
    const ClassifyData &groups = data.ClassifyData;
    level = std::make_unique<Level>(std::move(map), levelInfo, MakeRules(wanted),
                                    LevelGroups{groups.IsN(28), groups.IsN(29), groups.IsN(30)}, random, *picture);
    if(level->regionLog.empty())
        levelInfo.DynamicDifficult = -1;
    else
        data.LevelData.levelAdapterDebugInfo += Format("\n新的动态难度等级: {0}\n{1}", levelInfo.DynamicDifficult, level->regionLog);
}

void GameController::OnStartAnimationComplete()
{
    if(waitsForCurtain && level)
        routines.Run(PlayOpeningAnimation());
    waitsForCurtain = false;
}

Task<> GameController::PlayOpeningAnimation()
{
    if(const float seconds = picture->PlayOpeningAnimation(); seconds > 0)
        co_await Seconds(seconds);
    ShowUI();
}

void GameController::ShowUI()
{
    const Hud::Look look = {.level = levelIndex,
                            .levelHard = levelInfo.levelHard,
                            .goods = allGoods,
                            .time = levelInfo.gameTime,
                            .gold = levelInfo.goldGoodNum,
                            .mode = gameMode,
                            .month = currentDateTime.month,
                            .day = currentDateTime.day,
                            .lookType = entry.GetLookType(),
                            .difficulty = entry.difficulty,
                            .isDropBoardMode = level->IsDropBoardMode(),
                            .isBottomLockMode = level->IsBottomLockMode()};
    GameEntry::UIManager().OpenUI(UISortingOrder::GameStageUI_UIView, look); // the screen calls SetHud
    targets.Start();
    hud->TweenStartUIPos([self = Weak<GameController>(this)] {
        if(self && self->level)
            self->routines.Run(self->PlayWinStreakAnimation());
    });
}

Task<> GameController::PlayWinStreakAnimation()
{
    if(entry.winStreakCount > 0)
        hud->PlayWinStreakAnimation(entry.winStreakCount);
    while(hud->IsWinStreakAnimationPlay())
        co_await NextFrame();
    OnGameStart();
}

void GameController::OnGameStart()
{
    if(isGivenUp) // while the counters were sliding in
        return;
    running = true;
    GameEntry::SoundComponent().PlayGameMusic(IsDailyMode(), GameEntry::DataManager().LevelData.totalGameCnt);
    PlayStartAutoMagnetAnimation();
    if(entry.expandEliminateBarPropState > 0)
        routines.Run(PlayStartAddOneZoneAnimation());
    hud->RefreshProp();
    if(HasBanner())
        AdManager::ShowBannerAd("GameStart");
    guides.OnGameStart();
    if(entry.tested)
        entry.tested(true);
}

void GameController::PlayStartAutoMagnetAnimation()
{
    if(entry.winStreakCount < 1)
        return;
    GameEntry::SoundComponent().PlaySound(SoundType::magnet);
    level->AutoMagnetBlock(entry.winStreakCount);
}

// The eighth slot opens when the booster's token arrives.
Task<> GameController::PlayStartAddOneZoneAnimation()
{
    isPropAnimation = true;
    hud->PlayStartAddOneZoneAnimation(PlaceOfSlot(6));
    co_await Seconds(Hud::tokenFlightTime);
    AddOneZone(true);
    isPropAnimation = false;
}

void GameController::SkipGameLevel()
{
    if(level && running && GameEntry::DataManager().GameConfigData.ClientTestMode())
        level->Skip();
}

void GameController::StopGame()
{
    GiveUp();
    if(const auto tested = std::exchange(entry.tested, {}))
        tested(false);
    routines.Cancel();
    TweenTextValueCoroutine.Cancel();
    targets.Stop();
    lockBoardAd.Stop();
    for(const UISortingOrder window : {UISortingOrder::PauseUIWin_UIView, UISortingOrder::LevelFailedUIWin_UIView})
        GameEntry::UIManager().CloseUI(window); // their buttons continue the level
    running = waitsForCurtain = isGameFailFire = isGivenUp = isLeaving = isPropAnimation = false;
    pauses = 0;
    targetBlock = nullptr;
    if(picture)
        picture->Clear();
    level.reset();
}

bool GameController::HasBanner()
{
    const DataManager &data = GameEntry::DataManager();
    return data.GameConfigData.BannerSwitch() && !data.PlayerGameData.NoAd;
}

// ---- touch input ----

bool GameController::IsUIPauseEx() const
{
    const UIManager &ui = GameEntry::UIManager();
    return ui.GetShowingUI(UISortingOrder::PurchasePropUIWin_UIView) || ui.GetShowingUI(UISortingOrder::ShopUI_UIView);
}

bool GameController::IsUIPause() const { return pauses > 0 || AdManager::IsShowing() || IsUIPauseEx(); }

bool GameController::isAnimation() const { return isPropAnimation || (picture && picture->IsAnimation()); }
bool GameController::CanPropClick() const { return running && level && !level->isGameOver && !isAnimation() && !IsUIPause(); }

bool GameController::IsUnderFinger() const
{
    const Vec2 carried = picture->ScreenPlace(*targetBlock) - pressedPlace;
    return picture->IsMouseSuspensionBlock(*targetBlock, finger + carried);
}

void GameController::PutDown()
{
    if(targetBlock)
        picture->TweenGoodPosition(*targetBlock, false);
    targetBlock = nullptr;
}

static void LogPlace(const Block &block, const Board &board)
{
    const int layer = board.GetBlockLevelIndex(block);
    if(layer < 0)
        return;
    const Goods &goods = board.blocks[std::size_t(layer)];
    Log::Debug("Block坐标({0},{1}),位置坐标({2},{3}),宽度({4})", layer, std::ranges::find(goods, &block) - goods.begin(), block.ract.x,
               block.ract.y, block.ract.width);
}

// Pressing lifts a good and releasing takes it. Moving the finger away cancels the tap.
void GameController::TakeInput(const InputEvent &event)
{
    using Kind = InputEvent::Kind;
    if(!CanPropClick())
        return PutDown(); // the time may have run out during the touch
    const Vec2 pixel = {event.position.x, app.window.Height() - event.position.y};
    if(event.kind <= Kind::TouchEnd)
        finger = pixel;
    if(event.kind == Kind::TouchBegin)
    {
        PutDown();
        Block *const block = picture->GoodAt(pixel);
        if(block)
            LogPlace(*block, level->board);
        if(block && level->CanLift(*block) && guides.Allows(*block))
        {
            targetBlock = block;
            pressedPlace = picture->ScreenPlace(*block);
            picture->TweenGoodPosition(*block, true);
        }
        else if(ShelfLine *locked = picture->LockLabelAt(pixel); locked && !guides.HoldsClock())
            lockBoardAd.AdBreakBoardLock(*locked, *PlaceOfADIcon(*locked));
        else if(block && !level->CanLift(*block))
            picture->Wobble(*block);
    }
    else if(event.kind == Kind::KeyDown && GameEntry::DataManager().GameConfigData.ClientTestMode())
        TakeDeveloperKey(event.key);
    else if(event.kind == Kind::TouchCancel)
        PutDown();
    else if(targetBlock && (event.kind == Kind::TouchMove || event.kind == Kind::TouchEnd))
    {
        if(!IsUnderFinger())
            PutDown();
        else if(event.kind == Kind::TouchEnd)
        {
            Block &block = *std::exchange(targetBlock, nullptr);
            if(!level->IsBlockCanClick(block) || !guides.Allows(block))
                return picture->TweenGoodPosition(block, false);
            level->BlockClick(block);
            GameEntry::SoundComponent().PlaySound(SoundType::click_goods);
            guides.OnTake(block);
        }
    }
}

void GameController::TakeDeveloperKey(int key)
{
    if(key == 'c')
        hud->EditorUseTipProp();
    else if(key == 'r')
        level->RemapBlock(); // free of charge
    else if(key == 'l')
        picture->LockAllBlock(false);
}

// ---- props ----

bool GameController::UseProp(PropType prop)
{
    if(!CanPropClick() || !guides.Allows(prop))
        return false;
    const bool used = TryProp(prop);
    guides.OnPropUsed(prop); // also if the prop had no effect, so that the guide does not wait for it
    return used;
}

bool GameController::TryProp(PropType prop)
{
    PutDown();
    SoundComponent &sound = GameEntry::SoundComponent();
    AnalysisData &totals = GameEntry::DataManager().AnalysisData;
    switch(prop)
    {
    case PropType::Tip:
        if(!level->MagnetBlock(IsDailyMode()))
            return false;
        ++counts.useHintCount;
        totals.SaveTotalHint();
        break;
    case PropType::Revert:
        if(!level->IsRevertUsable() || !level->RevertBlock())
            return false;
        sound.PlaySound(SoundType::revoke);
        CountUndo();
        break;
    case PropType::Refresh:
        if(!level->CanRefreshPropUse())
            return false;
        level->RemapBlock();
        sound.PlaySound(SoundType::random);
        ++counts.useMessCount;
        totals.SaveTotalMess();
        break;
    case PropType::StopTime:
        if(clock.IsFrozen() || !clock.IsTimed())
            return false;
        FreezeStopWatch();
        break;
    case PropType::AddOneTile:
        return AddOneZone(false);
    default:
        return false;
    }
    return true;
}

void GameController::FreezeStopWatch()
{
    clock.PauseStopWatch(15);
    GameEntry::SoundComponent().PlaySound(SoundType::freeze);
    ++counts.useFrozenCount;
    GameEntry::DataManager().AnalysisData.SaveTotalFrozen();
}

bool GameController::AddOneZone(bool isBooster)
{
    if(!level->AddOneZone())
        return false;
    AnalysisData &totals = GameEntry::DataManager().AnalysisData;
    isBooster ? totals.SaveTotalOnemore() : totals.SaveTotalOnemore1();
    return true;
}

void GameController::CountUndo()
{
    ++counts.useWithdrawCount;
    GameEntry::DataManager().AnalysisData.SaveTotalWithdraw();
}

void GameController::RemapNormalBlockCircle()
{
    if(CanPropClick() && level->CanRefreshPropUse())
        routines.Run(ShuffleThroughRings());
}

Task<> GameController::ShuffleThroughRings()
{
    PutDown();
    Goods goods;
    for(const Goods &layer : level->board.blocks)
        goods.insert(goods.end(), layer.begin(), layer.end());
    for(const Goods &box : level->board.boxBlocks)
        goods.insert(goods.end(), box.begin(), box.end());
    random.Shuffle(goods);
    isPropAnimation = true;
    co_await Seconds(picture->GatherInRings(goods));
    isPropAnimation = false;
    level->RemapBlock();
}

// ---- time ----

// The timer is paused while the stopwatch flies to it and the text counts up.
Task<> GameController::PlayGainTimeAnimation(Vec2 pixel)
{
    constexpr float bonus = 10, flightTime = 0.45f, countTime = 0.5f;
    clock.PauseGameCanPlay(flightTime, false);
    hud->PlayRevertAnimation(pixel);
    AddGameTime(bonus);
    if(!clock.IsTimed())
        co_return;
    hud->PlayAddTimeAnimation(pixel, flightTime);
    const float after = clock.Left(), before = after - bonus;
    TweenTextValueCoroutine = TweenTextValue(flightTime + countTime, 1, before, before);
    co_await Seconds(flightTime);
    clock.PauseGameCanPlay(countTime, true);
    TweenTextValueCoroutine = TweenTextValue(countTime, 10, before, after);
    co_await Seconds(countTime);
    hud->PlayTimeAddAnimation(int(bonus));
}

void GameController::AddGameTime(float addTime)
{
    stopWatchTime += addTime;
    clock.AddTime(addTime);
}

// Moves the timer's text from one value to another in `count` steps.
Task<> GameController::TweenTextValue(float time, int count, float startTime, float endTime)
{
    for(int step = 1; step <= count; ++step)
    {
        hud->RefreshTimeCom(std::lerp(startTime, endTime, float(step) / float(count)));
        co_await Seconds(time / float(count));
    }
}

void GameController::StopPauseGame()
{
    pauses = std::max(0, pauses - 1);
    hud->RefreshProp(); // the number of coins may have changed
}

// The frost effect follows the clock: it pauses with it, disappears when the level is over, and resumes if the level continues.
void GameController::UpdateFrost()
{
    if(level->isGameOver)
        hud->StopFrostAnimation();
    else if(clock.IsFrozen() && !hud->IsGameFrozenPlaying())
        hud->PlayFrostAnimation(clock.FrozenLeft());
    else if(!clock.IsFrozen() && hud->IsGameFrozenPlaying())
    {
        hud->StopFrostAnimation();
        if(stopWatchTime < 10) // the timer swings for ten seconds, less the bonus seconds
            hud->PlayStopWatchAnimation(10 - stopWatchTime);
    }
    hud->SetFrostPaused(IsUIPause());
}

// ---- every frame ----

void GameController::Step(float seconds)
{
    if(!level)
        return;
    picture->Step(seconds);
    if(!running)
        return;
    if(level->isGameOver)
        guides.Stop();
    guides.Step();
    clock.isStopCountTime = guides.HoldsClock();
    if(guides.HurriesBelt() && !IsUIPause())
        clock.gameRunTimeWithForzen += seconds;
    if(clock.Step(seconds, level->isGameOver, IsUIPause()))
        level->Fail(FailedType::out_of_time);
    UpdateFrost();
    level->RunBelt(clock.gameRunTimeWithForzen);
    if(targetBlock && !IsUnderFinger()) // a magnet or a shuffle has taken it away
        PutDown();
    if(clock.IsTimed() && TweenTextValueCoroutine.Done())
        hud->RefreshTimeCom(std::max(0.f, clock.Left()));
    if(combo.Step(clock.gameRunTimeWithForzen))
        hud->HideCombo();
    else if(combo.comboCount)
        hud->ShowCombo(combo.Window(), combo.Left(clock.gameRunTimeWithForzen));

    if(level->isGameOver && !isGameFailFire && picture->Settled() && targets.Settled())
    {
        isGameFailFire = true;
        routines.Run(CheckGameOver());
    }
}

void GameController::FitPicture()
{
    const float counters = level->conveyorTargets.Empty() ? Hud::countersHeight : Hud::targetsHeight;
    const Vec2 pixels = {float(app.window.Width()), float(app.window.Height())};
    picture->InitCamera(pixels, HasBanner(), (GameEntry::UIManager().adapterOffsetY + counters) * app.stage.PixelsPerUnit());
    if(level->belt)
        level->belt->lead = Belt::LeadOn(pixels.x / pixels.y);
}

void GameController::Draw()
{
    if(!app.dry && GameEntry::UIManager().GetShowingUI(UISortingOrder::LoadingUI_UIView) && GameEntry::Resource().IsInited())
        GameEntry::GoodModels().Preload();
    if(!level)
        return;
    if(picture->Camera().screen != Vec2{float(app.window.Width()), float(app.window.Height())})
        FitPicture();
    picture->Draw(app.dry);
}

Vec2 GameController::PlaceOf(const Block &block) const { return picture->ScreenPlace(block); }
Rect GameController::GetScreenRactByLogicRact(const Rect &ract) const { return picture->ScreenArea(ract); }
Rect GameController::AreaOf(const Goods &goods) const { return picture->ScreenArea(goods); }
int GameController::DrawCalls() const { return picture ? picture->DrawCalls() : 0; }
std::optional<Vec2> GameController::PlaceOfADIcon(const ShelfLine &locked) const { return picture->PlaceOfADIcon(locked); }
Vec2 GameController::PlaceOfSlot(int slot) const { return picture ? picture->SlotPlace(slot) : Vec2(); }
Vec2 GameController::GetBottomPosition(bool isOffset) const { return picture->GetBottomPosition(isOffset); }
void GameController::PlayBottomUnLockAnimation() { picture->PlayBottomUnLockAnimation(); }

void GameController::GetComboAndStar(Vec2 pixel)
{
    if(gameMode != GameMode::normal)
        return;
    const int row = combo.Add(clock.gameRunTimeWithForzen);
    hud->PlayAddStarAnimation(pixel, row, combo.starCount);
    hud->ShowComboNumAni(row);
}
