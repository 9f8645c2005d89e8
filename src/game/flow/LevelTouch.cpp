/*
 * Follows a finger from press to release and decides which good it takes. TakeInput converts each
 * event to pixels and passes it to Press, PutDown or Release, and targetBlock holds the lifted
 * good between them. Press and Release both ask the level and the guides, since the answer may
 * change while the finger is down. Step notices a good that moves away without a touch event.
 */
#include "game/flow/LevelTouch.h"
#include "data/player/DataManager.h"
#include "data/player/GameConfigData.h"
#include "engine/app/Input.h"
#include "engine/base/Log.h"
#include "frame/SoundComponent.h"
#include "game/flow/LockBoardAd.h"
#include "game/guides/Guides.h"
#include "game/view/Hud.h"
#include "game/view/LevelScene.h"
#include "game/view/RunningLevel.h"
#include <algorithm>

static void LogPlace(const Block &block, const Board &board)
{
    const int layer = board.GetBlockLevelIndex(block);
    // A negative layer would become a huge index in the conversion below.
    if(layer < 0)
        return;
    const Goods &goods = board.blocks[std::size_t(layer)];
    Log::Debug("Block坐标({0},{1}),位置坐标({2},{3}),宽度({4})", layer, std::ranges::find(goods, &block) - goods.begin(), block.ract.x,
               block.ract.y, block.ract.width);
}

void LevelTouch::TakeInput(const InputEvent &event, float screenHeight)
{
    using Kind = InputEvent::Kind;
    // Flips the y axis: at a height of 1000, y = 200 becomes 800.
    const Vec2 pixel = {event.position.x, screenHeight - event.position.y};
    // Relies on the order of the enum: the touch kinds that set the finger must come no later than
    // TouchEnd.
    if(event.kind <= Kind::TouchEnd)
        finger = pixel;
    if(event.kind == Kind::TouchBegin)
        Press(pixel);
    else if(event.kind == Kind::KeyDown && GameEntry::DataManager().GameConfigData.ClientTestMode())
        TakeDeveloperKey(event.key);
    else if(event.kind == Kind::TouchCancel)
        PutDown();
    else if(targetBlock && (event.kind == Kind::TouchMove || event.kind == Kind::TouchEnd))
    {
        // Checked for TouchEnd too, so letting go beside the good cancels the tap.
        if(!IsUnderFinger())
            PutDown();
        else if(event.kind == Kind::TouchEnd)
            Release();
    }
}

// A guide lights up more than the good that it asks for. A tap anywhere in that light means the good.
Block *LevelTouch::GoodInGuidesLight(Vec2 pixel) const
{
    Block *const asked = guides.AskedGood();
    if(!asked)
        return nullptr;
    // The light reaches a quarter of the size further on each side: a good at x = 100 with width
    // 80 is lit from 80 to 200.
    const Rect area = game.picture->ScreenArea(Goods{asked});
    const Vec2 margin = area.Size() / 4;
    const Rect light{area.x - margin.x, area.y - margin.y, area.width + 2 * margin.x, area.height + 2 * margin.y};
    return light.Contains(pixel) ? asked : nullptr;
}

void LevelTouch::Press(Vec2 pixel)
{
    // A new press lowers a good that is still held, so that two are never lifted at once.
    PutDown();
    Block *const lit = GoodInGuidesLight(pixel), *const block = lit ? lit : game.picture->GoodAt(pixel);
    if(block)
        LogPlace(*block, game.level->board);
    if(block && game.level->CanLift(*block) && guides.Allows(*block))
    {
        targetBlock = block;
        pressedPlace = lit ? pixel : game.picture->ScreenPlace(*block);
        game.picture->TweenGoodPosition(*block, true);
    }
    else if(ShelfLine *locked = game.picture->LockLabelAt(pixel); locked && !guides.HoldsClock())
        lockBoardAd.AdBreakBoardLock(*locked, *game.picture->PlaceOfADIcon(*locked));
    else if(block && !game.level->CanLift(*block))
        game.picture->Wobble(*block);
}

void LevelTouch::Release()
{
    // Cleared before BlockClick, so that nothing called from there finds the good still held.
    Block &block = *std::exchange(targetBlock, nullptr);
    if(!game.level->IsBlockCanClick(block) || !guides.Allows(block))
        return game.picture->TweenGoodPosition(block, false);
    game.level->BlockClick(block);
    GameEntry::SoundComponent().PlaySound(SoundType::click_goods);
    guides.OnTake(block);
}

bool LevelTouch::IsUnderFinger() const
{
    // Adds the good's own movement to the finger. If a belt has carried the good 30 pixels, the
    // point tested moves 30 as well. For a lit good the test starts at the good's place, even if
    // the finger is beside it. Needs a targetBlock.
    const Vec2 carried = game.picture->ScreenPlace(*targetBlock) - pressedPlace;
    return game.picture->IsMouseSuspensionBlock(*targetBlock, finger + carried);
}

void LevelTouch::PutDown()
{
    if(targetBlock)
        game.picture->TweenGoodPosition(*targetBlock, false);
    targetBlock = nullptr;
}

void LevelTouch::Step()
{
    if(targetBlock && !IsUnderFinger()) // a magnet or a shuffle has taken it away
        PutDown();
}

void LevelTouch::TakeDeveloperKey(int key)
{
    if(key == 'c')
        game.hud->EditorUseTipProp();
    else if(key == 'r')
        game.level->RemapBlock(); // free of charge
    else if(key == 'l')
        game.picture->LockAllBlock(false);
}
