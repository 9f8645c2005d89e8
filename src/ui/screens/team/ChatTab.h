#pragma once
#include "engine/base/Task.h"
#include "ui/GuiGameStage/UI_ChatCom.h"
#include <set>

namespace GuiGameStage
{
class UI_ChatItem;
}
struct ChatInfo;
struct UpdateChatEventArg;

// The club's chat: messages, requests for lives and the button that asks for them. A sent message gets its row when the server echoes it.
class ChatTab : public Trackable
{
public:
    explicit ChatTab(GuiGameStage::UI_ChatCom &chatCom);
    ~ChatTab();
    void InitChat();
    void InitChatLanguage();
    void ClearChat(); // the tab no longer shows

private:
    bool IsOpen() const { return !ticking.Done(); }
    Task<> Tick();
    void UpdateAskCountDown();

    void InitChatList();
    void OnUpdateChatList(const UpdateChatEventArg &update);
    void ScrollToEnd();
    void ChatListItemRenderer(GuiGameStage::UI_ChatItem &row, const ChatInfo &info);
    void ShowRequest(GuiGameStage::UI_ChatItem &row, const ChatInfo &info);

    void OnSubmitChat();
    void OnDoneChat();
    void OnClickAsk();
    Task<> Ask();
    void OnClickHelp(GuiGameStage::UI_ChatItem &row, std::int64_t requestId);
    Task<> Help(std::int64_t requestId, Vec2 button, Vec2 bar);

    GuiGameStage::UI_ChatCom &chatCom;
    std::set<std::int64_t> helping; // requests with a gift under way
    std::int64_t newestRow = 0;     // the last one that the list has shown
    Task<> ticking, asking;
    Scope gifts;
};
