/*
 * Checks the level editor from drawing a map to winning it in the game, and the rules that guard a
 * designer's work on the way. Most tests drive a Designer and compare the map or its JSON text
 * with what it was before, while the last ones try the level files, the object pool and the digit
 * sprites directly. In the maps used here layer 0 holds the shelves, layer 1 the boxes and layer 2
 * the goods. Several tests depend on time, since a press that follows a question too quickly does
 * not confirm it.
 */
#include "tests/editor/Designer.h"
#include "tests/support/PlayTest.h"
#include "tools/editor/GrabScene.h"
#include "tools/levels/EditedLevels.h"
#include "tools/levels/MapDataTools.h"
#include "ui/GuiEditor/UI_AutoKindInputItem.h"
#include "ui/GuiEditor/UI_KindInputItem.h"
#include "ui/GuiEditor/UI_LevelSelectItem.h"

using namespace GuiEditor;
namespace fs = std::filesystem;

static std::string TextOf(const fs::path &file)
{
    Bytes bytes;
    ReadFile(file, bytes);
    return {bytes.begin(), bytes.end()};
}

// Two falling shelves, the upper one locked, and a box on a shelf of its own.
static void DrawFurniture(Designer &d)
{
    d.Enter(d.ui.m_OverScreenRowNumInput, "8");
    d.hand.Tap(d.ui.m_GenerateMapBtn);
    d.Enter(d.Item(Designer::Shelf).m_ShelfLength, "6");
    d.Pick(Designer::Shelf);
    d.Click(22, 0);
    d.Pick(Designer::Box);
    d.Click(22, 6);
    d.Enter(d.Item(Designer::DropShelf).m_ShelfLength, "18");
    d.Pick(Designer::DropShelf);
    d.Click(1, 0);
    // The long shelf at row 0 is already placed, so the lock and the shorter length set from here
    // on reach only the shelf at row 8.
    d.Choose(d.Item(Designer::DropShelf).m_ShelfFunctionSelectCom, int(ShelfFunctionType::LockShelf));
    d.Enter(d.Item(Designer::DropShelf).m_ShelfLength, "6");
    d.Enter(d.Item(Designer::DropShelf).m_ShelfLocks, "1");
    d.Click(1, 8);
}

// Returns nothing because the ASSERT macros need a void function. They end only this function, so
// the caller wraps it in ASSERT_NO_FATAL_FAILURE to stop as well.
static void DesignLevel(const std::string &folder, int number)
{
    Designer d(folder);
    d.hand.TakePicture("empty");
    DrawFurniture(d);
    ASSERT_EQ(d.Layer(0).size(), 3u);

    // Row 1 of this list stands for width 3. Nine goods make three triples, which is too few for
    // four kinds, and that gives the finding expected further down.
    auto &width3 = Designer::RowOf<UI_AutoKindInputItem>(d.ui.m_FKindList, 1);
    d.Enter(width3.m_NumInput, "9");
    d.Enter(width3.m_KindInput, "4");
    d.Enter(d.ui.m_BoxBlockNumInput, "1");
    d.hand.Tap(d.ui.m_AutoGenerateMapBtn);
    ASSERT_EQ(d.Layer(2).size(), 9u);

    d.hand.Tap(Designer::RowOf<UI_LevelSelectItem>(d.ui.m_LevelSeletZone, 2).m_LevelText);
    d.Pick(Designer::Width3);
    d.Choose(d.ui.m_BlockFunctionSelectCom, int(BlockFunctionType::IceBlock));
    // With control held, the new good takes the place of the one under it. The two special goods
    // therefore leave the count at nine, which the played level is checked for.
    d.PutGood(1, 1, true);
    d.Choose(d.ui.m_BlockFunctionSelectCom, int(BlockFunctionType::BombBlock));
    d.Enter(d.ui.m_BlockFunNum, "20");
    d.PutGood(7, 1, true);
    d.Mouse(Designer::Kind::Hover, 12, 24);
    d.hand.TakePicture("drawing");

    EXPECT_EQ(d.FirstFinding(), "Goods of width 3: more kinds than triples");
    // Two kinds fit into three triples, so the finding goes away without a new roll of the goods.
    d.Enter(Designer::RowOf<UI_KindInputItem>(d.ui.m_NFKindList, 0).m_KindInput, "2");
    EXPECT_EQ(d.FirstFinding(), "No findings");

    const std::string drawn = MapData_Json::ToMapData_Json(d.Map());
    d.Save(number);
    EXPECT_EQ(d.Message(), "Saved");
    // Clearing first proves that the map compared below comes from the file. No question is asked
    // here, as the work has just been saved.
    d.hand.Tap(d.ui.m_ClearLevelBtn);
    EXPECT_TRUE(d.Layer(0).empty());
    d.Load(number);
    EXPECT_EQ(MapData_Json::ToMapData_Json(d.Map()), drawn);
}

