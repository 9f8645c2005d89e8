#pragma once
#include "frame/ui/ScreenOf.h"
#include "game/play/Level.h"
#include "ui/GuiGameStage/UI_LevelFailedUIWin.h"
#include "ui/screens/level/LevelOffers.h"

// A lost level: it goes on for coins, for a video, with an undo, or once for nothing; or it is given up.
class LevelFailedUIWin_UIView final : public ScreenOf<GuiGameStage::UI_LevelFailedUIWin>
{
public:
    void OnOpen(FailedType type);

private:
    struct Revive;
    const Revive &HowToRevive() const;

    void OnEnable() override;
    void OnLanguage() override;
    void OnShow() override;
    void OnDisable() override;
    void UpdateBySecond() override;
    void OnPurchase(const PurchaseEventArg &purchase);
    void ShowGoods(GuiGameStage::UI_FullTray &tray) const;
    void ShowBoxes();
    void ShowUndo();
    Task<> Appear();
    Task<> CountBomb();

    bool Pay(int price, const std::string &reason);
    void CostGoldRestartGame();
    void WatchAd();
    void UndoBomb();
    void ReviveForFree();
    void GoOn();
    Task<> Leave(bool goesOn);
    void GiveUp();
    void FinalGiveUp();

    FailedType failedType = FailedType::out_of_space;
    bool isAnswered = false; // it is on its way out
    LevelOffers offers;
    Task<> bomb; // ticks while the window is seen
};
