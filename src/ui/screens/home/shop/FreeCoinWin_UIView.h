#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_FreeCoinWin.h"
#include "ui/screens/home/UIController.h"

// Offers coins for a video to a player without enough coins. Closing it opens the shop.
class FreeCoinWin_UIView final : public ScreenOf<GuiGameStage::UI_FreeCoinWin>
{
public:
    void OnOpen(NoGoldFrom from);

private:
    void OnEnable() override;
    void OnLanguage() override;
    void OnDisable() override;
    void OnClickWatchVideo();
    void OnWatchVideoCallback();
    void GoOn() const;

    NoGoldFrom fromScene = NoGoldFrom::Home;
    bool isWatch = false;
};
