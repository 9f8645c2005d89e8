/*
 * Defines the windows of the two races and ties each to its sorting order. One template serves the
 * round invitation of both: the race type supplies state and texts, the UI type the layout, so a
 * change there affects both races. The rules windows add nothing to their base class. The
 * collection window receives a round when it opens, keeps its own copy and builds its tiles from
 * that copy and the config tables.
 */
#include "activities/races/ServerActivityModeRace.h"
#include "activities/races/ServerActivityRace.h"
#include "data/config/ConfigManager.h"
#include "data/tables/GoodModelInfo.h"
#include "data/tables/ModelCollectionInfo.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceCollectSeriousUI.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceGoodCom.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceOpenRoundUI.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceTipUI.h"
#include "ui/GuiActivityRace/UI_RaceOpenRoundUI.h"
#include "ui/GuiActivityRace/UI_RaceTipUI.h"
#include "ui/screens/activities/races/RaceTexts.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/album/GoodPictures.h"

using namespace GuiActivityRace;
using namespace GuiActivityModeRace;

namespace
{
// Between rounds: invites the player to win the level that starts the next one. Before the race unlocks, it shows the level it needs.
template <class Race, class UI> class RoundWindow final : public ScreenOf<UI>
{
public:
    void OnOpen()
    {
        // Evaluated once per opening; the tick below refreshes only the countdown, not this page.
        window().m_Ctrl_CanOpen.Select(race().ActivityCanOpen() ? "open" : "locked");
        window().m_CloseBtn.OnClick([this] { this->Close(); });
        window().m_GoBtn.OnClick([this] {
            this->Close();
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        });
        // Sets the countdown at once, so that it does not stay blank until the first tick.
        UpdateBySecond();
    }

private:
    static Race &race() { return GameEntry::DataManager().Get<Race>(); }
    // `this->` is required here, because the base class depends on a template parameter. Both
    // layouts must keep a member named m_OpenRoundCom.
    auto &window() const { return this->ui().m_OpenRoundCom; }

    void UpdateBySecond() override { window().m_TimeText.SetTitle(TimeLeft(race().GetActivityEndTime())); }
    void OnLanguage() override
    {
        window().m_RoundText.SetText(RaceTexts::Round(race()));
        window().m_LockTipText.SetText(RaceTexts::Goal(race()));
        UIController::PreViewBtnLanguage(window().m_LockBtn, race().kind.type);
    }
};

using RaceOpenRoundUI_UIView = RoundWindow<ServerActivityRace, UI_RaceOpenRoundUI>;
using ModeRaceOpenRoundUI_UIView = RoundWindow<ServerActivityModeRace, UI_ModeRaceOpenRoundUI>;

class RaceTipUI_UIView final : public ScreenOf<UI_RaceTipUI>
{
};

class ModeRaceTipUI_UIView final : public ScreenOf<UI_ModeRaceTipUI>
{
};

// The goods that count in the model race, each with the number collected in the round that the track shows. If that is lost, the race has
// settled it already.
class ModeRaceCollectSeriousUI_UIView final : public ScreenOf<UI_ModeRaceCollectSeriousUI>
{
public:
    void OnOpen(const ActivityRaceRound &shown)
    {
        // Copied, because SetModelCom reads it whenever a tile is drawn, which may be after the
        // caller's round is gone.
        round = shown;
        const int seriesId = GameEntry::DataManager().Get<ServerActivityModeRace>().GetTargetModeId();
        // Has to be set before Show, whose callback reads the series through this pointer.
        series = &GameEntry::ConfigManager().modelCollectionInfoDic[seriesId];
        auto &window = ui().m_PiggyBankCom;
        window.m_Btn_Cancel.OnClick([this] { Close(); });
        window.m_ItemList.Show<UI_ModeRaceGoodCom>(
            int(series->modeSeries.size()), [this](int index, UI_ModeRaceGoodCom &tile) { SetModelCom(tile, series->modeSeries[index]); });
    }

private:
    // Dereferences `series` without a test, so OnOpen must have run first.
    void OnLanguage() override { ui().m_PiggyBankCom.m_Text_Title.SetText(GetLang(series->titleName)); }
    void SetModelCom(UI_ModeRaceGoodCom &tile, int id)
    {
        pictures.Show(tile.m_icon, GameEntry::ConfigManager().goodModelInfoDic[id].modeName);
        tile.m_NumText.SetText(ToText(round.Collected(id)));
    }

    ActivityRaceRound round;
    // Points into the config table and is not owned here.
    const ModelCollectionInfo *series = nullptr;
    GoodPictures pictures;
};
}

// These objects exist for what their constructors do; nothing below refers to them by name.
static const Screen<RaceOpenRoundUI_UIView> raceRound(UISortingOrder::RaceOpenRoundUI_UIView);
static const Screen<RaceTipUI_UIView> raceRules(UISortingOrder::RaceTipUI_UIView);
static const Screen<ModeRaceOpenRoundUI_UIView> modeRaceRound(UISortingOrder::ModeRaceOpenRoundUI_UIView);
static const Screen<ModeRaceTipUI_UIView> modeRaceRules(UISortingOrder::ModeRaceTipUI_UIView);
static const Screen<ModeRaceCollectSeriousUI_UIView> modeRaceSeries(UISortingOrder::ModeRaceCollectSeriousUI_UIView);
