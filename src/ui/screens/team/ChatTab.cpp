/*
 * Runs the chat page of a club: it draws messages, requests for lives and notices, sends what the
 * player types, and handles asking for and giving lives. InitChat opens the page by starting Tick,
 * and ClearChat closes it by cancelling that task, so the running task is also the open flag that
 * IsOpen reads. Chat events redraw the whole list from the team's ChatInfoList, but only while the
 * page is open. Asking and giving run as tasks of their own and wait for the server.
 */
#include "ui/screens/team/ChatTab.h"
#include "data/player/AnalysisData.h"
#include "data/player/DataManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/gui/Stage.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/SharedNames.h"
#include "net/LogOutcome.h"
#include "net/protocol/Words.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiGameStage/UI_ChatItem.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/team/TeamWidgets.h"
#include <algorithm>

using namespace TeamWidgets;
using GuiGameStage::UI_ChatItem;

ChatTab::ChatTab(GuiGameStage::UI_ChatCom &chatCom) : chatCom(chatCom)
{
    chatCom.m_MessageBtn.OnClick([&input = chatCom.m_MessageBtn.m_input] { input.TakeFocus(); });
    chatCom.m_MessageBtn.m_input.Submitted.Set([this] { OnSubmitChat(); });
    chatCom.m_AskBtn.OnClick([this] { OnClickAsk(); });
    GameEntry::Event().Subscribe(*this, &ChatTab::OnUpdateChatList);
    GameEntry::Event().Subscribe<DoneChatEventArg>(*this, &ChatTab::OnDoneChat);
    chatCom.m_TeamNameText.SetWords(GameEntry::Team().MyTeamInfo.Name);
}

// The list's renderer captures this tab, so it must not stay behind in the list. The chatCom
// component has to outlive the tab for this call.
ChatTab::~ChatTab() { chatCom.m_ChatList.SetRenderer(nullptr); }

void ChatTab::InitChat()
{
    Log::Info("InitChat");
    TeamManager &team = GameEntry::Team();
    if(team.MyTeamInfo.TeamId == 0) // the request at the start of the game failed
        team.GetMyTeamInfo(true, true);
    ShowBadge(chatCom.m_BadgeIcon, team.MyTeamInfo.BadgeId);
    chatCom.m_TeamNameText.SetWords(team.MyTeamInfo.Name);
    // From here on IsOpen is true, and OnUpdateChatList starts to react to events.
    ticking = Tick();
    InitChatList();
    ScrollToEnd();
}

void ChatTab::InitChatLanguage()
{
    chatCom.m_MessageBtn.m_input.SetPrompt(Localized("Say something"));
    // A closed tab needs no redraw, as InitChat draws the rows anew when it opens.
    if(IsOpen())
        InitChatList();
}

// Ends the ticking and makes IsOpen false. Requests and gifts under way are not cancelled.
void ChatTab::ClearChat() { ticking.Cancel(); }

Task<> ChatTab::Tick()
{
    // The wait stands in the loop's step, so the first pass runs at once and the page does not
    // open with an old countdown.
    for(;; co_await RealSeconds(0.25))
    {
        UpdateAskCountDown();
        // Without a connection, rows that are already there stay readable; the notice appears only
        // over an empty list.
        chatCom.m_NoNetCom.SetVisible(!GameEntry::UdpSocket().IsConnected && chatCom.m_ChatList.Count() == 0);
    }
}

void ChatTab::UpdateAskCountDown()
{
    const std::int64_t seconds = GameEntry::Team().SecondsUntilNextRequest();
    chatCom.m_AskBtn.m_state.Select(seconds > 0 ? "waiting" : "ready");
    chatCom.m_AskBtn.SetTouchable(seconds == 0);
    // Splits the seconds into hours, minutes and seconds: 3725 gives 3725 / 3600 = 1, 62 % 60 = 2
    // and 3725 % 60 = 5.
    chatCom.m_AskBtn.m_TimeText.SetText(Format(Localized("{0}h"), seconds / 3600) + Format(Localized("{0}m"), seconds / 60 % 60) +
                                        Format(Localized("{0}s"), seconds % 60));
}