// A copy of the packed content, with the saved maps packed as the build does it.
static void PackContent(const std::string &edited, const fs::path &content)
{
    fs::create_directories(content);
    // The paths are made absolute because a relative link target would be looked up from the
    // folder of the link. The level bundle is left out, or the write below would follow its link
    // and overwrite the shipped one.
    for(const fs::path &file : fs::directory_iterator(fs::absolute(CONTENT_DIR)))
        if(file.filename() != "levels.bundle")
            fs::create_symlink(file, content / file.filename());
    const auto shipped = Bundle::Load(CONTENT_DIR "/levels.bundle");
    std::map<std::string, Bytes> files = shipped->Files();
    // Puts the edited maps into files in place and returns a list of complaints, which has to be
    // empty.
    EXPECT_EQ(PackEditedLevels(edited, files), std::vector<std::string>());
    const Bytes bundle = Bundle::Pack(files);
    WriteFile(content / "levels.bundle", bundle.data(), bundle.size());
}

// Joins the whole chain: the map is drawn and saved as number 2, packed into a copy of the
// content, and then opened as level 2 by a game that reads that copy.
TEST(Editor, ALevelIsDrawnMendedSavedAndThenWonInTheGame)
{
    const TemporaryFolder folder;
    ASSERT_NO_FATAL_FAILURE(DesignLevel(folder / "", 2));
    PackContent(folder / "edited", folder / "content");

    // A fixture used as a plain object needs a TestBody, which is pure virtual in testing::Test.
    // It is made here and not by TEST_F because the content has to be packed before the game
    // starts.
    struct Player : PlayTest
    {
        using PlayTest::PlayTest;
        void TestBody() override {}
    } p({.opens = 2, .content = folder / "content"});
    // The level is read only once props can be clicked, when it has been set up.
    ASSERT_TRUE(p.WaitFor([&] { return p.Levels().CanPropClick(); }));
    EXPECT_EQ(p.Levels().GetPlayLevelIndex(), 2);
    const Board &board = p.Levels().GetLevel()->board;
    EXPECT_EQ(board.Count(), 9);
    EXPECT_EQ(board.boxs.size(), 1u);
    EXPECT_EQ(board.iceBlocks.Size(), 1u);
    EXPECT_EQ(board.bombBlocks.Size(), 1u);
    p.hand.TakePicture("editor/played");
    p.Win();
}

// The folder is declared before the designer, so it exists when the editor gets its path and is
// removed only after the editor is gone.
struct EditorTest : testing::Test
{
    TemporaryFolder folder;
    Designer d{folder / ""};
};

TEST_F(EditorTest, EveryShippedMapSurvivesLoadAndSave)
{
    const auto shipped = Bundle::Load(CONTENT_DIR "/levels.bundle");
    ASSERT_GT(shipped->Files().size(), 100u);
    for(const auto &[name, bytes] : shipped->Files())
    {
        const std::string number = fs::path(name).filename();
        // The handlers are called directly, without taps and frames, which keeps a loop over more
        // than a hundred maps short. Saving asks nothing, since the number is that of the map just
        // loaded.
        d.ui.m_LevelNumInput.SetText(number);
        d.editor.OnLoadLevelClick();
        d.editor.OnSaveLevelClick();
        // Compares the bytes with EXPECT_TRUE, so that a failure prints the name and not two whole
        // maps.
        EXPECT_TRUE(TextOf(folder.path / "edited" / (number + ".txt")) == std::string(bytes.begin(), bytes.end())) << name;
    }
    d.Load(118);
    d.hand.TakePicture("tower");
    d.Load(117);
    d.hand.Tap(d.ui.m_SaveLevelBtn);
    // Leaves the list of shelf functions open for the picture, with a pause for it to appear.
    d.hand.Tap(d.Item(Designer::Shelf).m_ShelfFunctionSelectCom);
    d.hand.Wait(0.3);
    d.hand.TakePicture("shipped");
}

