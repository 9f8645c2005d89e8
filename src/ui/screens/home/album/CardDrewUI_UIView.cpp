/*
 * Plays the opening of one card pack as a single coroutine. OnOpen flies the pack in, then deals,
 * turns and, for duplicates, breaks up the cards group by group, waiting for a tap after each; the
 * last group flies to its landing place and the window closes itself. The sign of a card id
 * carries the outcome: positive is a new card, negative a duplicate. cardsLeft links the steps, as
 * Deal counts it down and OnOpen finds the next group from it.
 */
#include "data/config/ConfigManager.h"
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "engine/gui/EffectGuest.h"
#include "engine/gui/Tween.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/ui/ScreenOf.h"
#include "frame/ui/UISortingOrder.h"
#include "ui/GuiCardCollect/UI_CardDrewUI.h"
#include "ui/screens/common/AnimationController.h"
#include "ui/screens/common/CardPacks.h"
#include "ui/screens/common/GuiExtension.h"
#include "ui/screens/common/flights/Counters.h"
#include "ui/screens/home/album/CardFace.h"
#include "ui/screens/home/album/CollectPage.h"
#include <algorithm>
#include <array>

using gui::Ease;
using gui::Property;
using gui::Tween;

// Reveals the cards of one pack, four at a time. The player owns them already, and duplicates have become debris: this window only
// shows it. Taps count only while the prompt is visible.
class CardDrewUI_UIView final : public ScreenOf<GuiCardCollect::UI_CardDrewUI>
{
public:
    Task<> OnOpen(CardDraw opened);

private:
    using Slot = GuiCardCollect::UI_DrawnCard;
    using Group = std::vector<int>;
    static constexpr std::size_t groupSize = 4;

    void OnDisable() override;
    Slot &SlotAt(std::size_t index) const { return *std::array{&ui().m_Card0, &ui().m_Card1, &ui().m_Card2, &ui().m_Card3}[index]; }
    Task<> FlyPackIn();
    Task<> InitCardAnim(Group group, bool isLast);
    void Deal(std::size_t index, std::size_t count);
    static void CardTurn(Slot &slot, int id);
    bool CardToDebris(const Group &group);
    Task<> WaitForTap();
    Task<> CardFly(Group group);
    Task<> FlyHome(Slot &slot, bool isDebris);

    // pack.ui is the picture the pack flies out of; it stays hidden while the window is open, and
    // is empty if there is nothing to show again.
    CardDraw draw;
    std::size_t cardsLeft = 0;
    Later<bool> tapped;
};

static const Screen<CardDrewUI_UIView> screen(UISortingOrder::CardDrewUI_UIView);

static Tween Move(gui::Object &object, Vec2 to) { return Tween(object, Property::Position, {.x = to.x, .y = to.y}); }
static Tween Scale(gui::Object &object, float to) { return Tween(object, Property::Scale, {.x = to}); }
static void AnchorAtCenter(gui::Object &object) { object.SetPivot({0.5f, 0.5f}, true); }

Task<> CardDrewUI_UIView::OnOpen(CardDraw opened)
{
    draw = std::move(opened);
    cardsLeft = draw.cardIds.size();
    ui().SetOpaque(true);
    ui().OnClick([this] { tapped.Set(true); });
    ui().m_ContinueText.SetVisible(false);
    ui().m_CardCount.SetVisible(false);
    for(std::size_t i = 0; i < groupSize; ++i)
        SlotAt(i).SetVisible(false);
    co_await FlyPackIn();

    Group group;
    while(cardsLeft > 0)
    {
        // With 6 cards the first group starts at end - 6 and takes 4; Deal then leaves cardsLeft
        // at 2, so the second starts at end - 2, the fifth card.
        const auto next = draw.cardIds.end() - std::ptrdiff_t(cardsLeft);
        // Decided before the group is dealt, because Deal lowers cardsLeft.
        const bool isLast = cardsLeft <= groupSize;
        group.assign(next, next + std::ptrdiff_t(std::min(cardsLeft, groupSize)));
        co_await InitCardAnim(group, isLast);
        co_await WaitForTap();
        if(isLast)
            break;
        for(std::size_t i = 0; i < groupSize; ++i)
            SlotAt(i).m_Leave.Play();
        co_await Seconds(0.2);
    }
    co_await CardFly(group);
    CloseNoAni();
}

