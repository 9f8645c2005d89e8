#include "data/config/GameConfig.h"
#include "data/player/DataManager.h"
#include "engine/base/Text.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "platform/device/PlatformUtilityManager.h"
#include "platform/social/FacebookManager.h"
#include "ui/GuiGameStage/UI_FacebookActionUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/home/UIController.h"
#include "ui/screens/home/settings/SocialGifts.h"
#include <optional>

namespace
{
// The window for the player's social network account, with a page for each step: logged in, login gift, like, logging out. A gift is
// granted as soon as it is earned, and flies to its counter however the window is closed.
class FacebookActionUI_UIView final : public ScreenOf<GuiGameStage::UI_FacebookActionUI>
{
public:
    void OnOpen(FacebookActionUIEnum face);

private:
    void OnContinueBtn();
    Task<> AskToLogOut();
    void OnReward();
    void OnLike();
    void OnSureOkBtn();
    void OnCloseHandle() override;
    void OnDisable() override;

    struct Gift
    {
        RewardType type;
        int currentVal;
        const gui::Object *picture;
    };
    std::optional<Gift> gift; // granted, but its animation has not been shown
    std::optional<AnimationController::GoldInAir> notYetShown;
};
}

static const Screen<FacebookActionUI_UIView> screen(UISortingOrder::FacebookActionUI_UIView);

void FacebookActionUI_UIView::OnOpen(FacebookActionUIEnum face)
{
    auto &done = ui().m_FacebookLoginNormalCom;
    auto &reward = ui().m_FacebookLoginRewardCom;
    auto &like = ui().m_FacebookLikeCom;
    auto &logout = ui().m_FacebookLogoutSureCom;
    ui().m_typeCtrl.Select(int(face));
    for(gui::Object *closes : std::initializer_list<gui::Object *>{&reward.m_ContinueBtn, &reward.m_CloseBtn, &like.m_CloseBtn,
                                                                   &logout.m_NoBtn, &logout.m_CloseBtn})
        closes->OnClick([this] { Close(); });
    done.OnClick([this] { OnContinueBtn(); }); // the whole page, including its button
    like.m_Link.SetText(GameConfig::SocialPage);
    for(gui::Object *opensPage : {&like.m_OpenBtn, &like.m_NativeBtn})
        opensPage->OnClick([] { PlatformUtilityManager::OpenNativeUrl(GameConfig::SocialPage); });
    like.m_LikeBtn.OnClick([this] { OnLike(); });
    like.m_FacebookHeartCom.m_lang4.SetText(SocialGifts::TimeForLike());
    logout.m_YesBtn.OnClick([this] { OnSureOkBtn(); });
    if(face == FacebookActionUIEnum::LoginReward)
        OnReward();
}

void FacebookActionUI_UIView::OnContinueBtn()
{
    if(ui().m_typeCtrl.Page() == int(FacebookActionUIEnum::LogOut))
        Run(AskToLogOut());
    else
        Close();
}

Task<> FacebookActionUI_UIView::AskToLogOut()
{
    const InputLock lock(*this);
    co_await ui().m_CloseTr.Played();
    ui().m_typeCtrl.Select(int(FacebookActionUIEnum::LogOutSure));
    ui().m_Open.Play();
}

// Granted on opening, because the first login is recorded in the same frame and never offers the gift again.
void FacebookActionUI_UIView::OnReward()
{
    const RewardSetInfo reward = SocialGifts::ForLogin();
    auto &face = ui().m_FacebookLoginRewardCom;
    face.m_lang2.SetText(ToText(reward.GoldCnt));
    GameEntry::DataManager().AddProp(reward, "facebook reward");
    notYetShown.emplace(GameEntry::AnimationController(), reward.GoldCnt);
    gift = {RewardType::GoldCnt, reward.GoldCnt, &face.m_n36};
}

void FacebookActionUI_UIView::OnLike()
{
    const RewardSetInfo reward = SocialGifts::ForLike();
    FacebookManager::JumpFacebookPage();
    GameEntry::DataManager().AddProp(reward, "facebook like");
    gift = {RewardType::InfiniteHpTime, reward.InfiniteHpTime, &ui().m_FacebookLikeCom.m_FacebookHeartCom};
    Close();
}

void FacebookActionUI_UIView::OnSureOkBtn()
{
    FacebookManager::LogOut();
    Close();
}

// Closes the windows below, so that the counters are visible.
void FacebookActionUI_UIView::OnCloseHandle()
{
    UIManager &screens = GameEntry::UIManager();
    if(!gift || !UIController::AtHome())
        return;
    screens.CloseUI(UISortingOrder::SettingWin_UIView);
    screens.CloseUI(UISortingOrder::GainUI_UIView);
    notYetShown.reset();
    GameEntry::Run(
        GameEntry::AnimationController().FlyRewardToUI(gift->picture->Center(), gift->picture->Width(), gift->type, gift->currentVal));
}

void FacebookActionUI_UIView::OnDisable()
{
    gift.reset();
    notYetShown.reset();
}
