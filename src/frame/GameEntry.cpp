#include "frame/GameEntry.h"
#include "frame/Device.h"
#include "frame/EventComponent.h"
#include "frame/GameEvents.h"
#include "frame/PlayerSettingComponent.h"
#include "frame/TimeComponent.h"

GameEntry *GameEntry::instance = nullptr;

GameEntry::GameEntry() { instance = this; }

GameEntry::~GameEntry()
{
    routines.Cancel();
    if(instance == this)
        instance = nullptr;
}

void GameEntry::Run(Task<> routine)
{
    assert(instance && "no game is running");
    instance->routines.Run(std::move(routine));
}

// Losing focus may be the last event before the app is killed, so the queued user properties are sent now.
void GameEntry::OnFocus(bool gained)
{
    Event().Fire(ReFocusEventArg{});
    if(gained)
        return;
    auto &settings = PlayerSettingComponent();
    const int zone = ::TimeComponent::GetTimeZone();
    if(zone != settings.ReadSetting(PlayerSettingEnum::UserTimeZone))
    {
        settings.SaveSetting(PlayerSettingEnum::UserTimeZone, zone);
        Device().ChangeUserProperties("time_zone", zone);
    }
    Device().TraceAllChangeUserProperties();
}
