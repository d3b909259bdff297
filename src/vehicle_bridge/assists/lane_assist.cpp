#include "vehicle_bridge/assists/lane_assist.h"

#include "engine/core/log.h"
#include "engine/render/debug_lines.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/lanes/lane_root_lanes.h"
#include "foundation/lanes/lane_waypoints.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(Torvex_RoadPathLaneAssist) {
    FIELD(rebuildLaneRootOnStart);
    FIELD(includeInactiveLaneObjects);
    FIELD(laneFollowEnabled);
    FIELD(laneFollowStrength);
    FIELD(laneFollowWhileInputMultiplier);
    FIELD(fullLockFollowMultiplier);
    FIELD(maxExternalAssist);
    FIELD(assistSmoothTime);
    FIELD(headingAngleForFullAssist);
    FIELD(maxHeadingAngleLimit);
    FIELD(inputDeadzone);
    FIELD(strongInputThresholdLowSpeed);
    FIELD(strongInputThresholdHighSpeed);
    FIELD(lookAheadDistanceLowSpeed);
    FIELD(lookAheadDistanceHighSpeed);
    FIELD(lookAheadSpeedRangeStartKmh);
    FIELD(lookAheadSpeedRangeEndKmh);
    FIELD(maxReferenceDistance);
    FIELD(minForwardDot);
    FIELD(directionWeight);
    FIELD(forwardWeight);
    FIELD(distanceWeight);
    FIELD(filterLaneByDirection);
    FIELD(sameDirectionDotThreshold);
    FIELD(drawDebug);
    FIELD(verboseDebug);
    FIELD(debugEveryNFrames);
}

// --- life ---

void Torvex_RoadPathLaneAssist::Init(const Ref<CarComponentController>& controller, bool) {
    laneRoot = LaneRootLanes::FindRoot();
    dravikProxy = controller->GetCarComponent<DravikProxyControllerBase>();
}

void Torvex_RoadPathLaneAssist::OnEnable() {
    subscriptions.Add(CommonHub::OnLaneAssistChanged, Bind<&Torvex_RoadPathLaneAssist::ApplyLaneAssistSetting>(this));
    subscriptions.Add(RaceHub::OnRaceEnd, Bind<&Torvex_RoadPathLaneAssist::OnRaceEnd>(this));
    ApplyLaneAssistSetting(GetSavedLaneAssistSetting());
}

void Torvex_RoadPathLaneAssist::Start() {
    if (!dravikProxy) dravikProxy = GetInParents<DravikProxyControllerBase>();
    if (rebuildLaneRootOnStart) RebuildLaneRootGraph();
}

void Torvex_RoadPathLaneAssist::OnDisable() {
    subscriptions.Clear();
    assist = assistVelocity = 0;
    rollsOut = false;
}

bool Torvex_RoadPathLaneAssist::GetSavedLaneAssistSetting() {
    const Ref<GlobalVariablesHolder_SO>& globals = GlobalVariablesHolder_SO::Instance();
    return globals && globals->settingsVariablesHolder_SO && globals->settingsVariablesHolder_SO->isLaneAssistOn->Value;
}

void Torvex_RoadPathLaneAssist::ApplyLaneAssistSetting(bool isOn) {
    laneFollowEnabled = isOn;
    if (!isOn) assist = assistVelocity = 0;
}

void Torvex_RoadPathLaneAssist::RebuildLaneRootGraph() {
    graph = {};
    if (!laneRoot) return;
    List<Ref<Transform>> lanes;
    LaneRootLanes::Collect(laneRoot, lanes);
    for (const Ref<Transform>& lane : lanes) {
        if (!includeInactiveLaneObjects && !lane->IsObjectActive()) continue;
        const LaneWaypoints::Points waypoints = LaneWaypoints::Of(lane);
        List<Vector3> points;
        for (int i = 0; i < waypoints.Count(); ++i)
            if (includeInactiveLaneObjects || waypoints.FromData() || lane->Child(i)->IsObjectActive())
                points.push_back(waypoints[i]);
        if (points.size() >= 2) graph.Add(lane->object->name, points);
        else if (verboseDebug)
            LogWarning("Torvex_RoadPathLaneAssist: Gecersiz lane: " + lane->object->name + ". En az 2 ref point lazim.");
    }
    if (verboseDebug)
        LogInfo(Format("Torvex_RoadPathLaneAssist: LaneRoot graph rebuilt. Valid lane count={0}", graph.lanes.size()));
}

// --- steering ---

// After the car has read the driver's input anew, so that the help never adds up. Behind the finish only the help steers.
void Torvex_RoadPathLaneAssist::LateUpdate() {
    if (!dravikProxy || graph.lanes.empty()) return;
    const float wanted = laneFollowEnabled || rollsOut ? WantedCorrection() : 0;
    assist = SmoothDamp(assist, wanted, assistVelocity, assistSmoothTime, INFINITY, Time::Delta());
    assist = Clamp(assist, -maxExternalAssist, maxExternalAssist);
    dravikProxy->Dravik_ApplySteerAssist(assist);
}

