#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include <functional>
#include <memory>
#include <string>

namespace gui
{
class Component;
class Transition;
}
enum class UISortingOrder;

// A screen: the home screen, the HUD of a level, every window. It is made when it is first opened and kept; its UI objects are new each
// time. Its routines, its subscriptions and all Weak pointers to it end when it closes.
//
//   opened    OnOpen(data), OnEnable, OnLanguage, OnShow
//   hidden    OnDisable; shown again: OnEnable, OnLanguage, OnShow
//   closed    OnCloseHandle, the closing animation, OnDisable
class BaseUIView : public Trackable
{
public:
    BaseUIView() = default;
    virtual ~BaseUIView();
    BaseUIView(const BaseUIView &) = delete;

    bool IsShowing() const { return isShowing; }
    gui::Component *GetRootGcom() const; // nothing while it is closed

    void Close();      // with its animation; a second time changes nothing
    void CloseNoAni(); // at once, without OnCloseHandle
    void SetVisible(bool visible) { SetAlpha(visible ? 1 : 0); }
    void SetAlpha(float alpha);

    // A screen takes no touches while somebody holds one.
    class InputLock
    {
    public:
        explicit InputLock(BaseUIView &screen);
        ~InputLock();
        InputLock(const InputLock &) = delete;

    private:
        Weak<BaseUIView> screen;
    };

protected:
    virtual void OnEnable() {}
    virtual void OnLanguage() {} // for texts that the description does not know; again when the player changes the language
    virtual void OnShow() {}
    virtual void OnDisable() {}
    virtual void OnCloseHandle() {}
    virtual void Update() {}         // each frame while it shows
    virtual void UpdateBySecond() {} // about once a second

    void Run(Task<> routine) { routines.Run(std::move(routine)); }                         // GameEntry::Run for what outlives the screen
    void SetCloseAction(std::function<void()> action) { closeAction = std::move(action); } // once, when Close has closed it
    static std::string GetLang(const std::string &key);

    bool cacheUI = false; // UIManager::ClearAll leaves it open

private:
    friend class UIManager;
    template <class T> friend class Screen;
    virtual std::unique_ptr<gui::Component> CreateUICom() const = 0;

    void OnStage(gui::Component &component);
    void OnDisplay();
    void OnHide();
    void OnExitStage();
    void CloseByMask();
    Task<> CloseSlowly();
    void FinishClosing();
    void FollowLocks();
    void Guard(const char *step, const std::function<void()> &work);

    Weak<gui::Component> mainCom;
    bool isShowing = false, isClosing = false;
    int locks = 0;
    Scope routines;
    Task<> closing;
    std::function<void()> closeAction;
};
