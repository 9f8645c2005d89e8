/*
 * Draws windows in the states that rows of CSV files describe and saves one picture for each
 * state. Show opens a state's windows from back to front, lets Change carry out the changes on the
 * last one, and draws the result. With DRAWN set, the test puts further pictures beside it: the
 * artist's, the played one and two other screens. A change that the window does not know fails the
 * test but does not stop the drawing.
 */
#include "data/tables/Csv.h"
#include "engine/base/Log.h"
#include "engine/gui/Controller.h"
#include "engine/gui/Transition.h"
#include "tests/gallery/Gallery.h"
#include <png.h>

using namespace gui;
namespace fs = std::filesystem;

namespace
{
// A row of a file in states/: a window as the player meets it
struct State
{
    std::string name;
    std::vector<std::string> windows; // from the back to the front
    std::vector<std::string> changes; // of the one in front
    std::string played;               // the picture that a test of the whole game takes of it

    static void Columns(auto &&column)
    {
        column("Name", &State::name);
        column("Windows", &State::windows);
        column("Changes", &State::changes);
        column("Played", &State::played);
    }
};

constexpr int sheetHeight = 960, gap = 12;

Picture LoadPng(const fs::path &path) // empty when there is none
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if(!png_image_begin_read_from_file(&image, path.c_str()))
        return {};
    image.format = PNG_FORMAT_RGBA;
    Picture picture(int(image.width), int(image.height));
    if(!png_image_finish_read(&image, nullptr, picture.pixels.data(), 0, nullptr))
        return {};
    // Pictures of 1920 rows or more are exchanged for smaller ones until they have fewer.
    // SideBySide then takes at most 960 rows of what is left.
    while(picture.height >= 2 * sheetHeight)
        picture = Picture::WithSmaller(picture, 1).back();
    return picture;
}

Picture FindDrawing(const fs::path &folder, const std::string &name)
{
    for(const fs::path &file : fs::recursive_directory_iterator(folder))
        if(file.filename() == name + ".png")
            return LoadPng(file);
    return {};
}

Picture SideBySide(std::vector<Picture> pictures)
{
    // Pictures that could not be loaded are 0 wide; leaving them out here closes the row without
    // an empty gap.
    std::erase_if(pictures, [](const Picture &picture) { return picture.width == 0; });
    // Starts at -gap because each picture adds a gap and the last needs none: widths of 100 and
    // 200 give -12 + 112 + 212 = 312, which is 100 + 12 + 200.
    int width = -gap, left = 0;
    for(const Picture &picture : pictures)
        width += picture.width + gap;
    Picture sheet(width, sheetHeight);
    for(const Picture &picture : pictures)
    {
        for(int y = 0; y < std::min(sheetHeight, picture.height); ++y)
            std::copy_n(picture.At(0, y), std::size_t(picture.width) * 4, sheet.At(left, y));
        left += picture.width + gap;
    }
    return sheet;
}

// Writes pictures/states/: every window in its main states. With DRAWN=folder each stands beside the artist's picture of that name.
class StateGallery : public Gallery
{
protected:
    // "+Part" shows, "-Part" hides, ">Part.Transition" plays to its end, "Part.Controller=page" turns. False: there is no such thing.
    static bool Change(Component &window, const std::string &change)
    {
        if(change[0] == '+' || change[0] == '-')
        {
            Object *part = window.Find(change.substr(1));
            if(part)
                part->SetVisible(change[0] == '+');
            return part;
        }
        const bool plays = change[0] == '>';
        const std::string path = plays ? change.substr(1) : change.substr(0, change.find('='));
        // The last dot parts the owner from the name, so the owner may itself be a path: "a.b.c=1"
        // looks for c in a.b and selects page 1. Without a dot, npos + 1 is 0: the name is the
        // whole path and the window itself is the owner.
        const std::size_t dot = path.rfind('.');
        const std::string name = path.substr(dot + 1), page = change.substr(change.find('=') + 1);
        const Component *owner = dot == path.npos ? &window : window.Find<Component>(path.substr(0, dot));
        if(Transition *transition = owner && plays ? owner->FindTransition(name) : nullptr)
        {
            transition->Play();
            transition->Stop();
            return true;
        }
        Controller *controller = owner ? owner->FindController(name) : nullptr;
        if(!controller || !controller->HasPage(page))
            return false;
        controller->Select(page);
        return true;
    }

    Picture Show(const State &state, const Screen &screen)
    {
        Component *front = nullptr;
        for(const std::string &name : state.windows)
        {
            front = front ? &OpenInFront(Named(name), screen) : &Open(Named(name), screen);
            FillPictures(*front);
        }
        for(const std::string &change : state.changes)
            EXPECT_TRUE(Change(*front, change)) << "state " << state.name << ": " << state.windows.back() << " knows no " << change;
        Settle();
        // The factor brings screens of different heights to 960 rows: 0.5 for a height of 1920,
        // about 0.36 for 2640.
        return Draw(sheetHeight / screen.size.y);
    }
};
}

TEST_F(StateGallery, EveryWindowCanBeShownInItsMainStates)
{
    Log::Watch log;
    std::vector<std::string> findings;
    const char *drawings = std::getenv("DRAWN");
    fs::create_directories("pictures/states");
    // The check at the end fails only when there is neither an exhibit nor a fitting state; one of
    // the two kinds is enough.
    bool found = !exhibits.empty();
    for(const State &state : ReadCsvFolder<State>(SOURCE_DIR "/tests/gallery/states", findings))
    {
        if(!IsWanted(state.name) && !IsWanted(state.windows.back()))
            continue;
        found = true;
        Picture sheet = Show(state, {});
        if(drawings)
            sheet = SideBySide({FindDrawing(drawings, state.name), sheet, LoadPng("pictures/" + state.played + ".png"),
                                Show(state, {"3:2", {1280, 1920}, 120}), Show(state, {"22:9", {1080, 2640}, 120})});
        SavePicture(sheet, "states/" + state.name);
    }
    EXPECT_TRUE(found) << "SHOW: no description and no state has this in its name";
    EXPECT_EQ(findings, std::vector<std::string>());
    EXPECT_EQ(log.errors, 0) << log.text;
}
