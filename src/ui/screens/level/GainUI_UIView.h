#pragma once
#include "frame/GameTypes.h"
#include "frame/ui/ScreenOf.h"
#include "game/flow/GameController.h"
#include "ui/GuiGameStage/UI_GainUI.h"
#include <array>

struct UpdateGainCountdownEventArg;
struct UpdateGainSelectEventArg;

// Where the window before a level is opened from: the home screen, or over a level that has ended.
enum class GainState
{
    FirstTry = 0,
    NextTry = 1, // the next level, or the same again
    AfterGivingUp = 2,
    AfterStars = 3, // the next level, once the stars are counted
};

// After a level of the main road was given up.
void OfferNextTry(GainState state);

// Before each try of a level: its number, how hard it is, and the boosters that the player may take along.
class GainUI_UIView final : public ScreenOf<GuiGameStage::UI_GainUI>
{
public:
    void OnOpen(GainState opened);

private:
    enum class Choice
    {
        No = 0,
        Own = 1,
        Free = 2
    }; // as LevelEntry counts them
    struct Selector
    {
        PropType prop;
        GuiGameStage::UI_BossterSelector &button;
        std::int64_t freeTime;
        int level;  // from here on it can be chosen
        int before; // the choice for the last try, as LevelEntry counts them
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
    void StartGuide();
    void EndGuide();
    void StopGuide();
    Task<> CountDouble();

    GainState state = GainState::FirstTry;
    int levelId = 0;
    Choice magnetState = Choice::No, timeState = Choice::No;
    bool playsOn = false, isGuide = false;
    Weak<gui::Object> hand; // of the guide
};
