#pragma once

#include "engine/math/vector.h"

class ImpactFxSettings_SO;

enum class HapticKind { Exhaust, Scrape, Prop, Impact };  // a later one goes before an earlier one

struct HapticPulse {
    int durationMs = 0;
    float amplitude = 0;  // 0 to 1

    // For devices that only know taps of fixed styles.
    int iosStyle = 0;        // 0 light, 1 medium, 2 heavy
    float iosIntensity = 0;  // 0.5 to 1, within the style
    int iosTaps = 0;
    int iosTapEveryMs = 0;

    int echoDurationMs = 0;  // 0: none
    int echoGapMs = 0;
    float echoAmplitude = 0;
    int echoIosStyle = 0;
    float echoIosIntensity = 0;
};

// How an intensity from 0 to 1 becomes a pulse.
struct ImpactHapticsSettings {
    struct EventMap {
        bool enabled = true;
        float minIntensity = 0;
        Vector2 durationMs, amplitude;  // at minIntensity, and at 1
        float curve = 1;                // exponent
        float cooldown = 0;             // s
    };

    bool enabled = true;
    float globalGap = 0.05f;  // s after a pulse in which weaker kinds are dropped

    EventMap impact = {true, 0.1f, {40, 150}, {0.7f, 1}, 1, 0.12f};
    float impactFullNormalKmh = 110;
    float impactFullDeltaVKmh = 60;
    float impactEchoFrom = 0.5f;  // intensity; 1 or more: never
    float impactEchoGapMs = 10;
    float impactEchoAmplitude = 0.4f;  // shares of the pulse's own
    float impactEchoDuration = 0.25f;

    EventMap scrape = {true, 0.1f, {14, 14}, {0.12f, 0.12f}, 1, 0};
    EventMap prop = {true, 0.05f, {8, 14}, {0.15f, 0.25f}, 1, 0.1f};
    EventMap exhaust = {false, 0, {10, 16}, {0.12f, 0.25f}, 1, 0.05f};
    Vector2 scrapePulseIntervalMs = {25, 25};
    float scrapeTimeout = 0.15f;            // s without a report
    float noAmplitudeDurationFloor = 0.5f;  // share of its length that the weakest pulse keeps on an on-off motor

    float iosMediumFrom = 0.4f, iosHeavyFrom = 0.75f;  // amplitudes
    float iosTapEveryMs = 35;
    int iosMaxTaps = 4;

    const EventMap& Get(HapticKind kind) const;
    static float Shape(const EventMap& map, float intensity);  // 0 to 1; -1 below the threshold
    std::optional<HapticPulse> Map(HapticKind kind, float intensity) const;
    void SetIos(HapticPulse& pulse) const;
    void AddEcho(HapticPulse& pulse) const;
    float ScrapeInterval(float intensity) const;  // s
    static float Band(float amplitude, float low, float high);
    float ImpactIntensity(float normalSpeedMs, float deltaVMs, const ImpactFxSettings_SO& fx) const;
};
