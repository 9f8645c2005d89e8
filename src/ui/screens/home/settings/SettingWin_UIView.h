#pragma once
#include "frame/ui/ScreenOf.h"
#include "ui/GuiGameStage/UI_SettingWin.h"

// The settings window: sound and other switches, player name, language and social account.
class SettingWin_UIView final : public ScreenOf<GuiGameStage::UI_SettingWin>
{
public:
    void OnOpen();

private:
    void OnEnable() override;
    void OnLanguage() override;
    void InitLanguageBtn();
    void InitSelection();
    void InitPlayerID();
    void ReadName();
    void OnClickEditBtn();
    void Rename(const std::string &name);
    void OnSelectLanguage(int row);
    void OnFacebookData();
    void OnFacebookBtn();
    void Copy();
};
