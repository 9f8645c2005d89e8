#include "engine/app/Hand.h"
#include "engine/app/Window.h"
#include "tests/sample/SamplePage.h"
#include <cstdio>
#include <gtest/gtest.h>

// test_sample play: the page in a window, to try it by hand. Without a word it runs the tests.
int main(int count, char **arguments)
{
    if(count > 1 && std::string_view(arguments[1]) == "play")
    {
        const SystemClock clock;
        Window window({.title = "Sample"});
        App app(window, "", clock);
        const SamplePage page(app);
        if(!window.OffScreen())
            return app.Run(), 0;
        Hand hand(app, CONTENT_DIR "/../pictures");
        for(gui::Object *tab : {&page.ui.m_Tab_Wares, &page.ui.m_Tab_Tools})
        {
            hand.Tap(*tab);
            hand.Wait(1);
            std::printf("This machine has no display. Look at %s\n", hand.TakePicture(tab->Name()).c_str());
        }
        return 0;
    }
    testing::InitGoogleTest(&count, arguments);
    return RUN_ALL_TESTS();
}
