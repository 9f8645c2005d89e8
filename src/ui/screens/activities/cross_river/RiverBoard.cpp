/*
 * Settles a round of the run when the board opens and then plays it as a chain of coroutines.
 * InitData reads the shown and the reached position and both groups of entrants, places their
 * avatars and hands over to SettleRound, which resets data that was just read, so this order
 * matters. PlayStage plays one stage and fires an event that names the next, until TweenEndHandle
 * leads to the next window or closes the board. The stages share `avatarList` and the counts taken
 * at set-up. With no round to play, the board stays open for the guide, the tips and the play
 * button.
 */
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SoundComponent.h"
#include "frame/TimeComponent.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveAvatarCom.h"
#include "ui/GuiActivityJumpOverCave/UI_JumpOverCaveUI.h"
#include "ui/screens/activities/cross_river/RiverScreen.h"
#include "ui/screens/common/TimeLeft.h"

using namespace GuiActivityJumpOverCave;
using gui::Property, gui::Tween;

namespace
{
// The way across: a bank and seven stepping places, with the entrants standing on the place they have reached. A round that has not been
// shown is settled when the board opens and then played once, stage by stage.
class RiverBoard : public RiverScreen<UI_JumpOverCaveUI>
{
public:
    using RiverScreen::RiverScreen;
    void OnOpen();

private:
    // The values index the table in PlayStage, so both must keep the same order, with End last.
    enum Stage
    {
        PlayerJumps,
        OthersJump,
        EliminatedFall,
        RoundCounter,
        EntrantCounter,
        End
    };

    void UpdateBySecond() override;
    void InitData();
    void InitPlaces();
    void InitRaftAndLotusMove();
    Task<> PlaySpray();
    void InitStartPos(const ActivityCrossRiver::Entrants &entrants, int count);
    void SettleRound();
    // The result is dereferenced without a check, so a position outside that range must not get
    // here. GetPos and GetFallPos deal with the bank, position 0, themselves.
    UI_JumpOverCaveRockCom &Place(int position) const; // 1 to 7
    Vec2 GetPos(int position) const;
    Vec2 GetRandomPos(Vec2 pos, int index);
    Vec2 GetFallPos(int position, int fallIndex) const;

    // PlayStage fires this event after each stage with the number of the next one, which keeps the
    // chain going.
    void OnUIActionHandle(const CrossRiverUIActionEventArg &action) { Run(PlayStage(Stage(action.Stage))); }
    Task<> PlayStage(Stage stage);
    Task<> TweenMyToEndPos();
    Task<> TweenOtherToEndPos();
    Task<> TweenEliminateToEndPos();
    Task<> TweenLevelNumberText();
    Task<> TweenPlayerNumberText();
    void TweenEndHandle();
    Task<> Jump(int index, Vec2 target, float takeOffDelay, float delay);
    Task<> Fall(int index);
    Task<> Sink(int index);
    Task<> RemoveStartPlace();
    static Task<> TweenTextContent(gui::Text &text, gui::Object &graph, int startValue, int endValue, int maxValue, int count);

    void OnClickGuide();
    void OnGuideTipClose() { ui().m_Ctrl_MainBtn.Select("shown"); }
    void AddTip(gui::Object &tapped, const char *text, int page);
    void OnClickPlayBtn();
    void OnTimeoutRoundHandle() { Close(); }

    std::vector<RiverAvatar *> avatarList; // the survivors that are drawn, then the eliminated
    // 0 is the bank and 1 to 7 are the places.
    int startIndex = 0, endIndex = 0;      // the position shown last, and the one reached
    int startPlayerNumber = 0, endPlayerNumber = 0;
    int endAvatarCount = 0, eliminateAvatarCount = 0;
    // The run is open but the player is no longer among the survivors. `avatarList[0]` is then
    // somebody else or one of the eliminated.
    bool isFailed = false;
    std::optional<RiverResult> result; // set when this round wins the run
    Random random;
};

using JumpOverCaveUI_UIView = InLook<RiverBoard, CaveLook>;
using CrossRiverUI_UIView = InLook<RiverBoard, WaterLook>;
}

// One class serves both sets. The look given to InLook must be the one whose ID is used here,
// because the board opens its other windows through `look`.
static const Screen<JumpOverCaveUI_UIView> caveBoard(CaveLook.board);
static const Screen<CrossRiverUI_UIView> waterBoard(WaterLook.board);

