#pragma once
#include "engine/base/Text.h"
#include "frame/ResBundleEnum.h"
#include <string>
#include <vector>

namespace gui
{
class Component;
class Object;
}

// Small things that rules and screens of several floors need.
namespace GameUtils
{
// The row of a table whose last rows, from startLoopNum on, repeat for ever.
int GetLoopRealID(int realNum, int startLoopNum, int totalCnt);

// Where the value lies between the points of the first list, told on those of the second, as a part of its last: a progress bar whose
// steps are equally wide although some take longer.
float Remap(const std::vector<float> &originalMap, const std::vector<float> &destinationMap, float referenceValue);
float Remap0_1(float min, float max, float referenceValue);

// "1,299.99" as tables write it, whatever the computer's language. 0, and a line in the log, for what is no price.
float ParsePrice(std::string_view text);

// The words that the object's description gives it by a key, in the player's language, with its places filled in.
void SetLang(gui::Object &object, const std::vector<std::string> &values = {});
template <class... Values> void SetLangFormat(gui::Object &object, const Values &...values) { SetLang(object, {ToText(values)...}); }

// Moves `object` to the origin of `target`, which may have another parent.
void SetTargetPos(gui::Object &object, const gui::Object &target);

// Moves `object` into `parent`, on top, and keeps its place on the screen.
void SetParent(gui::Object &object, gui::Component &parent);

// Makes a reused reward cell visible, opaque and full size again.
void ResetPropItem(gui::Object &item);

// A picture or component of a bundle's UI package; one of another package serves when it has none such.
std::string GetItemUrl(ResBundleEnum bundle, std::string_view name);
}
