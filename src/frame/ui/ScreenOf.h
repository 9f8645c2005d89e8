#pragma once
#include "engine/gui/Component.h"
#include "frame/ui/UIManager.h"

// A screen built from one UI description. Its children are reached as ui().m_Btn_Close and so on.
template <class UI> class ScreenOf : public BaseUIView
{
protected:
    UI &ui() const { return static_cast<UI &>(*GetRootGcom()); }

private:
    std::unique_ptr<gui::Component> CreateUICom() const override { return UI::CreateInstance(); }
};

// Registers a screen with the UIManager. Put it in the screen's own source file:
//
//   static const Screen<PauseUIWin_UIView> screen(UISortingOrder::PauseUIWin_UIView);
//
// OnOpen is optional. It may take the data that the screen is opened with, and it may be a coroutine.
template <class T> class Screen
{
public:
    explicit Screen(UISortingOrder screen) { UIManager::Register(screen, {Make, Open}); }

private:
    static std::unique_ptr<BaseUIView> Make() { return std::make_unique<T>(); }

    static void Open(BaseUIView &screen, const std::any &data)
    {
        if constexpr(requires { &T::OnOpen; })
            Call(static_cast<T &>(screen), &T::OnOpen, data);
    }
    template <class Result, class Owner> static void Call(T &screen, Result (Owner::*open)(), const std::any &)
    {
        if constexpr(std::is_void_v<Result>)
            (screen.*open)();
        else
            static_cast<BaseUIView &>(screen).Run((screen.*open)());
    }
    template <class Result, class Owner, class Argument> static void Call(T &screen, Result (Owner::*open)(Argument), const std::any &data)
    {
        using Data = std::remove_cvref_t<Argument>;
        const Data *given = std::any_cast<Data>(&data);
        if(!given && data.has_value())
            throw std::invalid_argument(std::string("opened with ") + data.type().name() + " instead of " + typeid(Data).name());
        if constexpr(std::is_void_v<Result>)
            (screen.*open)(given ? *given : Data());
        else
            static_cast<BaseUIView &>(screen).Run((screen.*open)(given ? *given : Data()));
    }
};
