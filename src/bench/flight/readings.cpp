#include "bench/flight/readings.h"

#include <fstream>

#include "bench/camera_motion_blur_bench.h"
#include "engine/platform/counter.h"
#include "engine/services/device.h"
#include "engine/storage/files.h"
#include "engine/text/parse.h"
#include "foundation/graphics/graphics_log.h"

int64_t Readings::ReadSysFile(const std::string& path) {
    std::ifstream file(path);
    std::string text;
    return std::getline(file, text) ? ParseInteger(text).value_or(-1) : -1;
}

float Readings::ReadBatteryTemperature() {
    const int64_t tenths = ReadSysFile(BatteryTempPath);
    const float celsius = tenths >= 1 ? static_cast<float>(tenths) / 10 : Device::Get().BatteryCelsius();
    lastTemperature = celsius > 0 ? celsius : -1;
    lastTemperatureTime = Time::UnscaledNow();
    return lastTemperature;
}

float Readings::ReadBatteryTemperatureCached() {
    constexpr double kFresh = 20;  // s
    return Time::UnscaledNow() - lastTemperatureTime >= kFresh ? ReadBatteryTemperature() : lastTemperature;
}

int64_t Readings::MarkerCount(std::string_view marker) { return Counter::Read(marker).value_or(-1); }

float CameraMotionBlurBench::ReadBatteryTemperature() { return Readings::ReadBatteryTemperature(); }
int CameraMotionBlurBench::ThermalState() { return Device::Get().ThermalStatus(); }

// Nothing tells how many frames the system lets through.
std::string CameraMotionBlurBench::PlatformText() {
    const Device& device = Device::Get();
    return Format("gfx={0} model={1} hz={2:0.##} maxFps=-1", AsOneWord(device.GraphicsLibrary()), AsOneWord(device.Model()),
                  device.ScreenRate());
}
