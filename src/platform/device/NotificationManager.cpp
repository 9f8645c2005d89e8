/*
 * Turns a time of the game clock into a delay from now and hands the device a translated reminder.
 */
#include "platform/device/NotificationManager.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "platform/device/CrossPlatformManager.h"

int NotificationManager::AddNotification(int type, const std::string &title, const std::string &content, std::int64_t time, int timeType,
                                         bool loop, std::int64_t loopInterval)
{
    PlatformHelper &device = CrossPlatformManager::Helper();
    // This comes before the checks, so a call that returns 0 still removes the older reminder.
    device.Cancel(type);
    // At clock 1000, a time of 1600 gives 600 seconds, while 1000 gives 0 and is rejected.
    const std::int64_t seconds = time - TimeComponent::Ts();
    if(time < 1 || seconds <= 0 || !device.CanNotify())
        return 0;
    const LanguageDataComponent &language = GameEntry::LanguageData();
    device.Schedule(type, language.GetLocalization(title), language.GetLocalization(content), seconds, timeType, loop ? loopInterval : 0);
    return type;
}

void NotificationManager::RemoveNotification(int type) { CrossPlatformManager::Helper().Cancel(type); }
