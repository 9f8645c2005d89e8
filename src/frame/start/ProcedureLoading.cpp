/*
 * Takes the game from launch to the home screen or the first level. Run awaits the steps one after
 * another, and RunStep turns a timeout or an exception into false and sets laodingStage. Meanwhile
 * UpdateProgress moves laodingProgress towards that stage, until Run cancels it and FillBar takes
 * over. Steps of stage AfterLoading are started at the end without being awaited.
 */
#include "frame/start/ProcedureLoading.h"
#include "engine/base/Log.h"
#include "engine/base/Memory.h"
#include "engine/base/Scheduler.h"
#include "engine/graphics/Font.h"
#include "frame/AssetBundleManager.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ResBundleEnum.h"
#include "frame/SoundComponent.h"
#include "frame/start/LoadingUI_UIView.h"
#include "frame/ui/UIManager.h"
#include "frame/ui/UISortingOrder.h"

using namespace PlayerSettingEnum;

static double Clock() { return Scheduler::Current().RealNow(); }

// A failure of analytics must not stop the start.
static void Report(const std::string &event, const AnalysisProperties &data)
{
    try
    {
        GameEntry::Device().TraceEventWithData(event, data);
    }
    catch(...)
    {
        Log::Exception(event, std::current_exception());
    }
}

static void ShowDamage()
{
    // Run ends early here, so the memory held back since KeepFreed is returned on this path too.
    Memory::ReturnFreed();
    if(auto *loading = GameEntry::UIManager().GetShowingUI<LoadingUI_UIView>())
        loading->ShowDamage();
}

Task<> ProcedureLoading::Step::RunFunction(std::function<void()> work)
{
    // A plain function runs in one go: with no co_await around it, the step's timeout cannot cut
    // it short.
    work();
    co_return;
}

Task<> ProcedureLoading::Run()
{
    auto &settings = GameEntry::PlayerSettingComponent();
    auto &ui = GameEntry::UIManager();
    Memory::KeepFreed();
    Font::Load(GameEntry::Resource().LoadAB(ResBundleEnum::fonts));
    ui.OpenUI(UISortingOrder::LoadingUI_UIView);
    Task<> progress = UpdateProgress();

    // On the first start the device may still be connecting.
    if(settings.ReadSetting(IsNewInstalled))
    {
        Task<> network = Until([] { return GameEntry::Device().GetNetworkState() > 0; });
        co_await Within(2, std::move(network));
    }
    settings.SaveSetting(IsNewInstalled, 0);
    // Counted from here, so the reported times leave out the wait of up to 2 s above.
    begin = Clock();
    Report("game_start", {{"if_first", settings.ReadSetting(PlayerInfoToken) == StringNew}});
    Report("start_loading", {{"scene_id", "开始加载"}});

    for(const Step &step : steps)
    {
        if(step.stage == AfterLoading)
            continue;
        const bool done = co_await RunStep(step);
        // The loading screen stays open with the notice; neither the home screen nor a level
        // follows.
        if(!done && step.required)
            co_return ShowDamage();
    }
    const bool firstLevel = co_await PlayFirstLevel();
    if(!firstLevel && !ui.OpenUI(UISortingOrder::MainMenu_UIView))
        co_return ShowDamage();
    Log::Debug("loading total times : {0}", int(Clock() - begin));
    // Must come before FillBar, since both write laodingProgress.
    progress.Cancel();
    co_await FillBar();
    Memory::ReturnFreed();

    if(auto *loading = ui.GetShowingUI(UISortingOrder::LoadingUI_UIView))
        loading->Close();
    // The first level appears on this event, so it is fired only after the loading screen was told
    // to close.
    if(firstLevel)
        GameEntry::Event().Fire(ChangeSceneEndEventArg{});
    else
    {
        GameEntry::SoundComponent().PlayMusic(SoundType::bgm_home);
        GameEntry::Run(GameEntry::Resource().LoadPostRes());
    }
    // A start that ended in ShowDamage is not counted.
    settings.SaveSetting(ClientLaunchTimes, settings.ReadSetting(ClientLaunchTimes) + 1);
    for(const Step &step : steps)
        if(step.stage == AfterLoading)
            GameEntry::Run(RunLater(step));
}

Task<bool> ProcedureLoading::PlayFirstLevel()
{
    try
    {
        if(openFirstLevel)
            co_return co_await openFirstLevel();
    }
    catch(...)
    {
        Log::Exception("start: the first level", std::current_exception());
    }
    co_return false;
}

// The result is dropped, so `required` has no effect on a step after loading.
Task<> ProcedureLoading::RunLater(Step step) { co_await RunStep(step); }

Task<bool> ProcedureLoading::RunStep(Step step)
{
    bool done = false;
    const double from = Clock();
    try
    {
        done = co_await Within(step.timeout, step.work());
        if(!done)
            Log::Error("start: {0} has not ended after {1} s, the game goes on without it", step.name, step.timeout);
    }
    catch(...)
    {
        Log::Exception(Format("start: {0}", step.name), std::current_exception());
    }
    Log::Debug("start: {0} took {1} ms", step.name, int((Clock() - from) * 1000));
    // Also set after a failure, so that the bar does not stop at a skipped step.
    laodingStage = float(step.stage);
    co_return done;
}

void ProcedureLoading::TraceFinshLoadTime(const std::string &scene) const
{
    // Cuts to tenths of a second: 12.37 becomes 123 and then 12.3. Run must have set begin before.
    const double seconds = int((Clock() - begin) * 10) / 10.;
    Report("finish_loading", {{"scene_id", scene}, {"load_duration", seconds}});
    Log::Info("finish_loading scene: {0} percent: {1} time: {2}s", scene, laodingStage, seconds);
}

// ---- the bar ----

static void Show(float progress)
{
    if(auto *loading = GameEntry::UIManager().GetShowingUI<LoadingUI_UIView>())
        loading->SetProgress(progress, false);
}

// The bar follows the current stage, faster the further behind it is, and never moves back.
Task<> ProcedureLoading::UpdateProgress()
{
    struct Pace
    {
        float gap, speed; // percent, percent a second
    };
    // Sorted from the largest gap, since the first match counts. At stage 40 and progress 10 the
    // gap of 30 gives 42 percent a second, or 0.7 in a frame of 1/60 s. At a gap of 0.5 or less
    // the bar rests.
    static constexpr Pace paces[] = {{25, 42}, {20, 12}, {10, 6}, {5, 1.8f}, {0.5f, 0.6f}};
    for(;; co_await NextFrame())
    {
        for(const Pace &pace : paces)
            if(laodingStage - laodingProgress > pace.gap)
            {
                laodingProgress += pace.speed * float(Scheduler::Current().FrameTime());
                break;
            }
        Show(laodingProgress);
    }
}

// Loading has finished: fills the bar quickly and shows it full for a moment.
Task<> ProcedureLoading::FillBar()
{
    constexpr float seconds = 0.1f, fullStopTime = 0.2f;
    // The speed is fixed at the start: from 60 percent it is 400 percent a second, so that
    // whatever is left takes about 0.1 s. The minimum below prevents an overshoot on a long frame.
    for(const float speed = (100 - laodingProgress) / seconds; laodingProgress < 100;)
    {
        co_await NextFrame();
        laodingProgress = std::min(100.f, laodingProgress + speed * float(Scheduler::Current().FrameTime()));
        Show(laodingProgress);
    }
    co_await Seconds(fullStopTime);
}