// Each case spoils one field, presses the button that reads it, and expects a message and an
// unchanged map.
TEST_F(EditorTest, BadInputIsRefusedWithAMessageAndTheLayoutStays)
{
    d.Load(5);
    const std::string before = MapData_Json::ToMapData_Json(d.Map());
    fs::create_directories(folder / "edited");
    // The last 7 is the length of the text, and the one in the path is the map number that a case
    // below tries to load.
    WriteFile(folder / "edited/7.txt", "damaged", 7);
    auto &count = Designer::RowOf<UI_AutoKindInputItem>(d.ui.m_FKindList, 0).m_NumInput;
    const struct
    {
        gui::TextInput &input;
        std::string text;
        gui::Object &button;
        std::string message;
    } cases[] = {
        {d.ui.m_ColumnNumInput, "", d.ui.m_GenerateMapBtn, "A map has"},
        {d.ui.m_ColumnNumInput, "9999", d.ui.m_GenerateMapBtn, "A map has"},
        {d.ui.m_LevelNumInput, "../5", d.ui.m_SaveLevelBtn, "Not saved"},
        {d.ui.m_LevelNumInput, "", d.ui.m_SaveLevelBtn, "Not saved"},
        {d.ui.m_LevelNumInput, "9000", d.ui.m_LoadLevelBtn, "Not loaded"},
        {d.ui.m_LevelNumInput, "7", d.ui.m_LoadLevelBtn, "Not loaded"},
        {d.ui.m_MinSpaceInput, "-1", d.ui.m_AutoGenerateMapBtn, "Counts and gaps"},
        {count, "3x", d.ui.m_AutoGenerateMapBtn, "Counts and gaps"},
        {d.Item(Designer::Shelf).m_ShelfLength, "0", d.Item(Designer::Shelf).m_Cell, "The length"},
    };
    for(const auto &[input, text, button, message] : cases)
    {
        // Neighbouring cases expect the same message, so an old one left in the label could pass
        // for the new one.
        d.ui.m_SaveAnimation.m_Tittle.SetText("");
        const std::string typed = input.GetText();
        d.Enter(input, text);
        d.hand.Tap(button);
        EXPECT_TRUE(d.Message().starts_with(message)) << text << ": " << d.Message();
        EXPECT_EQ(MapData_Json::ToMapData_Json(d.Map()), before) << text;
        // Puts the old text back, so that the next case has just one bad field. A gap left at -1,
        // for example, would also explain the refusal of the count "3x".
        d.Enter(input, typed);
    }
    // The one file is the damaged map written above, so the refused saves have left nothing
    // behind.
    EXPECT_EQ(std::distance(fs::directory_iterator(folder / "edited"), {}), 1);
    // The pause lets a press confirm a question raised by the one before. However often the last
    // layer is removed, two layers stay.
    for(int i = 0; i < 10; ++i)
    {
        d.hand.Tap(d.ui.m_RemoveLevleBtn);
        d.hand.Wait(1);
    }
    EXPECT_EQ(d.Map().logicMap.size(), 2u);
}

