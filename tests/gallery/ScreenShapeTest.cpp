/*
 * Opens each window on several screens and reports what goes wrong there but not on the default
 * screen. Faults returns a set of sentences for one window and one screen; the test takes the set
 * of the default screen first and lets through from the others only sentences that it lacks. So
 * the sentences name parts and no sizes or screens, or equal faults would no longer compare equal.
 */
#include "engine/base/Text.h"
#include "engine/gui/Button.h"
#include "engine/gui/Picture.h"
#include "engine/gui/Text.h"
#include "tests/gallery/Gallery.h"
#include <set>

using namespace gui;

namespace
{
// Finds faults that a window has on other screens, but not on the one that it was drawn for.
class ScreenShape : public Gallery
{
protected:
    static constexpr float notch = 120, slack = 2;
    static constexpr Screen screens[] = {
        {"3:2", {1280, 1920}},  {"3:2 with a notch", {1280, 1920}, notch},  {"16:9 with a notch", {1080, 1920}, notch},
        {"22:9", {1080, 2640}}, {"22:9 with a notch", {1080, 2640}, notch}, {"an ultrawide monitor", {4590, 1920}}};

    // True when inner lies in outer, give or take less than slack on each side: with outer
    // starting at 0, an inner that starts at -1.5 passes, one at -2 does not.
    static bool Holds(const Rect &outer, const Rect &inner)
    {
        return inner.x > outer.x - slack && inner.y > outer.y - slack && inner.Right() < outer.Right() + slack &&
               inner.Bottom() < outer.Bottom() + slack;
    }

    // Round pictures such as rays are not backgrounds.
    static bool IsPlain(const Object &object)
    {
        return (dynamic_cast<const Graph *>(&object) || dynamic_cast<const Image *>(&object) || dynamic_cast<const Loader *>(&object)) &&
               object.Width() != object.Height();
    }

    std::set<std::string> Faults(const Exhibit &exhibit, const Screen &screen)
    {
        Component &component = Open(exhibit, screen);
        // With a notch of 120 on 1280 x 1920, safe runs from y = 120 to 1920: it loses the height
        // that it is moved down.
        const Rect whole = {0, 0, screen.size.x, screen.size.y}, safe = {0, screen.notch, whole.width, whole.height - screen.notch};
        std::set<std::string> faults;
        const std::vector<Object *> parts = All<Object>(component);
        for(Object *part : parts)
            part->SetVisible(true); // as code will, some time
        for(Object *part : parts)
        {
            const Rect place = OnStage(*part);
            const bool isInPanel = part->Parent()->Width() < 1080;
            // The part is the outer one here: it must cover the screen. Small pictures fail this
            // on the default screen too, so the test drops them and keeps those that cover that
            // screen but not another.
            if(IsPlain(*part) && !Holds(place, whole))
                faults.insert(PathOf(*part) + " does not cover the screen");
            if(IsPlain(*part) && !isInPanel && (place.x > slack || place.Right() < whole.width - slack))
                faults.insert(PathOf(*part) + " does not reach the sides");
        }

        OnEveryPage(component, [&](const std::string &) {
            std::vector<Button *> buttons = All<Button>(component);
            std::erase_if(buttons, [](Button *button) { return !button->OnScreen() || Scrolls(*button) || button->Height() > 1500; });
            for(Button *button : buttons)
            {
                if(!Holds(safe, OnStage(*button)))
                    faults.insert(PathOf(*button) + (Holds(whole, OnStage(*button)) ? " lies under the notch" : " is off the screen"));
                // Comparing the paths takes a pair once and names it in the same order, so that
                // the sentence is the same on every screen.
                for(Button *other : buttons)
                    if(PathOf(*other) < PathOf(*button) && Overlap(OnStage(*button), OnStage(*other), 12))
                        faults.insert(PathOf(*button) + " lies on " + PathOf(*other));
            }
            for(Text *text : All<Text>(component))
                if(const Vec2 middle = text->Center(); text->OnScreen() && !Scrolls(*text) && !safe.Contains(middle))
                    faults.insert(PathOf(*text) + " cannot be read");
        });
        return faults;
    }
};
}

TEST_F(ScreenShape, ButtonsAndWordsStayInReachAndGroundsCoverEveryScreen)
{
    std::string findings;
    for(const Exhibit &exhibit : exhibits)
    {
        if(!exhibit.IsWindow())
            continue;
        const std::set<std::string> drawnSo = Faults(exhibit, {});
        // The default screen has nothing to be compared with; of its own faults only buttons off
        // the screen are reported.
        for(const std::string &fault : drawnSo)
            if(fault.ends_with("off the screen"))
                findings += Format("{0}: {1}\n", exhibit.data.name, fault);
        for(const Screen &screen : screens)
            for(const std::string &fault : Faults(exhibit, screen))
                if(!drawnSo.contains(fault))
                    findings += Format("{0} on {1}: {2}\n", exhibit.data.name, screen.name, fault);
    }
    EXPECT_TRUE(findings.empty()) << findings << "See data-tie in content/ui/README.md.";
}
