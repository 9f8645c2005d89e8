#include "ui/screens/level/LevelLosses.h"
#include "data/ActivityAnswers.h"
#include "data/DataManager.h"
#include "engine/base/Text.h"
#include "game/GameController.h"
#include "ui/GuiGameStage/UI_Com_FailedUIInfo.h"
#include "ui/GuiGameStage/UI_LoseResCom.h"
#include "ui/screens/GuiExtension.h"

namespace
{
struct Loss
{
    std::string picture, text;
    bool isPrize = false;
};
}

static std::vector<Loss> Losses()
{
    const GameController &game = GameEntry::GameController();
    const bool normal = game.GetCurentGameMode() == GameMode::normal;
    std::vector<Loss> losses;
    const auto count = [&](const char *picture, int lost) {
        if(lost > 0)
            losses.push_back({picture, Format("x{0}", lost)});
    };
    if(const RewardSetInfo *prize = game.GetDisposableLevelRewardInfo(0, true); prize && normal)
        for(const auto &[type, amount] : GetRewardTypeCnt(*prize))
            losses.push_back({GuiExtension::GetRewardItemUrl(type), GuiExtension::GetRewardItemText(type, amount), true});
    count("heart", !game.IsInfiniteHp() && game.IsCostHp());
    count("coin", game.GetLevel() ? game.GetLevel()->collectGoldCount : 0);
    count("star", game.GetCombo().starCount);
    count("rewards/ticket", normal ? GameEntry::DataManager().activities->InstanceTickets(game.GetLevelHardIndex()) : 0);
    return losses;
}

void InitLoseResCom(GuiGameStage::UI_Com_FailedUIInfo &info)
{
    const std::vector<Loss> losses = Losses();
    const int count = int(losses.size());
    info.m_loseRes.Select(losses.empty() ? "nothing" : "some");
    gui::List &list = info.m_com_LoseResInfo.m_LoseResList;
    list.SetGap({count > 1 ? std::min(70.f, (list.Width() - 126 * float(count)) / float(count - 1)) : 0, 0});
    list.Show<GuiGameStage::UI_LoseResCom>(count, [&](int index, GuiGameStage::UI_LoseResCom &cell) {
        cell.m_Icon.SetUrl(losses[index].picture);
        cell.m_NumText.SetText(losses[index].text);
        cell.m_Cross.Select(losses[index].isPrize);
    });
    list.SetRenderer({});
}