// The cases build on one another in a single map, and goods is the total after each step, so they
// cannot be reordered. A good of width 3 at column 4 covers columns 4 to 6. One at 5 is therefore
// refused, one at 2 with control touches two goods and is refused too, and one at 5 with control
// touches just the good at 4 and replaces it.
TEST_F(EditorTest, BlocksGoOnlyWhereTheRulesAllow)
{
    DrawFurniture(d);
    d.Click(3, 8); // over a shelf
    EXPECT_EQ(d.Layer(0).size(), 3u);
    d.hand.Tap(d.ui.m_AddLevleBtn);
    d.hand.Tap(Designer::RowOf<UI_LevelSelectItem>(d.ui.m_LevelSeletZone, 2).m_LevelText);
    d.Pick(Designer::Width3);
    const struct
    {
        float x, y;
        bool control;
        std::size_t goods;
        std::string refusal;
    } cases[] = {
        {1, 0, false, 0, "A shelf"},
        {20, 1, false, 0, "A good stands wholly"}, // half in the box
        {27, 9, false, 0, "It would reach over the edge"},
        {22, 1, false, 1, ""},
        {1, 1, false, 2, ""},
        {4, 1, false, 3, ""},
        {5, 1, false, 3, "A good is in the way"},
        {2, 1, true, 3, "Other goods"},
        {5, 1, true, 3, ""}, // replaces the one at 4
    };
    for(const auto &[x, y, control, goods, refusal] : cases)
    {
        d.ui.m_SaveAnimation.m_Tittle.SetText("");
        d.PutGood(x, y, control);
        EXPECT_EQ(d.Layer(2).size(), goods) << x << "," << y;
        EXPECT_EQ(d.Message().substr(0, refusal.size()), refusal) << x << "," << y;
        // For an accepted good the comparison above is between two empty strings and proves
        // nothing, so this line checks that no message came.
        EXPECT_EQ(d.Message().empty(), refusal.empty()) << x << "," << y;
    }
    // The good at column 1 has kept its place at index 1, and the replacement is the last in the
    // list.
    EXPECT_EQ(d.Layer(2)[1].ract, (Rect{1, 1, 3, 5}));
    EXPECT_EQ(d.Layer(2)[2].ract, (Rect{5, 1, 3, 5}));

    d.RightClick(6, 2); // only puts the brush away
    EXPECT_EQ(d.Layer(2).size(), 3u);
    // With no brush in hand, the same click now removes the good that covers columns 5 to 7.
    d.RightClick(6, 2);
    EXPECT_EQ(d.Layer(2).size(), 2u);
    d.Mouse(Designer::Kind::RightDown, 23, 2, true); // the box goes first
    EXPECT_TRUE(d.Layer(1).empty());
    EXPECT_EQ(d.Layer(2).size(), 2u);
    // The right button has not been released since the box, so this is a drag on to the falling
    // shelf at row 0. Afterwards the record at index 1 has to be that of the locked shelf.
    d.Mouse(Designer::Kind::Hover, 2, 0, true);
    d.Mouse(Designer::Kind::RightUp, 2, 0, true);
    ASSERT_EQ(d.Map().shelfFunctionRecords.size(), 2u);
    EXPECT_EQ(d.Map().shelfFunctionRecords[1].shelfFunctionType, ShelfFunctionType::LockShelf);
}

TEST_F(EditorTest, ArrowKeysMoveTheChosenShelfWithItsGoodsOrEverythingButNotWhileTyping)
{
    d.Load(1);
    const MapData before = d.Map();
    // The field has the focus, so the arrow key belongs to its text and the map must not move.
    d.hand.Tap(d.ui.m_RowNumInput);
    d.hand.Press(Key::Right);
    EXPECT_EQ(d.Map().logicMap, before.logicMap);

    const Rect shelf = before.logicMap[0].blocks[1].ract;
    // Chooses the shelf, which the next two presses move two columns to the right. The click at
    // (0, 39) hits no block and drops the choice, so Up then moves the whole map by one row.
    d.Click(shelf.x + 1, shelf.y);
    d.hand.Press(Key::Right);
    d.hand.Press(Key::Right);
    d.Click(0, 39);
    d.hand.Press(Key::Up);
    for(std::size_t layer = 0; layer < before.logicMap.size(); ++layer)
        for(std::size_t i = 0; i < before.logicMap[layer].blocks.size(); ++i)
        {
            const Rect was = before.logicMap[layer].blocks[i].ract;
            // What should have moved sideways is found by its row: the shelf itself and the goods
            // standing one row above it. This works as long as nothing else in map 1 starts in
            // these two rows.
            const bool chosen = was.y == shelf.y || was.y == shelf.y + 1;
            EXPECT_EQ(d.Layer(int(layer))[i].ract.Corner(), (was.Corner() + Vec2{chosen ? 2.f : 0.f, 1}));
        }
}

