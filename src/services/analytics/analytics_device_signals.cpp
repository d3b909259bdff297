/*
 * Keeps four functions that read the device's state and calls the matching one at each question,
 * so no reading is stored here. A second Install replaces all four.
 */
#include "services/analytics/analytics_device_signals.h"

namespace {

struct SignalSources {
    std::function<int()> graphicsTier, thermalLevel, thermalSignal;
    std::function<bool()> memoryBrakeEngaged;
};
[[clang::no_destroy]] SignalSources signalSources;

// An empty source throws instead of giving a default, since a 0 or a false in a report would pass
// for a real reading.
template <class T>
T ReadSignal(const std::function<T()>& source) {
    if (source) return source();
    throw std::logic_error("[Analytics] AnalyticsDeviceSignals bağlanmadı (GameSettingsManager_Global.OnEnableInit).");
}

}  // namespace

void AnalyticsDeviceSignals::Install(std::function<int()> graphicsTier, std::function<int()> thermalLevel,
                                     std::function<int()> thermalSignal, std::function<bool()> memoryBrakeEngaged) {
    signalSources = {std::move(graphicsTier), std::move(thermalLevel), std::move(thermalSignal), std::move(memoryBrakeEngaged)};
}

int AnalyticsDeviceSignals::GraphicsTier() { return ReadSignal(signalSources.graphicsTier); }
int AnalyticsDeviceSignals::ThermalLevel() { return ReadSignal(signalSources.thermalLevel); }
int AnalyticsDeviceSignals::ThermalSignal() { return ReadSignal(signalSources.thermalSignal); }
bool AnalyticsDeviceSignals::MemoryBrakeEngaged() { return ReadSignal(signalSources.memoryBrakeEngaged); }
