// How hot the device is: 0 cool, 1 warm, 2 hot, 3 too hot; -1 when nobody knows.
#pragma once

#include "engine/standard.h"

class DeviceThermal {
public:
    enum class Source { None, Ios, AndroidOs, AndroidBattery };

    static inline std::array<float, 3> BatteryC = {35.5f, 37, 39};  // degrees from which each level holds

    static int Read();  // the battery counts until the system has shown that it tells of heat itself

    static int StatusLevel(int status) { return std::clamp(status, -1, 3); }
    static int HeadroomLevel(float headroom);
    static int BatteryLevel(float celsius);

    static Source LastSource() { return last.source; }
    static int LastStatus() { return last.status; }
    static float LastHeadroom() { return last.headroom; }
    static float LastBatteryC() { return last.batteryC; }
    static std::string Text();
    static void ResetStatics();

private:
    struct Reading {
        Source source = Source::None;
        int status = -1;
        float headroom = NAN, batteryC = -1;
        bool osProven = false;
    };
    static Reading last;
};
