#include "presentation/impacts/haptics/impact_haptics.h"

#include "engine/input/vibrator.h"

std::shared_ptr<IHapticsBackend> ImpactHaptics::CreatePlatformBackend(const ImpactHapticsSettings& settings) {
    if (BackendOverride) return BackendOverride;
    return std::make_shared<VibratorHapticsBackend>(Vibrator::OfPad(), settings.noAmplitudeDurationFloor);
}

ImpactHaptics::ImpactHaptics(const ImpactHapticsSettings& settings, std::shared_ptr<IHapticsBackend> backend)
    : settings(settings), backend(std::move(backend)) {
    callTimes.fill(-INFINITY);
}

bool ImpactHaptics::Fire(HapticKind kind, float intensity, double now) {
    std::optional<HapticPulse> pulse = settings.Map(kind, intensity);
    double& next = nextByKind[static_cast<size_t>(kind)];
    if (!active || !pulse || now < next) return false;
    if (now - lastCall < settings.globalGap && kind < stats.lastKind) return false;
    next = now + settings.Get(kind).cooldown;
    if (kind == HapticKind::Impact && intensity >= settings.impactEchoFrom && settings.impactEchoFrom < 1)
        settings.AddEcho(*pulse);
    Send(kind, intensity, *pulse, now);
    return true;
}

void ImpactHaptics::Send(HapticKind kind, float intensity, const HapticPulse& pulse, double now) {
    const auto begun = std::chrono::steady_clock::now();
    backend->Pulse(pulse);
    if (TimePulses) PulseTicks += std::chrono::nanoseconds(std::chrono::steady_clock::now() - begun).count();
    lastCall = callTimes[static_cast<size_t>(stats.calls % RateWindow)] = now;
    stats = {stats.calls + 1, stats.stops, kind, intensity, now, pulse};
}

void ImpactHaptics::Scrape(float intensity, double now) {
    if (!active || !settings.scrape.enabled) return;
    if (!std::exchange(scraping, true)) {
        scrapeIntensity = 0;
        scrapeNext = now;
    }
    scrapeSeen = now;
    scrapeIntensity = std::max(scrapeIntensity, intensity);
}

void ImpactHaptics::Tick(double now) {
    if (!active || now - scrapeSeen > settings.scrapeTimeout) scraping = false;
    if (!scraping || now < scrapeNext) return;
    const float intensity = std::exchange(scrapeIntensity, 0);
    scrapeNext = std::max(scrapeNext + settings.ScrapeInterval(intensity), now);
    Fire(HapticKind::Scrape, intensity, now);
}

void ImpactHaptics::SetSetting(bool on) {
    settingOn = on;
    Reconsider();
}

void ImpactHaptics::SetPaused(bool value) {
    paused = value;
    Reconsider();
}

void ImpactHaptics::Reconsider() {
    const bool was = std::exchange(active, settings.enabled && settingOn && !paused && backend && backend->Available());
    if (was && !active) Stop();
}

void ImpactHaptics::Stop() {
    scraping = false;
    scrapeSeen = -INFINITY;
    if (!backend || !backend->Available()) return;
    backend->Stop();
    ++stats.stops;
}

int ImpactHaptics::CallsInLastSecond(double now) const {
    return static_cast<int>(std::ranges::count_if(callTimes, [&](double time) { return now - time <= 1; }));
}
