#include "frame/start/ChangeSceneUI_UIView.h"
#include "engine/base/Log.h"
#include "frame/AssetBundleManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"

static const Screen<ChangeSceneUI_UIView> screen(UISortingOrder::ChangeSceneUI_UIView);

void ChangeSceneUI_UIView::OnOpen(const ChangeSceneUIPram &pram)
{
    if(std::exchange(changing, true))
        Log::Warning("the scene is changing already");
    else
        Run(Change(pram));
}

static Task<> Act(ChangeSceneUIPram::Action action, std::shared_ptr<bool> ended)
{
    try
    {
        if(action)
            co_await action();
    }
    catch(...)
    {
        Log::Exception("change of the scene", std::current_exception());
    }
    *ended = true;
}

// What builds the new scene belongs to the game and not to the curtain: whatever becomes of this, it is never left half done.
Task<> ChangeSceneUI_UIView::Change(ChangeSceneUIPram pram)
{
    GameEntry::SoundComponent().PlayMusic(SoundType::bullion1);
    GameEntry::SoundComponent().PlaySound(SoundType::switch1);
    const auto opened = std::make_shared<bool>(false), built = std::make_shared<bool>(false);
    GameEntry::Run(Act(pram.openAction, opened));

    const std::string picture = SetLook(pram);
    SetVisible(false);
    co_await GameEntry::Resource().LoadTexture(picture); // it falls as a whole
    ui().m_BG.SetUrl(picture);
    SetVisible(true);
    co_await ui().m_StartAni.Played();
    GameEntry::Event().Fire(ChangeSceneStartAniEndEventArg{});

    GameEntry::Run(Act(pram.closeAction, built));
    Task<> building = Until([built] { return *built; });
    const bool inTime = co_await Within(30, std::move(building));
    if(!inTime)
        Log::Error("the new scene is not ready after 30 s, the curtain opens nevertheless");
    co_await Seconds(0.2);
    co_await ui().m_EndAni.Played();
    GameEntry::Event().Fire(ChangeSceneEndEventArg{});
    CloseNoAni();
}

// Gives back the name of the picture on the curtain.
std::string ChangeSceneUI_UIView::SetLook(const ChangeSceneUIPram &pram)
{
    auto &icon = ui().m_IconCom;
    icon.SetVisible(pram.dungeonLookType == 0);
    if(pram.dungeonLookType)
        return Format("BigBg_SceneFuben{0}", pram.dungeonLookType);
    const std::string instance = Format("ActIns{0}", pram.ActInsDifficulty);
    icon.m_Festival.Select(0);
    if(!pram.IsActIns && icon.m_Festival.HasPage(pram.Festival))
        icon.m_Festival.Select(pram.Festival);
    if(pram.IsActIns && icon.m_hardCtrl.HasPage(instance))
    {
        icon.m_hardCtrl.Select(instance);
        return "BigBg_Scene" + instance;
    }
    if(pram.IsActIns)
        Log::Error("changeSceneUI SetSelectedPage Error");
    icon.m_hardCtrl.Select(pram.changeType);
    return Format("BigBg_Scene{0}", pram.changeType);
}
