#include "foundation/time/device_clock.h"

#include <ctime>
#include <fstream>

#include "engine/storage/preferences.h"
#include "engine/time/clock.h"

namespace {

TimeSpan SinceBoot() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return TimeSpan(time.tv_sec * TimeSpan::kSecond + time.tv_nsec / 100);
}

// When the device was switched on. It stays as it was first seen, until the device is switched on again.
DateTime Boot() {
    std::string boot;
    std::getline(std::ifstream("/proc/sys/kernel/random/boot_id"), boot);
    if (!boot.empty() && Preferences::GetText("device_boot") == boot) return DateTime(Preferences::GetInt64("device_boot_time"));
    const DateTime time = DateTime::UtcNow() - SinceBoot();
    Preferences::SetText("device_boot", boot);
    Preferences::SetInt64("device_boot_time", time.Ticks());
    return time;
}

}  // namespace

DateTime DeviceClock::Now() {
    if (Clocks::DrivenByHand()) return DateTime::UtcNow();
    static const DateTime boot = Boot();
    return (boot + SinceBoot()).As(DateTime::Kind::Utc);
}
