#pragma once
#include "team/TeamManager.h"
#include "ui/GuiGameStage/UI_MemberCom.h"

// The members of the player's club. A tap on a row gives the leader a menu to hand the club over or to remove that member.
class MemberTab : public Trackable
{
public:
    explicit MemberTab(GuiGameStage::UI_MemberCom &memberCom);
    void InitMember() { loading = Load(); }

private:
    using Change = TeamManager::Outcome (TeamManager::*)(std::int64_t playerId);

    Task<> Load();
    void ShowHead();
    void OnFocusInMemberItem(int index, const gui::Object &row);
    void OnTouch(const gui::Touch &touch);
    void HideMenu() { memberCom.m_LeaderEditCom.SetVisible(false); }
    void Confirm(const std::string &question, Change change);
    Task<> Apply(Change change, std::int64_t playerId);

    GuiGameStage::UI_MemberCom &memberCom;
    std::vector<MemberInfo> shown;
    std::int64_t SelectPlayerId = 0;
    Task<> loading, changing;
};
