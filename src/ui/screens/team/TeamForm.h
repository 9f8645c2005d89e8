#pragma once
#include <string>

namespace gui
{
class Object;
class TextInput;
}

// The inputs that creating and editing a club have in common. They show TeamManager::CreateTeamInfo and write to it.
namespace TeamForm
{
std::size_t Length(const std::string &text); // in UTF-16 units, as all limits of club texts count

// Keeps `value` equal to the input, which is cut to `limit` at a whole character. `value` must outlive the input.
void BindText(gui::TextInput &input, std::string &value, std::size_t limit);

void BindDescription(gui::TextInput &input);
void BindRequiredLevel(gui::TextInput &input, gui::Object &reduce, gui::Object &add); // from 0 to the player's level
}