static constexpr int rounds = ActivityCrossRiver::rounds;
static constexpr int playerColor = 6;                   // page of an avatar; the pages below are the others'
static constexpr int bankTipPage = 4, goldTipPage = 12; // of Ctrl_Guide; the places follow the bank

// ---- set-up ----

void RiverBoard::OnOpen()
{
    // Must come before InitData, which already draws colours and positions.
    random.Seed(std::uint64_t(TimeComponent::Ts()));
    ui().m_Btn_Close.OnClick([this] { Close(); });
    ui().m_Btn_Tip.OnClick([this] { GameEntry::UIManager().OpenUI(look.rules); });
    ui().m_Btn_Play.OnClick([this] { OnClickPlayBtn(); });
    ui().m_Graph_GuideMask.OnClick([this] { OnClickGuide(); });
    AddTip(ui().m_Btn_Gold, "gold", goldTipPage);

    EventComponent &events = GameEntry::Event();
    // Subscribed before InitData, since that may start the first stage, and without this handler
    // the chain would stop after it.
    events.Subscribe(*this, &RiverBoard::OnUIActionHandle);
    events.Subscribe<CrossRiverTimeoutRoundEventArg>(*this, &RiverBoard::OnTimeoutRoundHandle);
    events.Subscribe<CrossRiverGuideTipCloseEventArg>(*this, &RiverBoard::OnGuideTipClose);
    InitData();
    UpdateBySecond();
}

void RiverBoard::UpdateBySecond() { ui().m_Txt_Time.SetTitle(TimeLeft(TimeComponent::GetUnixTimeStampOfNextDay())); }

void RiverBoard::InitData()
{
    ActivityCrossRiver &river = CrossRiver();
    const int eliminatePlayerNumber = int(river.EliminatePlayerNameInitialDic.size());
    // Read before SettleRound, which brings the shown index up to date. Afterwards the two would
    // no longer tell that a round is to be played.
    startIndex = river.ShownRoundIndex;
    endIndex = river.RoundIndex;
    endPlayerNumber = int(river.PlayerNameInitialDic.size());
    // The counter starts from the number before the round: 70 survivors and 30 eliminated give
    // 100.
    startPlayerNumber = endPlayerNumber + eliminatePlayerNumber;
    // After round 1 at most 10 survivors are drawn, after round 7 at most 4.
    endAvatarCount = std::min(11 - endIndex, endPlayerNumber); // the places get smaller from round to round
    // Three is also the width of the table in GetFallPos, so a larger cap would read past its
    // rows.
    eliminateAvatarCount = std::min(eliminatePlayerNumber, 3);
    isFailed = river.IsOpened && !river.IsPlayerIn();
    result.reset();

    ui().m_Txt_GoldCnt.SetText(ToText(river.TotalGoldCnt));
    ui().m_Txt_LevelsNumber.SetText(Format("{0}/{1}", startIndex, rounds));
    ui().m_Txt_PlayersNumber.SetText(Format("{0}/{1}", startPlayerNumber, ActivityCrossRiver::entrants));
    ui().m_Ctrl_Result.Select(isFailed ? "failed" : startIndex < endIndex ? "advanced" : "waiting");
    InitPlaces();
    avatarList.clear();
    // The survivors must be added first, because Fall and Sink find the eliminated from index
    // `endAvatarCount` on.
    InitStartPos(river.PlayerNameInitialDic, endAvatarCount);
    InitStartPos(river.EliminatePlayerNameInitialDic, eliminateAvatarCount);

    // The guide shows only when no round is animated, because that animation closes the board.
    if(startIndex < endIndex || river.HasCrossed())
    {
        // HasCrossed also brings a finished run here when no round is left to show, so that it is
        // still settled. The avatars have been created by now, so emptying the eliminated no
        // longer matters to them.
        SettleRound();
        ui().m_Btn_Close.SetVisible(false);
        Run(PlayStage(PlayerJumps));
    }
    else if(river.IsGuided)
        ui().m_Ctrl_MainBtn.Select("shown");
    else
    {
        // Recorded at the first step, so a guide that is broken off does not start again the next
        // time.
        river.SetGuided();
        ui().m_Ctrl_Guide.Select(1);
        ui().m_Com_GuideTip.SetVisible(true);
    }
}

