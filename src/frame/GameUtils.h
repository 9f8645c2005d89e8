#pragma once
#include "engine/base/Geometry.h"
#include "engine/base/Text.h"
#include <string>
#include <vector>

class Random;
struct DateTime;
namespace gui
{
class Component;
class EffectGuest;
class Object;
}

// Small helpers for rules and screens. GetPriceFormat is declared in ui/screens/common/GuiExtension.h.
namespace GameUtils
{
// The row of a table whose rows from startLoopNum to totalCnt repeat for ever.
int GetLoopRealID(int realNum, int startLoopNum, int totalCnt);

// Maps a value piecewise linearly from the first list's points to the second's, as a fraction of the second's last point. This fills a
// progress bar whose steps are equally wide but take different amounts. Returns -1 if the lists differ in length.
float Remap(const std::vector<float> &originalMap, const std::vector<float> &destinationMap, float referenceValue);

// The value's position between min and max, clamped to 0..1.
float Remap0_1(float min, float max, float referenceValue);

// The same position, clamped (not rescaled) to remapMin..remapMax.
float Remap(float min, float max, float remapMin, float remapMax, float referenceValue);

// A random index with a probability proportional to its weight; 0 if there is no positive weight.
int OddsRandom(const std::vector<int> &rate, Random &random);

// Whole days from 1 January 1970 to the date, without any time zone conversion.
int DaySince1970(const DateTime &date);

// Sets the object's text to the translation of its description's key, with the placeholders filled in.
void SetLang(gui::Object &object, const std::vector<std::string> &values = {});
template <class... Values> void SetLangFormat(gui::Object &object, const Values &...values) { SetLang(object, {ToText(values)...}); }

// ---- reserved: nothing calls these ----

// Sorts the list and tells whether its length equals last - first + 1. False for an empty list.
bool ListIsConsequent(std::vector<int> &list);

// Replaces every escape of a backslash, "u" and four hexadecimal digits by its character.
std::string UnicodeToString(std::string_view text);

// Moves `object` to the origin of `target`, which may have another parent.
void SetTargetPos(gui::Object &object, const gui::Object &target);

// Moves `object` into `parent`, on top, and keeps its place on the screen.
void SetParent(gui::Object &object, gui::Component &parent);

// Makes a reused reward cell visible, opaque and full size again.
void ResetPropItem(gui::Object &item);

// Creates a generated UI component and adds it to the parent.
template <class T, class Parent> T &CreateItem(Parent &parent) { return parent.AddNew(T::CreateInstance()); }

// Shows the graph at `position` and plays the effect in it.
gui::EffectGuest &LoadModel_Effect(gui::Object &graph, const std::string &effectName, Vec2 position);

// A Bezier path. A tween follows it with Bezier(path.startControl, path.endControl).
struct GPath
{
    Vec2 start, startControl, endControl, end;
    Vec2 At(float t) const; // t from 0 to 1
};

// The control points are given as offsets from the start and from the end.
GPath CreateGPath(Vec2 startPos, Vec2 endPos, float ctrlStartX, float ctrlStartY, float ctrlEndX, float ctrlEndY);
}

// Reserved, too. To shuffle a list, use Random::Shuffle.
namespace ListExtension
{
// Distinct integers from min up to but excluding max, in random order. Logs and throws std::out_of_range if there are too few.
std::vector<int> RandomUnduplicated(int min, int max, int returnCount, Random &random);
}
