#pragma once
#include <cstdint>
#include <string>

// One period of an activity as the server lists it.
struct ServerActivityData
{
    std::string id;
    int type = 0, activityClass = 0;
    std::int64_t finishTime = 0; // game time
    bool finished = false;
    std::string data{}; // the server's copy of the player's record as JSON; may be empty
    bool showAd = false, costHeart = false;
};

// The player's record of one period. It is saved and uploaded as JSON. Each kind derives its own record and lists
// `ActivityData::Members(member)` first in its `Members`.
struct ActivityData
{
    std::string id;
    int type = 0;
    int activityClass = 0;       // the server's category: which season, dungeon or map this period plays
    std::int64_t finishTime = 0; // game time
    bool finished = false;       // the player's part is over; nothing is left to settle
    bool showAd = true, costHeart = false;
    bool opening = false; // OnOpenActivity has run
    bool ended = false;   // OnEndActivity has run; such a record goes on only if its period is listed with time left

    virtual ~ActivityData() = default;
    virtual void Clamp() {} // Called after reading a stored record. Brings values that are out of range back into it.

    bool WasOpened() const { return opening || ended; }
    void OnServerInfo(const ServerActivityData &listed)
    {
        id = listed.id;
        type = listed.type;
        activityClass = listed.activityClass;
        finishTime = listed.finishTime;
        showAd = listed.showAd;
        costHeart = listed.costHeart;
    }

    static void Members(auto &&member)
    {
        member("id", &ActivityData::id);
        member("type", &ActivityData::type);
        member("activityClass", &ActivityData::activityClass);
        member("finishTime", &ActivityData::finishTime);
        member("finished", &ActivityData::finished);
        member("showAd", &ActivityData::showAd);
        member("costHeart", &ActivityData::costHeart);
        member("opening", &ActivityData::opening);
        member("ended", &ActivityData::ended);
    }
};
