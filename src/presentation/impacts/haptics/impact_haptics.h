#pragma once

#include "engine/time/clock.h"
#include "presentation/impacts/haptics/haptics_backend.h"

// Turns what the player's car touches into pulses, and keeps them from drowning each other. Intensities go from 0 to 1; times
// are unscaled seconds. Nothing is queued: a pulse that cannot be sent now is dropped.
class ImpactHaptics {
public:
    static constexpr int RateWindow = 32;
    struct Stats {
        int calls = 0, stops = 0;
        HapticKind lastKind = HapticKind::Exhaust;
        float lastIntensity = 0;
        double lastTime = 0;
        HapticPulse lastPulse;
    };

    static inline std::shared_ptr<IHapticsBackend> BackendOverride;  // for all that are made from now on
    static inline bool TimePulses = false;
    static inline int64_t PulseTicks = 0;  // ns spent in the backend while TimePulses
    static std::shared_ptr<IHapticsBackend> CreatePlatformBackend(const ImpactHapticsSettings& settings);

    ImpactHaptics(const ImpactHapticsSettings& settings, std::shared_ptr<IHapticsBackend> backend);  // the settings outlast it

    // Whether a pulse was sent.
    bool Impact(float intensity, double now = Time::UnscaledNow()) { return Fire(HapticKind::Impact, intensity, now); }
    bool Prop(float intensity, double now = Time::UnscaledNow()) { return Fire(HapticKind::Prop, intensity, now); }
    bool Exhaust(float intensity, double now = Time::UnscaledNow()) { return Fire(HapticKind::Exhaust, intensity, now); }
    // While these reports come, Tick sends a train of pulses.
    void Scrape(float intensity, double now = Time::UnscaledNow());
    void Tick(double now = Time::UnscaledNow());

    void SetSetting(bool on);  // the player's
    void SetPaused(bool value);
    void Stop();

    bool Active() const { return active; }
    bool SettingOn() const { return settingOn; }
    bool Paused() const { return paused; }
    IHapticsBackend* Backend() const { return backend.get(); }
    const Stats& CurrentStats() const { return stats; }
    int CallsInLastSecond(double now) const;

private:
    bool Fire(HapticKind kind, float intensity, double now);
    void Send(HapticKind kind, float intensity, const HapticPulse& pulse, double now);
    void Reconsider();

    const ImpactHapticsSettings& settings;
    std::shared_ptr<IHapticsBackend> backend;
    bool settingOn = false, paused = false, active = false;

    std::array<double, 4> nextByKind{};
    std::array<double, RateWindow> callTimes;
    double lastCall = -INFINITY;
    Stats stats;

    bool scraping = false;
    double scrapeSeen = -INFINITY, scrapeNext = 0;
    float scrapeIntensity = 0;  // the strongest since the last pulse
};
