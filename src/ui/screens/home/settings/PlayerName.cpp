/*
 * Checks a name on the device and sends it to the server. Callers run IsValid first, because
 * Upload does not check the name itself. Both report problems as a toast.
 */
#include "ui/screens/home/settings/PlayerName.h"
#include "engine/base/Text.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SharedNames.h"
#include "net/NetManager.h"
#include "net/protocol/Words.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/screens/common/TipUI_UIView.h"

static void Tip(const char *key) { TipUI_UIView::Tip(GameEntry::LanguageData().GetLocalization(key)); }

bool PlayerName::IsValid(const std::string &name)
{
    const std::size_t length = CountCharacters(name);
    // Blanks count towards the length, but a name of blanks alone is refused: three spaces have
    // length 3 and still fail.
    if(length >= 3 && length <= 15 && !Trimmed(name).empty())
        return true;
    Tip("Only 3-15 characters can be entered.");
    return false;
}

static void RenameSuccess()
{
    GameEntry::Event().Fire(UpdatePlayerNameEventArg());
    Tip("Rename succeed");
}

void PlayerName::Upload(const std::string &name, std::function<void(bool)> answered)
{
    AnalysisHelper::ChangeUserProperties(1, "curr_name", name);
    // The caller's callback runs first, then the event and the toast.
    const auto onReply = [answered = std::move(answered)](bool stored) {
        answered(stored);
        if(stored)
            RenameSuccess();
        else
            Tip(TextKey::NetworkError);
    };
    GameEntry::NetManager().AsyncUploadPlayerName(onReply, name);
}
