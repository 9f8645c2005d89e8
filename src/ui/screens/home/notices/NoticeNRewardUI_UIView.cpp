#include "data/player/DataManager.h"
#include "data/player/NoticeNRewardData.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiGameStage/UI_NoticeDescTag.h"
#include "ui/GuiGameStage/UI_NoticeNRewardUI.h"
#include "ui/screens/home/chests/OpenedChest.h"
#include <algorithm>

namespace
{
// Shows an announcement from the server, untranslated. Its button closes it and claims the gift, if there is one.
class NoticeNRewardUI_UIView final : public ScreenOf<GuiGameStage::UI_NoticeNRewardUI>
{
public:
    void OnOpen()
    {
        ui().m_com_NoticeNReward.m_btn_Get.OnClick([this] { BtnGetOnClick(); });
    }

private:
    void OnShow() override { InitUI(); }
    void InitUI();
    void BtnGetOnClick();
};
}

static const Screen<NoticeNRewardUI_UIView> screen(UISortingOrder::NoticeNRewardUI_UIView);

void NoticeNRewardUI_UIView::InitUI()
{
    const NoticeNRewardData &data = GameEntry::DataManager().NoticeNReward;
    auto &window = ui().m_com_NoticeNReward;
    window.m_txt_Title.SetWords(data.GetTitleTxt());
    window.m_ctrl_HasReward.Select(!data.GetRewardInfo().empty());

    // Long texts scroll instead of shrinking.
    gui::Text &words = static_cast<GuiGameStage::UI_NoticeDescTag &>(*window.m_tag_Desc.RowAt(0)).m_title;
    words.SetWords(data.GetContentTxt());
    const float height = std::max(words.TextSize().y + 16, window.m_tag_Desc.Height());
    window.m_tag_Desc.SetRowHeight(0, height);
    words.SetHeight(height);
}

// Grants the gift and removes the notice in one step. The chest window only shows the gift.
void NoticeNRewardUI_UIView::BtnGetOnClick()
{
    OpenedChest chest;
    chest.chestType = ChestType::Notice;
    chest.rewards = GameEntry::DataManager().NoticeNReward.GetRewardInfo();
    GameEntry::Event().FireNow(NoticeNRewardGetRewardEventArg());
    if(!chest.rewards.empty())
        GameEntry::UIManager().OpenUI(UISortingOrder::OpenChestUI_UIView, chest);
    AnalysisHelper::TraceEventWithData("announcement_close", {});
    Close();
}
