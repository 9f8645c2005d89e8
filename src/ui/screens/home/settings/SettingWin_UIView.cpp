/*
 * Connects the settings window: switches, name, language list, account and links. OnOpen wires the
 * buttons and fills in the values, OnLanguage rewrites the texts that depend on the language, and
 * OnFacebookData repaints the account buttons after a login or like event as well as from
 * OnLanguage. ReadName puts the name held by the network user data back into the field, so a
 * refused or failed rename does not stay on show.
 */
#include "ui/screens/home/settings/SettingWin_UIView.h"
#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "platform/device/PlatformUtilityManager.h"
#include "platform/social/FacebookManager.h"
#include "platform/store/InAppPurchaseHelper.h"
#include "ui/GuiGameStage/UI_LanguageButton.h"
#include "ui/screens/common/TipUI_UIView.h"
#include "ui/screens/home/settings/PlayerName.h"
#include "ui/screens/home/settings/SocialGifts.h"
#include "ui/screens/home/settings/Switches.h"
#include <algorithm>

static const Screen<SettingWin_UIView> screen(UISortingOrder::SettingWin_UIView);

namespace
{
// The index in the table below is also the row in the list, so selecting and showing a language
// both depend on its order.
struct Choice
{
    Language language;
    const char *name;
};
}

// In the order of the list. Each name is written in its own language.
static constexpr Choice languages[] = {
    {Language::English, "English"},    {Language::French, "Français"},
    {Language::German, "Deutsch"},     {Language::Japanese, "日本語"},
    {Language::Korean, "한국어"},      {Language::Spanish, "Español"},
    {Language::Portugal, "Português"}, {Language::Russian, "Русский"},
    {Language::Italian, "Italiano"},   {Language::TraditionalChinese, "繁體中文"},
};

static void OnRestore() { InAppPurchaseHelper::Restore(); }
static void OnContactUs() { PlatformUtilityManager::OpenFeedbackEmail(); }
static void PrivacyPolicy() { PlatformUtilityManager::OpenNativeUrl(GameConfig::PrivacyPage); }

void SettingWin_UIView::OnOpen()
{
    auto &window = ui().m_SettingCom;
    BindSwitches(window.m_Btn_Music, window.m_Btn_Sound, window.m_Btn__Vibrate, window.m_Btn_OutLineTip);
    window.m_ctrl_HasTipFunc.Select(GameEntry::DataManager().GameConfigData.TipOutLineFuncSwitch);

    window.m_Good.SetTexture(GameEntry::GoodModels().GetPicture("duck"));
    // The field can be edited only after the edit button has unlocked it; submitting clicks that
    // button again, so both ways of finishing run OnClickEditBtn.
    window.m_InputText_Name.SetTouchable(false);
    window.m_InputText_Name.Submitted.Set([&window] { window.m_Btn_Edit.Click(); });
    window.m_Btn_Edit.OnClick([this] { OnClickEditBtn(); });
    ReadName();

    window.m_Btn_SettingClose.OnClick([this] { Close(); });
    window.m_Btn_Language.OnClick([&window] {
        window.m_page.Select("languages");
        window.m_ToLanguages.Play();
    });
    window.m_Btn_LangClose.OnClick([&window] {
        window.m_page.Select("settings");
        window.m_ToSettings.Play();
    });
    InitLanguageBtn();
    InitSelection();
    InitPlayerID();

    window.m_Btn_LeaveView.OnClick(OnRestore);
    window.m_Btn_ContactUs.OnClick(OnContactUs);
    window.m_Btn_Contect.OnClick(OnContactUs);
    window.m_Btn_Private_Policy.OnClick(PrivacyPolicy);
    window.m_Btn_Facebook.OnClick([this] { OnFacebookBtn(); });
    window.m_Btn_Like.OnClick(FacebookManager::Like);
    window.m_NativeInfo.SetText(PlatformUtilityManager::GetAppVersion());
}

// Both events lead to the same repaint, which reads the current state and needs nothing from the
// event.
void SettingWin_UIView::OnEnable()
{
    GameEntry::Event().Subscribe<FacebookLoginEventArg>(*this, &SettingWin_UIView::OnFacebookData);
    GameEntry::Event().Subscribe<FacebookLikeEventArg>(*this, &SettingWin_UIView::OnFacebookData);
}

void SettingWin_UIView::OnLanguage()
{
    ui().m_SettingCom.m_InputText_Name.SetPrompt(GetLang("Your name?"));
    ui().m_SettingCom.m_Btn_Like.m_n7.m_lang4.SetText(SocialGifts::TimeForLike());
    // If the current language is not in the table, the button keeps its text.
    for(const Choice &choice : languages)
        if(choice.language == GameEntry::LanguageData().CurLanguage())
            ui().m_SettingCom.m_Btn_Language.m_n2.SetText(choice.name);
    OnFacebookData();
}

