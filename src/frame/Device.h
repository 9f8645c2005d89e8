#pragma once
#include "frame/GameEntry.h"
#include <map>
#include <string>

// What the frame asks of the device and reports to the services around the game. These answers are those of a desktop computer with no
// such services; whoever has them derives from it.
class Device
{
public:
    virtual ~Device() = default;
    virtual std::string GetDeviceId() const { return ""; }
    std::string GetShownId() const; // enough for support to find the player; the whole of it is a key to the player's account
    virtual std::string GetLanguageCode() const { return "EN"; } // two capital letters
    virtual std::string GetAppVersion() const { return ""; }
    virtual int GetNetworkState() const { return 1; } // 0: there is no network
    virtual int GetNotchHeight() const { return 0; }  // pixels at the upper edge that nothing should be shown on
    virtual void OpenFeedbackEmail() {}

    virtual void TraceEventWithData(const std::string & /*event*/, const std::map<std::string, std::string> & /*data*/) {}
    virtual void ChangeUserProperties(const std::string & /*property*/, const std::string & /*value*/) {} // sent with the next call of
    virtual void TraceAllChangeUserProperties() {}

private:
    GameEntry::Registered<Device> registered{*this};
};