void CardDrewUI_UIView::OnDisable()
{
    if(draw.pack.ui)
        draw.pack.ui->SetVisible(true);
    GameEntry::Event().Fire(UIInfoUpdatedEventArg());
}

// ---- the reveal ----

Task<> CardDrewUI_UIView::FlyPackIn()
{
    gui::Loader &pack = ui().m_Card;
    pack.SetUrl(GuiExtension::GetRewardItemUrl(draw.pack.type));
    AnchorAtCenter(pack);
    // The resting place is read after the anchor moves to the centre and before the pack is put at
    // its start.
    const Vec2 rest = pack.Position();
    gui::Object *source = draw.pack.ui.Get();
    pack.SetPosition(source ? ui().FromStage(source->Center()) : ui().Size() / 2);
    // Gives the pack the width its source has on the stage: 90 there and a pack 300 wide make 0.3.
    // With no source the pack grows from nothing in the middle of the window.
    pack.SetScale(source ? (source->ToStage(source->Size()).x - source->ToStage({}).x) / pack.Width() : 0);
    if(source && source->Visible())
        source->SetVisible(false);
    else
        draw.pack.ui = {}; // its owner has hidden it, so it is not shown again
    // Only the move is awaited, so dealing starts after 0.5 s while the pack is still growing for
    // 0.3 s more.
    Scale(pack, 1.2f).In(0.8f);
    return Move(pack, rest).In(0.5f).Done();
}

Task<> CardDrewUI_UIView::InitCardAnim(Group group, bool isLast)
{
    for(std::size_t i = 0; i < group.size(); ++i)
    {
        Deal(i, group.size());
        co_await Seconds(0.1);
    }
    // The last card has had 0.1 s already, so its 0.35 s move is over before the first card turns.
    co_await Seconds(0.3);
    if(isLast)
        ui().m_CloseCard.Play();
    for(std::size_t i = 0; i < group.size(); ++i)
    {
        CardTurn(SlotAt(i), group[i]);
        co_await Seconds(0.25);
    }
    const double timeToLook = isLast ? 1 : 0.5;
    co_await Seconds(timeToLook);
    // CardToDebris has to stand first: it starts the break-up, and with the operands swapped it
    // would be skipped for every group but the last.
    if(CardToDebris(group) || !isLast)
        co_await Seconds(0.5);
}

// Moves a card face down from the pack to its place. A group is centred, however many cards it has.
void CardDrewUI_UIView::Deal(std::size_t index, std::size_t count)
{
    // An odd last card is centred in its row: the third of three gets column 0 and row 1, an
    // offset of (0, 167) from the window's centre. One or two cards share the middle row.
    const bool aloneInRow = index + 1 == count && index % 2 == 0;
    const float column = aloneInRow ? 0 : index % 2 ? 1 : -1, row = count <= 2 ? 0 : index < 2 ? -1 : 1;
    Slot &slot = SlotAt(index);
    slot.m_Leave.Stop();
    slot.m_Face.Select("back");
    AnchorAtCenter(slot);
    slot.SetPosition(ui().m_Card.Position());
    slot.SetScale(0.3f);
    slot.SetAlpha(1);
    slot.SetVisible(true);
    Move(slot, ui().Size() / 2 + Vec2{201 * column, 260 * row - 93}).In(0.35f);
    Scale(slot, 1).In(0.35f, Ease::BackOut);

    --cardsLeft;
    ui().m_CardCount.SetText(Format("x{0}", cardsLeft));
    // For 6 cards the label reads x5, x4, x3 and x2, then hides.
    ui().m_CardCount.SetVisible(draw.cardIds.size() > groupSize && cardsLeft > 1);
}

