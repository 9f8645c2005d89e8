#pragma once
#include "activities/core/Activity.h"

// An activity of any kind that is open while this object exists. Tests set its answers.
struct FakeActivity : Activity
{
    explicit FakeActivity(ActivityType type, ActivityFace face = {}) : type(type), face(std::move(face)) {}

    ActivityType GetActivityType() const override { return type; }
    void Load() override {}
    void SaveToLocal() const override {}
    bool ActivityCanShow() const override { return shows; }
    bool ActivityOutOfDate() const override { return outOfDate; }
    ActivityFace Face() const override { return face; }
    bool SelectOpenUI() override { return ++taps, hasOwnScreen; }

    ActivityType type;
    ActivityFace face;
    bool shows = true, outOfDate = false, hasOwnScreen = true;
    int taps = 0;
};
