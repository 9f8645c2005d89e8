#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_GainUI.h"
#include <array>
#include <optional>

struct UpdateGainSelectEventArg;

// Where the pre-level window is opened from: the home screen, or an ended level.
enum class GainState
{
    FirstTry = 0,
    NextTry = 1, // the next level, or the same one again
    AfterGivingUp = 2,
    AfterStars = 3, // the next level, after the stars were counted
};

// Call this after a main level was given up.
void OfferNextTry(GainState state);

// The pre-level window: shows the level's number and difficulty, and lets the player choose boosters.
class GainUI_UIView final : public ScreenOf<GuiGameStage::UI_GainUI>
{
public:
    void OnOpen(GainState opened);

private:
    enum class Choice // the values are those of LevelEntry
    {
        No = 0,
        Own = 1,
        Free = 2
    };
    struct Selector
    {
        PropType prop;
        GuiGameStage::UI_BossterSelector &button;
        std::int64_t freeTime;
        int level;  // unlock level
        int before; // the choice for the previous try, as in LevelEntry
        Choice &choice;
    };
    std::array<Selector, 2> Selectors();

    void OnEnable() override;
    void OnLanguage() override;
    void OnShow() override;
    void OnCloseHandle() override;
    void ShowGoods(int level);
    void ShowSelector(const Selector &selector);
    void OnUpdateGainCountdown();
    void OnUpdateGainSelect(const UpdateGainSelectEventArg &bought);
    void PlayBtnClick();
    std::optional<Selector> NewBooster();
    void ShowGuide(const Selector &selector);
    void EndGuide();
    void StopGuide();
    Task<> CountDouble();

    GainState state = GainState::FirstTry;
    int levelId = 0;
    Choice magnetState = Choice::No;
    Choice timeState = Choice::No; // of the extra tray place
    bool playsOn = false, isGuide = false;
    Weak<gui::Object> hand; // the guide's hand
};
