/*
 * Dresses the curtain for the coming scene and hands the change over to PlayCurtain as a routine
 * of this screen. While one change runs, another opening is ignored, its actions included. Closing
 * the screen clears that flag through OnDisable.
 */
#include "frame/start/ChangeSceneUI_UIView.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "frame/start/Curtain.h"
#include "frame/ui/UISortingOrder.h"

static const Screen<ChangeSceneUI_UIView> screen(UISortingOrder::ChangeSceneUI_UIView);

void ChangeSceneUI_UIView::OnOpen(const ChangeSceneUIPram &pram)
{
    if(std::exchange(changing, true))
        Log::Warning("the scene is changing already");
    else
        Run(PlayCurtain(*this, pram, SetLook(pram), {&ui().m_BG}));
}

// Returns the name of the picture on the curtain.
std::string ChangeSceneUI_UIView::SetLook(const ChangeSceneUIPram &pram)
{
    auto &icon = ui().m_IconCom;
    const std::string instance = Format("ActIns{0}", pram.ActInsDifficulty);
    icon.m_Festival.Select(0);
    if(!pram.IsActIns && icon.m_Festival.HasPage(pram.Festival))
        icon.m_Festival.Select(pram.Festival);
    if(pram.IsActIns && icon.m_hardCtrl.HasPage(instance))
    {
        icon.m_hardCtrl.Select(instance);
        // ActInsDifficulty 2 gives "BigBg_SceneActIns2".
        return "BigBg_Scene" + instance;
    }
    // An instance without a page of its own falls through to the look of changeType.
    if(pram.IsActIns)
        Log::Error("changeSceneUI SetSelectedPage Error");
    icon.m_hardCtrl.Select(pram.changeType);
    return Format("BigBg_Scene{0}", pram.changeType);
}