// Everything is recorded and paid before the first jump, so an interrupted animation loses nothing.
void RiverBoard::SettleRound()
{
    ActivityCrossRiver &river = CrossRiver();
    // From here on the round counts as shown, and opening the board again does not replay it.
    river.UpdateShownRoundIndex();
    river.ResetEliminateRobotDic();
    if(isFailed)
        river.SettleFailRound();
    else if(river.HasCrossed())
    {
        // Taken before the run is settled, so that the result window gets the prize and the
        // survivors as they stood at the end of the run.
        result = RiverResult{river.GetRewardGoldCnt(), river.PlayerNameInitialDic};
        river.SettleSuccessRound();
    }
}

void RiverBoard::InitPlaces()
{
    for(int position = 1; position <= rounds; ++position)
    {
        Place(position).m_Look.Select(look.water);
        // Places already left behind are gone. With `startIndex` 3, places 1 and 2 are hidden
        // while 3 still carries the avatars.
        Place(position).SetVisible(position >= startIndex);
        AddTip(Place(position), "place", bankTipPage + position);
    }
    if(look.water)
        InitRaftAndLotusMove();
}

// Rafts bob, except those that the avatars stand on or land on.
void RiverBoard::InitRaftAndLotusMove()
{
    for(int position = 1; position <= rounds; ++position)
        if(position != startIndex && position != endIndex)
            Place(position).m_Tr_Move.Play({.times = -1, .delay = float(rounds - position) * 0.5f});
    for(int leaf = 0; leaf < 5; ++leaf)
        ui().Find<UI_LotusCom>(Format("Com_Lotus{0}", leaf + 1))->m_Tr_Move.Play({.times = -1, .delay = float(leaf) * 0.3f});
    Run(PlaySpray());
}

Task<> RiverBoard::PlaySpray()
{
    gui::EffectGuest &spray = gui::PlayEffect(ui().m_Com_WaterfallBottom.m_n40, "SprayEffect");
    co_await Seconds(10);
    spray.effect.Stop();
}

// Each new avatar goes behind the earlier ones, except the player's, which is always in front.
void RiverBoard::InitStartPos(const ActivityCrossRiver::Entrants &entrants, int count)
{
    // There is no check for the end of `entrants`, so `count` must not exceed its size. InitData
    // ensures this with std::min.
    for(auto entrant = entrants.begin(); count > 0; ++entrant, --count)
    {
        const bool isPlayer = entrant->first == ActivityCrossRiver::player;
        auto &avatar = static_cast<RiverAvatar &>(ui().m_Avatars.AddChild(RiverAvatar::CreateInstance(), isPlayer ? -1 : 0));
        avatar.m_Txt_Name.SetText(entrant->second);
        avatar.m_Ctrl_Color.Select(isPlayer ? playerColor : random.Range(0, playerColor));
        avatar.SetPivot({0.5f, 0.5f}, true);
        avatar.SetScale(0.6f);
        // The list's size serves as the crowd index. It runs on from the survivors to the
        // eliminated, so the two groups do not begin at the same offset.
        avatar.SetPosition(isPlayer ? GetPos(startIndex) : GetRandomPos(GetPos(startIndex), int(avatarList.size())));
        // The bubble belongs to the place reached in this round, not to the one the avatar starts
        // from.
        AddTip(avatar, "avatar", bankTipPage + endIndex);
        avatarList.push_back(&avatar);
    }
}

// ---- positions, in the space of the avatars ----

UI_JumpOverCaveRockCom &RiverBoard::Place(int position) const
{
    return *ui().Find<UI_JumpOverCaveRockCom>(Format("Com_Raft{0}", position));
}

Vec2 RiverBoard::GetPos(int position) const
{
    // Other positions, such as 0 before the first round, mean the bank.
    const bool onPlace = position >= 1 && position <= rounds;
    return ui().m_Avatars.FromStage(onPlace ? Place(position).m_Graph_CenterPos.Center() : ui().m_Graph_StartPos.Center());
}

