/*
 * Moves a copy of a clicked card from its slot to an enlarged place and back. OnOpen copies the
 * slot's look, hides the slot and starts the growth; a tap runs CardCloseMove, and OnDisable makes
 * the slot visible again. The slot is held weakly, so the window can still close if the slot is
 * gone by then.
 */
#include "engine/gui/Tween.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiCardCollect/UI_CardLookUI.h"

using GuiCardCollect::UI_CardItem;

// Enlarges one card of the open book. The card grows out of its slot and returns there on a tap.
class CardLookUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardLookUI>
{
public:
    void OnOpen(Weak<UI_CardItem> slot);

private:
    void OnDisable() override;
    void SetCardInfo();
    gui::Tween MoveCard(Vec2 stagePosition, float scale);
    Task<> CardCloseMove();

    Weak<UI_CardItem> oldCard;
};

static const Screen<CardLookUI_UIView> screen(UISortingOrder::CardLookUI_UIView);

void CardLookUI_UIView::OnOpen(Weak<UI_CardItem> slot)
{
    oldCard = slot;
    ui().SetOpaque(true);
    ui().OnClick([this] { Run(CardCloseMove()); });
    if(!oldCard)
        return;
    SetCardInfo();

    UI_CardItem &card = ui().m_Card;
    // The layout's own position and scale are the goal, so they are read before the card is put
    // over the slot.
    const Vec2 center = card.Center();
    const float enlarged = card.Scale().x;
    card.SetPivot({0.5f, 0.5f}, true);
    card.SetPosition(ui().FromStage(oldCard->Center()));
    card.SetScale(1);
    oldCard->SetAlpha(0);
    MoveCard(center, enlarged);
}

void CardLookUI_UIView::OnDisable()
{
    if(oldCard)
        oldCard->SetAlpha(1);
}

void CardLookUI_UIView::SetCardInfo()
{
    UI_CardItem &card = ui().m_Card;
    card.m_Star.Select(oldCard->m_Star.Page());
    card.m_icon.SetUrl(oldCard->m_icon.PictureUrl());
    card.m_title.SetText(oldCard->m_title.GetText());
}

gui::Tween CardLookUI_UIView::MoveCard(Vec2 stagePosition, float scale)
{
    const Vec2 to = ui().FromStage(stagePosition);
    gui::Tween(ui().m_Card, gui::Property::Scale, {.x = scale}).In(0.3f);
    return gui::Tween(ui().m_Card, gui::Property::Position, {.x = to.x, .y = to.y}).In(0.3f);
}

Task<> CardLookUI_UIView::CardCloseMove()
{
    // Keeps a second tap from starting another close during the 0.3 s, which match the tweens in
    // MoveCard.
    const InputLock lock(*this);
    ui().m_Open.Stop();
    ui().m_Close.Play();
    if(oldCard)
        MoveCard(oldCard->Center(), 1);
    co_await Seconds(0.3);
    CloseNoAni();
}
