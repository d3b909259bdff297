// Tells the races' reports how the device is doing.
#include "engine/app/loop.h"
#include "engine/services/device.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "services/analytics/analytics_device_signals.h"

namespace {

// Nothing lowers the quality for heat or memory yet.
void InstallDeviceSignals() {
    AnalyticsDeviceSignals::Install(
        [] { return static_cast<int>(GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO->qualitySettings); },
        [] { return 0; }, [] { return Device::Get().ThermalStatus(); }, [] { return false; });
}

const AtStart deviceSignals(StartMoment::BeforeFirstScene, InstallDeviceSignals);

}  // namespace