void CardDrewUI_UIView::CardTurn(Slot &slot, int id)
{
    const CardCcollectInfo *card = GameEntry::ConfigManager().CardCcollectInfoDic->Find(std::abs(id));
    slot.m_Pieces.SetText(Format("+{0}", card ? card->Star * 2 : 0));
    // An unknown id leaves the slot unturned, and the reveal goes on with the next card.
    if(!card)
        return Log::Error("表内无卡片id：{0}", std::abs(id));
    ShowCard(slot.m_Front, *card, true, id > 0);
    slot.m_turn.SetHook("middle", [&slot, id] {
        slot.m_Face.Select("front");
        if(id > 0)
            gui::PlayEffect(slot.m_Light, "CoinFX");
    });
    slot.m_turn.Play();
}

// Returns whether the group has a duplicate.
bool CardDrewUI_UIView::CardToDebris(const Group &group)
{
    if(std::ranges::all_of(draw.cardIds, [](int id) { return id < 0; }))
        ui().m_TitleText.SetText(GetLang("Cards")); // not before, which would give the surprise away
    for(std::size_t i = 0; i < group.size(); ++i)
        if(Slot &slot = SlotAt(i); group[i] < 0)
        {
            slot.m_Close.SetHook("burst", [&slot] {
                slot.m_Face.Select("piece");
                gui::PlayEffect(slot.m_Light, "CoinFX");
            });
            slot.m_Close.Play();
        }
    return std::ranges::any_of(group, [](int id) { return id < 0; });
}

Task<> CardDrewUI_UIView::WaitForTap()
{
    ui().m_ContinueText.SetVisible(true);
    ui().m_Continue.Play();
    // Drops a tap made during the animation, which would otherwise end the wait at once.
    tapped = {};
    co_await tapped;
    ui().m_ContinueText.SetVisible(false);
}

// ---- the final flight ----

Task<> CardDrewUI_UIView::CardFly(Group group)
{
    GameEntry::DataManager().Get<CollectionData>().newCardCountLst.clear();
    GameEntry::DataManager().Get<CollectionData>().Save();
    ui().m_CloseTr.Play();
    for(std::size_t i = 0; i < group.size(); ++i)
    {
        Run(FlyHome(SlotAt(i), group[i] < 0));
        GameEntry::Event().Fire(UIInfoUpdatedEventArg());
        co_await Seconds(0.15);
    }
    // Together with the last 0.15 s this outlasts the 0.5 s flight, so no card is cut off when
    // OnOpen closes the window.
    co_await Seconds(0.5);
}

// The instance map covers the home screen, so its home button stands in for the album button.
static Counters::Landing FindCardLanding()
{
    const BaseUIView *map = GameEntry::UIManager().GetShowingUI(UISortingOrder::ActivityInstanceUI_UIView);
    if(gui::Object *homeButton = map ? map->GetRootGcom()->Find("Btn_Home") : nullptr)
        return {homeButton};
    return Counters::FindLanding(RewardType::commonCard);
}

Task<> CardDrewUI_UIView::FlyHome(Slot &slot, bool isDebris)
{
    // Duplicates go to the debris bar if the draw has isCollect set and the album is showing; all
    // other cards go to the card landing.
    CollectPage *album = isDebris && draw.isCollect ? CollectPage::Showing() : nullptr;
    Counters::Landing landing = FindCardLanding();
    if(album)
        landing = {album->GetCarBar().m_Piece, &album->GetCarBar().m_StarScale};
    if(!landing.place)
    {
        slot.m_Leave.Play();
        co_return;
    }

    const Vec2 from = slot.Position(), to = ui().FromStage(landing.place->Center());
    // Towards the album the bend lies halfway across at the starting height: from (100, 600) to
    // (500, 200) it is (300, 600). Otherwise its x is 300 more than the target's and its y 200
    // less than the start's.
    const Vec2 bend = album ? Vec2{(from.x + to.x) / 2, from.y} : Vec2{to.x + 300, from.y - 200};
    slot.m_TextClose.Play();
    Scale(slot, isDebris ? 0.5f : 0.3f).In(0.5f);
    co_await Move(slot, to).Bezier(bend).In(0.5f, Ease::SineIn).Done();

    slot.SetVisible(false);
    // Half a second has passed, so the target is checked again before it is used.
    if(!landing.place)
        co_return;
    GameEntry::AnimationController().sky.Burst("CoinFX", landing.place->Center());
    if(landing.hop)
        landing.hop->Play();
    if(CollectPage *page = CollectPage::Showing())
        page->TweenDebrisBar();
}
