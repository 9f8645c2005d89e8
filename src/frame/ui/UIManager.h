#pragma once
#include "engine/base/Event.h"
#include "engine/base/Geometry.h"
#include "frame/GameEntry.h"
#include "frame/ui/BaseUIView.h"
#include <any>
#include <map>
#include <set>

class Texture;
enum class UISortingOrder; // in frame/ui/UISortingOrder.h, for files that name a screen
namespace gui
{
class Stage;
}

// Opens and closes screens, sorts them, keeps them clear of the notch and calls their updates. UI packages are loaded and unloaded
// automatically.
//
//   GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, OpenedChest{...});
class UIManager
{
public:
    explicit UIManager(gui::Stage &stage);
    ~UIManager();

    // Returns the screen, or logs an error and returns null if it cannot be built. A screen that is already open receives the new data.
    template <class Data> BaseUIView *OpenUI(UISortingOrder screen, Data data) { return Open(screen, Box(std::move(data))); }
    BaseUIView *OpenUI(UISortingOrder screen) { return Open(screen, {}); }

    void CloseUI(UISortingOrder screen); // immediately; BaseUIView::Close plays the closing animation first
    void HideUI(UISortingOrder screen);  // keeps its state
    void ShowUI(UISortingOrder screen);
    void ClearAll(bool everything = false); // screens with CacheUI stay open unless `everything` is set

    BaseUIView *GetShowingUI(UISortingOrder screen) const; // null if it is not showing
    template <class T> T *GetShowingUI() const
    {
        T *screen = GetUI<T>();
        return screen && screen->IsShowing() ? screen : nullptr;
    }

    // The cached screen, whether it shows or not; null if it was never opened.
    template <class T> T *GetUI() const
    {
        for(const auto &[order, view] : m_allUIView)
            if(T *found = dynamic_cast<T *>(view.get()))
                return found;
        return nullptr;
    }

    static constexpr float blurScale = 12; // radius of BaseUIView::BlurUI in UI units

    void OnChangeLanguage();
    void InitSafeArea();      // measures the notch
    float adapterOffsetY = 0; // the notch's height in UI units
    Event<> closedByMask;     // fired when a tap on the mask closes a window
    Event<UISortingOrder> opened;

private:
    template <class T> friend class Screen;
    struct Kind
    {
        std::unique_ptr<BaseUIView> (*make)();
        void (*open)(BaseUIView &screen, const std::any &data);
    };
    static std::map<UISortingOrder, Kind> &Kinds();
    static void Register(UISortingOrder screen, Kind kind);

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
    std::set<std::string, std::less<>> packages; // loaded on demand
    Vec2 stageSize;
    Scope routines;
    GameEntry::Registered<UIManager> registered{*this};
};
