#pragma once
#include "data/tables/Csv.h"
#include "data/tables/LanguageInfo.h"
#include "engine/graphics/Canvas.h"
#include "engine/graphics/Picture.h"
#include "engine/gui/Stage.h"
#include "engine/scene/Portrait.h"
#include "tests/support/Drawing.h"
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <sstream>

// The rows of all CSV files in a folder.
template <class Row> std::vector<Row> ReadCsvFolder(const std::string &folder, std::vector<std::string> &findings)
{
    std::vector<Row> rows;
    for(const std::filesystem::path &file : std::filesystem::directory_iterator(folder))
    {
        if(file.extension() != ".csv" || file.filename().string().starts_with('.')) // an editor's
            continue;
        std::ostringstream table;
        table << std::ifstream(file).rdbuf();
        for(Row &row : Csv::Read<Row>(file.filename(), table.str(), findings))
            rows.push_back(std::move(row));
    }
    return rows;
}

// Every component of every UI package, built without the game and filled with the samples of its drawing.
// SHOW=PauseUIWin leaves only those whose names contain this.
class Gallery : public testing::Test
{
protected:
    struct Exhibit
    {
        std::string url;
        const gui::ComponentData &data;
        bool IsWindow() const { return data.size == gui::Stage::Design; }
    };
    struct Screen
    {
        const char *name = "16x9";
        Vec2 size = gui::Stage::Design;
        float notch = 0;
    };

    Gallery();
    ~Gallery() override;

    static bool IsWanted(const std::string &name); // by SHOW
    Exhibit Named(const std::string &component) const;

    // Alone on the stage, as it stands when it has opened. Windows fill the screen, parts lie in its upper left corner.
    gui::Component &Open(const Exhibit &exhibit, const Screen &screen);
    gui::Component &OpenInFront(const Exhibit &exhibit, const Screen &screen); // of what is open
    void FillPictures(gui::Component &component);                              // a background, goods: only drawing needs them
    void Settle();                                                             // pages turn
    Picture Draw(float scale = 1);

    // Shows each page of each controller once, also those of what lies in it, and names it. First of all: "", the component as it is.
    void OnEveryPage(gui::Component &component, const std::function<void(const std::string &page)> &look);

    // All of a kind that lie in it, however deep
    template <class T> static std::vector<T *> All(gui::Object &object)
    {
        std::vector<T *> found;
        Walk(object, [&](gui::Object &part) {
            if(auto *one = dynamic_cast<T *>(&part))
                found.push_back(one);
        });
        return found;
    }
    static void Walk(gui::Object &object, const std::function<void(gui::Object &)> &visit);
    static std::string PathOf(const gui::Object &object); // "Panel.Title"
    static Rect OnStage(const gui::Object &object, const Rect &local);
    static Rect OnStage(const gui::Object &object) { return OnStage(object, {0, 0, object.Width(), object.Height()}); }
    static bool IsSeen(const gui::Object &object);
    static bool Scrolls(const gui::Object &object); // it lies in a list, and may stand outside of that
    static bool Overlap(const Rect &a, const Rect &b, float margin);
    static std::vector<LanguageInfo> ReadTexts();

    Window &window = OffScreen();
    gui::Stage stage;
    std::vector<Exhibit> exhibits;

private:
    std::shared_ptr<const Texture> Sample(const std::string &name); // a good, or with a capital a background

    std::vector<gui::PackageData> packages;
    Canvas canvas;
    std::unique_ptr<scene::Portraits> goods;
    std::map<std::string, std::shared_ptr<const Texture>> backgrounds;
};
