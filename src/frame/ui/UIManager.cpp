/*
 * Creates, opens and closes the screens and supplies the GUI library with packages, pictures and
 * translations. Open finds a screen's factory among the registered Kinds, makes the object on
 * first use, builds its UI if it has none, and runs OnOpen before showing it. Tick drives the
 * showing screens each frame and watches the stage size and picture quality. Closing a screen
 * keeps its object in m_allUIView, so a pointer to it stays usable while handlers open and close
 * screens.
 */
#include "frame/ui/UIManager.h"
#include "engine/base/Log.h"
#include "engine/base/Scheduler.h"
#include "engine/graphics/Quality.h"
#include "engine/gui/Package.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/gui/Text.h"
#include "frame/AssetBundleManager.h"
#include "frame/Device.h"
#include "frame/LanguageDataComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/Binders.h"
#include <algorithm>

UIManager::UIManager(gui::Stage &stage) : stage(stage)
{
    gui::Packages::SetSource([this](std::string_view package) { LoadPackage(package); });
    gui::Loader::SetExternal([this](const std::string &url, gui::Loader::Answer answer) { routines.Run(LoadPicture(url, answer)); });
    gui::Text::SetTranslator([](const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); });
    GameEntry::LanguageData().changed.Set([] { GameEntry::UIManager().OnChangeLanguage(); });
    // Sets stageSize and the notch offset before Tick compares with them or a screen is built.
    InitSafeArea();
    routines.Run(Tick());
    routines.Run(UnLoadPackages());
}

UIManager::~UIManager()
{
    // The screens go first, while their packages and the callbacks are still there.
    ClearAll(true);
    gui::Packages::SetSource({});
    for(const std::string &package : packages)
        gui::Packages::Remove(package);
    gui::Loader::SetExternal({});
    gui::Text::SetTranslator({});
}

std::map<UISortingOrder, UIManager::Kind> &UIManager::Kinds()
{
    // Created on first use, because the static Screen objects register from different source
    // files, whose order of initialization is not defined.
    static std::map<UISortingOrder, Kind> kinds;
    return kinds;
}

// A test may replace a screen while its game runs.
void UIManager::Register(UISortingOrder screen, Kind kind)
{
    [[maybe_unused]] const bool isNew = Kinds().insert_or_assign(screen, kind).second;
    assert((isNew || GameEntry::InitEnd()) && "two screens share one UISortingOrder");
}

// ---- opening and closing ----

BaseUIView *UIManager::Open(UISortingOrder screen, std::any data)
{
    const auto kind = Kinds().find(screen);
    if(kind == Kinds().end())
    {
        Log::Error("The window with UISortingOrder {0} cannot open: its source file needs a Screen<>, as in frame/ui/ScreenOf.h", screen);
        return nullptr;
    }
    std::unique_ptr<BaseUIView> &view = m_allUIView[screen];
    if(!view)
        view = kind->second.make();
    // Ends that animation at once and runs the close action. The root is normally null afterwards,
    // so the UI is built afresh below.
    if(view->isClosing) // opened again during its closing animation
        view->FinishClosing();
    if(!view->GetRootGcom() && !CreateUICom(screen, *view))
        return nullptr;
    // Guard swallows the exception, so this flag tells whether OnOpen got through. Data of the
    // wrong type throws in Screen::Open and fails the same way.
    bool isReady = false;
    view->Guard("OnOpen", [&] {
        kind->second.open(*view, data);
        isReady = true;
    });
    if(isReady)
    {
        // Read before OnDisplay sets it: opening a screen that already shows does not fire the
        // event.
        const bool isNew = !view->IsShowing();
        view->OnDisplay();
        if(isNew)
            opened.Fire(screen);
        return view.get();
    }
    view->OnExitStage(); // it may lack parts that its other steps need
    // If the tip itself fails, opening it again from here would never end.
    if(screen != UISortingOrder::TipUI_UIView)
        OpenUI(UISortingOrder::TipUI_UIView, BaseUIView::GetLang("Some files of the game are damaged. Please install it again."));
    return nullptr;
}

bool UIManager::CreateUICom(UISortingOrder screen, BaseUIView &view)
{
    std::unique_ptr<gui::Component> component = view.CreateUICom();
    if(!component)
    {
        Log::Error("screen {0} cannot be built", screen);
        return false;
    }
    SetAdaUI(*component);
    // The enum's number doubles as the order on the stage.
    component->SetSortingOrder(int(screen));
    view.OnStage(stage.Root().AddNew(std::move(component)));
    return true;
}

BaseUIView *UIManager::Find(UISortingOrder screen) const
{
    const auto at = m_allUIView.find(screen);
    return at == m_allUIView.end() ? nullptr : at->second.get();
}

BaseUIView *UIManager::GetShowingUI(UISortingOrder screen) const
{
    BaseUIView *view = Find(screen);
    return view && view->IsShowing() ? view : nullptr;
}

void UIManager::CloseUI(UISortingOrder screen)
{
    // Closes without the animation, OnCloseHandle or the close action.
    if(BaseUIView *view = Find(screen))
        view->OnExitStage();
}

void UIManager::HideUI(UISortingOrder screen)
{
    if(BaseUIView *view = Find(screen))
        view->OnHide();
}

void UIManager::ShowUI(UISortingOrder screen)
{
    if(BaseUIView *view = Find(screen))
        view->OnDisplay();
}

