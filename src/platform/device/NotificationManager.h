#pragma once
#include <cstdint>
#include <string>

// Reminders that the device shows while the game is closed.
class NotificationManager
{
public:
    enum Type
    {
        HP_Notification = 100
    };

    // Title and content are text keys; the time is that of the game clock. With `loop`, the reminder returns every `loopInterval` seconds.
    // `timeType` is passed on to devices that know several kinds of alarms; 0 is the usual one. A new reminder replaces an older one of its
    // type. Returns its id, or 0 if the time has passed or the device shows no reminders.
    static int AddNotification(int type, const std::string &title, const std::string &content, std::int64_t time, int timeType = 0,
                               bool loop = false, std::int64_t loopInterval = 0);
    static void RemoveNotification(int type);
};
