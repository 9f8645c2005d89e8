/*
 * Ties the text inputs of the club forms to TeamManager's CreateTeamInfo. Each change is cut or
 * checked first, then stored, then written back, so input and stored value agree after an accepted
 * change.
 */
#include "ui/screens/team/TeamForm.h"
#include "data/player/DataManager.h"
#include "data/player/LevelData.h"
#include "engine/base/Text.h"
#include "engine/gui/Text.h"
#include "ui/screens/team/TeamWidgets.h"
#include <charconv>

static constexpr std::size_t descriptionLimit = 50;

std::size_t TeamForm::Length(const std::string &text)
{
    std::size_t units = 0;
    // Characters above 0xffff take a surrogate pair in UTF-16: a letter and an emoji make 1 + 2 =
    // 3 units.
    for(const char32_t character : ToCharacters(text))
        units += character > 0xffff ? 2 : 1;
    return units;
}

static std::string Cut(const std::string &text, std::size_t limit)
{
    // Each character takes at least one unit, so no more than `limit` can fit. The loop then drops
    // whole characters: with a limit of 50, 30 emoji are 60 units and shrink to 25.
    std::u32string characters = ToCharacters(text).substr(0, limit);
    while(TeamForm::Length(ToUtf8(characters)) > limit)
        characters.pop_back();
    return ToUtf8(characters);
}

void TeamForm::BindText(gui::TextInput &input, std::string &value, std::size_t limit)
{
    input.SetWords(value);
    input.Changed.Set([&input, &value, limit] {
        value = Cut(input.GetText(), limit);
        input.SetWords(value);
    });
}

void TeamForm::BindDescription(gui::TextInput &input)
{
    input.SetPrompt(TeamWidgets::Localized("创建处输入公会描述提示语"));
    BindText(input, GameEntry::Team().CreateTeamInfo.Description, descriptionLimit);
}

static int PlayerLevel() { return GameEntry::DataManager().LevelData.levelIndex; }
static int RequiredLevel() { return GameEntry::Team().CreateTeamInfo.LevelLimit; }

static void SetRequiredLevel(gui::TextInput &input, int level)
{
    GameEntry::Team().CreateTeamInfo.LevelLimit = level;
    input.SetWords(ToText(level));
}

// Text that is not a whole number changes nothing, so the player can empty the input before typing.
static void OnChangeLevel(gui::TextInput &input)
{
    const std::string &text = input.GetText();
    int level = 0;
    const std::from_chars_result read = std::from_chars(text.data(), text.data() + text.size(), level);
    // The number must fill the whole text: "12a" stops early, while empty or overflowing text sets
    // an error. A level out of range becomes 0, not the nearest limit: for a player at level 30,
    // 31 gives 0.
    if(read.ec == std::errc() && read.ptr == text.data() + text.size())
        SetRequiredLevel(input, level < 0 || level > PlayerLevel() ? 0 : level);
}

static void OnClickAddLevel(gui::TextInput &input)
{
    if(RequiredLevel() >= PlayerLevel())
        return TeamWidgets::Tip("限制等级不能高于自身等级");
    SetRequiredLevel(input, RequiredLevel() + 1);
}

void TeamForm::BindRequiredLevel(gui::TextInput &input, gui::Object &reduce, gui::Object &add)
{
    SetRequiredLevel(input, RequiredLevel());
    input.Changed.Set([&input] { OnChangeLevel(input); });
    // Puts the stored level back when the player leaves the input empty or with text that was not
    // accepted.
    input.FocusOut().Set([&input] { input.SetWords(ToText(RequiredLevel())); });
    reduce.OnClick([&input] { SetRequiredLevel(input, std::max(0, RequiredLevel() - 1)); });
    add.OnClick([&input] { OnClickAddLevel(input); });
}
