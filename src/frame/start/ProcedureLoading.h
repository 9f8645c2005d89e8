#pragma once
#include "engine/base/Task.h"
#include <functional>
#include <string>
#include <vector>

// From the first picture to the home screen, or on the very first play to the first level. It takes one step after the other while a bar
// shows how far it is. No step can stop it: one that fails, or takes too long, is logged and left behind.
class ProcedureLoading
{
public:
    struct Step
    {
        // The work is a function, or one that gives back a routine.
        template <class Work> Step(int stage, const char *name, Work work, double atMost = 10)
            : stage(stage), name(name), atMost(atMost), work(AsRoutine(std::move(work)))
        {
        }

        int stage; // percent of the way, once it is done; 100: nobody waits for it, it comes when the player is there
        const char *name;
        double atMost; // seconds
        std::function<Task<>()> work;

    private:
        template <class Work> static std::function<Task<>()> AsRoutine(Work work)
        {
            if constexpr(std::is_void_v<std::invoke_result_t<Work>>)
                return [work = std::function<void()>(std::move(work))] { return AtOnce(work); };
            else
                return work;
        }
        static Task<> AtOnce(std::function<void()> work)
        {
            work();
            co_return;
        }
    };

    explicit ProcedureLoading(std::vector<Step> steps) : steps(std::move(steps)) {}

    // On the very first play this opens the first level; true when it did. The level shows itself on ChangeSceneEndEventArg.
    std::function<Task<bool>()> openFirstLevel;

    Task<> Run(); // ends when the player can play

private:
    Task<> Take(Step step);
    Task<bool> PlayFirstLevel();
    Task<> UpdateProgress();
    Task<> FillBar();
    void TraceFinshLoadTime(const std::string &scene) const;

    const std::vector<Step> steps;
    double begin = 0; // when it began, in seconds
    float laodingStage = 0, laodingProgress = 0;
};
