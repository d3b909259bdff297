/*
 * Adds up what happens in one run and packs it into two analytics events, one about the driving
 * and one about the device. Tick puts a frame into the frame statistics and then into either the
 * pause time or the driving sums, while the On methods count single happenings between ticks.
 * Averages and shares are worked out from the sums only when asked for, so building an event
 * changes nothing. With a route, part of the counts also goes to its current segment.
 */
#include "race/telemetry/race_run_telemetry.h"

#include "race/telemetry/report_numbers.h"
#include "services/analytics/analytics_event.h"

namespace {

std::string BonusCode(InGameBonusType type) {
    // The place in this array is the numeric value of the type, so a type inserted in the middle
    // of the enum shifts the codes after it. One beyond the end is written as its number: 14 gives
    // "14".
    constexpr std::array kCodes{"DF", "CL", "PS", "DR", "ZQ", "AT", "SP", "PL", "PO", "DI", "RS", "BP", "NM", "TP"};
    const auto number = static_cast<size_t>(type);
    return number < kCodes.size() ? kCodes[number] : std::to_string(number);
}

}  // namespace

RaceRunTelemetry::RaceRunTelemetry(Start start) : police(start.police), hasRival(start.rival), lastPosition(start.position) {
    if (start.route.empty()) return;
    // RouteSegments finds checkpoint i at route point i + 1, between start and finish, so 5
    // checkpoints need exactly 7 points. An empty route is no error and just gives no segments.
    if (start.route.Count() != start.checkpointCount + 2) {
        RouteError = Format("rota {0} nokta, checkpoint {1} (beklenen nokta = checkpoint + 2)", start.route.Count(),
                            start.checkpointCount);
        return;
    }
    RouteSegments route(std::move(start.route), start.player, start.rival);
    // Some way must be left after the start, because the segments divide by that length.
    if (route.RouteLength() > route.StartDistance()) Segments = std::move(route);
    else RouteError = Format("başlangıç rotanın sonunda ({0:0} / {1:0} m)", route.StartDistance(), route.RouteLength());
}

void RaceRunTelemetry::Tick(const RaceRunFrame& frame) {
    // The exchange clears the flag, so one frame is dropped entirely after the game was in the
    // background and the next one counts again.
    if (std::exchange(skipNextFrame, false)) return;
    MeasureFrame(frame);
    comboWasActive = frame.ComboActive;
    // A standing game clock means a pause, which only unscaled time can measure. Frames after the
    // player's race is over add to neither pause nor driving.
    if (frame.DeltaTime <= 0) pauseTime += frame.UnscaledDeltaTime;
    else if (frame.Driving) MeasureDriving(frame);
}

void RaceRunTelemetry::MeasureFrame(const RaceRunFrame& frame) {
    const float ms = frame.UnscaledDeltaTime * 1000;
    ++frames;
    realtime += frame.UnscaledDeltaTime;
    // The last bucket also takes all longer frames: one of 900 ms lands in bucket 255, while
    // maxFrameMs keeps its true length.
    ++frameBuckets[Clamp(ToInt(ms), 0, FrameBuckets - 1)];
    frames50 += ms > 50;
    frames100 += ms > 100;
    maxFrameMs = std::max(maxFrameMs, ms);
    thermalLevelMax = std::max(thermalLevelMax, frame.ThermalLevel);
    thermalSignalMax = std::max(thermalSignalMax, frame.ThermalSignal);
    memoryBrake |= frame.MemoryBrake;
    if (!Segments) return;
    ++Segments->Current().frames;
    Segments->Current().realtime += frame.UnscaledDeltaTime;
}

void RaceRunTelemetry::MeasureDriving(const RaceRunFrame& frame) {
    const float seconds = frame.DeltaTime;
    drivingTime += seconds;
    // Speed weighted with time serves two results: 180 km/h for 20 s adds 3600, which is 1 km
    // driven, and divided by drivingTime it is the average speed.
    speedTime += seconds * frame.SpeedKmh;
    maxSpeed = std::max(maxSpeed, frame.SpeedKmh);
    if (Segments) Segments->Current().topSpeed = std::max(Segments->Current().topSpeed, frame.SpeedKmh);
    if (frame.Brake > BrakeThreshold) brakeTime += seconds;
    if (frame.Throttle >= FullThrottle) throttleTime += seconds;
    if (frame.Drafting) draftTime += seconds;

    // A tap is counted when steering begins. Holding it, or swinging from left to right with no
    // frame below the threshold, stays one tap.
    const bool wasSteering = std::exchange(steering, std::abs(frame.Steer) >= SteerTapThreshold);
    if (steering) steerTime += seconds;
    if (steering && !wasSteering) ++taps;

    if (frame.Position == 1) leadTime += seconds;
    // Only gains count: going from 4 to 2 adds 2, falling back to 3 adds nothing, and retaking 2
    // adds 1 more.
    skarvolts += std::max(0, lastPosition - frame.Position);
    lastPosition = frame.Position;
}

void RaceRunTelemetry::Count(int& total, int RouteSegments::Segment::*inSegment) {
    ++total;
    if (Segments) ++(Segments->Current().*inSegment);
}

