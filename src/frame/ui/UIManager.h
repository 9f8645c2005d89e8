#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "frame/GameEntry.h"
#include "frame/ui/BaseUIView.h"
#include "frame/ui/UISortingOrder.h"
#include <any>
#include <map>
#include <set>

class Texture;
namespace gui
{
class Stage;
}

// Opens and closes screens, puts them in front of each other and clear of the notch, and lets them know that time passes. The UI packages
// that they are built from come and go by themselves.
//
//   GameEntry::UIManager().OpenUI(UISortingOrder::PauseUIWin_UIView, PauseData{...});
class UIManager
{
public:
    explicit UIManager(gui::Stage &stage);
    ~UIManager();

    // Gives back the screen, or nothing, with a line in the log, when it cannot be built. One that is open already gets the new data.
    template <class Data> BaseUIView *OpenUI(UISortingOrder screen, Data data) { return Open(screen, Box(std::move(data))); }
    BaseUIView *OpenUI(UISortingOrder screen) { return Open(screen, {}); }

    void CloseUI(UISortingOrder screen); // at once; BaseUIView::Close does it as the player sees it
    void HideUI(UISortingOrder screen);  // keeps its state
    void ShowUI(UISortingOrder screen);
    void ClearAll(bool everything = false); // without everything, screens that wish to stay do

    BaseUIView *GetShowingUI(UISortingOrder screen) const; // nothing when it does not show
    template <class T> T *GetShowingUI() const
    {
        for(const auto &[order, view] : m_allUIView)
            if(T *found = dynamic_cast<T *>(view.get()))
                return found->IsShowing() ? found : nullptr;
        return nullptr;
    }

    void OnChangeLanguage();
    void InitSafeArea();      // measures the notch
    float adapterOffsetY = 0; // its height in units of the UI
    Event<> closedByMask;     // a tap beside a window has closed it

private:
    template <class T> friend class Screen;
    struct Kind
    {
        std::unique_ptr<BaseUIView> (*make)();
        void (*open)(BaseUIView &screen, const std::any &data);
    };
    static std::map<UISortingOrder, Kind> &Kinds();

    template <class Data> static std::any Box(Data data)
    {
        if constexpr(std::is_convertible_v<Data, std::string>)
            return std::string(std::move(data));
        else
            return data;
    }
    BaseUIView *Open(UISortingOrder screen, std::any data);
    BaseUIView *Find(UISortingOrder screen) const;
    bool CreateUICom(UISortingOrder screen, BaseUIView &view);
    void LoadPackage(std::string_view package);
    Task<> UnLoadPackages();
    static Task<> LoadPicture(std::string name, std::function<void(std::shared_ptr<const Texture>)> answer);
    void SetAdaUI(gui::Component &component) const;
    std::vector<BaseUIView *> Showing() const;
    Task<> Tick();

    gui::Stage &stage;
    std::map<UISortingOrder, std::unique_ptr<BaseUIView>> m_allUIView;
    std::set<std::string, std::less<>> packages; // loaded for whoever named them
    Vec2 stageSize;
    Scope routines;
    GameEntry::Registered<UIManager> registered{*this};
};
