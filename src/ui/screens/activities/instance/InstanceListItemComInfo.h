#pragma once
#include "engine/base/Task.h"
#include <string>

struct Activity_InstanceLvlInfo;
namespace gui
{
class List;
class Component;
}

// The components that draw one level in the four layers of the map. A type that the package lacks gets a plain default.
struct InstanceListItemComInfo
{
    explicit InstanceListItemComInfo(const Activity_InstanceLvlInfo &level);
    std::string HouseItemURL, RoadItemURL, GrassItemURL, CloudItemURL;
};

// These set a row's look at once. Rows are reused, so they also undo what an animation left behind.
void ShowHouseRow(gui::Component &row, bool isDecorated, bool isNext);
void ShowCloudRow(gui::Component &row, int level, bool isOpen); // neighbouring levels have different toys in their clouds

// These animate a row of a virtual list. They end early if it is out of view.
Task<> PlayCloudOpenAni(gui::List &clouds, int index);
Task<> PlayDecoAni(gui::List &houses, int index);