void RaceRunTelemetry::OnComboHit() {
    // Setting the flag here lets a second hit before the next Tick continue the chain. Tick then
    // overwrites it with the state of the frame, and once that says inactive the next hit starts
    // again at 1.
    comboChain = std::exchange(comboWasActive, true) ? comboChain + 1 : 1;
    maxCombo = std::max(maxCombo, comboChain);
}

void RaceRunTelemetry::OnBackgrounded() {
    ++backgrounded;
    skipNextFrame = true;
}

float RaceRunTelemetry::AverageFps() const { return RatioOrNone(static_cast<float>(frames), realtime); }

float RaceRunTelemetry::WorstFivePercentFps() const {
    // A twentieth of the frames, rounded up: 100 frames need 5 and 21 need 2. The loop takes them
    // from the slowest bucket down and answers with the upper edge of the one where they are
    // reached, so bucket 33 gives 1000 / 34, about 29.4.
    int needed = (frames + 19) / 20;
    for (int ms = FrameBuckets - 1; ms >= 0 && frames > 0; --ms) {
        needed -= frameBuckets[ms];
        if (needed <= 0) return 1000 / static_cast<float>(ms + 1);
    }
    return kNoNumber;
}

std::string RaceRunTelemetry::PackBonus() const {
    constexpr size_t kLongest = 100;
    std::vector<std::pair<InGameBonusType, int>> earned(bonusPoints.begin(), bonusPoints.end());
    std::ranges::stable_sort(earned, std::greater(), [](const auto& bonus) { return bonus.second; });
    std::string packed;
    for (const auto& [type, points] : earned) {
        const std::string entry = Format("{0}:{1}", BonusCode(type), points);
        // The list is sorted, so nothing after a bonus without points can have any. The first
        // entry that would pass the limit also ends the text, even if a shorter one would still
        // fit.
        if (points <= 0 || packed.size() + entry.size() + 1 > kLongest) break;
        packed += (packed.empty() ? "" : "|") + entry;
    }
    return packed;
}

AnalyticsEvent RaceRunTelemetry::BuildDetail(std::string_view raceId, float damage) const {
    const auto shareOfDrive = [&](float seconds) { return Rounded(RatioOrNone(seconds, drivingTime), 3); };
    AnalyticsEvent event(AnalyticsSchema::RaceDetail);
    event.Set("race_id", raceId);
    event.Set("avg_speed", Rounded(RatioOrNone(speedTime, drivingTime), 1)).Set("max_speed", Rounded(maxSpeed, 1));
    event.Set("traffic_hits", trafficHits).Set("wall_hits", wallHits).Set("opp_hits", opponentHits);
    event.Set("crashes", crashes).Set("resets", resets);
    event.Set("damage", Rounded(damage, 1)).Set("max_impact", Rounded(maxImpact, 1));
    event.Set("near_miss", nearMiss).Set("trading_paint", tradingPaint).Set("draft_s", Rounded(draftTime, 2));
    event.Set("bonus", PackBonus()).Set("nitro", nitro);
    event.Set("brake_ratio", shareOfDrive(brakeTime)).Set("throttle_ratio", shareOfDrive(throttleTime));
    // The mean length of a tap: 3 s of steering in 12 taps are 250 ms.
    event.Set("taps", taps).Set("tap_ms", Rounded(RatioOrNone(steerTime * 1000, static_cast<float>(taps)), 0));
    event.Set("busted", busted).Set("police", police).Set("pause_s", Rounded(pauseTime, 2));
    if (hasRival) event.Set("skarvolts", skarvolts).Set("lead_ratio", shareOfDrive(leadTime));
    if (maxCombo > 0) event.Set("max_combo", maxCombo);
    return event;
}

AnalyticsEvent RaceRunTelemetry::BuildTech(std::string_view raceId, const RaceRunDevice& atStart,
                                           const RaceRunDevice& atEnd) const {
    AnalyticsEvent event(AnalyticsSchema::RaceTech);
    event.Set("race_id", raceId);
    event.Set("fps_avg", Rounded(AverageFps(), 1)).Set("fps_p5", Rounded(WorstFivePercentFps(), 1));
    event.Set("frames_50", frames50).Set("frames_100", frames100).Set("max_frame_ms", RoundToInt(maxFrameMs));
    event.Set("gfx_start", atStart.GraphicsTier).Set("gfx_end", atEnd.GraphicsTier);
    event.Set("thermal_level_max", thermalLevelMax).Set("thermal_max", thermalSignalMax);
    event.Set("mem_brake", memoryBrake).Set("mem_mb", atEnd.MemoryMegabytes).Set("backgrounded", backgrounded);
    // A negative reading means unknown and is not sent, so it can't pass for an empty battery.
    if (atStart.Battery >= 0) event.Set("battery_start", RoundToInt(atStart.Battery * 100));
    if (atEnd.Battery >= 0) event.Set("battery_end", RoundToInt(atEnd.Battery * 100));
    if (atEnd.Charging >= 0) event.Set("charging", atEnd.Charging);
    return event;
}