// The others crowd around the player, the first ones nearest, so that few still fit on the small places.
Vec2 RiverBoard::GetRandomPos(Vec2 pos, int index)
{
    static constexpr Vec2 crowd[] = {{-58, -30}, {58, -30}, {0, -58},  {-84, 12}, {84, 12}, {-104, -32}, {104, -32},
                                     {-46, -64}, {46, -64}, {-122, 4}, {122, 4},  {0, -70}, {0, 24}};
    // There are 13 offsets, so index 13 starts again at the first. The random shift is drawn anew
    // on each call, so asking twice for the same index can give two different points.
    const Vec2 place = crowd[std::size_t(index) % std::size(crowd)];
    return pos + place + Vec2{float(random.Range(-7, 8)), float(random.Range(-5, 6))};
}

Vec2 RiverBoard::GetFallPos(int position, int fallIndex) const
{
    // One row for each position the round starts from and one column for each drawn eliminated
    // avatar. The numbers name the markers on the place.
    static constexpr int fallPosIndexList[rounds + 1][3] = {{1, 5, 2}, {0, 5, 1}, {1, 7, 5}, {1, 3, 0},
                                                            {7, 4, 5}, {1, 6, 4}, {0, 5, 2}, {2, 6, 4}};
    // The bank has no markers of its own and borrows those of place 1. Position 0 with `fallIndex`
    // 1 gives Graph_FallPos5 on Com_Raft1.
    const gui::Object *marker = Place(std::max(position, 1)).Find(Format("Graph_FallPos{0}", fallPosIndexList[position][fallIndex]));
    return ui().m_Avatars.FromStage(marker->Center());
}

// ---- the round's animation ----

Task<> RiverBoard::PlayStage(Stage stage)
{
    static constexpr Task<> (RiverBoard::*stages[])() = {&RiverBoard::TweenMyToEndPos, &RiverBoard::TweenOtherToEndPos,
                                                         &RiverBoard::TweenEliminateToEndPos, &RiverBoard::TweenLevelNumberText,
                                                         &RiverBoard::TweenPlayerNumberText};
    if(stage == End)
        TweenEndHandle();
    // Anything outside the table ends the chain here, End included once it has been handled above.
    if(stage < PlayerJumps || stage >= End)
        co_return;
    const Task<> playing = (this->*stages[stage])();
    co_await playing;
    // Fired even when the stage had nothing to do, as for the player's jump after a failure, so
    // the later stages still follow.
    GameEntry::Event().Fire(CrossRiverUIActionEventArg{stage + 1});
}

// Moves along an arc whose control point lies `rise` above the start.
static Task<> MoveInArc(RiverAvatar &avatar, Vec2 target, float rise, float delay)
{
    const Vec2 control = avatar.Position() - Vec2{0, rise};
    return Tween(avatar, Property::Position, {.x = target.x, .y = target.y})
        .In(0.5f, gui::Ease::Linear)
        .After(delay)
        .Bezier(control)
        .Done();
}

static Task<> MoveStraight(RiverAvatar &avatar, Vec2 target)
{
    return Tween(avatar, Property::Position, {.x = target.x, .y = target.y}).In(0.1f).Done();
}

// The avatar leans into its jump and rocks back on landing.
static void SetAvatarTransitionValue(RiverAvatar &avatar, Vec2 target)
{
    // To the right the jump leans 10 and then -10 degrees, to the left -10 and then 10. The values
    // must be set before the transitions play.
    const float direction = target.x > avatar.X() ? 1 : -1;
    const auto lean = [direction](gui::Transition &motion, const char *label, float degrees) {
        motion.SetValue(label, {.property = Property::Rotation, .x = degrees * direction});
    };
    lean(avatar.m_Tr_OnJump, "ro1", 10);
    lean(avatar.m_Tr_OnJump, "ro2", -10);
    lean(avatar.m_Tr_FallRaft, "ro1", -10);
    lean(avatar.m_Tr_FallRaft, "ro2", 10);
    lean(avatar.m_Tr_FallRaft, "ro3", 4);
}

