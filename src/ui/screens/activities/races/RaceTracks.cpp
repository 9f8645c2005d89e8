/*
 * Shows the track of both races and animates what has changed since it was last seen. Opening
 * copies the round, settles a lost one and fills the lanes at the old points; RaceTween then moves
 * the ships and, once the round is decided, closes the screen. Each finished move writes its shown
 * points back to the race, so the next opening starts from there. One template holds all of this,
 * and the two classes add only their own types and, for the mode race, two buttons.
 */
#include "activities/races/ServerActivityModeRace.h"
#include "activities/races/ServerActivityRace.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceTrackCom.h"
#include "ui/GuiActivityModeRace/UI_ModeRaceUI.h"
#include "ui/GuiActivityRace/UI_RaceTrackCom.h"
#include "ui/GuiActivityRace/UI_RaceUI.h"
#include "ui/screens/activities/races/RaceTexts.h"
#include "ui/screens/common/TimeLeft.h"
#include "ui/screens/home/RewardBubble.h"

using namespace GuiActivityRace;
using namespace GuiActivityModeRace;

namespace
{
// Five lanes, on which the entrants move from the points last shown to their real ones. The screen shows a copy of the round, so a lost
// round is settled as soon as it opens, and closing it at any moment changes nothing.
template <class Race, class UI, class Lane> class TrackScreen : public ScreenOf<UI>
{
protected:
    using ScreenOf<UI>::ui;
    // Static, so that the lambdas for the rules button and for UntilUncovered can use it without
    // holding on to the screen.
    static Race &race() { return GameEntry::DataManager().Get<Race>(); }
    void OnEnable() override;

    // Filled by InitData and used by the lanes and the animation; the race's own round may be
    // settled while this copy is still on show.
    ActivityRaceRound round;

private:
    void OnShow() override;
    void OnLanguage() override;
    // RaceTween checks this flag after its waits, so that a screen the player has closed does not
    // open the round window.
    void OnCloseHandle() override { isLeaving = true; }
    // Runs every frame to follow changes of the screen size, and returns early when the size is
    // the same.
    void Update() override { InitUiAdaptive(); }
    void UpdateBySecond() override { ui().m_TimeText.SetTitle(TimeLeft(race().GetActivityEndTime())); }

    void InitData();
    void InitUiAdaptive();
    void RaceListItemRenderer(int index, Lane &lane);
    // The index is that of the entrant in PlayerList, not the place. The cast holds because
    // InitData fills the list with Lane rows.
    Lane &LaneOf(int index) const { return static_cast<Lane &>(*ui().m_RaceTrackList.RowAt(index)); }
    float PositionOf(const Lane &lane, int points) const;
    Task<> UntilUncovered() const;
    Task<> RaceTween();
    Task<> Move(int index, float seconds);

    // The size last given to the lanes; a zero size forces the next layout.
    Vec2 laneSize;
    bool isLeaving = false;
};

class RaceUI_UIView final : public TrackScreen<ServerActivityRace, UI_RaceUI, UI_RaceTrackCom>
{
};

class ModeRaceUI_UIView final : public TrackScreen<ServerActivityModeRace, UI_ModeRaceUI, UI_ModeRaceTrackCom>
{
public:
    void OnOpen()
    {
        ui().m_ModeShowBtn.OnClick([this] { GameEntry::UIManager().OpenUI(UISortingOrder::ModeRaceCollectSeriousUI_UIView, round); });
        // The track closes first, so the pre-level window does not open on top of it.
        ui().m_PlayBtn.OnClick([this] {
            Close();
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        });
    }
};

constexpr float secondsForWholeTrack = 3, secondsBehindPrevious = 0.2f, secondsAtTheFinish = 1.5f, secondsToSeeALoss = 1;

// ---- set-up ----

template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::OnEnable()
{
    ui().m_CloseBtn.OnClick([this] { this->Close(); });
    ui().m_TipBtn.OnClick([] { GameEntry::UIManager().OpenUI(race().kind.rulesScreen); });
}

template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::OnLanguage()
{
    ui().m_TitleText.SetText(RaceTexts::Round(race()));
    ui().m_TipText.SetText(RaceTexts::Goal(race()));
}

template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::OnShow()
{
    if(ui().m_RaceTrackList.Count() > 0) // shown again after being hidden
        return;
    // The rules may now cover the track, which is why RaceTween waits for UntilUncovered before it
    // moves anything.
    if(race().TakeTipPrompt())
        GameEntry::UIManager().OpenUI(race().kind.rulesScreen);
    InitData();
}

template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::InitData()
{
    // The order of these three steps matters: the copy and the decision to animate must both come
    // before SettleFailRound, which settles the lost round in the race's own data.
    round = race().Data().RaceRound;
    // A lost round runs the animation even if no ship has to move, because RaceTween is also what
    // closes the screen and leads on to the round window.
    const bool isAnimated = race().CheckNeedMove() || (race().RaceRound() && round.IsLost());
    race().SettleFailRound();
    isLeaving = false;
    laneSize = {};

    UpdateBySecond();
    ui().m_StarNumText.SetText(ToText(round.Distance()));
    ui().m_RaceTrackList.template Show<Lane>(int(round.PlayerList.size()),
                                             [this](int index, Lane &lane) { RaceListItemRenderer(index, lane); });
    // The renderer has done its work once the rows exist. Run again later, it would put the ships
    // back to their old points and replay the entry motion.
    ui().m_RaceTrackList.SetRenderer({});
    InitUiAdaptive();
    if(isAnimated)
        this->Run(RaceTween());
}

// The lanes share the list, which grows with the screen.
template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::InitUiAdaptive()
{
    gui::List &list = ui().m_RaceTrackList;
    const Vec2 size = {list.Width(), list.Height() / ActivityRaceRound::entrants};
    // Stores the new size and compares the old one in a single step. With five entrants, a list
    // 1000 high gives lanes of 200.
    if(std::exchange(laneSize, size) == size)
        return;
    for(int index = 0; index < list.Count(); ++index)
        list.SetRowHeight(index, size.y);
    for(int index = 0; index < list.Count(); ++index)
        LaneOf(index).SetSize(size);
}

template <class Race, class UI, class Lane> void TrackScreen<Race, UI, Lane>::RaceListItemRenderer(int index, Lane &lane)
{
    const ActivityRacePlayer &entrant = round.PlayerList[index];
    const int place = round.PlaceOf(index);
    lane.m_NameText.SetWords(entrant.Name.empty() ? this->GetLang("You") : entrant.Name);
    lane.m_ValueText.SetText(ToText(entrant.PassValue));
    lane.m_PlaceText.SetText(ToText(place));
    lane.m_player.Select(entrant.IsRobot() ? "rival" : "own");
    lane.m_Colour.Select(index);
    // Places 1, 2 and 3 get pages 0, 1 and 2, and the places without a prize share page 3.
    lane.m_rank.Select(std::min(place - 1, ActivityRaceRound::prizes));
    // Judged by the points last shown, not the real ones, so a ship that arrives during the
    // animation is marked by Move.
    lane.m_finish.Select(round.UIFinish(entrant) ? "yes" : "no");
    lane.m_Ship.SetX(PositionOf(lane, entrant.UIPassValue));
    // The place counts from 1 on screen but from 0 for GetAwardId.
    lane.m_BoxGroup.OnClick([this, &lane, place] { ShowRewardBubble(ui(), lane.m_BoxGroup, race().GetAwardId(place - 1)); });
    lane.m_Body.SetAlpha(0);
    // The lanes enter one after another: the first at once, the fifth after 0.2 seconds.
    lane.m_nameEntry.Play({.delay = 0.05f * float(index)});
}

template <class Race, class UI, class Lane> float TrackScreen<Race, UI, Lane>::PositionOf(const Lane &lane, int points) const
{
    // A finished ship stands at the finish point, not at the end point that the formula below
    // leads to. This test also keeps a distance of 0 out of the division.
    if(points >= round.Distance())
        return lane.m_FinishPointGraph.X();
    const float start = lane.m_StartPointGraph.X();
    // For example, with a start at 100, an end at 500 and a distance of 20, 5 points give 100 +
    // 400 * 5 / 20 = 200.
    return start + (lane.m_EndPointGraph.X() - start) * float(points) / float(round.Distance());
}

// ---- moving ----

template <class Race, class UI, class Lane> Task<> TrackScreen<Race, UI, Lane>::UntilUncovered() const
{
    return Until([] {
        UIManager &screens = GameEntry::UIManager();
        return !screens.GetShowingUI(race().kind.rulesScreen) && !screens.GetShowingUI(UISortingOrder::ModeRaceCollectSeriousUI_UIView);
    });
}

// All start together and stop in the order of their places. The screen closes some time after the player has arrived, or as soon as the
// third rival takes the last prize. If that one had only a step left, the screen stays until one can see it.
template <class Race, class UI, class Lane> Task<> TrackScreen<Race, UI, Lane>::RaceTween()
{
    co_await UntilUncovered();
    const std::vector<int> standings = round.Standings();
    // The entrant whose arrival settles the round: the player, at index 0, after a win, otherwise
    // the one in the last place with a prize.
    const int decides = round.IsWon() ? 0 : standings[ActivityRaceRound::prizes - 1];
    std::vector<Task<>> moves;
    float seconds = 0, untilDecided = 0;
    // Goes by place, and entrants without new points are skipped, so they take up no time in the
    // sequence.
    for(const int index : standings)
        if(const int gain = round.PlayerList[index].PassValue - round.PlayerList[index].UIPassValue)
        {
            // The first ship to move sets the pace: a gain of 10 on a distance of 30 takes 3 * 10
            // / 30 = 1 second. The next ones take 1.2 and 1.4 seconds, whatever their own gains.
            seconds = moves.empty() ? secondsForWholeTrack * float(gain) / float(round.Distance()) : seconds + secondsBehindPrevious;
            moves.push_back(Move(index, seconds));
            if(index == decides)
                untilDecided = seconds;
        }
    // An undecided round only plays its moves, and the screen stays open for the player to close.
    if(!round.IsWon() && !round.IsLost())
    {
        for(const Task<> &move : moves)
            co_await move;
        co_return;
    }

    // After a win with an arrival at 1 second, the screen stays for 2.5. After a loss it stays
    // until the deciding ship arrives, but at least 1 second, which also covers a ship that did
    // not move.
    const float stays = round.IsWon() ? untilDecided + secondsAtTheFinish : std::max(untilDecided, secondsToSeeALoss);
    co_await Seconds(stays);
    // The rules or the collection may have been opened during the wait, and the track must not
    // close beneath them.
    co_await UntilUncovered();
    if(round.IsLost() && !isLeaving && race().ActivityCanOpen())
        GameEntry::UIManager().OpenUI(race().kind.roundScreen);
    this->Close();
}

template <class Race, class UI, class Lane> Task<> TrackScreen<Race, UI, Lane>::Move(int index, float seconds)
{
    // Refers into the copied round, which must not be replaced while ships move. InitData alone
    // does that, and OnShow skips it once the list is filled.
    const ActivityRacePlayer &entrant = round.PlayerList[index];
    Lane &lane = LaneOf(index);
    const gui::Value target = {.x = PositionOf(lane, entrant.PassValue)};
    gui::Tween move(lane.m_Ship, gui::Property::X, target);
    co_await move.In(seconds, gui::Ease::Linear).Done();
    // Stored only after the ship has arrived, so points whose move was not played to its end still
    // count as unseen.
    race().SyncUIPassValue(index);
    if(!round.Finish(entrant))
        co_return;
    lane.m_finish.Select("yes");
    lane.m_Arrive.Play();
    // The pivot belongs to the screen and not to the lane, so the lower left corner of the box is
    // converted to the screen's coordinates.
    ui().m_EffectPivot.SetPosition(lane.m_BoxGroup.ToOther(ui(), {0, lane.m_BoxGroup.Height()}));
    gui::PlayEffect(ui().m_EffectPivot, "SuipianEffect");
    GameEntry::SoundComponent().PlaySound(entrant.IsRobot() ? SoundType::target : SoundType::success);
}
}

static const Screen<RaceUI_UIView> raceTrack(UISortingOrder::RaceUI_UIView);
static const Screen<ModeRaceUI_UIView> modeRaceTrack(UISortingOrder::ModeRaceUI_UIView);
