/*
 * Leads the player into the dungeon and from its map into a level. The greeting works out its
 * state from the dungeon's data at each refresh, and that state chooses its texts and where its
 * button leads. The window before a level checks the lives, shows an ad first if it lies over a
 * level, and hands the curtain an action that opens the level once the view is covered. Both use
 * the same UI_DungeonPopUICom, while the rules window only fills in its page.
 */
#include "data/player/PlayerHpData.h"
#include "frame/start/ChangeSceneUIPram.h"
#include "frame/ui/UISortingOrder.h"
#include "game/flow/GameController.h"
#include "ui/GUIDungeon/UI_DungeonPlayPopUI.h"
#include "ui/GUIDungeon/UI_DungeonPopUI.h"
#include "ui/GUIDungeon/UI_DungeonTipUI.h"
#include "ui/screens/activities/dungeon/DungeonScreen.h"
#include "ui/screens/home/UIController.h"

// The windows around the map: the greeting, the window before a level, and the rules.

using GUIDungeon::UI_DungeonPopUICom;

// Introduces the dungeon, says that it is still locked, leads into the map, or says farewell.
class DungeonPopUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonPopUI>
{
public:
    void OnOpen()
    {
        ShowTheme(Window());
        Window().m_PlayBtn.OnClick([this] { OnPlayBtnClick(); });
        Window().m_CloseBtn.OnClick([this] { OnCloseBtnClick(); });
    }

private:
    enum class State
    {
        Locked,
        Finished,
        InProgress,
        Start
    };

    UI_DungeonPopUICom &Window() const { return ui().m_DungeonPopUICom; }
    void OnLanguage() override { InitUiLookType(); }
    void UpdateBySecond() override { InitUiLookType(); } // the period may end while the window is open

    // The order of the checks is a ranking. A player below the unlock level gets Locked even after
    // the period has ended, and an ended period wins over a first visit.
    static State GetState()
    {
        const ActivityDungeon &dungeon = Dungeon();
        if(!dungeon.IsDungeonLevelUnlock())
            return State::Locked;
        if(dungeon.IsDungeonTimeOver())
            return State::Finished;
        return dungeon.Data().isFirstIn && !dungeon.Data().isSayGoodBye ? State::Start : State::InProgress;
    }

    void Show(const char *page, const std::string &title, const std::string &tip, const char *buttonKey)
    {
        Window().m_LookType.Select(page);
        Window().m_Title.SetTitle(title);
        Window().m_Tip.SetText(tip);
        Window().m_PlayBtn.SetTitle(GetLang(buttonKey));
    }

    void InitUiLookType()
    {
        ActivityDungeon &dungeon = Dungeon();
        // Opening the map ends the first visit, which would turn Start into InProgress; without
        // this check a closing window could still change its texts.
        if(isAnswered)
            return;
        ShowTime(Window().m_TimeCom);
        Window().m_Picture.m_Lock.SetVisible(GetState() == State::Locked);
        const int next = dungeon.GetRecoreCurentIndex();
        switch(GetState())
        {
        case State::Locked:
            return Show("closed", DungeonTitle(), Format(ThemeText("副本弹窗未解锁介绍_"), dungeon.GetActivityUnlockLevel()),
                        "副本弹窗未解锁按钮");
        case State::Finished:
            // This code runs at every refresh, so the flag is tested to book the farewell just
            // once.
            if(!dungeon.Data().isSayGoodBye)
                dungeon.SetSayGoodByeOver();
            return Show("closed", GetLang("副本弹窗结束标题"), ThemeText("副本弹窗结束介绍_"), "副本弹窗结束按钮");
        case State::InProgress:
            // Shows the level counting from one: index 4 gives 5. When all levels are passed the
            // index is negative and the number of the last level stands there, such as 10 out of
            // 10.
            Window().m_LevelText.SetText(Format(GetLang("副本弹窗关卡按钮"), next < 0 ? dungeon.GetLevelCount() : next + 1));
            return Show("level", DungeonTitle(), ThemeText("副本弹窗进行中介绍_"), "副本弹窗进行中按钮");
        case State::Start:
            return Show("start", DungeonTitle(), ThemeText("副本弹窗开始介绍_"), "副本弹窗开始按钮");
        }
    }

    void OnPlayBtnClick()
    {
        using From = ActivityDungeon::DungeonUIOpenFrom;
        // The state is taken before the map opens, because the map itself ends the first visit. It
        // also decides the reason that the map reports. In the Finished state the button just
        // closes the window.
        if(const State state = GetState(); state == State::Locked)
            GameEntry::UIManager().OpenUI(UISortingOrder::GainUI_UIView);
        else if(state != State::Finished)
            Dungeon().OpenDungeonUI(state == State::Start ? From::DungeonStartPop : From::DungeonEveryDayPop);
        OnCloseBtnClick();
    }

    void OnCloseBtnClick()
    {
        Close();
        // Both buttons arrive here, so the farewell leads on to the survey whichever of them is
        // pressed.
        if(GetState() == State::Finished)
            Dungeon().PopFeedbackUI();
    }

