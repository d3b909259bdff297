#include "bench/run/graphics_bench_battery.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/services/device.h"

std::string GraphicsBenchBattery::Line(const std::string& at) {
    const Device& device = Device::Get();
    const PowerState power = device.Power();
    const float level = device.BatteryLevel() >= 0 ? device.BatteryLevel() * 100 : -1;
    return Format("BAT at={0} level={1:0.0} temp={2:0.0} status={3} src=orvan thermal={4}", at, level, device.BatteryCelsius(),
                  power == PowerState::NoBattery ? PowerState::Unknown : power, CameraMotionBlurBench::ThermalState());
}
