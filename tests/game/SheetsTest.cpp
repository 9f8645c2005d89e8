/*
 * Draws the opening view of a range of levels offscreen and tiles the pictures into numbered
 * sheets for a person to look at; the test has no expectations of its own. For each level it puts
 * the row into levels, unlocks goods if it is a road level, starts the map, renders it, copies the
 * pixels into its cell and stamps the number on top.
 */
#include "data/tables/UnlockModesInfo.h"
#include "engine/base/Text.h"
#include "tests/game/MapScene.h"

// Pictures of many levels at their start, twenty to a sheet, with the goods of a player who gets there. They are saved as
// build/pictures/levels-*.png. LEVELS="61-120" draws these levels, which takes about a minute for the whole road; LEVELS="7-597/10" every
// tenth. TABLE=DungeonLevelInfo and TABLE=InstanceLevel draw those of the journeys instead: LEVELS=1-60 and LEVELS=101-362.
struct Sheets : MapScene
{
    static constexpr int columns = 5, rows = 4, width = 270, height = 480;

    Sheets() { view.InitCamera({width, height}, false); }

    void Unlock(int level)
    {
        rules.allModels = false;
        rules.unlocked.clear();
        rules.SetDifficulty(tables, levels.at(level).DynamicDifficult);
        for(const auto &[passed, row] : *tables.unlockModesInfoDic)
            if(passed < level)
                rules.unlocked.insert(rules.unlocked.end(), row.unlockModes.begin(), row.unlockModes.end());
    }
    // Draws black digits on white, 20 pixels apart, with a margin of one pixel outside left and
    // top. Nothing is clipped here, so the caller must leave room: 362 written at x 8 covers 7 to
    // 68.
    static void Write(Picture &sheet, int left, int top, int number)
    {
        // The leading zero makes these octal, so each digit after it is one row of three dots, the
        // top row first.
        constexpr int glyphs[] = {075557, 026227, 071747, 071717, 055711, 074717, 074757, 071111, 075757, 075717}; // three by five dots
        constexpr int dot = 5;
        for(const char digit : std::to_string(number))
        {
            for(int y = -1; y <= 5 * dot; ++y)
                for(int x = -1; x <= 4 * dot; ++x)
                {
                    const int column = x / dot, row = y / dot;
                    // Division rounds toward zero, so x = -1 also gives column 0 and needs the
                    // test for x >= 0 to stay white. The bounds come before the shift, which would
                    // be negative for row 5. The top left dot is bit 14, the bottom right one bit
                    // 0.
                    const bool ink = x >= 0 && y >= 0 && column < 3 && row < 5 && glyphs[digit - '0'] >> (3 * (4 - row) + 2 - column) & 1;
                    std::uint8_t *const pixel = sheet.At(left + x, top + y);
                    pixel[0] = pixel[1] = pixel[2] = ink ? 0 : 255;
                    pixel[3] = 255;
                }
            left += 4 * dot;
        }
    }
};

TEST_F(Sheets, ShowTheLevelsOfTheRoad)
{
    int from = 1, to = 20, step = 1;
    // A single number gives one conversion and draws just that level. With "61-120" the step stays
    // 1, and text that is no number leaves 1 to 20.
    if(const char *const wanted = std::getenv("LEVELS"))
        to = std::sscanf(wanted, "%d-%d/%d", &from, &to, &step) == 1 ? from : to;
    // Without TABLE the numbers are map indices, the keys of levels; with it they are row ids.
    std::map<int, GameInfo> shown = levels;
    if(const char *const table = std::getenv("TABLE"))
    {
        shown.clear();
        const auto add = [&](const auto &journeys) {
            for(const auto &[id, row] : *journeys)
                shown[id] = CloneAs<GameInfo>(row);
        };
        std::string(table) == "InstanceLevel" ? add(tables.InstanceLevelDic) : add(tables.dungeonLevelInfoDic);
    }
    RenderTarget target(width, height, true, 4);
    for(int first = from; first <= to; first += columns * rows * step)
    {
        Picture sheet(columns * width, rows * height);
        // With a step of 10 from 7, the first sheet ends at 7 + 19 * 10 = 197 and the next begins
        // at 207.
        const int last = std::min(to, first + (columns * rows - 1) * step);
        for(int level = first; level <= last; level += step)
        {
            if(!shown.contains(level))
                continue;
            const int map = shown[level].mapDataIndex;
            // Start gets only the map index, so the row to show has to be stored under it first.
            levels[map] = shown[level];
            if(!std::getenv("TABLE"))
                Unlock(level);
            Start(map);
            target.Begin();
            glClearColor(1, 0.94f, 0.83f, 1);
            glClear(GL_COLOR_BUFFER_BIT);
            view.Draw();
            target.End();
            const Picture picture = target.Read();
            // The place follows from the number, so a missing level leaves its cell empty. Place
            // 19 is column 4, row 3, at 1080, 1440.
            const int place = (level - first) / step, x = place % columns * width, y = place / columns * height;
            for(int row = 0; row < height; ++row)
                std::copy_n(picture.At(0, row), 4 * width, sheet.At(x, y + row));
            Write(sheet, x + 8, y + 8, level);
        }
        SavePicture(sheet, Format("levels-{0}-{1}", first, last));
    }
}
