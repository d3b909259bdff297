// What the device tells of itself while a flight measures. -1 where it tells nothing.
#pragma once

#include "engine/core.h"

class Readings {
public:
    static constexpr const char* BatteryTempPath = "/sys/class/power_supply/battery/temp";
    static constexpr const char* BigCoreFreqPath = "/sys/devices/system/cpu/cpu7/cpufreq/scaling_cur_freq";
    static constexpr const char* GpuFreqPath = "/sys/class/kgsl/kgsl-3d0/gpuclk";

    static int64_t ReadSysFile(const std::string& path);
    static float ReadBatteryTemperature();                                     // degrees
    static float ReadBatteryTemperatureCached();                               // at most 20 s old
    static int64_t ReadBigCoreFreq() { return ReadSysFile(BigCoreFreqPath); }  // kHz

    static int64_t MarkerCount(std::string_view marker);  // of the last picture

private:
    static inline float lastTemperature = -1;
    static inline double lastTemperatureTime = -100;
};
