/*
 * Builds each exhibit, draws it and saves the picture, and fails if errors were logged on the way.
 * Save does the work for one picture; the test calls it once for each exhibit and, with SHOW,
 * again for each page of its controllers and for windows on two more screens. Drawing goes on in
 * turn while background tasks write the files.
 */
#include "engine/base/Log.h"
#include "engine/gui/Controller.h"
#include "tests/gallery/Gallery.h"
#include <algorithm>
#include <deque>
#include <future>

using namespace gui;

namespace
{
// Writes pictures to look at: pictures/ui/<Package>/. With SHOW also of all pages, and on other screens.
class UIGallery : public Gallery
{
protected:
    void Save(const Exhibit &exhibit, const Screen &screen, const std::string &variant, const std::string &controller = "", int page = 0)
    {
        Component &component = Open(exhibit, screen);
        // Parts hang over the edges: small ones get some room around, the others a whole screen
        const Vec2 size = exhibit.data.size;
        // A small component of 300 x 200 is moved to (100, 100) and cut out as 500 x 400, which
        // leaves 100 on each side.
        const bool small = size.x < 800 && size.y < 500;
        if(!exhibit.IsWindow())
            component.SetPosition(small ? Vec2{100, 100} : (stage.Size() - size) / 2);
        FillPictures(component);
        if(!controller.empty())
            component.FindController(controller)->Select(page);
        Settle();

        const Picture whole = Draw();
        Picture picture(small ? int(size.x) + 200 : whole.width, small ? int(size.y) + 200 : whole.height);
        for(int y = 0; y < picture.height; ++y)
            std::copy_n(whole.At(0, y), std::size_t(picture.width) * 4, picture.At(0, y));
        std::filesystem::create_directories("pictures/ui/" + exhibit.url.substr(0, exhibit.url.find('/')));
        // Destroying a future from std::async waits for its task, so dropping the oldest of eight
        // holds the loop up until that picture is written, and bounds the pictures kept in memory.
        if(saving.size() == 8)
            saving.pop_front();
        saving.push_back(std::async(std::launch::async, [picture, name = "ui/" + exhibit.url + variant] { SavePicture(picture, name); }));
    }

    std::deque<std::future<void>> saving; // takes longer than drawing
};
}

TEST_F(UIGallery, EveryComponentCanBeBuilt)
{
    Log::Watch log;
    for(const Exhibit &exhibit : exhibits)
    {
        Save(exhibit, {}, "");
        if(!std::getenv("SHOW"))
            continue;
        for(const ControllerData &controller : exhibit.data.controllers)
            for(int page = 0; page < int(controller.pages.size()); ++page)
                Save(exhibit, {}, "-" + controller.name + std::to_string(page), controller.name, page);
        if(exhibit.IsWindow())
            for(const Screen &screen : {Screen{"-tall", {1080, 2640}, 120}, Screen{"-wide", {1440, 1920}}})
                Save(exhibit, screen, screen.name);
    }
    EXPECT_EQ(log.errors, 0) << log.text;
}