TEST_F(EditorTest, UnsavedWorkIsDroppedOnlyByASecondPress)
{
    // Asks for nine goods, as the button that replaces all goods has another message when none are
    // asked for.
    Designer::RowOf<UI_AutoKindInputItem>(d.ui.m_FKindList, 1).m_NumInput.SetText("9");
    const auto closeWindow = [&] {
        d.app.Send({.kind = Designer::Kind::Close});
        d.app.Step(Hand::frame);
    };
    // Play has to stay last. Every round checks that the game is not wanted yet, and the confirmed
    // press of Play ends that.
    const struct
    {
        std::string question;
        std::function<void()> press;
    } cases[] = {
        {"Press Load", [&] { d.hand.Tap(d.ui.m_LoadLevelBtn); }},
        {"Press Load", [&] { d.hand.Tap(d.ui.m_LevelNumInput), d.hand.Press(Key::Enter); }},
        {"Press Clear", [&] { d.hand.Tap(d.ui.m_ClearLevelBtn); }},
        {"Press Remove last", [&] { d.hand.Tap(d.ui.m_RemoveLevleBtn); }},
        {"Press Replace all goods", [&] { d.hand.Tap(d.ui.m_AutoGenerateMapBtn); }},
        {"Close the window", closeWindow},
        {"Press Play", [&] { d.hand.Tap(d.ui.m_EnterGameBtn); }},
    };
    for(const auto &[question, press] : cases)
    {
        // The first call may only raise the question about changes left by the case before, and
        // after a second the next call confirms it.
        d.editor.Open(2);
        d.hand.Wait(1);
        d.editor.Open(2); // drops what the case before has left
        d.Click(0, 39);   // keys go to the board
        d.hand.Press(Key::Up);
        const auto drawn = d.Map().logicMap;
        // The window stays closed once its case has run, so later cases compare with this value
        // and not with false.
        const bool closed = d.app.IsClosed();
        // Three presses a quarter of a second apart must all be taken as one hasty click that only
        // asks. After the pause of a second below, a single press goes through.
        for(int click = 0; click < 3; ++click, d.hand.Wait(0.25)) // quick clicks in a row
            press();
        EXPECT_EQ(d.Message(), Format("Not saved yet. {0} again to drop the changes", question));
        EXPECT_TRUE(d.Map().logicMap == drawn && d.app.IsClosed() == closed && !d.editor.WantsGame()) << question;
        d.hand.Wait(1);
        d.hand.TakePicture("unsaved");
        press();
        EXPECT_TRUE(d.Map().logicMap != drawn || d.app.IsClosed()) << question;
    }
    EXPECT_TRUE(d.editor.WantsGame());
    EXPECT_EQ(d.editor.LevelToPlay(), 2);
}

TEST_F(EditorTest, AMapThatTheGameWouldLeaveOutIsNotPlayed)
{
    d.Load(2);
    const Rect good = d.Layer(2)[0].ract;
    // No brush has been picked, so the right click removes the good at once. The map can still be
    // saved, but its goods no longer suit the game.
    d.RightClick(good.x, good.y);
    // Saved first, or Play would ask about unsaved work before it looks at the goods.
    d.hand.Tap(d.ui.m_SaveLevelBtn);
    EXPECT_EQ(d.Message(), "Saved");
    d.hand.Tap(d.ui.m_EnterGameBtn);
    EXPECT_TRUE(d.Message().starts_with("Cannot be played. Goods of width")) << d.Message();
    EXPECT_FALSE(d.editor.WantsGame());
}

TEST_F(EditorTest, AnotherMapIsReplacedOnlyByASecondPress)
{
    // The pause comes before the press, so that a repeated save counts as an answer and not as a
    // double click.
    const auto save = [this](int number) {
        d.Enter(d.ui.m_LevelNumInput, ToText(number));
        d.hand.Wait(1);
        d.hand.Tap(d.ui.m_SaveLevelBtn);
        return d.Message();
    };
    d.Load(24);
    EXPECT_EQ(save(24), "Saved");
    EXPECT_EQ(save(8), "Map 8 exists. Press Save again to replace it");
    // The question about map 8 is not answered by a press for map 9, which gets a question of its
    // own. Only the same number pressed again writes the file.
    EXPECT_EQ(save(9), "Map 9 exists. Press Save again to replace it");
    EXPECT_FALSE(fs::exists(folder / "edited/8.txt") || fs::exists(folder / "edited/9.txt"));
    EXPECT_EQ(save(9), "Saved");
    // Map 9 is now the one being edited, so saving it again needs no answer.
    EXPECT_EQ(save(9), "Saved");
    EXPECT_EQ(save(7000), "Saved, but no level plays map 7000");
    d.Load(9);
    // A cleared editor no longer counts as holding map 9, so its number asks again although that
    // map was loaded last.
    d.hand.Tap(d.ui.m_ClearLevelBtn);
    d.hand.Tap(d.ui.m_AddLevleBtn);
    EXPECT_EQ(save(9), "Map 9 exists. Press Save again to replace it");
}

