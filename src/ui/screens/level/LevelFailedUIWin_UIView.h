#pragma once
#include "frame/ui/ScreenOf.h"
#include "game/play/Level.h"
#include "ui/GuiGameStage/UI_LevelFailedUIWin.h"
#include "ui/screens/level/LevelOffers.h"

// The window of a lost level. The player continues for coins, a video or an undo (the first time for free), or gives up.
class LevelFailedUIWin_UIView : public ScreenOf<GuiGameStage::UI_LevelFailedUIWin>
{
public:
    LevelFailedUIWin_UIView() = default;
    void OnOpen(FailedType type);

protected:
    // What a game mode's own failure window leaves out. Such a window derives from this class and passes its variant to the constructor.
    struct Variant
    {
        bool hasVideo = true;
        bool showsProgress = true;
        bool opensLock = true; // coins can open a shelf if only locked goods are left
        bool offersWhenFull = true, offersWhenTimeIsUp = true;
        bool undoNamesMode = true; // the analytics reason of a bomb's paid undo ends with the game mode
    };
    explicit LevelFailedUIWin_UIView(const Variant &variant) : variant(variant) {}
    virtual void ShowLosses(GuiGameStage::UI_Com_FailedUIInfo &info);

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
    void ShowCoins();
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

    Variant variant;
    FailedType failedType = FailedType::out_of_space;
    bool isAnswered = false; // the window is closing
    LevelOffers offers;
    Task<> bomb; // the bomb's count-down animation
};