// ---- the list ----

void ChatTab::InitChatList()
{
    const std::vector<ChatInfo> &rows = GameEntry::Team().ChatInfoList;
    ShowRows<UI_ChatItem>(chatCom.m_ChatList, rows,
                          [this](UI_ChatItem &row, int, const ChatInfo &info) { ChatListItemRenderer(row, info); });
    // An empty list counts as 0. OnUpdateChatList compares this value before and after a redraw to
    // tell whether a new row came in.
    newestRow = rows.empty() ? 0 : rows.back().ChatId;
    chatCom.m_ChatList.Pulled().Set([] { Log::Info("The chat shows all messages there are"); });
}

// Rows get their height when they are first drawn, which can move the end.
void ChatTab::ScrollToEnd()
{
    gui::List &list = chatCom.m_ChatList;
    // Each pass draws more rows and so may lengthen the range. Four passes at most, so that a list
    // which never reports its end cannot hang the game.
    for(int attempt = 0; attempt < 4 && !list.AtEnd(); ++attempt)
        list.SetOffset(list.Range());
}

void ChatTab::OnUpdateChatList(const UpdateChatEventArg &update)
{
    if(!IsOpen())
        return;
    // Must be read before InitChatList, which overwrites newestRow.
    const std::int64_t before = newestRow;
    InitChatList();
    if(!update.Slide)
        return;
    ScrollToEnd();
    // The entry animation belongs to a new last row only. If the last id was 17 and is 17 again,
    // say because a request changed, nothing plays; with 18 it does. RowAt can give null, hence
    // the test of last.
    if(gui::Component *last = chatCom.m_ChatList.RowAt(chatCom.m_ChatList.Count() - 1); last && newestRow != before)
        static_cast<UI_ChatItem *>(last)->m_Enter.Play();
}

// The bubble is as large as its words. The player's own stands on the right.
static void ShowMessage(UI_ChatItem &row, const ChatInfo &info, bool own)
{
    constexpr float widest = 772, narrowest = 160, side = 44, frame = 92, tall = 2000;
    gui::Text &name = own ? row.m_SelfNameText : row.m_OtherNameText;
    name.SetWords(info.Name);
    row.m_ChatText.SetWords(info.ChatText);
    // The text is measured in the widest box first, so that long messages wrap at 772 and report
    // their true height.
    row.m_ChatText.SetSize({widest, tall});
    const Vec2 words = row.m_ChatText.TextSize();
    // The bubble is also wide enough for the name, within the limits. Words of 300 by 40 under a
    // name of 120 give a width of 300 and a height of max(42, 56) = 56, so the ground becomes 388
    // by 148.
    const float width = std::clamp(std::max(words.x, name.TextSize().x), narrowest, widest), height = std::max(words.y + 2, 56.f);
    row.m_ChatText.SetHeight(height);
    row.m_Ground.SetSize({width + 2 * side, height + frame});
    row.m_Bubble.SetX(own ? row.Width() - row.m_Ground.Width() : 0);
    row.SetHeight(row.m_Ground.Height());
}

void ChatTab::ShowRequest(UI_ChatItem &row, const ChatInfo &info)
{
    // A player who is already among the request's helpers sees the button disabled.
    const bool helped = std::ranges::count(info.MemberIdList, GameEntry::Team().User().PlayerId) > 0;
    row.m_AskNameText.SetWords(info.Name);
    row.m_LivesProgress.SetValue(float(info.LivesCount));
    row.m_HelpBtn.SetEnabled(!helped);
    row.m_HelpBtn.OnClick([this, &row, requestId = info.ChatId] { OnClickHelp(row, requestId); });
    row.SetHeight(row.m_AskGround.Height());
}

static void ShowNotice(UI_ChatItem &row, const ChatInfo &info)
{
    constexpr float height = 60;
    row.m_MessageText.SetWords(Format(Localized(info.Joined ? "{0} Join the team" : "{0} Leave the team"), info.Name));
    row.SetHeight(height);
}

