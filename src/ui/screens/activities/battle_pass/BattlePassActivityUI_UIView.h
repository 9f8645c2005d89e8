#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiActivityBattlePass/UI_BattlePassActivityUI.h"
#include "ui/screens/activities/battle_pass/BigBubbleInfo.h"
#include "ui/screens/home/chests/OpenedChest.h"

struct ActivityEndEventArg;
namespace GuiActivityBattlePass
{
class UI_BattlePassListItemBottomCom;
class UI_BattlePassListItemBottomReachedCom;
class UI_BattlePassListItemCom;
class UI_BattlePassRowLight;
}

// The season's track: a list with a header, a row for each level and the vault at its end. The screen first draws what the player saw last
// time and then animates to the present. On the first visit of a season a guide runs instead.
class BattlePassActivityUI_UIView final : public ScreenOf<GuiActivityBattlePass::UI_BattlePassActivityUI>, public ChestHost
{
public:
    void OnOpen();
    void InitUI(); // draws the state that was shown last and marks the present one as shown
    void AfterRewardAnimation() override { InitUI(); }

private:
    using Cell = GuiActivityBattlePass::UI_BattlePassBlockCom;

    // The frame and the rows
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override;
    void UpdateBySecond() override { SetTimeInfo(); }
    void SetTimeInfo();
    void ActivityBattlePassEnd(const ActivityEndEventArg &end);
    void OnActivateBattlePass();
    void OnClickTip();
    GuiActivityBattlePass::UI_PB_BattlePass &dataProgressBar() const;
    void ShowLevelOnBar(int level, int progress);
    std::string GetListItemResource(int index) const;
    void BattlePassListItemRenderer(int index, gui::Component &row);
    void InitListItemByInfo(GuiActivityBattlePass::UI_BattlePassListItemCom &row, int level);
    void InitListItemByInfo(GuiActivityBattlePass::UI_BattlePassListItemBottomCom &row);
    void InitListItemByInfo(GuiActivityBattlePass::UI_BattlePassListItemBottomReachedCom &row);
    void PlayHighlight(gui::Transition &highlight) const;
    float GetScrollPanePosYByChestID(int chestId) const;                    // puts the level's row at the top of the list
    float GetMidPosYByChestID(int chestId) const;                           // puts it in the middle
    gui::Component *RowOf(int level) const;                                 // null while it is out of view
    GuiActivityBattlePass::UI_BattlePassRowLight *LightOf(int level) const; // the same

    // Reward cells, tips and claims
    BigBubbleInfo GetBubbleInfo(int level, PassSide side) const;
    void SetBigBubble(Cell &cell, const BigBubbleInfo &info);
    void OnClickBlockBtn(Cell &cell, const BigBubbleInfo &info);
    void OnClickFinalReward(gui::Object &chest, gui::Transition &shake);
    void ShowTip(const gui::Object &target, int page);
    void CloseTipWindown();
    Task<> OnGetReward(Cell &cell, BigBubbleInfo info);

    // The progress animation
    Task<> PlayOpening();
    bool IsStateChanged() const;
    Task<> ProgressChange();
    Task<> FillBar(int keys);
    Task<> AnimateLevels();
    Task<> AnimateRows();
    Task<> AnimateVault();
    Task<> InitBattlePassParticleSystem();
    void BurstAtJewel();

    // The first-visit guide
    Task<> GuideStart();
    Task<> ShowWholeTrack();
    Task<> GuideToCell(PassSide side, std::string page, bool *waiting);
    Task<> GuideToProgressBar();

    int TempChestID = 0, TempProgress = 0, TempTotalCoinCnt = 0; // the state that is drawn
    int litLevel = 0;                                            // the highlighted row; -1 while the highlight moves
    double highlightAniStartTime = 0;
    bool guideNeedClaimReward = false, guideNeedClickPB = false, guideNeedClickLocked = false;
};
