#pragma once
#include "data/RewardType.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_SignInUI.h"

// The presents of seven days, as whoever gives them opens the window.
struct SignInGifts
{
    std::vector<RewardCounts> days;   // seven
    int collected = 0;                // days that are done: today is the next one
    std::function<void()> receive;    // gives the player today's
    std::function<void()> showFlight; // to the counters, once the window is gone
};

// Seven days of presents: those that were collected, and today's to be taken.
class SignInUI_UIView final : public ScreenOf<GuiGameStage::UI_SignInUI>
{
public:
    void OnOpen(const SignInGifts &opened);

private:
    void OnLanguage() override;
    Task<> OnReceive();

    SignInGifts gifts;
};
