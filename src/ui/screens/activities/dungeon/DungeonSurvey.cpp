/*
 * Collects the player's opinion of a dungeon and then thanks for it. Both buttons of the survey
 * run through one handler, which reports the answers first, closes the window next and, only after
 * a submit, opens the window with the thanks. That second window is opened by its sorting order
 * alone, to which the Screen objects at the end tie the two classes.
 */
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GUIDungeon/UI_DungeonFeedbackUI.h"
#include "ui/GUIDungeon/UI_DungeonTanksUI.h"
#include "ui/screens/activities/dungeon/DungeonScreen.h"
#include "ui/screens/common/StarRating.h"

// Asks for two ratings and two free answers, and reports them whether the player sends or closes it. The fields limit their length.
class DungeonFeedbackUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonFeedbackUI>
{
public:
    void OnOpen()
    {
        SetTitleColor(Survey().m_Title);
        // The two members bound here are the ones that OnPlayBtnClick reports as scores.
        BindStarRating(Survey().m_StarCom1, star1Num);
        BindStarRating(Survey().m_StarCom2, star2Num);
        Survey().m_PlayBtn.OnClick([this] { OnPlayBtnClick(true); });
        Survey().m_CloseBtn.OnClick([this] { OnPlayBtnClick(false); });
    }

private:
    GUIDungeon::UI_DungeonFeedbackUICom &Survey() const { return ui().m_DungeonFeedbackUICom; }

    void OnLanguage() override
    {
        Survey().m_InputCom1.m_InputText.SetPrompt(GetLang("副本弹窗评价回答区"));
        Survey().m_InputCom2.m_InputText.SetPrompt(GetLang("副本弹窗评价回答区"));
    }

    void OnCloseHandle() override
    {
        // While the survey is showing, the map puts off closing an ended dungeon, so this is where
        // it is made up for.
        if(Dungeon().IsDungeonTimeOver())
            ActivityDungeon::CloseAllDungeonUI();
    }

    void OnPlayBtnClick(bool submit)
    {
        // Reported before anything closes, because the answers are read straight from the text
        // fields of this window. A survey closed without rating goes out with if_submit false and
        // both scores 0.
        AnalysisHelper::TraceEventWithData("instance_rute", {{"if_submit", submit},
                                                             {"score_like", star1Num},
                                                             {"score_hard", star2Num},
                                                             {"change_to", Survey().m_InputCom1.m_InputText.GetText()},
                                                             {"change_new", Survey().m_InputCom2.m_InputText.GetText()},
                                                             {"inst_theme", Dungeon().GetDungeonName()}});
        if(Dungeon().IsNeedOnlyClosePopFeedbackUI())
            Close();
        else
            ActivityDungeon::CloseFeedbackUI();
        // Comes after the closing above, so the thanks do not open underneath the survey.
        if(submit)
            GameEntry::UIManager().OpenUI(UISortingOrder::DungeonTanksUI_UIView);
    }

    int star1Num = 0, star2Num = 0; // how much the player liked it and how hard it was; 0: not rated
};

// Thanks the player for a survey that was sent.
class DungeonTanksUI_UIView final : public DungeonScreen<GUIDungeon::UI_DungeonTanksUI>
{
public:
    void OnOpen()
    {
        SetTitleColor(ui().m_UICom.m_Title);
        ui().m_UICom.m_CloseBtn.OnClick([this] { Close(); });
        ui().m_UICom.m_PlayBtn.OnClick([this] { Close(); });
    }

private:
    void OnLanguage() override { ui().m_UICom.m_Title.SetTitle(DungeonTitle()); }
};

static const Screen<DungeonFeedbackUI_UIView> survey(UISortingOrder::DungeonFeedbackUI_UIView);
static const Screen<DungeonTanksUI_UIView> thanks(UISortingOrder::DungeonTanksUI_UIView);
