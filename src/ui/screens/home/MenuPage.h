#pragma once
#include "engine/base/Weak.h"
#include "ui/screens/home/MainMenu_UIView.h"
#include <map>

// A page of the home screen that another folder provides. It lives while the home screen shows.
class MenuPage : public Trackable
{
public:
    virtual ~MenuPage() = default;
    virtual void OnEnter() = 0; // it has become the current page
    virtual void OnLeave() = 0; // another page has
    virtual void OnLanguage() = 0;

    using Make = std::unique_ptr<MenuPage> (*)(gui::Component &ui);
    static std::map<MainMenu_UIView::Page, Make> &All();
};

// Adds a page to the home screen:
//
//   static const RegisterMenuPage<TeamPage, GuiGameStage::UI_TeamUI> page(MainMenu_UIView::Club);
template <class T, class UI> class RegisterMenuPage
{
public:
    explicit RegisterMenuPage(MainMenu_UIView::Page page)
    {
        MenuPage::All()[page] = [](gui::Component &ui) -> std::unique_ptr<MenuPage> { return std::make_unique<T>(static_cast<UI &>(ui)); };
    }
};
