#pragma once
#include <functional>
#include <string>
#include <vector>

class App;

// A page of the console that shows some lines of text and some buttons.
struct InfoPage
{
    struct Action
    {
        std::string title;
        std::function<void()> run;
    };
    std::string title;
    std::vector<std::string> lines;
    std::vector<Action> actions;
};

InfoPage CheatMemoryInfo();
InfoPage CheatSystemInfo(const App &app);
InfoPage CheatScreenInfo(App &app);
InfoPage CheatQualityInfo();
InfoPage CheatEnvironmentInfo(App &app);
