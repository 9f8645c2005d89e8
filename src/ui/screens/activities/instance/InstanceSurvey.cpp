/*
 * Shows the survey and the thanks window that follows it. The star ratings are kept in the
 * survey's two counters and the remarks stay in their input fields until either button is clicked.
 * Both buttons lead to OnPlayBtnClick, which sends one analytics event and closes the survey; just
 * the submit button goes on to the thanks window.
 */
#include "frame/ui/UISortingOrder.h"
#include "platform/analytics/AnalysisHelper.h"
#include "ui/GuiInstance/UI_ActInsFeedbackWin.h"
#include "ui/GuiInstance/UI_ActInsThanksWin.h"
#include "ui/screens/activities/instance/InstanceScreens.h"
#include "ui/screens/common/StarRating.h"

using namespace GuiInstance;

// Asks once in a season for two ratings and two remarks. Nothing is required, and closing it reports the answers too.
class ActInsFeedbackWin_UIView final : public InstanceScreen<UI_ActInsFeedbackWin>
{
public:
    void OnOpen();

private:
    // Both remark fields get the same prompt, set here so that it follows a change of language.
    void OnLanguage() override;
    // The flag is true for submitting and false for the close button, and it is reported as
    // if_submit.
    void OnPlayBtnClick(bool isNotClose);

    // Bound to the star controls in OnOpen. A rating that the player leaves alone is reported as
    // 0.
    int star1Num = 0, star2Num = 0;
};

class ActInsThanksWin_UIView final : public ScreenOf<UI_ActInsThanksWin>
{
public:
    void OnOpen()
    {
        ui().m_ActInsThanksUI.m_PlayBtn.OnClick([this] { Close(); });
    }
};

static const Screen<ActInsFeedbackWin_UIView> survey(UISortingOrder::ActInsFeedbackWin_UIView);
static const Screen<ActInsThanksWin_UIView> thanks(UISortingOrder::ActInsThanksWin_UIView);

void ActInsFeedbackWin_UIView::OnOpen()
{
    auto &form = ui().m_ActInsFeedbackUI;
    BindStarRating(form.m_StarCom1, star1Num);
    BindStarRating(form.m_StarCom2, star2Num);
    form.m_CloseBtn.OnClick([this] { OnPlayBtnClick(false); });
    form.m_PlayBtn.OnClick([this] { OnPlayBtnClick(true); });
    Fair().PopFeedBackWindow();
}

void ActInsFeedbackWin_UIView::OnLanguage()
{
    for(auto *field : {&ui().m_ActInsFeedbackUI.m_InputCom1, &ui().m_ActInsFeedbackUI.m_InputCom2})
        field->m_InputText.SetPrompt(GetLang("大副本弹窗评价回答区"));
}

void ActInsFeedbackWin_UIView::OnPlayBtnClick(bool isNotClose)
{
    const auto &form = ui().m_ActInsFeedbackUI;
    // Sent before Close, while the input fields still hold the remarks.
    AnalysisHelper::TraceEventWithData("newinstance_rute", {{"dungeon_level", Fair().CurrentLevel()},
                                                            {"if_submit", isNotClose},
                                                            {"score_like", star1Num},
                                                            {"score_hard", star2Num},
                                                            {"change_to", form.m_InputCom1.m_InputText.GetText()},
                                                            {"change_new", form.m_InputCom2.m_InputText.GetText()},
                                                            {"dungeon_theme", Fair().CurActivityID()}});
    Close();
    // The map's playback waits for the survey to close and then for the thanks window, so this is
    // opened in the same call, with no wait in between.
    if(isNotClose)
        GameEntry::UIManager().OpenUI(UISortingOrder::ActInsThanksWin_UIView);
}
