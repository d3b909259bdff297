/*
 * Turns the strength of an event into a vibration pulse. Map picks the settings of the event's
 * kind, shapes the intensity into a share from 0 to 1, and reads length and amplitude off their
 * ranges at that share. The tap fields are derived from the finished amplitude and length, so
 * those two have to be set first. AddEcho works on a pulse that Map has already filled.
 */
#include "presentation/impacts/haptics/impact_haptics_settings.h"

#include "presentation/impacts/impact_fx_math.h"

DESCRIBE(ImpactHapticsSettings::EventMap) {
    FIELD(enabled);
    FIELD(minIntensity);
    FIELD(durationMs);
    FIELD(amplitude);
    FIELD(curve);
    FIELD(cooldown);
}
DESCRIBE(ImpactHapticsSettings) {
    FIELD(enabled);
    FIELD(globalGap);
    FIELD(impact);
    FIELD(impactFullNormalKmh);
    FIELD(impactFullDeltaVKmh);
    FIELD(impactEchoFrom);
    FIELD(impactEchoGapMs);
    FIELD(impactEchoAmplitude);
    FIELD(impactEchoDuration);
    FIELD(scrape);
    FIELD(prop);
    FIELD(exhaust);
    FIELD(scrapePulseIntervalMs);
    FIELD(scrapeTimeout);
    FIELD(noAmplitudeDurationFloor);
    FIELD(iosMediumFrom);
    FIELD(iosHeavyFrom);
    FIELD(iosTapEveryMs);
    FIELD(iosMaxTaps);
}

const ImpactHapticsSettings::EventMap& ImpactHapticsSettings::Get(HapticKind kind) const {
    switch (kind) {
        case HapticKind::Scrape: return scrape;
        case HapticKind::Prop: return prop;
        case HapticKind::Impact: return impact;
        default: return exhaust;
    }
}

// An intensity right at the threshold gives 0, which is still a valid, weakest pulse; -1 means no
// pulse. With a threshold of 0.1 and a curve of 1, an intensity of 0.55 gives 0.5.
float ImpactHapticsSettings::Shape(const EventMap& map, float intensity) {
    if (intensity <= 0 || intensity < map.minIntensity) return -1;
    // A threshold of 1 leaves no range to interpolate over, so whatever reaches it counts as full.
    const float share = map.minIntensity >= 1 ? 1 : InverseLerp(map.minIntensity, 1, intensity);
    return std::pow(share, std::max(map.curve, 0.1f));
}

std::optional<HapticPulse> ImpactHapticsSettings::Map(HapticKind kind, float intensity) const {
    const EventMap& map = Get(kind);
    const float shape = Shape(map, intensity);
    if (!map.enabled || shape < 0) return std::nullopt;
    HapticPulse pulse;
    // At a share of 0.5 the default impact range of 40 to 150 gives 95 ms, and with a tap every 35
    // ms that makes 2.7, rounded to 3 taps.
    pulse.durationMs = std::max(RoundToInt(Within(map.durationMs, shape)), 1);
    pulse.amplitude = Clamp01(Within(map.amplitude, shape));
    SetIos(pulse);
    const float taps = static_cast<float>(pulse.durationMs) / std::max(iosTapEveryMs, 1.f);
    pulse.iosTaps = Clamp(RoundToInt(taps), 1, std::max(iosMaxTaps, 1));
    return pulse;
}

float ImpactHapticsSettings::Band(float amplitude, float low, float high) {
    return low >= high ? 1 : Remap(amplitude, low, high, 0.5f, 1);
}

void ImpactHapticsSettings::SetIos(HapticPulse& pulse) const {
    // The style is also the index of its lower border. By default an amplitude of 0.85 is style 2,
    // between 0.75 and 1, so its intensity is 0.7.
    const float borders[] = {0, iosMediumFrom, iosHeavyFrom, 1};
    pulse.iosStyle = pulse.amplitude >= iosHeavyFrom ? 2 : pulse.amplitude >= iosMediumFrom ? 1 : 0;
    pulse.iosIntensity = Band(pulse.amplitude, borders[pulse.iosStyle], borders[pulse.iosStyle + 1]);
    pulse.iosTapEveryMs = RoundToInt(iosTapEveryMs);
}

void ImpactHapticsSettings::AddEcho(HapticPulse& pulse) const {
    // The echo borrows SetIos through a pulse of its own, since a weaker amplitude can fall into a
    // lighter style: 0.85 * 0.4 = 0.34 is light by default.
    HapticPulse echo{.amplitude = Clamp01(pulse.amplitude * impactEchoAmplitude)};
    SetIos(echo);
    pulse.echoDurationMs = std::max(RoundToInt(impactEchoDuration * static_cast<float>(pulse.durationMs)), 1);
    pulse.echoGapMs = std::max(RoundToInt(impactEchoGapMs), 0);
    pulse.echoAmplitude = echo.amplitude;
    pulse.echoIosStyle = echo.iosStyle;
    pulse.echoIosIntensity = echo.iosIntensity;
}

float ImpactHapticsSettings::ScrapeInterval(float intensity) const {
    // Milliseconds become seconds; the floor limits the rate to 50 pulses a second.
    return std::max(Within(scrapePulseIntervalMs, Shape(scrape, intensity)) / 1000, 0.02f);
}

float ImpactHapticsSettings::ImpactIntensity(float normalSpeedMs, float deltaVMs, const ImpactFxSettings_SO& fx) const {
    // Full speed is kept at least 1 km/h above the minimum, so that the ramp has a width whatever
    // the settings say.
    return ImpactFxMath::ImpactIntensity(normalSpeedMs, deltaVMs, fx.minNormalSpeedKmh,
                                         std::max(impactFullNormalKmh, fx.minNormalSpeedKmh + 1), fx.minDeltaVKmh,
                                         std::max(impactFullDeltaVKmh, fx.minDeltaVKmh + 1));
}
