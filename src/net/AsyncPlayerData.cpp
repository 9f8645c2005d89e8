/*
 * Collects named pairs of functions that read and restore parts of the player's data, and converts
 * them to and from one JSON object. Adding a member wraps its typed functions into JSON ones and
 * sorts it by a fixed table. Writing asks each member for its current value. Restoring walks the
 * members in table order, so the order of keys in the text does not matter, and one failing member
 * does not stop the others.
 */
#include "net/AsyncPlayerData.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <nlohmann/json.hpp>

using nlohmann::json;

// The members in the order in which they are restored, whatever the order of their loading, each with the key of the record that it
// belongs to. All others follow.
static const struct
{
    std::string_view name, record;
} order[] = {
    {"Coins", "PlayerGameData"},
    {"NoAd", "PlayerGameData"},
    {"DailyNoAd", "PlayerGameData"},
    {"AutoClearCnt", "PlayerGameData"},
    {"ClockCnt", "PlayerGameData"},
    {"RevertCnt", "PlayerGameData"},
    {"RefreshCnt", "PlayerGameData"},
    {"TipCnt", "PlayerGameData"},
    {"StopTimeCnt", "PlayerGameData"},
    {"AddOneTileCnt", "PlayerGameData"},
    {"PreAddOneTileCnt", "PlayerGameData"},
    {"PlayerHpData", "PlayerHpData"},
    {"RegionData", "RegionData"},
    {"RewardGetData", "RewardGetData"},
    {"ActivityDailyString", "ActivityDailyChallenge"},
    {"ActivityDailyStringNew", "ActivityDailyChallengeNew"},
    {"ActivityDayOfWeekString", "ActivityDayOfWeek"},
    {"EndlessTreasureString", "ActivityEndlessTreasure"},
    {"LevelChestID", "ActivityLevelChest"},
    {"LevelChestProgress", "ActivityLevelChest"},
    {"StarChestID", "ActivityStarChest"},
    {"StarChestProgress", "ActivityStarChest"},
    {"CollectString", "CollectionData"},
    {"AnalysisData", "AnalysisData"},
};

// Hides the value's type behind JSON functions, so that members of different types fit in one
// list.
struct AsyncPlayerData::Member
{
    std::string name;
    std::ptrdiff_t place;
    std::string_view record;
    std::function<json()> write;
    std::function<void(const json &)> restore;
};

// The pointer parameter is never read and only selects the overload for the wanted type. Numbers
// outside the range, such as 2147483648, are refused rather than cut to an int.
static bool Is(const json &value, const int *) { return value.is_number_integer() && value >= -2147483647 && value <= 2147483647; }
static bool Is(const json &value, const bool *) { return value.is_boolean(); }
static bool Is(const json &value, const std::string *) { return value.is_string() && !value.get_ref<const std::string &>().empty(); }

template <class T> void AsyncPlayerData::AddMember(std::string name, Write<T> write, Restore<T> restore)
{
    // Adding a name again replaces its functions, so a record that is loaded twice does not appear
    // twice.
    std::erase_if(members, [&](const auto &member) { return member->name == name; });
    const auto known = std::ranges::find(order, name, [](const auto &entry) { return entry.name; });
    // A name that is not in the table gets the table's length, 24, and so sorts behind all known
    // ones.
    const std::ptrdiff_t place = known - std::begin(order);
    // NoAd (place 1) goes between Coins (0) and RegionData (12). Members with equal places keep
    // the order in which they were added.
    const auto after = std::find_if(members.begin(), members.end(), [&](const auto &member) { return member->place > place; });
    members.insert(after, std::make_shared<Member>(Member{name, place, known == std::end(order) ? std::string_view() : known->record,
                                                          [=]() -> json { return write(); },
                                                          [=](const json &value) {
                                                              if(Is(value, static_cast<const T *>(nullptr)))
                                                                  restore(value.get<T>());
                                                          }}));
}

// The template's body is visible only here, so each type that Add may use needs an instantiation.
// Another type would fail to link.
template void AsyncPlayerData::AddMember(std::string, Write<int>, Restore<int>);
template void AsyncPlayerData::AddMember(std::string, Write<bool>, Restore<bool>);
template void AsyncPlayerData::AddMember(std::string, Write<std::string>, Restore<std::string>);

// Until this is called, Level returns 0 and Take leaves the level alone.
void AsyncPlayerData::SetLevel(Write<int> write, Restore<int> restore)
{
    level = std::move(write);
    setLevel = std::move(restore);
}

std::string AsyncPlayerData::ToJson() const
{
    json object = json::object();
    for(const auto &member : members)
        object[member->name] = member->write();
    // Invalid UTF-8 in a text is replaced, where the default handler would throw and lose the
    // whole copy.
    return object.dump(-1, ' ', false, json::error_handler_t::replace);
}

void AsyncPlayerData::Take(int newLevel, const std::string &text)
{
    // The level is set before the members, and even if the text turns out to be unreadable.
    if(setLevel)
        setLevel(newLevel);
    TakeMembers(text, [](const Member &) { return true; });
}

void AsyncPlayerData::TakeRecords(const std::vector<std::string> &records, const std::string &text)
{
    // Members outside the table have an empty record, so no named record selects them.
    if(!records.empty())
        TakeMembers(text, [&](const Member &member) { return std::ranges::find(records, member.record) != records.end(); });
}

void AsyncPlayerData::TakeMembers(const std::string &text, const std::function<bool(const Member &)> &isWanted)
{
    // Empty text counts as an object without members. With exceptions turned off, broken text
    // gives a discarded value, which the next check rejects.
    const json object = json::parse(text.empty() ? "{}" : text, nullptr, false);
    if(!object.is_object())
        return Log::Warning("The server's copy of the player cannot be read");
    // The restore functions must not add members, because that would change the list during this
    // loop.
    for(const auto &member : members)
        if(const auto value = object.find(member->name); value != object.end() && isWanted(*member))
            try
            {
                member->restore(*value);
            }
            catch(...)
            {
                Log::Exception("the server's copy of " + member->name, std::current_exception());
            }
}