void ChatTab::ChatListItemRenderer(UI_ChatItem &row, const ChatInfo &info)
{
    const bool own = info.PlayerID == GameEntry::Team().User().PlayerId;
    row.m_seat.Select(own ? "own" : "other");
    // The message type itself selects the page of the row, so the pages must be in the order of
    // the ChatInfo types.
    row.m_group.Select(info.Type);
    if(info.Type == ChatInfo::Text)
        ShowMessage(row, info, own);
    else if(info.Type == ChatInfo::Ask)
        ShowRequest(row, info);
    else
        ShowNotice(row, info);
}

// ---- writing ----

void ChatTab::OnSubmitChat()
{
    gui::TextInput &input = chatCom.m_MessageBtn.m_input;
    // A copy, as the input is cleared at the end. Trimming serves only the test for blank text;
    // the message goes out with its spaces as typed.
    const std::string chatString = input.GetText();
    if(Trimmed(chatString).empty())
        return Log::Info("submit null");
    if(!GameEntry::UdpSocket().IsConnected)
        return Tip(TextKey::NetworkError); // the text stays for another try
    Log::Info("submit {0} bytes", chatString.size());
    GameEntry::UdpSocket().SendUdpMessage(UdpSocketManager::Chat, chatString);
    GameEntry::DataManager().AnalysisData.SaveTotalMessage();
    AnalysisHelper::TraceEventWithData("team_chat", {{"team_name", GameEntry::Team().MyTeamInfo.Name}, {"chat_content", chatString}});
    input.SetWords("");
}

// The keyboard's Done key may belong to another input. A wait overlay may have taken the focus from this one.
void ChatTab::OnDoneChat()
{
    if(!chatCom.OnScreen())
        return;
    // The cast gives null both when nothing has the focus and when the focus is on something other
    // than a text input. In these cases the text is submitted; only a different text input keeps
    // it from being sent.
    const auto *input = dynamic_cast<const gui::TextInput *>(chatCom.GetStage()->Focus());
    if(!input || input == &chatCom.m_MessageBtn.m_input)
        OnSubmitChat();
}

// ---- lives ----

void ChatTab::OnClickAsk()
{
    // One request at a time: clicks are ignored until the earlier one has been answered.
    if(asking.Done())
        asking = Ask();
}

Task<> ChatTab::Ask()
{
    const bool asked = co_await GameEntry::Team().RequestLives();
    LogOutcome("OnRequest", asked);
    if(!asked)
        Tip("请求体力失败");
    // Shows the new waiting time at once instead of at the next tick.
    UpdateAskCountDown();
}

void ChatTab::OnClickHelp(UI_ChatItem &row, std::int64_t requestId)
{
    // The insert fails for a request that is already being helped, so a double click gives one
    // life. The positions are read now because a redraw during the wait may put the row to another
    // use.
    if(helping.insert(requestId).second)
        gifts.Run(Help(requestId, row.m_HelpBtn.Center(), row.m_LivesProgress.Center()));
}

static Task<> FlyReward(Vec2 from)
{
    AnimationController &flights = GameEntry::AnimationController();
    ItemFly coin;
    coin.flyItemCnt = 1;
    coin.numText = TeamManager::giveLifeReward;
    coin.start = from;
    return flights.FlyGold(AnimationController::GoldInAir(flights, TeamManager::giveLifeReward), coin);
}

Task<> ChatTab::Help(std::int64_t requestId, Vec2 button, Vec2 bar)
{
    const bool given = co_await GameEntry::Team().GiveLife(requestId);
    LogOutcome("OnGive", given);
    // Erased before the result is looked at, so that a failed gift can be tried again.
    helping.erase(requestId);
    if(!given)
    {
        Tip("帮助失败");
        co_return;
    }
    // The coins fly in a task of their own, at the same time as the heart below.
    gifts.Run(FlyReward(chatCom.m_GoldPosGraph.Center()));
    const std::string picture = GuiExtension::GetItemUrl(ResBundleEnum::GuiGameStage, "FlyHeart");
    const FlightLayer::Flying heart = GameEntry::AnimationController().sky.NewItem(picture, "", button, 120);
    co_await FlightLayer::MoveExistedItem(*heart, bar, heart->Scale().x / 2, gui::Ease::QuadIn, 0.4f, 0.4f);
}
