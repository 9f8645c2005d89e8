#include "net/AsyncPlayerData.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <nlohmann/json.hpp>

using nlohmann::json;

// Records are restored in this order, whatever the order of their loading; all others follow.
static const char *const order[] = {
    "Coins",
    "NoAd",
    "DailyNoAd",
    "AutoClearCnt",
    "ClockCnt",
    "RevertCnt",
    "RefreshCnt",
    "TipCnt",
    "StopTimeCnt",
    "AddOneTileCnt",
    "PreAddOneTileCnt",
    "PlayerHpData",
    "RegionData",
    "RewardGetData",
    "ActivityDailyString",
    "ActivityDailyStringNew",
    "ActivityDayOfWeekString",
    "EndlessTreasureString",
    "LevelChestID",
    "LevelChestProgress",
    "StarChestID",
    "StarChestProgress",
    "CollectString",
};

struct AsyncPlayerData::Member
{
    std::string name;
    std::ptrdiff_t place;
    std::function<json()> write;
    std::function<void(const json &)> restore;
};

static bool Is(const json &value, const int *) { return value.is_number_integer() && value >= -2147483647 && value <= 2147483647; }
static bool Is(const json &value, const bool *) { return value.is_boolean(); }
static bool Is(const json &value, const std::string *) { return value.is_string() && !value.get_ref<const std::string &>().empty(); }

template <class T> void AsyncPlayerData::AddMember(std::string name, Write<T> write, Restore<T> restore)
{
    std::erase_if(members, [&](const auto &member) { return member->name == name; });
    const std::ptrdiff_t place = std::find(std::begin(order), std::end(order), name) - std::begin(order);
    const auto after = std::find_if(members.begin(), members.end(), [&](const auto &member) { return member->place > place; });
    members.insert(after, std::make_shared<Member>(Member{name, place, [=]() -> json { return write(); },
                                                          [=](const json &value) {
                                                              if(Is(value, static_cast<const T *>(nullptr)))
                                                                  restore(value.get<T>());
                                                          }}));
}

template void AsyncPlayerData::AddMember(std::string, Write<int>, Restore<int>);
template void AsyncPlayerData::AddMember(std::string, Write<bool>, Restore<bool>);
template void AsyncPlayerData::AddMember(std::string, Write<std::string>, Restore<std::string>);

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
    return object.dump(-1, ' ', false, json::error_handler_t::replace);
}

void AsyncPlayerData::Take(int newLevel, const std::string &text)
{
    if(setLevel)
        setLevel(newLevel);
    const json object = json::parse(text.empty() ? "{}" : text, nullptr, false);
    if(!object.is_object())
        return Log::Warning("The server's copy of the player cannot be read");
    for(const auto &member : members)
        if(const auto value = object.find(member->name); value != object.end())
            try
            {
                member->restore(*value);
            }
            catch(...)
            {
                Log::Exception("the server's copy of " + member->name, std::current_exception());
            }
}
