// The device on which the program runs.
#pragma once

#include "engine/services/service.h"

enum class ScreenOrientation { Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Automatic };

struct DeviceMemory {
    int64_t total = 0, available = 0;  // bytes
    int64_t threshold = 0;             // below this much available memory the system ends programs
    bool low = false;

    static int AvailableMB();  // just now; -1 when nobody knows
};

enum class PowerState { Unknown, Discharging, Charging, Full, NoBattery };

class Device : public Service<Device> {
public:
    virtual std::string Model() const = 0;
    virtual std::string UniqueId() const = 0;  // the same at every start
    virtual std::string Language() const = 0;  // "en", or with a country: "pt-BR"
    virtual DeviceMemory Memory() const = 0;
    virtual float BatteryLevel() const = 0;  // 0 to 1; -1 when nobody knows
    virtual PowerState Power() const = 0;
    virtual int ThermalStatus() const = 0;  // 0: cool, to 6: it is about to switch itself off; -1 when nobody knows
    virtual float ThermalHeadroom() const { return NAN; }  // 1: so hot that it slows itself down; not a number: nobody knows
    virtual float BatteryCelsius() const { return -1; }

    virtual std::string GraphicsCard() const = 0;     // empty while nothing is drawn
    virtual std::string GraphicsLibrary() const = 0;  // "OpenGL 4.5"
    virtual float ScreenRate() const = 0;             // pictures a second; 0 without a screen

    // Of the program as it is installed.
    virtual std::string ApplicationVersion() const = 0;  // "1.0.0"
    virtual std::string BuildId() const = 0;             // another one for each build

    // How the screen is held; never Automatic. Setting Automatic lets it turn to the allowed ones.
    virtual ScreenOrientation Orientation() const = 0;
    virtual void SetOrientation(ScreenOrientation orientation) = 0;
    virtual void AllowRotation(ScreenOrientation to, bool allowed) = 0;

    virtual std::string Clipboard() const = 0;
    virtual void SetClipboard(const std::string& text) = 0;

    // Shows a page in the browser. Only http and https addresses are opened; false for any other.
    virtual bool OpenAddress(const std::string& address) = 0;
};
