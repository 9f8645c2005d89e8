/*
 * Opens one offer window per call of ShowNext and waits until it is gone. An offer opens only if
 * its activity has a showing seller that names a screen; otherwise the next one is tried. With no
 * offer at all, ShowNext ends without waiting.
 */
#include "ui/screens/home/shop/OffersForLives.h"
#include "activities/core/Roles.h"
#include "data/player/AdData.h"
#include "data/player/DataManager.h"
#include "frame/SharedNames.h"
#include "frame/ui/UIManager.h"

namespace
{
struct Offer
{
    ActivityType seller;
    const char *adPosition = nullptr; // name for analytics
};
}

static constexpr Offer endlessTreasure = {ActivityType::EndlessTreasure, AdArea::EndlessTreasure};
static constexpr Offer offers[] = {
    {ActivityType::NewPlayerBundle}, {ActivityType::LimitedGifts}, {ActivityType::ActivityFestival}, endlessTreasure};

static BaseUIView *Open(const Offer &offer)
{
    const Seller *seller = Seller::FindShowing(offer.seller);
    const std::optional<UISortingOrder> screen = seller ? seller->GetOfferScreen() : std::nullopt;
    if(!screen)
        return nullptr;
    if(offer.adPosition)
        GameEntry::DataManager().AdData.TraceAdAdactivity(false, offer.adPosition);
    return GameEntry::UIManager().OpenUI(*screen);
}

BaseUIView *OffersForLives::GetPurchaseLivesCloseUI()
{
    for(const Offer &offer : offers)
        if(BaseUIView *window = Open(offer))
            return window;
    return nullptr;
}

Task<> OffersForLives::ShowNext()
{
    // The first call goes through the list, where the endless treasure comes last. The second
    // tries the treasure first and falls back to the list.
    Weak<BaseUIView> window = flag ? nullptr : Open(endlessTreasure);
    if(!window)
        window = GetPurchaseLivesCloseUI();
    while(window && window->IsShowing())
        co_await NextFrame();
    // Switches even if nothing was opened.
    flag = !flag;
}