float Torvex_RoadPathLaneAssist::WantedCorrection() const {
    const Vector3 forward = transform->Forward().Flat().Normalized();
    const std::optional<LaneGraph::Place> reference = forward == Vector3::Zero() ? std::nullopt : BestReference(forward);
    if (!reference) return 0;

    const float steer = dravikProxy->Dravik_RawSteerInput(), speed = dravikProxy->Dravik_Speed();
    const Vector3 target = graph.Ahead(*reference, LookAheadDistance(speed));
    const float bias = HeadingBias(forward, target - transform->Position());
    const float wanted = Clamp(InputMultiplier(steer, speed) * bias * laneFollowStrength, -maxExternalAssist, maxExternalAssist);
    if (drawDebug) {
        DebugLines::Line(graph.SegmentAt(*reference).a, graph.SegmentAt(*reference).b);
        DebugLines::Ball(reference->point, 0.35f);
        DebugLines::Line(transform->Position(), target);
        DebugLines::Ball(target, 0.4f);
    }
    if (LogsNow())
        LogInfo(Format("[RoadPathLaneAssist] lane={0} laneIndex={1} seg={2} player={3:F3} headingBias={4:F3} finalAssist={5:F3}",
                       graph.lanes[reference->lane].name, reference->lane, reference->segment, steer, bias, wanted));
    return wanted;
}

float Torvex_RoadPathLaneAssist::SpeedShare(float speedKmh) const {
    return InverseLerp(lookAheadSpeedRangeStartKmh, lookAheadSpeedRangeEndKmh, std::abs(speedKmh));
}

float Torvex_RoadPathLaneAssist::LookAheadDistance(float speedKmh) const {
    return Lerp(lookAheadDistanceLowSpeed, lookAheadDistanceHighSpeed, SpeedShare(speedKmh));
}

float Torvex_RoadPathLaneAssist::HeadingBias(Vector3 forward, Vector3 toTarget) const {
    const float angle = SignedAngle(forward, toTarget.Flat(), Vector3::Up());
    return std::abs(angle) > maxHeadingAngleLimit ? 0 : Clamp(angle / std::max(headingAngleForFullAssist, 0.001f), -1, 1);
}

float Torvex_RoadPathLaneAssist::InputMultiplier(float steerInput, float speedKmh) const {
    const float steer = std::abs(steerInput);
    const float strong = Lerp(strongInputThresholdLowSpeed, strongInputThresholdHighSpeed, SpeedShare(speedKmh));
    if (steer > strong) return Remap(steer, strong, 1, laneFollowWhileInputMultiplier, fullLockFollowMultiplier);
    return steer > inputDeadzone ? Remap(steer, inputDeadzone, strong, 1, laneFollowWhileInputMultiplier) : 1;
}

// --- which lane ---

std::optional<LaneGraph::Place> Torvex_RoadPathLaneAssist::BestReference(Vector3 forward) const {
    std::optional<LaneGraph::Place> best;
    float bestScore = INFINITY;
    graph.ForEachNear(transform->Position(), std::max(maxReferenceDistance, 0.f), [&](const LaneGraph::Place& place) {
        const std::optional<float> score = Score(place, forward);
        if (!score || *score >= bestScore) return;
        best = place;
        bestScore = *score;
    });
    return best;
}

std::optional<float> Torvex_RoadPathLaneAssist::Score(const LaneGraph::Place& place, Vector3 forward) const {
    const float directionDot = Dot(graph.SegmentAt(place).flatDir, forward);
    if (filterLaneByDirection && directionDot < sameDirectionDotThreshold) return std::nullopt;
    const Vector3 offset = (place.point - transform->Position()).Flat();
    const bool onIt = offset.LengthSquared() <= LaneGraph::MinSqrMagnitude;
    const float distance = onIt ? 0 : offset.Length();
    const float forwardDot = onIt ? 1 : Dot(offset / distance, forward);
    if (distance > std::max(maxReferenceDistance, 0.f) || forwardDot < minForwardDot) return std::nullopt;

    const float score = distance * distanceWeight + (1 - forwardDot) * forwardWeight + (1 - directionDot) / 2 * directionWeight;
    if (LogsNow())
        LogInfo(
            Format("[RoadPathLaneAssist LaneRoot Candidate] lane={0} laneIndex={1} seg={2} dist={3:F2} forwardDot={4:F3} "
                   "directionDot={5:F3} score={6:F3}",
                   graph.lanes[place.lane].name, place.lane, place.segment, distance, forwardDot, directionDot, score));
    return score;
}

bool Torvex_RoadPathLaneAssist::LogsNow() const {
    return verboseDebug && debugEveryNFrames > 0 && Time::Frame() % debugEveryNFrames == 0;
}
