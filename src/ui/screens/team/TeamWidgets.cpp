/*
 * Drawing helpers shared by the club and ranking screens. They turn ids, places and refusals into
 * picture addresses and localized texts, and keep no state of their own.
 */
#include "ui/screens/team/TeamWidgets.h"
#include "data/config/GameConfig.h"
#include "engine/base/Text.h"
#include "frame/LanguageDataComponent.h"
#include "frame/SharedNames.h"
#include "ui/GuiGameStage/UI_MemberItem.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/TipUI_UIView.h"

void TeamWidgets::ShowBadge(gui::Loader &loader, int badgeId)
{
    // Ids count from 0 but the pictures from 1, so id 0 loads 徽章-1.
    loader.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiTeamIcon, Format("徽章-{0}", badgeId + 1)));
}

void TeamWidgets::ShowRowGround(gui::Loader &ground, bool own)
{
    ground.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, own ? "列表底条-自己" : "列表底条"));
}

// `index` counts from 0 and `medal` is a picture name with {0} for the place. Index 0 with
// "圆标-{0}" loads 圆标-1, while index 3 shows the text "4". Visibility is set both ways, so a row
// used before for another place comes out right.
void TeamWidgets::ShowPlace(gui::Loader &loader, gui::Text &text, int index, const std::string &medal)
{
    const bool hasMedal = index < 3;
    loader.SetVisible(hasMedal);
    text.SetVisible(!hasMedal);
    if(hasMedal)
        loader.SetUrl(GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, Format(medal, index + 1)));
    else
        text.SetText(ToText(index + 1));
}

void TeamWidgets::ShowMember(GuiGameStage::UI_MemberItem &row, int index, const MemberInfo &member)
{
    ShowPlace(row.m_RankLoader, row.m_RankText, index, "圆标-{0}");
    // Marks the player's own row by id, since names need not be unique.
    ShowRowGround(row.m_BG, member.PlayerId == GameEntry::Team().User().PlayerId);
    row.m_LeaderIcon.SetVisible(member.IsLeader);
    row.m_NameText.SetWords(member.Name);
    row.m_HelpsCountText.SetText(ToText(member.HelpCount));
    row.m_LevelCountText.SetText(ToText(member.Level));
}

std::string TeamWidgets::MemberCount(int members) { return Format("{0}/{1}", members, GameConfig::MaxTeamMembersNumber); }

std::string TeamWidgets::Localized(const std::string &key) { return GameEntry::LanguageData().GetLocalization(key); }
void TeamWidgets::Tip(const std::string &key) { TipUI_UIView::Tip(Localized(key)); }

// Called after a request has failed. None then means that no reason for a refusal was given, which
// is why it is reported as a network error.
void TeamWidgets::TipFailure(TeamManager::Refusal refusal)
{
    switch(refusal)
    {
    case TeamManager::Refusal::NameTaken:
        return Tip("This club name is taken");
    case TeamManager::Refusal::ClubFull:
        return Tip("This club is full");
    case TeamManager::Refusal::LevelTooLow:
        return Tip("Your level is too low for this club");
    case TeamManager::Refusal::Other:
        return Tip("This is not possible right now");
    case TeamManager::Refusal::None:
        return Tip(TextKey::NetworkError);
    }
}
