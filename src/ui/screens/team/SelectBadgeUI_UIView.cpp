/*
 * Shows the badges as a list and writes the tapped one straight into TeamManager's CreateTeamInfo.
 * That field is the only record of the choice: the rows read it to mark themselves, and an event
 * tells other listeners that it changed.
 */
#include "engine/base/Log.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiGameStage/UI_BadgeItem.h"
#include "ui/GuiGameStage/UI_SelectBadgeUI.h"
#include "ui/screens/team/TeamWidgets.h"

using GuiGameStage::UI_BadgeItem;

// Picks the badge of the club being created. The choice holds from the tap on; there is nothing to confirm.
class SelectBadgeUI_UIView final : public ScreenOf<GuiGameStage::UI_SelectBadgeUI>
{
public:
    void OnOpen()
    {
        auto &window = ui().m_SelectBadgeCom;
        window.m_CloseBtn.OnClick([this] { Close(); });
        window.m_BadgeList.Show<UI_BadgeItem>(TeamInfo::badges,
                                              [this](int index, UI_BadgeItem &item) { BadgeListItemRenderer(index, item); });
        // Badge ids count from 0 like the rows, so the id serves as the row number.
        window.m_BadgeList.ScrollToRow(GameEntry::Team().CreateTeamInfo.BadgeId);
    }

private:
    void BadgeListItemRenderer(int index, UI_BadgeItem &item)
    {
        TeamWidgets::ShowBadge(item.m_BadgeLoader, index);
        item.m_select.Select(index == GameEntry::Team().CreateTeamInfo.BadgeId ? "yes" : "no");
        item.OnClick([this, index, &item] { OnClickItem(index, item); });
    }

    void OnClickItem(int index, UI_BadgeItem &item)
    {
        // Must come before the event and the refresh, since the rows, when drawn again, compare
        // themselves with this value.
        GameEntry::Team().CreateTeamInfo.BadgeId = index;
        Log::Info("click badge id is {0}", index + 1);
        GameEntry::Event().Fire(UpdateBadgeSelectEventArg());
        item.m_Hop.Play();
        // Draws the rows again, which takes the mark off the old badge and sets it on the new one.
        ui().m_SelectBadgeCom.m_BadgeList.Refresh();
    }
};

static const Screen<SelectBadgeUI_UIView> screen(UISortingOrder::SelectBadgeUI_UIView);
