/*
 * Runs the controls of the level editor: it builds the brushes, connects the inputs and buttons,
 * and creates, saves, loads, clears and fills the layout. A layout reaches the screen through
 * GenerateMapCell, which takes its size from the input fields, so callers that bring a map write
 * its size there first. Text snapshots of the layout decide whether work is unsaved, and a
 * question is answered by pressing the same button again. Layers 0 and 1 hold shelves and boxes,
 * and goods start at layer 2.
 */
#include "tools/editor/GameEditorController.h"
#include "data/tables/ToolTexts.h"
#include "engine/app/App.h"
#include "engine/assets/Bundle.h"
#include "engine/base/Parse.h"
#include "engine/graphics/Font.h"
#include "engine/gui/Package.h"
#include "game/board/LevelCheckUtils.h"
#include "tools/levels/GoodsGeneration.h"
#include "ui/Binders.h"
#include "ui/GuiEditor/UI_AutoKindInputItem.h"
#include "ui/GuiEditor/UI_FunctionSelectCom_popup.h"
#include <numeric>

using namespace GuiEditor;

namespace GameEditor
{
static constexpr Vec2 designSize = {1920, 1080};
// Sizes are in cells. Goods are all 5 high and differ only in width, so the width tells one goods
// brush from another.
static constexpr Vec2 blockSizes[] = {{2, 5}, {3, 5}, {4, 5}, {5, 5}, {6, 5}}, boxSize = {6, 6};
static constexpr int mostColumns = 100, mostRows = 100;
static constexpr const char *sizeLimits = "A map has 1 to 100 columns and rows, and at most 100 rows above";

// Anything but a whole number counts as 0.
static int NumberIn(const gui::Text &input) { return Parse<int>(input.GetText()).value_or(0); }

// The package is added and its classes are bound before the first instance is created from it. A
// throw here leaves the constructor before anything is subscribed.
static UI_EditorUI &CreateUI(App &app, const std::string &content)
{
    if(!Font::Load(Bundle::Load(content + "/fonts.bundle")) || !gui::Packages::Add(Bundle::Load(content + "/uieditor.bundle")))
        throw std::runtime_error("The editor's files are missing in " + content);
    GuiEditorBinder::BindAll();
    return app.stage.Root().AddNew(UI_EditorUI::CreateInstance());
}

// EditorUI and the board are the first members of the class, so they exist before the others, and
// the board can be added to the UI. These initialisers use the parameter app, because the member
// of that name is not set yet.
GameEditorController::GameEditorController(App &app, const std::string &content, const std::string &dataFolder)
    : EditorUI(CreateUI(app, content)), m_GameBoard(EditorUI.m_GameBoard.Content().AddNew(UI_GameBoard::CreateInstance())), app(app),
      files(content, dataFolder), random(std::uint64_t(app.clock.Utc() * 1000))
{
    // The board stays hidden at the start, as there is no layout yet.
    m_GameBoard.SetVisible(false);
    cellPools.Init([this]() -> UI_Cell & { return m_GameBoard.AddNew(UI_Cell::CreateInstance()); });
    GenerateSelectZone();
    InitUIFunction();
    FitToScreen();
    app.stepped.Add(this, [this](float) { Update(); });
    app.pointer.Add(this, [this](const InputEvent &event) { OnPointer(event); });
    app.input.Add(this, [this](const InputEvent &event) { // keys arrive here only while no text input has the focus
        if(event.kind == InputEvent::Kind::KeyDown)
            OnKey(event.key);
    });
    // A button or key released while another window has the focus may send no event here, so it
    // would seem to be held down for ever.
    app.focusChanged.Add(this, [this](bool) { isRightDown = isControlDown = false; });
    // With unsaved blocks, the first attempt to close shows the question and is refused; the
    // second one passes.
    app.mayClose = [this] { return MayDrop("Close the window"); };
}

GameEditorController::~GameEditorController()
{
    // The subscriptions hold this pointer, so they have to end with the controller. The UI leaves
    // the stage before its package is removed.
    app.stepped.Remove(this);
    app.pointer.Remove(this);
    app.input.Remove(this);
    app.focusChanged.Remove(this);
    app.mayClose = {};
    EditorUI.RemoveFromParent();
    gui::Packages::Remove("GuiEditor");
}

// The editor keeps its shape in the middle of the window, and its background fills the rest.
void GameEditorController::FitToScreen()
{
    // The smaller ratio makes the whole design fit. A window of 2560 x 1080 gives scale 1 and a
    // side margin of 320: the editor starts at x = 320, and its grounds start at -320 with a width
    // of 2560. The margin is in design units, so it is multiplied by the scale for the position.
    // Spare height is left below, where only the background grows.
    const Vec2 screen = app.stage.Size();
    const float scale = std::min(screen.x / designSize.x, screen.y / designSize.y);
    const Vec2 margin = (screen / scale - designSize) / 2;
    EditorUI.SetPivot({});
    EditorUI.SetScale(scale);
    EditorUI.SetPosition({margin.x * scale, 0});
    for(gui::Graph *ground : {&EditorUI.m_BG, &EditorUI.m_Bar})
    {
        ground->SetX(-margin.x);
        ground->SetWidth(screen.x / scale);
    }
    EditorUI.m_BG.SetHeight(screen.y / scale);
}

void GameEditorController::ShowMessage(const std::string &text)
{
    EditorUI.m_SaveAnimation.m_Tittle.SetWords(text);
    EditorUI.m_SaveSuccess.Play();
}

// ---- brushes ----

UI_BlockSelectItem &GameEditorController::CreateBlockSelectItem(Vec2 size, LogicBlockType type, const std::string &text)
{
    // plainHeight is the height of an item with a cell of 100 units. A 2*5 brush has a cell of 40
    // x 100 in an item of 56 x 146; the box, 120 x 120, gets 128 x 166. A shelf item is at least
    // shelfWidth wide: the falling shelf of 9 cells needs 180 + 8 + 4 = 192.
    constexpr float padding = 8, shelfWidth = 168, plainHeight = 146;
    const bool isShelf = type == LogicBlockType::ShelfBlock || type == LogicBlockType::DropShelfBlock;
    auto &item = static_cast<UI_BlockSelectItem &>(EditorUI.m_BlockSelectZone.AddRow());
    const Vec2 cell = size * cellSize;
    const float width = cell.x + (IsGoods(type) ? 2 : 1) * padding;
    item.SetSize(isShelf ? Vec2{std::max(shelfWidth, width + 4), item.Height()} : Vec2{width, plainHeight + cell.y - 100});
    item.m_Cell.SetSize(cell);
    item.m_Cell.SetX((item.Width() - cell.x) / 2);
    item.m_SizeText.SetText(text);
    item.m_SizeText.SetVisible(!isShelf);
    item.m_Form.SetVisible(isShelf);
    // RefreshSelectZone and InitContainerFunction read type and size back from here, so it is set
    // before either of them runs.
    item.data = LogicBlock{.ract = {0, 0, size.x, size.y}, .type = type};

    // A height of 1 marks a shelf, whose length is read at the click and not when the item is
    // made, so the last typed length counts. For goods and boxes the length is not used.
    const auto pick = [this, size, type] {
        const int length = (type == LogicBlockType::ShelfBlock ? currentShelf : currentDropShelf).length;
        SelectBlock(size.y == 1 ? Vec2{float(length), 1} : size, type);
    };
    item.m_Cell.OnClick(pick);
    item.m_Ground.OnClick(pick);
    return item;
}

void GameEditorController::GenerateSelectZone()
{
    for(const Vec2 size : blockSizes)
        CreateBlockSelectItem(size, LogicBlockType::FullBlock, Format("{0}*{1}", size.x, size.y));
    CreateBlockSelectItem(boxSize, LogicBlockType::BoxBlock, English("箱子"));
    InitContainerFunction(CreateBlockSelectItem({1, 1}, LogicBlockType::ShelfBlock, English("货架")), currentShelf);
    // Set before InitContainerFunction, which copies it into the input field.
    currentDropShelf.length = 9;
    UI_BlockSelectItem &drop = CreateBlockSelectItem({9, 1}, LogicBlockType::DropShelfBlock, English("可掉落货架"));
    drop.m_Caption.SetText("Falling shelf");
    InitContainerFunction(drop, currentDropShelf);
    // Comes last, as it colours the rows that were added above.
    RefreshSelectZone();
}

// Goods take the colour of the current layer, and the picked brush gets a frame.
void GameEditorController::RefreshSelectZone()
{
    for(int i = 0; i < EditorUI.m_BlockSelectZone.Count(); ++i)
    {
        auto &item = static_cast<UI_BlockSelectItem &>(*EditorUI.m_BlockSelectZone.RowAt(i));
        const auto block = std::any_cast<LogicBlock>(item.data);
        // Goods need a layer with index 2 or higher. With a lower one their brushes are dimmed and
        // take the plain colour of their type.
        const bool isGoods = IsGoods(block.type), canPick = !isGoods || currentLevelIndex >= 2;
        FillCell(item.m_Cell, isGoods && canPick ? LevelBlockColor(currentLevelIndex) : SelectBlockColor(block.type));
        item.m_Cell.SetAlpha(canPick ? 1 : 0.35f);

        gui::GraphData ground = item.m_Ground.Shape();
        ground.line = Color::Hex(0x17898f);
        // Goods brushes share one type, so their size decides which one is framed. For shelves the
        // type is enough, since their length can be typed.
        ground.lineWidth =
            selectBlock && block.type == currentLogicBlockType && (!isGoods || block.ract.Size() == currentSelectBlockSize) ? 3 : 0;
        item.m_Ground.SetShape(ground);
    }
}

void GameEditorController::BindNumber(gui::TextInput &input, int &value)
{
    // Input and value are kept by reference, so both must live as long as the handler; the callers
    // pass fields of the UI and members of the controller.
    input.Changed.Set([this, &input, &value] {
        value = NumberIn(input);
        Log::Debug("{0}: {1}", input.Name(), value);
        RefreshSelectBlock();
    });
}

gui::ComboBox &GameEditorController::AddComboBox(gui::Button &face, const char *logText, std::vector<std::string> names)
{
    for(const std::string &name : names)
        Log::Debug("{0}{1}", logText, name);
    // comboBoxes is a list, so the returned reference stays valid when more boxes are added.
    return comboBoxes.emplace_back(face, UI_FunctionSelectCom_popup::URL, std::move(names));
}

void GameEditorController::InitContainerFunction(UI_BlockSelectItem &item, ShelfBrush &brush)
{
    gui::TextInput &length = item.m_ShelfLength;
    length.SetText(ToText(brush.length));
    // Text that is no number keeps the former length, unlike the other inputs, which fall back to
    // 0. Emptying the field to replace 9 by 12 therefore leaves the shelf at 9 until a digit is
    // typed.
    length.Changed.Set([this, &length, &brush, type = std::any_cast<LogicBlock>(item.data).type] {
        brush.length = Parse<int>(length.GetText()).value_or(brush.length);
        // A shelf of this type that is already picked up is picked up again, so it changes its
        // length at once.
        if(selectBlock && currentLogicBlockType == type)
            SelectBlock({float(brush.length), 1}, type);
    });
    BindNumber(item.m_ShelfAngle, brush.angle);
    BindNumber(item.m_ShelfAxis, brush.axis);
    BindNumber(item.m_ShelfLocks, brush.record.shelfFunctionNum);
    // The position in the list becomes the enum value, so the order of the names has to match
    // ShelfFunctionType.
    AddComboBox(item.m_ShelfFunctionSelectCom, "板功能类型为:", {"NoFunction", "LockShelf", "LinkShelf", "CurtainShelf"})
        .Changed.Set([this, &brush](int index) {
            brush.record.shelfFunctionType = ShelfFunctionType(index);
            Log::Debug("shelf function {0}, number {1}", index, brush.record.shelfFunctionNum);
            RefreshSelectBlock();
        });
}

void GameEditorController::InitGoodsFunction()
{
    // These names follow the numbers of BlockFunctionType in the same way.
    AddComboBox(EditorUI.m_BlockFunctionSelectCom, "块功能类型为:", {"NoFunction", "IceBlock", "BombBlock"}).Changed.Set([this](int index) {
        blockFunctionType = BlockFunctionType(index);
        RefreshSelectBlock();
    });
    BindNumber(EditorUI.m_BlockFunNum, blockFunctionNum);
    BindNumber(EditorUI.m_FixedBlockGroupId, fixedBlockGroupId);
}

// ---- buttons ----

void GameEditorController::InitUIFunction()
{
    InitGoodsFunction();
    EditorUI.m_SaveLevelBtn.OnClick([this] { OnSaveLevelClick(); });
    EditorUI.m_LoadLevelBtn.OnClick([this] { OnLoadLevelClick(); });
    // Selecting the text after the load lets the next typed number replace this one.
    EditorUI.m_LevelNumInput.Submitted.Set([this] {
        OnLoadLevelClick();
        EditorUI.m_LevelNumInput.SelectAll();
    });
    EditorUI.m_ClearLevelBtn.OnClick([this] { OnClearLevelClick(); });
    // Hands over a copy of the layout, so the blocks stay and only the size follows the inputs.
    // Before the first build the copy is empty, and a new layout is made.
    EditorUI.m_GenerateMapBtn.OnClick([this] { GenerateMapCell(currentMapData); });
    EditorUI.m_AddLevleBtn.OnClick([this] { AddLevel(); });
    EditorUI.m_RemoveLevleBtn.OnClick([this] { RemoveLevel(); });
    EditorUI.m_AutoGenerateMapBtn.OnClick([this] { AutoGenerateMap(); });
    EditorUI.m_EnterGameBtn.OnClick([this] { OnPlayClick(); });
    EditorUI.m_FullBtn.SetVisible(false);
    InitAutoGenerateMap();
}

bool GameEditorController::GridSize::IsValid() const
{
    return columns >= 1 && columns <= mostColumns && rows >= 1 && rows <= mostRows && overScreenRows <= mostRows;
}

// The size is checked before anything changes, so a refused one leaves the old layout in place.
// The chosen shelf is dropped, because its index belongs to the former blocks. The grid is built
// before the blocks are drawn on it.
void GameEditorController::GenerateMapCell(std::optional<MapData> mapData)
{
    const GridSize size{NumberIn(EditorUI.m_ColumnNumInput), NumberIn(EditorUI.m_RowNumInput),
                        std::max(0, NumberIn(EditorUI.m_OverScreenRowNumInput))};
    if(!size.IsValid())
        return ShowMessage(sizeLimits);
    currentMapData = mapData ? std::move(*mapData) : MapData(Vec2());
    currentMapData->mapSize = {float(size.columns), float(size.rows)};
    currentMapData->overScreenRow = size.overScreenRows;
    currentSelectMoveBoardBlock = -1;
    GenerateMapBg(size);
    Redraw();
}

// Writes the fields that GenerateMapCell reads, so it has to run first when a map brings its own
// size.
void GameEditorController::ShowSize(const MapData &map)
{
    EditorUI.m_ColumnNumInput.SetText(ToText(map.mapSize.x));
    EditorUI.m_RowNumInput.SetText(ToText(map.mapSize.y));
    EditorUI.m_OverScreenRowNumInput.SetText(ToText(map.overScreenRow));
}

void GameEditorController::OnClearLevelClick()
{
    if(!currentMapData || !MayDrop("Press Clear"))
        return;
    // Puts the actual size back into the fields, so numbers typed there but never built do not
    // resize the cleared map.
    ShowSize(*currentMapData);
    GenerateMapCell(std::nullopt);
    openMap.reset(); // what is drawn next may replace it only after a question
}

void GameEditorController::AddLevel()
{
    if(!currentMapData)
        return;
    // The map, the visibility flags and UiMap have one entry per layer and must grow together. The
    // list is rebuilt before scrolling, so that the new row exists.
    currentMapData->AddLevel();
    currentLevelVisiable.push_back(true);
    UiMap.emplace_back();
    InitLevelSelectList();
    EditorUI.m_LevelSeletZone.ScrollToRow(int(UiMap.size()) - 1);
}

void GameEditorController::RemoveLevel()
{
    if(!currentMapData)
        return;
    if(UiMap.size() <= 2)
        return ShowMessage("The layers of shelves and boxes cannot be removed");
    // Only the last layer is looked at: an empty one goes without a question, whatever is unsaved
    // elsewhere.
    if(!MayDrop("Press Remove last", UiMap.size() - 1))
        return;
    // The cells go back to the pool first; once the vector is gone, nothing here would lead to
    // them.
    for(UI_Cell *cell : UiMap.back())
        ReleaseCell(*cell);
    UiMap.pop_back();
    currentLevelVisiable.pop_back();
    currentMapData->RemoveLevel();
    InitLevelSelectList();
    RefreshFAndNFList();
}

// ---- saving and loading ----

static int LevelNumberIn(const gui::Text &input)
{
    // Throws instead of returning a default, so that a typing error never ends up as map 0. Both
    // callers catch it and show the text.
    const std::optional<int> number = Parse<int>(input.GetText());
    if(!number || *number < 0)
        throw std::runtime_error("the map number must be a whole number");
    return *number;
}

// Findings of the validation do not stop it: unfinished work can be saved.
void GameEditorController::OnSaveLevelClick()
try
{
    const int number = LevelNumberIn(EditorUI.m_LevelNumInput);
    // Tests for the third layer, not for goods in it: an empty layer of goods is enough to save.
    if(!currentMapData || currentMapData->logicMap.size() < 3)
        throw std::runtime_error("there is no layer of goods yet");
    // Writing again to the map that was last loaded or saved needs no question; another existing
    // number does.
    if(openMap != number && files.Has(number) && !Confirms(Format("Map {0} exists. Press Save again to replace it", number)))
        return;
    files.SaveToFile(number, *currentMapData);
    // Updated only after the file is written. If saving throws, the layout still counts as
    // unsaved.
    openMap = number;
    savedLayout = LayoutText();
    ShowMessage(files.IsPlayed(number) ? English("保存成功") : Format("Saved, but no level plays map {0}", number));
}
catch(const std::exception &error)
{
    ShowMessage(Format(English("保存失败: {0}"), error.what()));
}

void GameEditorController::OnLoadLevelClick()
try
{
    const int number = LevelNumberIn(EditorUI.m_LevelNumInput);
    // The map is read and checked before the question, so a missing or refused map never asks the
    // user to give up work.
    std::optional<MapData> map = files.Load(number);
    if(!map)
        throw std::runtime_error(Format("there is no map {0}", number));
    if(!GridSize{int(map->mapSize.x), int(map->mapSize.y), map->overScreenRow}.IsValid())
        return ShowMessage(sizeLimits);
    if(!MayDrop("Press Load"))
        return;
    // The order matters: the size is shown while the map is still here, then the map is moved
    // away.
    ShowSize(*map);
    GenerateMapCell(std::move(map));
    openMap = number;
    // Taken from the layout in use, so that later comparisons are between texts made in the same
    // way.
    savedLayout = LayoutText();
}
catch(const std::exception &error)
{
    ShowMessage(Format("Not loaded: {0}", error.what()));
}

void GameEditorController::Open(int map)
{
    EditorUI.m_LevelNumInput.SetText(ToText(map));
    OnLoadLevelClick();
}

// ---- questions ----

std::string GameEditorController::LayoutText() const { return currentMapData ? MapData_Json::ToMapData_Json(*currentMapData) : ""; }

bool GameEditorController::HasBlocks(std::size_t firstLayer) const
{
    // The layer must not lie beyond the end of logicMap. With 2, only goods are searched.
    return currentMapData && std::any_of(currentMapData->logicMap.begin() + firstLayer, currentMapData->logicMap.end(),
                                         [](const LogicLevel &layer) { return !layer.blocks.empty(); });
}

// Asks if something drawn in this layer or a later one is in no file.
bool GameEditorController::MayDrop(const std::string &press, std::size_t firstLayer)
{
    // The tests go from cheap to costly, and the question comes last because asking changes state.
    // A layout without blocks in these layers is dropped silently, even if it differs from the
    // saved one.
    return !HasBlocks(firstLayer) || LayoutText() == savedLayout || Confirms(Format("Not saved yet. {0} again to drop the changes", press));
}

// Shows the question, and returns true when it is asked again with the same layout: the user has pressed the button twice.
bool GameEditorController::Confirms(const std::string &question)
{
    constexpr double doubleClick = 0.4, longest = 10; // seconds; quick clicks in a row are one press, and no answer
    // Each call moves pressedAt. After a question at 0 s, presses at 0.3 s and 0.6 s are ignored,
    // as each follows within 0.4 s of the one before; a press at 1.5 s confirms. After 10 s or
    // more the question is shown anew.
    const double now = app.scheduler.RealNow(), passed = now - std::exchange(pressedAt, now);
    // The layout is part of the key, so any edit between two presses makes it a new question.
    const std::string wanted = question + LayoutText();
    if(asked == wanted && passed <= doubleClick)
        return false;
    if(std::exchange(asked, wanted) == wanted && passed < longest)
    {
        // An answer counts once; the next press of the same button asks again.
        asked.clear();
        return true;
    }
    ShowMessage(question);
    return false;
}

// ---- leaving for the game ----

void GameEditorController::OnPlayClick()
{
    // Only a layout equal to the saved text is checked here. An unsaved one goes on to the
    // question below. The first finding that makes the map unplayable is shown and ends the
    // attempt.
    if(currentMapData && LayoutText() == savedLayout)
        for(const auto &[rule, text] : LevelCheckUtils::Check(*currentMapData))
            if(rule->weight == LevelRule::Unplayable) // the game would show the recipe's map instead
                return ShowMessage(Format("Cannot be played. {0}", text));
    if(MayDrop("Press Play"))
        OnClickEnterGame();
}

void GameEditorController::OnClickEnterGame()
{
    // Set before closing, so that WantsGame already answers true when the App stops.
    wantsGame = true;
    app.Close();
}

// ---- generating goods ----

void GameEditorController::InitAutoGenerateMap()
{
    // The default request only supplies the number of widths. Row i stands for width narrowest +
    // i, and Generate uses the same index for its counts.
    EditorUI.m_FKindList.Show<UI_AutoKindInputItem>(int(GoodsRequest().goods.size()), [](int index, UI_AutoKindInputItem &row) {
        row.m_Tittle.SetText(Format(English("宽度{0}"), GoodsRequest::narrowest + index));
    });
}

void GameEditorController::AutoGenerateMapNew() { Generate(::AutoGenerateMap); }

// Unlike the newer one, this needs both numbers.
void GameEditorController::AutoGenerateMapOld()
{
    // The test is whether a number can be read, not its value, so 0 is accepted in both fields.
    if(Parse<int>(EditorUI.m_BoxBlockNumInput.GetText()) && Parse<int>(EditorUI.m_MinSpaceInput.GetText()))
        Generate(::AutoGenerateMapOld);
}

void GameEditorController::Generate(void (*generator)(MapData &, const GoodsRequest &, Random &))
{
    if(!currentMapData)
        return;
    // An empty field means none, while unreadable text becomes -1, so that the generator can
    // reject it instead of taking it for 0.
    const auto count = [](const gui::Text &input) { return input.GetText().empty() ? 0 : Parse<int>(input.GetText()).value_or(-1); };
    GoodsRequest request{.boxGoods = NumberIn(EditorUI.m_BoxBlockNumInput), .maxGap = NumberIn(EditorUI.m_MinSpaceInput)};
    for(int i = 0; i < EditorUI.m_FKindList.Count(); ++i)
    {
        const auto &row = static_cast<UI_AutoKindInputItem &>(*EditorUI.m_FKindList.RowAt(i));
        request.goods[i] = count(row.m_NumInput);
        request.kinds[i] = count(row.m_KindInput);
    }
    // The generator fills a copy, so an exception or a refused question leaves the edited layout
    // untouched.
    MapData filled = *currentMapData;
    try
    {
        generator(filled, request, random);
    }
    catch(const std::invalid_argument &)
    {
        return ShowMessage("Counts and gaps must be whole numbers, 0 or more");
    }
    const int wanted = std::accumulate(request.goods.begin(), request.goods.end(), 0);
    // Asking for no goods would remove those on the map, so it has its own question if there are
    // some. Otherwise goods that were generated and not edited since are replaced freely, which
    // allows repeated tries; with other unsaved goods MayDrop decides.
    const bool isSure = wanted == 0 ? !HasBlocks(2) || Confirms("No goods are asked for. Press again to remove all goods")
                                    : LayoutText() == generatedLayout || MayDrop("Press Replace all goods", 2);
    if(!isSure)
        return;
    currentMapData = std::move(filled);
    Redraw();
    // Taken after the new layout is in place; any later edit makes the texts differ and brings the
    // question back.
    generatedLayout = LayoutText();
    // The generator may place fewer goods than requested. With 30 wanted and 24 found on the map,
    // the layout is kept and the message names both numbers.
    if(const int placed = int(LevelCheckUtils::FindAllGoodsBlock(*currentMapData).size()); placed < wanted)
        ShowMessage(Format("Only {0} of {1} goods have room. Draw more shelves or lower the gap", placed, wanted));
}
}
