#include "ui/screens/level/LevelOffers.h"
#include "data/ConfigManager.h"
#include "data/DataManager.h"
#include "data/ResidentGift.h"
#include "data/tables/InPurchaseConfig.h"
#include "data/tables/RewardSetInfo.h"
#include "engine/base/Text.h"
#include "frame/GameEvents.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "platform/AnalysisHelper.h"
#include "platform/InAppPurchaseHelper.h"
#include "ui/GuiGameStage/UI_BundleItemInfo.h"
#include "ui/GuiGameStage/UI_LevelFailedBox.h"
#include "ui/GuiGameStage/UI_LevelOverBox.h"
#include "ui/GuiGameStage/UI_SelectBtn.h"
#include "ui/screens/GuiExtension.h"

using Kind = LevelOffer::Kind;

static void ShowCard(GuiGameStage::UI_LevelFailedBox &card, const LevelOffer &offer, const InPurchaseConfig &product)
{
    card.m_BoxType.Select(int(offer.kind));
    card.m_Title.SetText(offer.title);
    card.m_n5.SetText(Format("{0}%", offer.discount));
    card.m_GoldPicCntCom.m_PigTxt.SetText(ToText(offer.coins));
    card.m_Time.SetVisible(offer.endTime > 0);
    card.m_Buy_Btn.SetTitle(GuiExtension::GetPriceFormat(product));
    card.m_Buy_Btn.OnClick(
        [id = offer.purchaseId] { InAppPurchaseHelper::BuyGood(id, InAppPurchaseHelper::PayPosition::FailedSettlement); });

    const RewardSetInfo *set = GameEntry::ConfigManager().rewardSetInfoDic->Find(product.RewardSetID);
    const RewardCounts rewards = set ? GetRewardTypeCnt(*set) : RewardCounts();
    const float width = 118, count = float(rewards.size());
    card.m_Items.SetGap({count > 1 ? std::min(18.f, (card.m_Items.Width() - width * count) / (count - 1)) : 0, 0});
    card.m_Items.Show<GuiGameStage::UI_BundleItemInfo>(int(count), [&](int index, GuiGameStage::UI_BundleItemInfo &item) {
        const auto &[type, amount] = rewards[std::size_t(index)];
        item.m_Loader_Item.SetUrl(GuiExtension::GetRewardItemUrl(type));
        item.m_Text_Num.SetText(type == RewardType::GoldCnt ? ToText(amount) : GuiExtension::GetRewardItemText(type, amount));
    });
    card.m_Items.SetRenderer({});
}

static void TraceOffer(Kind kind)
{
    if(kind == Kind::Pig || kind == Kind::NewPlayer)
        AnalysisHelper::TraceEventWithData("open_inpur", {{"open_position", kind == Kind::Pig ? "失败结算小猪" : "失败结算新手礼包"}});
}

bool LevelOffers::Show(GuiGameStage::UI_LevelOverBox &box, Random &random)
{
    const ActivityAnswers &activities = *GameEntry::DataManager().activities;
    const auto &products = GameEntry::ConfigManager().inPurchaseConfigDic;
    offers = activities.GetLevelOffers();
    if(const ResidentGift gift = ResidentGift::Get(random, activities.GetOfferedPurchases()); gift.purchaseId)
        if(const InPurchaseConfig *product = products->Find(gift.purchaseId))
            offers.push_back({.kind = Kind::Resident,
                              .title = GameEntry::LanguageData().GetLocalization("常驻礼包标题"),
                              .purchaseId = gift.purchaseId,
                              .discount = product->discount < 1 ? 60 : product->discount,
                              .endTime = gift.endTime});
    std::erase_if(offers, [&](const LevelOffer &offer) { return !products->Find(offer.purchaseId); });

    const int count = int(offers.size());
    box.m_Com_BoxList.Show<GuiGameStage::UI_LevelFailedBox>(count, [&](int index, GuiGameStage::UI_LevelFailedBox &card) {
        const LevelOffer &offer = offers[std::size_t(index)];
        ShowCard(card, offer, *products->Find(offer.purchaseId));
        TraceOffer(offer.kind);
    });
    box.m_Com_BoxList.SetRenderer({});
    const auto showPage = [&box] {
        for(int page = 0; page < box.m_Com_Bottom.Count(); ++page)
            static_cast<gui::Button *>(box.m_Com_Bottom.RowAt(page))->SetSelected(page == box.m_PageType.Page());
    };
    box.m_Com_Bottom.Show<GuiGameStage::UI_SelectBtn>(count > 1 ? count : 0, [&](int index, GuiGameStage::UI_SelectBtn &dot) {
        dot.OnClick([&box, index] { box.m_PageType.Select(index); });
    });
    box.m_Com_Bottom.SetRenderer({});
    box.m_PageType.Changed().Set(showPage);
    showPage();
    return CountDown(box) && count > 0;
}

bool LevelOffers::CountDown(GuiGameStage::UI_LevelOverBox &box) const
{
    for(std::size_t i = 0; i < offers.size(); ++i)
    {
        const std::int64_t left = offers[i].endTime - TimeComponent::Ts();
        if(!offers[i].endTime)
            continue;
        if(left < 0)
            return false;
        static_cast<GuiGameStage::UI_LevelFailedBox *>(box.m_Com_BoxList.RowAt(int(i)))
            ->m_TimeLeft.SetText(TimeComponent::GetTimeStringLimitTime(double(left)));
    }
    return true;
}

void LevelOffers::OnPurchase(const PurchaseEventArg &purchase)
{
    for(const LevelOffer &offer : offers)
        if(offer.kind == Kind::Resident && offer.purchaseId == purchase.InPurchaseConfigID)
            ResidentGift::Bought();
}
