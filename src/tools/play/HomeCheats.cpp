/*
 * Adds developer shortcuts through two independent paths: a key handler that acts while the main
 * menu is showing, and a task that makes hidden test controls visible frame after frame. Both look
 * up the page anew whenever they need it and keep no pointer to it, because it does not survive a
 * level.
 */
#include "tools/play/HomeCheats.h"
#include "activities/album/CollectionData.h"
#include "activities/core/Activity.h"
#include "engine/app/App.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/screens/home/HomePage.h"
#include "ui/screens/home/MainMenu_UIView.h"

static HomePage *Home()
{
    const auto *screen = GameEntry::UIManager().GetShowingUI<MainMenu_UIView>();
    return screen ? &screen->Middle() : nullptr;
}

static void OnKey(HomePage &home, int key)
{
    // Keys arrive as lower-case characters. For 't', a null activity skips the branch, so nothing
    // is granted.
    if(key == 'c')
        home.guides.PlayCardGuideAnimation();
    else if(key == 'x')
        home.guides.StopCardGuideAnimation();
    else if(key == 'k')
        GameEntry::DataManager().Get<CollectionData>().AddCardDebris(100);
    else if(key == 'n')
        GameEntry::UIManager().OpenUI(UISortingOrder::NoticeNRewardUI_UIView);
    else if(Activity *dig = key == 't' ? Activity::Find(ActivityType::TreasureHunting) : nullptr)
        dig->CurrentProgress += 100;
}

// The page is created again after each level.
static Task<> ShowDeveloperControls()
{
    // This loop has no end of its own; it lasts as long as the task held in showingField.
    for(;; co_await NextFrame())
    {
        if(HomePage *home = Home())
        {
            home->page.m_LevelIDField.SetVisible(true);
            home->page.m_InputField_LevelID.SetVisible(true);
        }
        if(const BaseUIView *map = GameEntry::UIManager().GetShowingUI(UISortingOrder::ActivityInstanceUI_UIView))
            map->GetRootGcom()->Find("Btn_Test")->SetVisible(true); // passes the current level
    }
}

HomeCheats::HomeCheats(App &app) : app(app), showingField(ShowDeveloperControls())
{
    app.input.Add(this, [](const InputEvent &event) {
        if(HomePage *home = event.kind == InputEvent::Kind::KeyDown ? Home() : nullptr)
            OnKey(*home, event.key);
    });
}

HomeCheats::~HomeCheats() { app.input.Remove(this); }
