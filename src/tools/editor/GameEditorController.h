#pragma once
#include "engine/base/Random.h"
#include "engine/gui/ComboBox.h"
#include "tools/editor/CellDisplay.h"
#include "tools/editor/LevelFiles.h"
#include "tools/editor/SimpleObjectPool.h"
#include "ui/GuiEditor/UI_BlockSelectItem.h"
#include "ui/GuiEditor/UI_Cell.h"
#include "ui/GuiEditor/UI_EditorUI.h"
#include "ui/GuiEditor/UI_GameBoard.h"

class App;
struct GoodsRequest;
struct InputEvent;

namespace GameEditor
{
// The level editor. It owns the layout that is edited and the UI that shows it, and runs in an App without the game.
// Level coordinates count cells from the lower left corner; board coordinates count units from the upper left one.
class GameEditorController
{
public:
    // content: the folder of the packed bundles. dataFolder: the folder of the recipes. Throws if the editor's package is missing.
    GameEditorController(App &app, const std::string &content, const std::string &dataFolder);
    ~GameEditorController();
    GameEditorController(const GameEditorController &) = delete;

    // The buttons. Input that they refuse is explained in a message and changes nothing. Those that would drop unsaved work, or replace
    // another map, ask for a second press.
    void GenerateMapCell(std::optional<MapData> mapData); // shows this layout, or a new one, at the size in the inputs
    void OnSaveLevelClick();
    void OnLoadLevelClick();
    void OnClearLevelClick();
    void AddLevel();
    void RemoveLevel(); // the last layer of goods
    void AutoGenerateMap() { AutoGenerateMapNew(); }
    void AutoGenerateMapNew();
    void AutoGenerateMapOld();
    void OnClickEnterGame(); // closes the editor; whoever opened it then starts the game
    bool WantsGame() const { return wantsGame; }
    int LevelToPlay() const { return openMap ? files.LevelOf(*openMap) : 0; } // the first main level with the open map; 0: none

    void Open(int map); // as typed and loaded
    const std::optional<int> &OpenMap() const { return openMap; }

    // These have no effect: the editor has no view of a level's table row and saves no game settings.
    void OnShowLevelInfoView() {}
    void OnClickCloseLevelInfoView() {}
    void SaveGameConfig() {}

    void SelectBlock(Vec2 size, LogicBlockType type); // picks up a brush
    void MoveMapCell(int dx, int dy, int dwidth = 0, int dheight = 0);

    const std::optional<MapData> &CurrentMapData() const { return currentMapData; }
    Vec2 ConverToGuiPosition(const Rect &ract) const;         // the upper left corner on the board
    Vec2 ConverToLogicPosition(Vec2 point, int height) const; // of a block with its upper left corner there

    GuiEditor::UI_EditorUI &EditorUI;
    GuiEditor::UI_GameBoard &m_GameBoard;

private:
    using UI_Cell = GuiEditor::UI_Cell;
    struct ShelfBrush : ShelfSettings
    {
        int length = 0;
    };
    struct GridSize
    {
        int columns = 0, rows = 0, overScreenRows = 0;
        bool operator==(const GridSize &) const = default;
        bool IsValid() const;
    };

    // GameEditorController.cpp: the controls
    void GenerateSelectZone();
    GuiEditor::UI_BlockSelectItem &CreateBlockSelectItem(Vec2 size, LogicBlockType type, const std::string &text);
    void InitContainerFunction(GuiEditor::UI_BlockSelectItem &item, ShelfBrush &brush);
    void InitGoodsFunction();
    void InitUIFunction();
    void InitAutoGenerateMap();
    void BindNumber(gui::TextInput &input, int &value);
    gui::ComboBox &AddComboBox(gui::Button &face, const char *logText, std::vector<std::string> names);
    void RefreshSelectZone();
    void Generate(void (*generator)(MapData &, const GoodsRequest &, Random &));
    void OnPlayClick();
    bool HasBlocks(std::size_t firstLayer) const;
    bool MayDrop(const std::string &press, std::size_t firstLayer = 0);
    bool Confirms(const std::string &question);
    std::string LayoutText() const;
    void ShowSize(const MapData &map);
    void ShowMessage(const std::string &text);
    void FitToScreen();

    // GameEditorControllerDisplay.cpp: board, layers, summary and validation
    void Redraw();
    void GenerateMapBg(GridSize size);
    void GenerateBlocks();
    void CreateBlock(const LogicBlock &block, int layer, const ShelfSettings &shelf);
    UI_Cell &CreateCell(Vec2 position, Vec2 size);
    void ReleaseCell(UI_Cell &cell);
    ShelfSettings SettingsOf(int shelf) const;
    void InitLevelSelectList();
    void ChangeLevleVisible(int layer); // flips it; -1 flips none
    void ChangeLevelIndex(int layer);
    void RefreshFAndNFList();
    void RefreshMessages();

    // GameEditorControllerPlacing.cpp: mouse and keys
    void Update();
    void OnPointer(const InputEvent &event);
    void OnKey(int key);
    void OnRightClick();
    void Erase();
    Vec2 GetMousePosition() const;
    bool IsPointerOnBoard() const;
    void DropSelectBlock();
    void RefreshSelectBlock();
    void OnSelectBlockMove();
    LogicBlock BlockAtPointer() const;
    ShelfSettings BrushSettings() const;
    int BrushLayer() const;
    bool IsBlockInMap() const;
    bool IsBlockCanPutIn() const;
    std::string WhyNotHere() const; // what keeps the brush from being put down at the pointer; empty if nothing does
    bool CanPutContainer(const Rect &ract) const;
    std::vector<int> Overlapped(int layer, const Rect &ract) const;
    void PutBlock();
    void RemoveBlockUI(int layer, UI_Cell &cell);
    void SelectMoveBoardBlockUI(int layer, const UI_Cell *cell);
    static bool IsBlockInBoard(const Rect &shelf, const Rect &block);

    App &app;
    LevelFiles files;
    Random random;
    std::optional<MapData> currentMapData; // empty until the first build or load
    std::optional<int> openMap;            // the number last loaded or saved
    std::string savedLayout;               // LayoutText() at that time
    std::string generatedLayout;           // LayoutText() after goods were generated, which can be replaced without a question
    std::string asked;                     // the last question, and the layout that it was about
    double pressedAt = 0;                  // real seconds, of the last press that needed an answer
    bool wantsGame = false;

    SimpleObjectPool<UI_Cell> cellPools; // the cells are children of the board
    GridSize mapSize;
    std::vector<UI_Cell *> mapBgCells;
    std::vector<std::vector<UI_Cell *>> UiMap; // UiMap[layer][i] shows logicMap[layer].blocks[i]
    std::vector<bool> currentLevelVisiable;
    int currentLevelIndex = 0;            // the layer that receives new goods
    int currentSelectMoveBoardBlock = -1; // the shelf that the arrow keys move

    UI_Cell *selectBlock = nullptr; // the brush under the pointer
    Vec2 currentSelectBlockSize;
    LogicBlockType currentLogicBlockType = LogicBlockType::FullBlock;
    ShelfBrush currentShelf, currentDropShelf;
    BlockFunctionType blockFunctionType = BlockFunctionType::NoFunction;
    int blockFunctionNum = 0, fixedBlockGroupId = 0;
    std::list<gui::ComboBox> comboBoxes;

    Vec2 pointer;                            // on the stage
    const gui::TextInput *typedIn = nullptr; // the input field that was clicked last; only compared
    bool isControlDown = false, isRightDown = false;
};
}