void UIManager::ClearAll(bool everything)
{
    // Copied, because an OnDisable may open another screen and so change m_allUIView.
    std::vector<BaseUIView *> all;
    for(const auto &[order, view] : m_allUIView)
        all.push_back(view.get());
    for(BaseUIView *view : all)
        if(everything || !view->CacheUI)
            view->OnExitStage();
}

// ---- packages and pictures ----

void UIManager::LoadPackage(std::string_view package)
{
    auto &resource = GameEntry::Resource();
    const BundleName bundle = std::string(GameResConfig::GUIBundleDic(package));
    if(bundle.file.empty() || !resource.HasBundle(bundle))
        return;
    BindUIClasses(package);
    if(gui::Packages::Add(resource.LoadAB(bundle)))
        packages.emplace(package);
}

static bool IsAlwaysLoaded(const std::string &package)
{
    return std::ranges::any_of(GameResConfig::AB_AlwaysLoadedBundle,
                               [&](ResBundleEnum bundle) { return GameResConfig::BundleGUIPackageDic(bundle) == package; });
}

// Removes the packages that were loaded on demand. One in use stays until its last user is destroyed.
Task<> UIManager::UnLoadPackages()
{
    for(;;)
    {
        co_await RealSeconds(60);
        // Empties the set and puts back the packages that stay, so no set is changed while it is
        // walked. The rounds ignore a package's age: one loaded 59 s into the wait is up for
        // removal a second later.
        for(const std::string &package : std::exchange(packages, {}))
            if(IsAlwaysLoaded(package))
                packages.insert(package);
            else
                gui::Packages::Remove(package);
    }
}

// Takes copies, because the caller's arguments may be gone when the texture arrives.
Task<> UIManager::LoadPicture(std::string name, gui::Loader::Answer answer)
{
    const auto texture = co_await GameEntry::Resource().LoadTexture(name);
    answer(texture);
}

// ---- time, language, size ----

std::vector<BaseUIView *> UIManager::Showing() const
{
    std::vector<BaseUIView *> showing;
    for(const auto &[order, view] : m_allUIView)
        if(view->IsShowing())
            showing.push_back(view.get());
    return showing;
}

// Loads all large pictures again, in the size that Quality now asks for.
static void ReloadPictures(gui::Object &object)
{
    if(auto *loader = dynamic_cast<gui::Loader *>(&object); loader && !loader->PictureUrl().empty())
        loader->SetUrl(loader->PictureUrl());
    if(auto *component = dynamic_cast<gui::Component *>(&object))
        for(int i = 0; i < component->ChildCount(); ++i)
            ReloadPictures(component->ChildAt(i));
}

// A screen may open or close screens in its update, itself included.
Task<> UIManager::Tick()
{
    bool halfSize = Quality::HalfSize();
    for(double untilSecond = 1;;)
    {
        co_await NextFrame();
        if(stage.Size() != stageSize)
            InitSafeArea();
        // True only on the change from half to full size: the exchange returns the old value, and
        // halfSize then holds the new one. In the other direction the pictures are not reloaded
        // here.
        if(std::exchange(halfSize, Quality::HalfSize()) && !halfSize)
            ReloadPictures(stage.Root());
        untilSecond -= Scheduler::Current().FrameTime();
        const bool second = untilSecond <= 0;
        // The rest is dropped, so a frame of 3 s causes one call instead of three.
        if(second)
            untilSecond = 1;
        for(BaseUIView *view : Showing())
        {
            // An earlier screen in the list may have closed this one, and its own Update may do so
            // before the next check.
            if(view->IsShowing())
                view->Guard("Update", [view] { view->Update(); });
            if(second && view->IsShowing())
                view->Guard("UpdateBySecond", [view] { view->UpdateBySecond(); });
        }
    }
}

static void Translate(gui::Object &object)
{
    if(!object.textKey.empty())
        object.Apply({.property = gui::Property::Key, .text = object.textKey});
    if(auto *component = dynamic_cast<gui::Component *>(&object))
        for(int i = 0; i < component->ChildCount(); ++i)
            Translate(component->ChildAt(i));
}

// Hidden screens are translated too. Their OnLanguage runs when they are shown again.
void UIManager::OnChangeLanguage()
{
    for(const auto &[order, view] : m_allUIView)
        if(gui::Component *component = view->GetRootGcom())
            Translate(*component);
    // Runs after Translate, so that texts set by code win over those from a key.
    for(BaseUIView *view : Showing())
        view->Guard("OnLanguage", [view] { view->OnLanguage(); });
}

void UIManager::InitSafeArea()
{
    stageSize = stage.Size();
    // From pixels to stage units: a notch of 90 pixels at 3 pixels per unit gives 30.
    adapterOffsetY = float(GameEntry::Device().GetNotchHeight()) / stage.PixelsPerUnit();
    for(const auto &[order, view] : m_allUIView)
        if(gui::Component *component = view->GetRootGcom())
            SetAdaUI(*component);
}

void UIManager::SetAdaUI(gui::Component &component) const
{
    // The bottom edge stays in place: on a stage 800 high, an offset of 30 gives a screen that
    // starts at 30 and is 770 high.
    component.SetPosition({0, adapterOffsetY});
    component.SetSize({stageSize.x, stageSize.y - adapterOffsetY});
}
