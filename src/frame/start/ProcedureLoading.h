#pragma once
#include "engine/base/Task.h"
#include <functional>
#include <string>
#include <vector>

// Runs the start-up steps behind the loading screen, then opens the home screen, or the first level on the very first play. A step that
// fails or times out is logged and skipped, unless it is required.
class ProcedureLoading
{
public:
    static constexpr int AfterLoading = 100; // stage of the steps that run once the loading screen has closed

    struct Step
    {
        // `work` is a plain function or returns a Task.
        template <class Work> Step(int stage, const char *name, Work work, double timeout = 10)
            : stage(stage), name(name), timeout(timeout), work(AsRoutine(std::move(work)))
        {
        }

        int stage; // progress in percent after this step, or AfterLoading
        const char *name;
        double timeout; // seconds
        std::function<Task<>()> work;
        bool required = false; // if it fails, loading stops with a notice that the game's files are damaged

        Step Required() &&
        {
            required = true;
            return std::move(*this);
        }

    private:
        template <class Work> static std::function<Task<>()> AsRoutine(Work work)
        {
            if constexpr(std::is_void_v<std::invoke_result_t<Work>>)
                return [work = std::function<void()>(std::move(work))] { return RunFunction(work); };
            else
                return work;
        }
        static Task<> RunFunction(std::function<void()> work); // not inline: clang 14 cannot build that with its sanitizers
    };

    explicit ProcedureLoading(std::vector<Step> steps) : steps(std::move(steps)) {}

    // Opens the first level on the very first play and returns true if it did. The level appears on ChangeSceneEndEventArg.
    std::function<Task<bool>()> openFirstLevel;

    Task<> Run();                                            // ends when the player can play
    void TraceFinshLoadTime(const std::string &scene) const; // reports the time since the start

private:
    Task<bool> RunStep(Step step); // false if it failed
    Task<> RunLater(Step step);
    Task<bool> PlayFirstLevel();
    Task<> UpdateProgress();
    Task<> FillBar();

    const std::vector<Step> steps;
    double begin = 0; // start time in seconds
    float laodingStage = 0, laodingProgress = 0;
};