TEST_F(EditorTest, GoodsAreRolledAgainWithoutAQuestionAndMissingRoomIsTold)
{
    DrawFurniture(d);
    d.Enter(Designer::RowOf<UI_AutoKindInputItem>(d.ui.m_FKindList, 1).m_NumInput, "33");
    d.Enter(d.ui.m_BoxBlockNumInput, "6");
    // Goods that come from a roll may be replaced without a question, even by quick presses. The
    // places are random but the number that fits is not, so the message is the same each time.
    for(int roll = 0; roll < 3; ++roll)
    {
        d.hand.Tap(d.ui.m_AutoGenerateMapBtn);
        EXPECT_EQ(d.Message(), "Only 14 of 33 goods have room. Draw more shelves or lower the gap");
    }
    d.hand.TakePicture("no-room");
    d.Enter(Designer::RowOf<UI_AutoKindInputItem>(d.ui.m_FKindList, 1).m_NumInput, "0");
    d.hand.Tap(d.ui.m_AutoGenerateMapBtn);
    EXPECT_EQ(d.Message(), "No goods are asked for. Press again to remove all goods");
    // The press has only asked, so the goods of the last roll are still there.
    EXPECT_FALSE(d.Layer(2).empty());
}

// A save into one checkout also goes to the level test checkout beside it, whose edited folder is
// made first. The config there names the level to start: 12 for map 12, and -1 for map 900.
TEST(LevelFiles, ALevelTestCheckoutGetsACopyAndTheLevelToTest)
{
    const TemporaryFolder folder;
    fs::create_directories(folder / "Pellago_LevelTest/edited");
    GameEditor::LevelFiles files(CONTENT_DIR, folder / "Pellago_Master");
    for(const auto &[number, level] : {std::pair{12, "= 12;  \n"}, {900, "= -1;  \n"}})
    {
        files.SaveToFile(number, files.Load(12).value());
        EXPECT_TRUE(MapDataTools::LoadMapData(folder / "Pellago_LevelTest/edited", number));
        EXPECT_NE(TextOf(folder / "Pellago_LevelTest/GameLevelConfig.cs").find(level), std::string::npos);
    }
}

TEST(SimpleObjectPool, ReusesTheLastReleasedAndIgnoresASecondRelease)
{
    // A list keeps its elements in place as it grows, so the references handed to the pool stay
    // valid. A vector could move them.
    std::list<int> made;
    SimpleObjectPool<int> pool;
    pool.Init([&]() -> int & { return made.emplace_back(); });
    int &a = pool.Get(), &b = pool.Get();
    pool.ReleaseAll();
    const Log::Watch log;
    // If b were stored a second time, both calls of Get below would return it. Instead they return
    // b and then a, and nothing new is made.
    pool.Release(b);
    EXPECT_EQ(log.errors, 2);
    EXPECT_EQ(&pool.Get(), &b);
    EXPECT_EQ(&pool.Get(), &a);
    EXPECT_EQ(pool.CountAll(), 2);
}

TEST(GrabFont, ShowsOneSpriteForEachDigit)
{
    gui::Stage stage;
    GrabFont font(
        std::vector<std::string>(10), [] { return std::make_unique<gui::Loader>(); }, stage.Root());
    font.Init(205);
    EXPECT_FLOAT_EQ(stage.Root().ChildAt(2).X(), 3.2f);
    // Going from three digits to one must take the surplus sprites off the stage. A negative
    // number has no digit sprite for its sign and is refused.
    font.Init(7);
    EXPECT_EQ(stage.Root().ChildCount(), 1);
    EXPECT_THROW(font.Init(-1), std::invalid_argument);
}