Task<> RiverBoard::Jump(int index, Vec2 target, float takeOffDelay, float delay)
{
    RiverAvatar &avatar = *avatarList[std::size_t(index)];
    const float drop = endIndex == 3 || endIndex == 6 ? 80 : 20; // on these two places they land from higher up
    // The jump has two parts: an arc of 0.5 seconds to a point above the target, then a straight
    // drop of 0.1 seconds.
    const Vec2 above = target - Vec2{0, drop};
    SetAvatarTransitionValue(avatar, GetPos(endIndex));
    co_await Seconds(takeOffDelay);
    co_await avatar.m_Tr_TakeOff.Played();
    // Not awaited, so that the avatar leans while it flies along the arc.
    avatar.m_Tr_OnJump.Play();
    co_await MoveInArc(avatar, above, 100, delay);
    co_await MoveStraight(avatar, target);
    // Relies on the player being the first entry of the survivors, as TweenMyToEndPos does.
    const bool isPlayer = index == 0 && !isFailed;
    GameEntry::SoundComponent().PlaySound(isPlayer ? SoundType::target : SoundType::click_goods);
    co_await avatar.m_Tr_FallRaft.Played();
}

Task<> RiverBoard::TweenMyToEndPos()
{
    // Without survivors the list has no avatar to jump, and after a failure index 0 is not the
    // player.
    if(!isFailed && endAvatarCount)
        co_await Jump(0, GetPos(endIndex), 0.5f, 0.05f);
}

Task<> RiverBoard::TweenOtherToEndPos()
{
    std::vector<Task<>> jumps;
    // Index 0 has already jumped in the player's stage, unless the player is out. The delay grows
    // by 0.05 seconds per avatar, so they land one after the other.
    for(int i = isFailed ? 0 : 1; i < endAvatarCount; ++i)
        jumps.push_back(Jump(i, GetRandomPos(GetPos(endIndex), i), 0, float(i) * 0.05f));
    // The tasks are all created before the first is awaited, so the jumps can overlap. The vector
    // keeps them until the last has ended.
    for(const Task<> &jump : jumps)
        co_await jump;
}

Task<> RiverBoard::TweenEliminateToEndPos()
{
    std::vector<Task<>> falls;
    for(int i = 0; i < eliminateAvatarCount; ++i)
        falls.push_back(look.water ? Sink(i) : Fall(i));
    // The bank stays, and so does a place from which nobody was eliminated.
    if(eliminateAvatarCount && startIndex)
        Run(RemoveStartPlace());
    if(isFailed)
        GameEntry::SoundComponent().PlaySound(SoundType::fail2);
    for(const Task<> &fall : falls)
        co_await fall;
}

// In the cave, those on the bank jump short of the first rock, and later ones go down with their rock.
Task<> RiverBoard::Fall(int index)
{
    RiverAvatar &avatar = *avatarList[std::size_t(endAvatarCount + index)];
    // On a rock the target is just one unit away, so the arc is little more than a pause before
    // the avatar drops. From the bank it is a real jump with a rise of 200.
    const Vec2 target = (startIndex ? avatar.Position() : GetFallPos(0, index)) + Vec2{1, 1};
    const float rise = startIndex ? 1 : 200;
    co_await MoveInArc(avatar, target, rise, 0.1f);
    co_await avatar.m_Tr_Fall.Played();
    (random.Chance(0.5f) ? avatar.m_Tr_RotationRight : avatar.m_Tr_RotationLeft).Play();
}

Task<> RiverBoard::Sink(int index)
{
    RiverAvatar &avatar = *avatarList[std::size_t(endAvatarCount + index)];
    // Unlike Fall, this jumps to a marker from every position, and the spin starts together with
    // the jump.
    const Vec2 target = GetFallPos(startIndex, index);
    (target.x < avatar.X() ? avatar.m_Tr_RotationLeft : avatar.m_Tr_RotationRight).Play();
    co_await MoveInArc(avatar, target, 200, 0.1f);
    gui::PlayEffect(avatar.m_Graph_SinkWater, "SprayEffect");
    co_await avatar.m_Tr_Sink.Played();
}

// Starts as the eliminated begin to go down.
Task<> RiverBoard::RemoveStartPlace()
{
    UI_JumpOverCaveRockCom &place = Place(startIndex);
    // Equals the 0.1 seconds of delay and the 0.5 seconds of MoveInArc that Fall and Sink spend
    // first.
    co_await Seconds(0.6);
    // The hook must be in place before the transition plays.
    if(!look.water)
        place.m_Tr_Disappear.SetHook("StartFade", [&place] { gui::PlayEffect(place.m_Graph_CenterPos, "RockFallEffect"); });
    place.m_Tr_Disappear.Play();
}

