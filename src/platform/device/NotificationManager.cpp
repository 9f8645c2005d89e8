#include "platform/device/NotificationManager.h"
#include "frame/LanguageDataComponent.h"
#include "frame/TimeComponent.h"
#include "platform/device/CrossPlatformManager.h"

void NotificationManager::AddNotification(int type, const std::string &title, const std::string &content, std::int64_t time)
{
    PlatformHelper &device = CrossPlatformManager::Helper();
    device.Cancel(type);
    const std::int64_t seconds = time - TimeComponent::Ts();
    if(time < 1 || seconds <= 0 || !device.CanNotify())
        return;
    const LanguageDataComponent &language = GameEntry::LanguageData();
    device.Schedule(type, language.GetLocalization(title), language.GetLocalization(content), seconds);
}

void NotificationManager::RemoveNotification(int type) { CrossPlatformManager::Helper().Cancel(type); }
