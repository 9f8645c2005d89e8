#include "engine/base/Log.h"
#include "frame/start/Curtain.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GUIDungeon/UI_DungeonChangeSceneUI.h"
#include <algorithm>

// The curtain between the dungeon's map and its levels: the theme's gate, whose halves close from both sides.
class DungeonChangeSceneUI_UIView final : public ScreenOf<GUIDungeon::UI_DungeonChangeSceneUI>
{
public:
    DungeonChangeSceneUI_UIView() { CacheUI = true; }

    void OnOpen(const ChangeSceneUIPram &pram)
    {
        if(IsShowing())
            return Log::Warning("the scene is changing already");
        FitHalves();
        Run(PlayCurtain(*this, pram, Format("BigBg_SceneFuben{0}", std::clamp(pram.dungeonLookType, 1, 5)),
                        {&ui().m_Left.m_Gate, &ui().m_Right.m_Gate}));
    }

private:
    // Each half clips its own copy of a picture that covers the whole screen, the notch included.
    void FitHalves()
    {
        const float notch = GameEntry::UIManager().adapterOffsetY;
        const Vec2 whole = {ui().Width(), ui().Height() + notch};
        for(auto *half : {&ui().m_Left, &ui().m_Right})
        {
            const float x = half == &ui().m_Left ? 0 : whole.x / 2;
            half->SetPosition({x, -notch});
            half->SetSize({whole.x / 2 + 1, whole.y}); // they overlap by one unit, so that no seam shows
            half->m_Gate.SetPosition({-x, 0});
            half->m_Gate.SetSize(whole);
        }
    }
};

static const Screen<DungeonChangeSceneUI_UIView> screen(UISortingOrder::DungeonChangeSceneUI_UIView);
