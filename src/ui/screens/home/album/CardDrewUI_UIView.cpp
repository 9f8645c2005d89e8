#include "data/config/ConfigManager.h"
#include "engine/base/Text.h"
#include "frame/SoundComponent.h"
#include "frame/ui/ScreenOf.h"
#include "ui/GuiCardCollect/UI_CardDrewUI.h"
#include "ui/screens/home/album/CardFace.h"
#include <algorithm>
#include <array>
#include <vector>

// Shows what was in a pack of cards, four at a time. They are the player's already; doubles (their ids are below 0) have become pieces.
class CardDrewUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardDrewUI>
{
public:
    Task<> OnOpen(std::vector<int> cards);

private:
    using Slot = GuiCardCollect::UI_DrawnCard;
    std::array<Slot *, 4> Slots() const { return {&ui().m_Card0, &ui().m_Card1, &ui().m_Card2, &ui().m_Card3}; }
    void Place(int count);
    static void Turn(Slot &slot, int id);
    bool tapped = false;
};

static const Screen<CardDrewUI_UIView> screen(UISortingOrder::CardDrewUI_UIView);

Task<> CardDrewUI_UIView::OnOpen(std::vector<int> cards)
{
    ui().TouchEnd().Add(this, [this](gui::Touch &) { tapped = true; });
    ui().SetOpaque(true);
    const auto slots = Slots();
    for(std::size_t first = 0; first < cards.size(); first += slots.size())
    {
        const int count = int(std::min(slots.size(), cards.size() - first));
        Place(count);
        ui().m_ContinueText.SetVisible(false);
        for(int i = 0; i < count; ++i)
        {
            slots[i]->m_Enter.Play();
            co_await Seconds(0.1);
        }
        co_await Seconds(0.35);
        for(int i = 0; i < count; ++i)
        {
            Turn(*slots[i], cards[first + i]);
            co_await Seconds(0.3);
        }
        ui().m_ContinueText.SetVisible(true);
        tapped = false;
        co_await Until([this] { return tapped; });
        for(int i = 0; i < count; ++i)
            slots[i]->m_Leave.Play();
        co_await Seconds(0.2);
    }
    Close();
}

// In the middle, however many they are.
void CardDrewUI_UIView::Place(int count)
{
    static constexpr float left = 160, right = 562, middle = 361, top = 360, below = 880;
    const auto slots = Slots();
    for(int i = 0; i < int(slots.size()); ++i)
    {
        const bool alone = i + 1 == count && i % 2 == 0;
        slots[i]->SetVisible(i < count);
        slots[i]->m_Leave.Stop();
        slots[i]->SetScale(1);
        slots[i]->SetAlpha(0);
        slots[i]->m_Face.Select("back");
        slots[i]->SetX((ui().Width() - 1080) / 2 + (alone ? middle : i % 2 ? right : left));
        slots[i]->SetY((ui().Height() - 1920) / 2 + (count <= 2 ? (top + below) / 2 : i < 2 ? top : below));
    }
}

void CardDrewUI_UIView::Turn(Slot &slot, int id)
{
    const CardCcollectInfo &card = GameEntry::ConfigManager().CardCcollectInfoDic[std::abs(id)];
    ShowCard(slot.m_Front, card, true, true);
    slot.m_Pieces.SetText(Format("+{0}", card.Star * 2));
    slot.m_Turn.SetHook("middle", [&slot, isDouble = id < 0] { slot.m_Face.Select(isDouble ? "piece" : "front"); });
    slot.m_Turn.Play();
    GameEntry::SoundComponent().PlaySound(id < 0 ? SoundType::click : SoundType::award);
}
