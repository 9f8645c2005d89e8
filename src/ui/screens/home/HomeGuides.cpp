#include "ui/screens/home/HomeGuides.h"
#include "engine/gui/Stage.h"

// Sorting orders
static constexpr int normal = 0, dark = 1, lifted = 2;

static void Show(gui::Object &object, int order)
{
    object.SetSortingOrder(order);
    object.SetVisible(true);
}

void CoverScreen(gui::Object &mask)
{
    const Vec2 screen = gui::Stage::Current().Size();
    mask.SetSize(screen * 1.2f);
    mask.SetPosition(mask.Parent()->FromStage(screen * -0.1f));
}

HomeGuides::HomeGuides(GuiGameStage::UI_MainMenu &screen, GuiGameStage::UI_HomeUI &page, const ActivityButtons &buttons)
    : screen(screen), page(page), buttons(buttons)
{
}

// ---- guide to an activity ----

Task<> HomeGuides::PlayGuideTipAnimationByType(ActivityType activityType)
{
    struct Arrow
    {
        Weak<HomeGuides> guides;
        ActivityType type;
        bool Shows() const { return guides && guides->Guided() == type; }
        ~Arrow()
        {
            if(Shows())
                guides->StopGuideTipAnimation();
        }
    };
    if(!buttons.GetButtonByType(activityType))
        co_return;
    arrowGuidingActivityType = activityType;
    SetArrowGuideTipUI();
    page.m_GuideArrowAniCom.m_Ef_FadeIn.Play();
    page.m_GuideArrowAniCom2.m_Ef_FadeIn.Play();
    const Arrow arrow{*this, activityType};
    while(arrow.Shows())
        co_await NextFrame();
}

void HomeGuides::SetArrowGuideTipUI()
{
    ActivityButtons::Button *button = buttons.GetButtonByType(arrowGuidingActivityType);
    if(!button)
        return StopGuideTipAnimation();
    LowerButton();
    arrowGuidingBtn = button;
    button->SetSortingOrder(lifted);
    const bool onTheRight = buttons.GetLeftOrRightByActivityType(arrowGuidingActivityType) == 1;
    gui::Object &arrow = onTheRight ? page.m_GuideArrowAniCom2 : page.m_GuideArrowAniCom;
    (onTheRight ? page.m_GuideArrowAniCom : page.m_GuideArrowAniCom2).SetVisible(false);
    arrow.SetY(page.FromStage(button->m_BG.Center()).y);
    Show(arrow, lifted);
    Show(page.m_GuideMask, dark);
}

void HomeGuides::StopGuideTipAnimation()
{
    arrowGuidingActivityType = ActivityType::Null;
    page.m_GuideArrowAniCom.SetVisible(false);
    page.m_GuideArrowAniCom2.SetVisible(false);
    page.m_GuideMask.SetVisible(false);
    LowerButton();
}

void HomeGuides::LowerButton()
{
    if(arrowGuidingBtn)
        std::exchange(arrowGuidingBtn, nullptr)->SetSortingOrder(normal);
}

// ---- guide to the album ----

void HomeGuides::PlayCardGuideAnimation()
{
    if(screen.m_MenuType.PageName() == "album") // the button of the open page ignores taps
        return;
    auto &bar = screen.m_BottomCom;
    gui::Object &button = bar.m_Btn_Bottom1;
    screen.m_GuideArrowAniCom3.SetPosition(button.ToOther(screen, {button.Width() / 2, 30}));
    Show(screen.m_GuideArrowAniCom3, lifted);
    screen.m_GuideArrowAniCom3.m_Ef_FadeIn.Play();
    CoverScreen(bar.m_GuideMask);
    Show(bar.m_GuideMask, dark);
    button.SetSortingOrder(lifted);
}

void HomeGuides::StopCardGuideAnimation()
{
    screen.m_BottomCom.m_Btn_Bottom1.SetSortingOrder(normal);
    screen.m_GuideArrowAniCom3.SetVisible(false);
    screen.m_BottomCom.m_GuideMask.SetVisible(false);
}
