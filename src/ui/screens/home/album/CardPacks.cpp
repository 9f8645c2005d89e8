/*
 * Takes the oldest waiting draw of one pack kind, shows it and waits until its window is gone, so
 * that packs opened together appear one after another.
 */
#include "ui/screens/home/album/CardPacks.h"
#include "activities/collection/CollectionData.h"
#include "frame/ui/UIManager.h"

static bool NoneIsOpen() { return !GameEntry::UIManager().GetShowingUI(UISortingOrder::CardDrewUI_UIView); }

Task<> OpenCardDrewUI(RewardType pack)
{
    while(!NoneIsOpen())
        co_await NextFrame();
    auto &waiting = GameEntry::DataManager().Get<CollectionData>().waitTweenCardDic;
    // The key counts from commonCard, which gives 0.
    const auto draws = waiting.find(CardRewardType(int(pack) - int(RewardType::commonCard)));
    if(draws == waiting.end() || draws->second.empty())
        co_return;
    // Copied out before the erase below destroys the original.
    const std::vector<int> cards = draws->second.front();
    draws->second.erase(draws->second.begin());
    if(draws->second.empty())
        waiting.erase(draws);
    GameEntry::UIManager().OpenUI(UISortingOrder::CardDrewUI_UIView, cards);
    co_await Until(NoneIsOpen);
}
