/*
 * Carries a screen through opening, showing, hiding and closing. mainCom is null while the screen
 * is closed, and isShowing tells a shown screen from a hidden one. UIManager calls OnStage and
 * then OnDisplay to open it; OnExitStage is where the ways of closing meet and where the state is
 * reset. Handlers may close the screen themselves, so several methods check these members again
 * after calling them.
 */
#include "frame/ui/BaseUIView.h"
#include "engine/base/Log.h"
#include "engine/gui/Component.h"
#include "engine/gui/SafeArea.h"
#include "engine/gui/Transition.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UIManager.h"
#include <limits>

BaseUIView::~BaseUIView() = default;

gui::Component *BaseUIView::GetRootGcom() const { return mainCom.Get(); }

std::string BaseUIView::GetLang(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }

void BaseUIView::SetAlpha(float alpha)
{
    if(mainCom)
        mainCom->SetAlpha(alpha);
}

void BaseUIView::BlurUI(bool blur)
{
    if(!mainCom)
        return;
    mainCom->SetBlur(blur ? UIManager::blurScale : 0);
    OnBlur(blur);
}

// If a step after OnOpen throws, the screen still opens, so that the player can close it.
void BaseUIView::Guard(const char *step, const std::function<void()> &work)
{
    try
    {
        work();
    }
    catch(...)
    {
        // The step itself may have closed the screen, which leaves no url to name.
        Log::Exception(Format("{0}: {1}", mainCom ? mainCom->Url() : "a closed screen", step), std::current_exception());
    }
}

// ---- opening ----

void BaseUIView::OnStage(gui::Component &component)
{
    mainCom = component;
    // Stays hidden until OnDisplay has gone through its steps and set the click handler.
    if(gui::Object *mask = component.Find("CloseMask"))
        mask->SetVisible(false);
    gui::ReachUnderNotch(component, GameEntry::UIManager().adapterOffsetY);
}

void BaseUIView::OnDisplay()
{
    if(!mainCom)
        return;
    mainCom->SetVisible(true);
    // A showing screen that is opened again gets only OnOpen, without the animation or the steps
    // below.
    if(isShowing)
        return;
    // Set first, so that a step which hides or closes the screen clears it and the remaining steps
    // are skipped.
    isShowing = true;
    if(gui::Transition *open = mainCom->FindTransition("Open"))
        open->Play();
    Guard("OnEnable", [this] { OnEnable(); });
    if(isShowing)
        Guard("OnLanguage", [this] { OnLanguage(); });
    if(isShowing)
        Guard("OnShow", [this] { OnShow(); });
    if(gui::Object *mask = isShowing ? mainCom->Find("CloseMask") : nullptr)
    {
        mask->SetVisible(true);
        mask->OnClick([this] { CloseByMask(); });
    }
}

// ---- closing ----

void BaseUIView::OnHide()
{
    if(mainCom)
        mainCom->SetVisible(false);
    if(std::exchange(isShowing, false))
        Guard("OnDisable", [this] { OnDisable(); });
}

void BaseUIView::OnExitStage()
{
    if(!mainCom)
        return;
    // Done while the UI objects still exist, because OnDisable may use them.
    OnHide();
    mainCom->RemoveFromParent();
    mainCom = {};
    isClosing = false;
    // InputLocks that still exist lose their pointer in Forget and will not count down, so the
    // count must restart here.
    locks = 0;
    Forget();
    // Cancelled last, because the call may come from one of these routines, as it does in
    // PlayCurtain.
    closing.Cancel();
    routines.Cancel();
}

void BaseUIView::Close()
{
    if(!mainCom || isClosing)
        return;
    // Set first, so that a Close from within OnCloseHandle returns at once.
    isClosing = true;
    Guard("OnCloseHandle", [this] { OnCloseHandle(); });
    if(!isClosing) // OnCloseHandle has closed the screen
        return;
    UpdateTouchable();
    closing = AnimateClose();
}

void BaseUIView::CloseNoAni() { OnExitStage(); }

void BaseUIView::CloseByMask()
{
    Close();
    GameEntry::UIManager().closedByMask.Fire();
}

// Gives up waiting for an animation that does not end.
static Task<> PlayToEnd(gui::Transition &transition, gui::Transition::Options options)
{
    co_await Within(transition.Length() + 1, transition.Played(options));
}

Task<> BaseUIView::AnimateClose()
{
    gui::Transition *const open = mainCom->FindTransition("Open"), *const close = mainCom->FindTransition("CloseTr");
    if(open && open->Playing())
        open->Stop(true);
    if(!mainCom) // a callback of that animation has closed the screen
        co_return;
    // Without "CloseTr" the opening animation runs backwards; with neither, the screen closes at
    // once.
    if(gui::Transition *const last = close ? close : open)
    {
        gui::Transition::Options options;
        options.reverse = !close;
        co_await PlayToEnd(*last, options);
    }
    FinishClosing();
}

void BaseUIView::FinishClosing()
{
    // Taken out first so that it runs once, and called last so that it finds the screen closed and
    // may open it again.
    const std::function<void()> action = std::exchange(closeAction, {});
    OnExitStage();
    if(action)
        Guard("CloseAction", action);
}

// ---- touches ----

// A screen that is locked or closing is covered by a shield that takes its touches, so that they do not reach the screens below.
void BaseUIView::UpdateTouchable()
{
    if(!mainCom)
        return;
    const bool isLocked = isClosing || locks > 0;
    gui::Object *shield = mainCom->Find("InputShield");
    if(shield && !isLocked)
        shield->RemoveFromParent();
    if(shield || !isLocked)
        return;
    gui::Component &cover = mainCom->AddNew(std::make_unique<gui::Component>());
    cover.SetName("InputShield");
    // With a size of 400 by 800 the shield starts at -400, -800 and measures 1200 by 2400, one
    // screen size beyond each edge.
    cover.SetPosition(mainCom->Size() * -1);
    cover.SetSize(mainCom->Size() * 3); // also covers what reaches under the notch
    cover.SetSortingOrder(std::numeric_limits<int>::max());
    cover.Clicked().Set([](gui::Touch &touch) { touch.Stop(); });
}

BaseUIView::InputLock::InputLock(BaseUIView &screen) : screen(screen)
{
    // A count, since locks may overlap: ending one of two leaves the shield in place.
    ++screen.locks;
    screen.UpdateTouchable();
}

BaseUIView::InputLock::~InputLock()
{
    if(!screen)
        return;
    --screen->locks;
    screen->UpdateTouchable();
}
