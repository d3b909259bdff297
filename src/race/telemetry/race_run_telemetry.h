#pragma once

#include "foundation/types/races.h"
#include "race/telemetry/route_segments.h"

// What is measured in each frame of a run.
struct RaceRunFrame {
    float DeltaTime = 0, UnscaledDeltaTime = 0;  // s
    bool Driving = true;                         // the player's race is not over
    float SpeedKmh = 0;
    float Throttle = 0, Brake = 0, Steer = 0;
    int Position = 1;
    bool Drafting = false, ComboActive = false;
    int ThermalLevel = 0, ThermalSignal = 0;
    bool MemoryBrake = false;
};

// The device at one end of a run.
struct RaceRunDevice {
    int GraphicsTier = 0;
    float Battery = -1;  // 0 to 1; below when unknown
    int Charging = -1;   // 1 or 0; below when unknown
    int64_t MemoryMegabytes = 0;
};

// The measurements of one run: how the player drove, and how the game kept up.
class RaceRunTelemetry {
public:
    static constexpr int FrameBuckets = 256;  // of a millisecond each
    static constexpr float SteerTapThreshold = 0.1f, BrakeThreshold = 0.1f, FullThrottle = 0.9f;

    struct Start {
        List<Vector2> route;  // may be empty
        int checkpointCount = 0;
        Vector2 player;
        std::optional<Vector2> rival;  // where one is compared
        int position = 1;
        int police = 0;
    };
    explicit RaceRunTelemetry(Start start);

    std::optional<RouteSegments> Segments;
    std::string RouteError;  // why a route has given none

    int trafficHits = 0, wallHits = 0, opponentHits = 0, crashes = 0, nearMiss = 0;
    int resets = 0, nitro = 0, tradingPaint = 0, busted = 0, police = 0;

    bool HasSegments() const { return Segments.has_value(); }
    float DrivenKm() const { return speedTime / 3600; }
    float AverageFps() const;
    float WorstFivePercentFps() const;

    void Tick(const RaceRunFrame& frame);
    void OnWallHit() { Count(wallHits, &RouteSegments::Segment::hits); }
    void OnTrafficHit() { Count(trafficHits, &RouteSegments::Segment::hits); }
    void OnCrash() { Count(crashes, &RouteSegments::Segment::crashes); }
    void OnNearMiss() { Count(nearMiss, &RouteSegments::Segment::nearMisses); }
    void OnOpponentHit() { ++opponentHits; }
    void OnReset() { ++resets; }
    void OnNitro() { ++nitro; }
    void OnTradingPaint() { ++tradingPaint; }
    void OnBusted() { ++busted; }
    void OnPolice() { ++police; }
    void OnImpact(float relativeKmh) { maxImpact = std::max(maxImpact, relativeKmh); }
    void OnBonus(InGameBonusType type, int points) { bonusPoints[type] += points; }
    void OnComboHit();
    void OnBackgrounded();

    AnalyticsEvent BuildDetail(std::string_view raceId, float damage) const;
    AnalyticsEvent BuildTech(std::string_view raceId, const RaceRunDevice& atStart, const RaceRunDevice& atEnd) const;
    std::string PackBonus() const;  // "NM:1200|DR:500", the largest first

private:
    void Count(int& total, int RouteSegments::Segment::*inSegment);
    void MeasureFrame(const RaceRunFrame& frame);
    void MeasureDriving(const RaceRunFrame& frame);

    // Driving; times in s
    float drivingTime = 0, brakeTime = 0, throttleTime = 0, draftTime = 0, steerTime = 0, pauseTime = 0;
    float speedTime = 0;                // km/h times s
    float maxSpeed = 0, maxImpact = 0;  // km/h
    int taps = 0;
    bool steering = false;
    std::map<InGameBonusType, int> bonusPoints;
    int comboChain = 0, maxCombo = 0;
    bool comboWasActive = false;

    // Against a rival
    bool hasRival;
    float leadTime = 0;
    int skarvolts = 0;  // places gained
    int lastPosition;

    // Frames
    std::array<int, FrameBuckets> frameBuckets{};
    int frames = 0, frames50 = 0, frames100 = 0;  // all, and those longer than so many ms
    float realtime = 0, maxFrameMs = 0;
    int thermalLevelMax = -1, thermalSignalMax = -1;
    bool memoryBrake = false;
    int backgrounded = 0;
    bool skipNextFrame = false;  // it lasted for as long as the game was away
};
