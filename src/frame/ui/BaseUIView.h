#pragma once
#include "engine/base/Task.h"
#include "engine/base/Weak.h"
#include <functional>
#include <memory>
#include <string>

namespace gui
{
class Component;
}

// Base class of all screens: the home screen, the level's HUD and every window. The object is created on first use and cached; its UI
// objects are rebuilt on every opening. Closing it ends its routines and subscriptions and clears all Weak pointers to it.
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
    gui::Component *GetRootGcom() const; // null while the screen is closed

    void Close();      // plays the closing animation; further calls are ignored
    void CloseNoAni(); // closes immediately, without OnCloseHandle
    void SetVisible(bool visible) { SetAlpha(visible ? 1 : 0); }
    void SetAlpha(float alpha);
    void BlurUI(bool blur); // reserved: blurs this screen's own UI objects

    // The screen ignores touches while an InputLock on it exists.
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
    virtual void OnLanguage() {} // sets texts that come from code; called again after a language change
    virtual void OnShow() {}
    virtual void OnDisable() {}
    virtual void OnCloseHandle() {}
    virtual void OnBlur(bool /*blur*/) {}
    virtual void Update() {}         // each frame while it shows
    virtual void UpdateBySecond() {} // about once a second

    void Run(Task<> routine) { routines.Run(std::move(routine)); }                         // ends with the screen; see also GameEntry::Run
    void SetCloseAction(std::function<void()> action) { closeAction = std::move(action); } // runs once, after Close has finished
    static std::string GetLang(const std::string &key);

    bool CacheUI = false; // UIManager::ClearAll leaves it open

private:
    friend class UIManager;
    template <class T> friend class Screen;
    virtual std::unique_ptr<gui::Component> CreateUICom() const = 0;

    void OnStage(gui::Component &component);
    void OnDisplay();
    void OnHide();
    void OnExitStage();
    void CloseByMask();
    Task<> AnimateClose();
    void FinishClosing();
    void UpdateTouchable();
    void Guard(const char *step, const std::function<void()> &work);

    Weak<gui::Component> mainCom;
    bool isShowing = false, isClosing = false;
    int locks = 0;
    Scope routines;
    Task<> closing;
    std::function<void()> closeAction;
};
