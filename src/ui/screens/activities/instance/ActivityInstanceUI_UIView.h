#pragma once
#include "engine/gui/Stage.h"
#include "ui/GuiInstance/UI_ActivityInstanceUI.h"
#include "ui/screens/activities/instance/InstanceListItemComInfo.h"
#include "ui/screens/activities/instance/InstanceScreens.h"

// The map of the street fair: one row for each level, the first at the bottom. Whenever it is shown it plays back what has happened since
// the player last saw it, and takes no touches meanwhile. The first visits of a season explain the map.
class ActivityInstanceUI_UIView final : public InstanceScreen<GuiInstance::UI_ActivityInstanceUI>
{
public:
    void OnOpen(const std::string &reason); // for analytics; empty on returning from a level

private:
    void OnShow() override;
    void OnCloseHandle() override;
    void OnDisable() override;
    void Update() override;
    static void TraceEvent(const std::string &reason);

    int RowOf(int level) const { return int(itemInfoDic.size()) - level; }
    int LevelOf(int row) const { return int(itemInfoDic.size()) - row; }
    void SetGlistItemInfo();
    void InitLists();
    void InitList(gui::List &list, std::string InstanceListItemComInfo::*item);
    void OnCloudListScroll();
    float GetPosYByLevel(int level) const;
    void ScrollToLevel(int level);
    void InitHeadInfo();
    void InitBottomInfo();
    void OnClickBtnPlay();
    void OnClickBtnTest();
    void ShowGuide(bool visible);

    // The playback, in ActivityInstanceUI_UIViewPlayback.cpp
    Task<> AniEnumerator();
    Task<> Reveal(int level);
    Task<> ScrollToLevelTween(int level);
    Task<> BringInButtons();
    Task<> ShowWindow(UISortingOrder window);
    Task<> UntilClosed(UISortingOrder window);

    std::string seasonId;
    std::vector<InstanceListItemComInfo> itemInfoDic; // by row
    std::optional<gui::InputLock> untouchable;
    Task<> playback;
};