// ---- language ----

void SettingWin_UIView::InitLanguageBtn()
{
    gui::List &list = ui().m_SettingCom.m_List_Language;
    // Writes into rows that the list already has, so it needs at least ten of them, one for each
    // language.
    for(int row = 0; const Choice &choice : languages)
        static_cast<GuiGameStage::UI_LanguageButton &>(*list.RowAt(row++)).m_n2.SetText(choice.name);
    list.RowClicked().Set([this](int row, gui::Component &) { OnSelectLanguage(row); });
}

void SettingWin_UIView::InitSelection()
{
    // The position in the table is the row: Korean gives 4. A language outside the table gives -1
    // instead of a row.
    const auto *current = std::ranges::find(languages, GameEntry::LanguageData().CurLanguage(), &Choice::language);
    ui().m_SettingCom.m_List_Language.SetSelected(current == std::end(languages) ? -1 : int(current - languages));
}

void SettingWin_UIView::OnSelectLanguage(int row)
{
    // The row indexes the table directly. The language changes first, so that whatever the event
    // refreshes reads the new one.
    GameEntry::LanguageData().OnChangeLanguage(languages[row].language);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

// ---- name ----

void SettingWin_UIView::ReadName() { ui().m_SettingCom.m_InputText_Name.SetWords(GameEntry::NetManager().User().PlayerName); }

// Runs at both ends of an edit: the button's selected state tells whether it begins or has just
// ended.
void SettingWin_UIView::OnClickEditBtn()
{
    auto &input = ui().m_SettingCom.m_InputText_Name;
    const bool begins = ui().m_SettingCom.m_Btn_Edit.Selected();
    input.SetTouchable(begins);
    if(begins)
    {
        input.TakeFocus();
        input.SelectAll();
        return;
    }
    gui::Stage::Current().SetFocus(nullptr);
    Rename(input.GetText());
}

// Three cases put the stored name back: an access code, which is tested first and is neither
// validated nor uploaded, an invalid name, and the server's reply. An unchanged name needs
// nothing, as the field already shows it. The reply is handled alike for success and failure,
// because ReadName shows whichever name the user data then holds.
void SettingWin_UIView::Rename(const std::string &name)
{
    GameConfigData &config = GameEntry::DataManager().GameConfigData;
    if(config.IsAccessCode(name))
    {
        if(const std::string answer = config.OpenClientTest(); !answer.empty())
            TipUI_UIView::Tip(answer);
        ReadName();
    }
    else if(!PlayerName::IsValid(name))
        ReadName();
    else if(name != GameEntry::NetManager().User().PlayerName)
        PlayerName::Upload(name, [window = Weak<SettingWin_UIView>(this)](bool) {
            if(window && !window->ui().m_SettingCom.m_Btn_Edit.Selected()) // the player may be typing the next name
                window->ReadName();
        });
}

// ---- account ----

void SettingWin_UIView::OnFacebookData()
{
    auto &window = ui().m_SettingCom;
    const bool loggedIn = FacebookManager::IsLogin;
    window.m_Btn_Facebook.m_Logined.Select(loggedIn);
    window.m_Btn_Facebook.m_titleText.SetWords(loggedIn ? GetLang("设置界面注销:") + FacebookManager::FacebookId : GetLang("设置界面登录"));
    // The red mark is switched off once the setting says that the player has liked the page.
    const bool liked = GameEntry::PlayerSettingComponent().ReadSetting(PlayerSettingEnum::IsFacebookliked);
    window.m_Btn_Like.m_redmark.Select(liked ? "no" : "yes");
}

// Logging in starts at once, but logging out first opens the page that asks for confirmation.
void SettingWin_UIView::OnFacebookBtn()
{
    if(!FacebookManager::IsLogin)
        FacebookManager::Login(FacebookManager::ByHand);
    else
        GameEntry::UIManager().OpenUI(UISortingOrder::FacebookActionUI_UIView, FacebookActionUIEnum::LogOutSure);
}

void SettingWin_UIView::InitPlayerID()
{
    auto &button = ui().m_SettingCom.m_Btn_PlayerID;
    button.SetTitle("ID:" + GameEntry::Device().GetShownId());
    button.OnClick([this] { Copy(); });
}

void SettingWin_UIView::Copy()
{
    // New players get neither a copy nor a toast.
    if(GameEntry::NetManager().User().NewPlayer())
        return;
    // Copies the bare ID, without the "ID:" that the button shows.
    gui::TextInput::CopyText(GameEntry::Device().GetShownId());
    TipUI_UIView::Tip(GetLang("The device ID has been copied"));
}
