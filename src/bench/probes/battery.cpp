// Charge, heat and cable, in one line now and then.
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "engine/services/device.h"

namespace {

void TellBattery(const BenchConfig& config, const std::string& at) {
    if (!config.Battery) return;
    const Device& device = Device::Get();
    const PowerState power = device.Power();
    const float level = device.BatteryLevel() >= 0 ? device.BatteryLevel() * 100 : -1;
    BenchLog("BAT at={0} level={1:0.0} temp={2:0.0} status={3} src=orvan thermal={4}", at, level, device.BatteryCelsius(),
             power == PowerState::NoBattery ? PowerState::Unknown : power, CameraMotionBlurBench::ThermalState());
}
const GameplayProbe batteryOfDrive(GameplayProbe::Battery, {.tell = TellBattery});

}  // namespace
