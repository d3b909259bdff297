/*
 * Turns the device's thermal status, headroom and battery temperature into one heat level, the
 * highest that the readings in use give. Read() keeps the raw readings in one shared record, which
 * Text() and the getters report until the next call.
 */
#include "graphics/adaptation/device_thermal.h"

#include "engine/members/describe.h"
#include "engine/services/device.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(DeviceThermal::Source, None, Ios, AndroidOs, AndroidBattery);

DeviceThermal::Reading DeviceThermal::last;

int DeviceThermal::Read() {
    const Device& device = Device::Get();
    last.status = device.ThermalStatus();
    last.headroom = device.ThermalHeadroom();
    // Stays true until ResetStatics(), so a later status of 0 with no headroom doesn't bring the
    // battery back.
    last.osProven |= last.status > 0 || !std::isnan(last.headroom);
    last.source = last.osProven ? Source::AndroidOs : Source::AndroidBattery;
    const int told = std::max(StatusLevel(last.status), HeadroomLevel(last.headroom));
    if (last.osProven) return told;
    last.batteryC = device.BatteryCelsius();
    return std::max(told, BatteryLevel(last.batteryC));
}

int DeviceThermal::HeadroomLevel(float headroom) {
    // Negated so that NaN, which fails every comparison, also ends here.
    if (!(headroom >= 0)) return -1;
    // 0.92 passes two of the three thresholds and gives 2.
    return (headroom >= 0.75f) + (headroom >= 0.9f) + (headroom >= 1);
}

int DeviceThermal::BatteryLevel(float celsius) {
    if (celsius <= 0) return -1;
    return static_cast<int>(std::ranges::count_if(BatteryC, [&](float from) { return celsius >= from; }));
}

std::string DeviceThermal::Text() {
    const std::string headroom = std::isnan(last.headroom) ? "nan" : ToText(last.headroom, "0.00");
    return Format("src={0} status={1} headroom={2} batC={3:0.0}", last.source, last.status, headroom, last.batteryC);
}

void DeviceThermal::ResetStatics() {
    last = {};
    BatteryC = {35.5f, 37, 39};
}
