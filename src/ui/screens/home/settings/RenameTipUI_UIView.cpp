/*
 * Offers the present name for editing. The confirm button and submitting the field both lead to
 * OnClickConfirm, which checks the name, skips the upload of an unchanged one and closes the
 * window once an upload succeeds.
 */
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GoodModels.h"
#include "net/NetManager.h"
#include "net/UserInfo.h"
#include "ui/GuiGameStage/UI_RenameTipUI.h"
#include "ui/screens/home/settings/PlayerName.h"

// Asks for the player's name before other players see it.
class RenameTipUI_UIView final : public ScreenOf<GuiGameStage::UI_RenameTipUI>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_RenameTipCom;
        window.m_Good.SetTexture(GameEntry::GoodModels().GetPicture("teddy"));
        window.m_NameInput.SetWords(GameEntry::NetManager().User().PlayerName);
        window.m_NameInput.Submitted.Set([this] { OnClickConfirm(); });
        window.m_CloseBtn.OnClick([this] { Close(); });
        window.m_ConfirmBtn.OnClick([this] { OnClickConfirm(); });
    }

private:
    void OnLanguage() override { ui().m_RenameTipCom.m_NameInput.SetPrompt(GetLang("Your name?")); }

    void OnClickConfirm()
    {
        const std::string rename = ui().m_RenameTipCom.m_NameInput.GetText();
        // IsValid has already shown the toast; the window stays open for another try.
        if(!PlayerName::IsValid(rename))
            return;
        if(rename == GameEntry::NetManager().User().PlayerName)
            return Close();
        // The reply can come after the player has closed the window, so the callback holds only a
        // weak reference. A failed upload leaves the window open.
        PlayerName::Upload(rename, [window = Weak<RenameTipUI_UIView>(this)](bool stored) {
            if(window && stored)
                window->Close();
        });
    }
};

static const Screen<RenameTipUI_UIView> screen(UISortingOrder::RenameTipUI_UIView);