Task<> RiverBoard::TweenLevelNumberText()
{
    // After a failure in the cave the level counter stays as it is, while on the water it still
    // moves.
    if(!isFailed || look.water)
        co_await TweenTextContent(ui().m_Txt_LevelsNumber, ui().m_Graph_Level, startIndex, endIndex, rounds, 1);
}

Task<> RiverBoard::TweenPlayerNumberText()
{
    return TweenTextContent(ui().m_Txt_PlayersNumber, ui().m_Graph_Player, startPlayerNumber, endPlayerNumber, ActivityCrossRiver::entrants,
                            3);
}

Task<> RiverBoard::TweenTextContent(gui::Text &text, gui::Object &graph, int startValue, int endValue, int maxValue, int count)
{
    // Not awaited; the pause of the same length lets the text finish growing before the number
    // changes.
    Tween(text, Property::Scale, {.x = 1.2f}).In(0.2f);
    co_await Seconds(0.2);
    for(int step = 1; step <= count; ++step)
    {
        // Multiplying before dividing keeps the last step exact. From 100 to 75 in three steps it
        // shows 91, 83 and 75.
        text.SetText(Format("{0}/{1}", (startValue * count + (endValue - startValue) * step) / count, maxValue));
        co_await Seconds(0.2);
    }
    co_await Seconds(0.2);
    gui::PlayEffect(graph, "CoinFX");
    Tween(text, Property::Scale, {.x = 1}).In(0.1f);
}

void RiverBoard::TweenEndHandle()
{
    UIManager &screens = GameEntry::UIManager();
    screens.CloseUI(look.rules); // it would cover the next window
    // If the result window does not open, the board falls through and closes itself.
    if(result && screens.OpenUI(look.result, *result))
        return; // it closes the board
    if(isFailed && CrossRiver().ActivityCanShow())
        screens.OpenUI(look.start);
    Close();
}

// ---- guide, tips and the play button ----

// Three steps point at the player, the first place and the pool; the rules page follows.
void RiverBoard::OnClickGuide()
{
    // Pages 1, 2 and 3 are the steps, and after 3 comes 0, which ends the guide.
    const int next = (ui().m_Ctrl_Guide.Page() + 1) % 4;
    ui().m_Ctrl_Guide.Select(next);
    ui().m_Avatars.SetVisible(next == 0);
    ui().m_Com_GuideTip.SetVisible(next != 0);
    if(next == 0)
    {
        // Mode 1 makes the rules page fire an event when it closes, and OnGuideTipClose then shows
        // the main button.
        GameEntry::UIManager().OpenUI(look.rules, 1);
        return;
    }
    ui().m_Com_RaftMask.m_Look.Select(look.water);
    ui().m_Com_GuideTip.m_Ctrl_Guide.Select(next);
    ui().m_Com_GuideTip.m_Ctrl_Pos.Select(next == 3 ? "gold" : "place");
}

// `page` of the board's Ctrl_Guide moves the bubble to what was tapped.
void RiverBoard::AddTip(gui::Object &tapped, const char *text, int page)
{
    auto &tip = ui().m_Com_GuideTip;
    // The handler keeps the pointer `text`, so pass a string literal or something else that
    // outlives the board.
    tapped.OnClick([this, &tip, text, page] {
        if(ui().m_Graph_GuideMask.OnScreen()) // the avatars and the pool stand above the guide's mask
            return OnClickGuide();
        ui().m_Ctrl_Guide.Select(page);
        tip.m_Ctrl_Pos.Select(page == goldTipPage ? "gold" : "place");
        tip.m_Ctrl_Guide.Select(text);
        tip.SetVisible(true);
    });
    tapped.FocusOut().Set([this, &tip] {
        // Lower pages belong to the guide, whose bubble must not vanish when a tapped object loses
        // the focus.
        if(ui().m_Ctrl_Guide.Page() >= bankTipPage)
            tip.SetVisible(false);
    });
}

void RiverBoard::OnClickPlayBtn()
{
    // Opened before the board closes, so the popup queue, which waits for both, sees no gap. With
    // the game stage showing, closing the board is enough.
    if(!GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView))
        GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
    Close();
}
