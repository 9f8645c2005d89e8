#pragma once
#include "engine/base/Task.h"
#include <memory>
#include <string>
#include <vector>

// How the simulated services (ads, store, social login) answer. Each asks the player on a panel or has a fixed answer: "ads=yes store=fail
// login=no,500 banner=yes" (500: milliseconds before the answer).
struct Simulation
{
    enum class Answer
    {
        Ask,
        Yes,
        No,
        Fail,
        Crash // the store takes the money without telling the game; a video is ready but fails when shown
    };
    struct Service
    {
        Answer answer = Answer::Ask;
        double delay = 0;
    };
    Service ads, store, login;
    bool banner = false;

    static Simulation Read(const std::string &settings); // invalid settings are logged and ignored
};

// Asks the player how a simulated service should answer, and shows the simulated banner.
class SimulationPanel
{
public:
    struct Question
    {
        std::string title, text;
        std::vector<std::string> buttons; // like the title and the text, these are text keys
        double seconds = 0;               // a bar that takes this long to fill
        std::string price{};
    };
    virtual ~SimulationPanel() = default;
    virtual Task<int> Ask(Question question) = 0; // returns the number of the button; the panel closes when the routine ends
    virtual void ShowBanner(bool visible) = 0;
};
