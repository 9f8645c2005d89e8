#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiActivityTreasureHunting/UI_TreasureHuntingUI.h"
#include "ui/screens/activities/treasure_hunting/DigMap.h"
#include <optional>

// The dig: the current round's map, its target picture and the boxes of all rounds. The record changes with the tap; what follows is
// animation, and reopening the screen catches up with whatever was interrupted.
class TreasureHuntingUI_UIView final : public ScreenOf<GuiActivityTreasureHunting::UI_TreasureHuntingUI>
{
public:
    void OnOpen();
    void Tr_appear(); // shows the end text

private:
    GuiActivityTreasureHunting::UI_TreasureHuntingCom &TreasureCom() const { return ui().m_Com_TreasureHunting; }
    GuiActivityTreasureHunting::UI_TreasureHuntingBox &Box(int round) const;
    void OnLanguage() override;
    void OnDisable() override;
    void UpdateBySecond() override;

    void InitUI();
    void InitData();
    void InitProgressCom();
    void UpdataCount();

    void onClickItem(int cell);
    Task<> Dig(int cell);
    Task<> OnRoundComplete();
    Task<> FinishRound();
    void OnRoundsComplete() { Run(BoxMoveTr()); }
    Task<> BoxMoveTr();
    Task<> Claim(int round);
    void ShowTip(const char *place, const std::string &key);
    void OnClose();

    Task<> GuideStart();
    Task<> GuideDig();
    Task<> GuideStep(gui::Object &subject, std::string key, int step);
    void ShowGuide(gui::Object &subject, const std::string &key, const char *place);

    std::optional<DigMap> map;
    int strikes = 0;           // hammers that are still coming down
    bool isCompleting = false; // OnRoundComplete is running
    bool closeFlag = false;    // the warning about leftovers has been shown
};
