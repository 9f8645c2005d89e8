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

    // Title and content are keys of texts; the time is one of the game clock. A new reminder of a type replaces the old one, and one whose
    // time has passed is none.
    static void AddNotification(int type, const std::string &title, const std::string &content, std::int64_t time);
    static void RemoveNotification(int type);
};
