/*
 * Plays a scene change as one coroutine: close the curtain, run the new scene's work behind it,
 * open it again. Act runs both actions outside the screen's own routines and reports their end
 * through a shared flag. Listeners can follow the phases through the events fired on the way.
 */
#include "frame/start/Curtain.h"
#include "engine/base/Log.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Transition.h"
#include "frame/AssetBundleManager.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/ui/UIManager.h"

static Task<> Act(ChangeSceneUIPram::Action action, std::shared_ptr<bool> ended)
{
    try
    {
        if(action)
            co_await action();
    }
    catch(...)
    {
        // A failed action is only logged and still sets the flag, so that the curtain does not
        // wait for the full 30 s.
        Log::Exception("change of the scene", std::current_exception());
    }
    *ended = true;
}

Task<> PlayCurtain(BaseUIView &screen, ChangeSceneUIPram pram, std::string picture, std::vector<gui::Loader *> loaders)
{
    const gui::InputLock untouchable; // so that the first tap after it counts, however quickly it follows
    GameEntry::SoundComponent().PlayMusic(SoundType::bullion1);
    GameEntry::SoundComponent().PlaySound(SoundType::switch1);
    const auto opened = std::make_shared<bool>(false), built = std::make_shared<bool>(false);
    GameEntry::Run(Act(pram.openAction, opened));

    // This only sets the alpha to 0. Hiding the screen would run its OnDisable.
    screen.SetVisible(false);
    co_await GameEntry::Resource().LoadTexture(picture); // the curtain must not appear before its picture
    for(gui::Loader *loader : loaders)
        loader->SetUrl(picture);
    screen.SetVisible(true);
    co_await screen.GetRootGcom()->FindTransition("StartAni")->Played();
    GameEntry::Event().Fire(ChangeSceneStartAniEndEventArg{});

    GameEntry::Run(Act(pram.closeAction, built));
    Task<> building = Until([built] { return *built; });
    // The limit ends only the waiting; the action itself goes on under GameEntry::Run.
    const bool inTime = co_await Within(30, std::move(building));
    if(!inTime)
        Log::Error("the new scene is not ready after 30 s, the curtain opens nevertheless");
    co_await Seconds(0.2);
    gui::Transition *const opening = screen.GetRootGcom()->FindTransition("EndAni");
    GameEntry::Event().Fire(CurtainOpensEventArg{opening->Length()});
    co_await opening->Played();
    GameEntry::Event().Fire(ChangeSceneEndEventArg{});
    // Must stay last: closing the screen ends its routines, this one included.
    screen.CloseNoAni();
}
