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

    // Title and content are text keys; the time is that of the game clock. A new reminder replaces an older one of its type. Reminders for
    // times in the past are ignored.
    static void AddNotification(int type, const std::string &title, const std::string &content, std::int64_t time);
    static void RemoveNotification(int type);
};