    // Set on closing and cleared once the window is gone, so that it refreshes normally when it is
    // opened again.
    void OnCloseHandle() override { isAnswered = true; }
    void OnDisable() override { isAnswered = false; }

    bool isAnswered = false; // the window keeps its look while it fades out
};

// Awaits nothing; it is a coroutine because the curtain's action has to return a task. As a free
// function with its own copy of the index it does not depend on the window, which is closed by
// then.
static Task<> OpenLevel(int index)
{
    GameEntry::GameController().OpenDungeonGame(index, false);
    co_return;
}

// Starts a level from the map. Over a level that was given up it offers another try, and closing it returns to the map.
class DungeonPlayPopUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonPlayPopUI>
{
public:
    void OnOpen(int levelIndex)
    {
        index = levelIndex;
        // Must be reset at each opening, or a window used before would ignore both of its buttons.
        isStarting = false;
        ShowTheme(Window());
        ShowTime(Window().m_TimeCom);
        Window().m_PlayBtn.OnClick([this] { OnPlayBtnClick(); });
        Window().m_CloseBtn.OnClick([this] { CloseUI(); });
    }

private:
    UI_DungeonPopUICom &Window() const { return ui().m_DungeonPlayPopUICom; }
    // Tells the two uses of the window apart. Over a level an ad comes before the start, closing
    // also leaves the game, and the window stays open when lives are missing.
    static bool IsOverLevel() { return GameEntry::UIManager().GetShowingUI(UISortingOrder::GameStageUI_UIView); }

    void OnLanguage() override
    {
        Window().m_Title.SetTitle(DungeonTitle());
        Window().m_Tip.SetText(GetLang("副本弹窗关卡介绍"));
        Window().m_PlayBtn.SetTitle(GetLang("副本弹窗局前开始按钮"));
        Window().m_LevelText.SetText(Format(GetLang("副本弹窗关卡按钮"), index + 1));
    }

    void UpdateBySecond() override
    {
        ShowTime(Window().m_TimeCom);
        // CloseUI does nothing once a start is on its way, so a level chosen just before the end
        // of the period still begins.
        if(Dungeon().IsDungeonTimeOver())
            CloseUI();
    }

    void OnPlayBtnClick()
    {
        if(isStarting)
            return;
        const PlayerHpData &lives = GameEntry::DataManager().PlayerHpData;
        // Lives matter only in a dungeon that costs hearts, and unlimited lives count even at 0.
        // On the map the window gives way to the offer of lives; over a level it stays, so the
        // player can try again afterwards.
        if(Dungeon().Data().costHeart && lives.hp == 0 && !lives.IsInfiniteHP())
        {
            GameEntry::UIController().OpenHpWinUI();
            if(!IsOverLevel())
                Close();
            return;
        }
        isStarting = true;
        ChangeSceneUIPram curtain;
        curtain.dungeonLookType = Dungeon().GetLookType();
        // The window may be gone by the time the curtain has closed, so it is held weakly and the
        // level number is copied. The level opens either way.
        curtain.closeAction = [self = Weak<DungeonPlayPopUI_UIView>(*this), level = index] {
            if(self)
                self->CloseNoAni();
            return OpenLevel(level);
        };
        // Takes the curtain's data by value, because the ad may call it after this method has
        // returned.
        const auto start = [curtain] { GameEntry::UIManager().OpenUI(UISortingOrder::DungeonChangeSceneUI_UIView, curtain); };
        if(IsOverLevel())
            GameEntry::GameController().StartLevelInterstitialAd(start);
        else
            start();
    }

    void CloseUI()
    {
        // An ad or curtain already under way leads into the level; leaving the game now would pull
        // it away from that start.
        if(isStarting)
            return;
        if(IsOverLevel())
            GameEntry::GameController().LeaveGame(true);
        Close();
    }

    int index = 0;
    bool isStarting = false; // an ad or the curtain is on its way
};

class DungeonTipUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonTipUI>
{
public:
    void OnOpen()
    {
        SetTitleColor(ui());
        // The note is for dungeons that cost no hearts.
        ui().m_Rules.m_NoteText.SetVisible(!Dungeon().Data().costHeart);
    }

private:
    void OnLanguage() override
    {
        ui().m_Rules.m_TitleText.SetText(DungeonTitle());
        ui().m_Rules.m_Tip1Text.SetText(Format(GetLang("Clear all {0} rooms"), Dungeon().GetLevelCount()));
    }
    void OnShow() override { ui().m_n2.m_n9.m_t0.Stop(); } // nothing on the page moves by itself
};

static const Screen<DungeonPopUI_UIView> greeting(UISortingOrder::DungeonPopUI_UIView);
static const Screen<DungeonPlayPopUI_UIView> beforeLevel(UISortingOrder::DungeonPlayPopUI_UIView);
static const Screen<DungeonTipUI_UIView> rules(UISortingOrder::DungeonTipUI_UIView);
