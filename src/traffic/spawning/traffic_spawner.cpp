#include "traffic/spawning/traffic_spawner.h"

#include "engine/math/random.h"
#include "traffic/spawning/list_order.h"
#include "traffic/spawning/traffic_controller.h"

DESCRIBE(SpawnRules) {
    FIELD(initialSpawnCount);
    FIELD(initialMinDistanceFromPlayer);
    FIELD(initialMaxDistanceFromPlayer);
    FIELD(initialTrafficStartSpeed);
    FIELD(spawnTrafficOnRaceIntro);
    FIELD(introSpawnCount);
    FIELD(introMinDistanceFromPlayer);
    FIELD(introMaxDistanceFromPlayer);
    FIELD(normalTrafficStartSpeed);
    FIELD(minSpeedMultiplier);
    FIELD(maxSpeedMultiplier);
    FIELD(enableBehindPlayerSpawn);
    FIELD(behindSpawnMaxPlayerSpeedKmh);
    FIELD(minDistanceBehindPlayer);
    FIELD(maxDistanceBehindPlayer);
}

bool TrafficSpawner::CanSpawn() const { return traffic.player && traffic.LaneCount() > 0 && traffic.fleet.HasAnyVehiclePrefab(); }

int TrafficSpawner::GetEffectiveMaxCarsPerLane(int lane) const {
    const TrafficLanes& lanes = traffic.Lanes();
    if (!lanes.IsLaneValid(lane)) return 0;
    const int cap = traffic.ActivePreset().LaneCap(lanes[lane]->slot);
    return lanes.IsOnPlayerSide(lane) ? cap : RoundToInt(static_cast<float>(cap) * traffic.Settings().oncomingDensityMultiplier);
}

bool TrafficSpawner::HasRoom(int lane) const { return traffic.Lanes().ActiveCount(lane) < GetEffectiveMaxCarsPerLane(lane); }

bool TrafficSpawner::PassesReducedDensityRoll(int lane) const {
    return !traffic.Lanes()[lane]->isReducedTrafficLane || Random::Chance(traffic.Settings().reducedLaneSpawnChance);
}

// Those with room that have not failed in this tick, in a random order.
bool TrafficSpawner::CollectCandidateLanes() {
    candidateLanes.clear();
    for (int lane = 0; lane < traffic.LaneCount(); ++lane)
        if (!laneSpawnFailedThisTick[lane] && HasRoom(lane)) candidateLanes.push_back(lane);
    Shuffle(candidateLanes);
    return !candidateLanes.empty();
}

void TrafficSpawner::SpawnInitialTraffic() {
    laneSpawnFailedThisTick.assign(traffic.LaneCount(), false);
    if (!CanSpawn() || !CollectCandidateLanes()) return;
    int placed = 0;
    auto tryLane = [&](int lane, bool forced) {
        if (placed >= rules.initialSpawnCount || !PassesReducedDensityRoll(lane)) return;
        const auto waypoint =
            points.FindWavePoint(lane, {rules.initialMinDistanceFromPlayer, rules.initialMaxDistanceFromPlayer}, forced);
        if (!waypoint) return;
        traffic.SpawnCar(lane, *waypoint, rules.initialTrafficStartSpeed, true);
        ++placed;
    };
    for (const int lane : candidateLanes) tryLane(lane, false);
    for (int attempt = 0; attempt < rules.initialSpawnCount * 20 && placed < rules.initialSpawnCount; ++attempt)
        tryLane(candidateLanes[Random::Range(0, candidateLanes.Count())], true);
}

void TrafficSpawner::SpawnIntroTraffic() {
    if (!rules.spawnTrafficOnRaceIntro || !CanSpawn()) return;
    SpawnIntroWave();
    for (int lane = 0; lane < traffic.LaneCount(); ++lane)
        if (traffic.Lanes().IsOnPlayerSide(lane) && PassesReducedDensityRoll(lane)) FillRoadAheadAtStart(lane);
}

void TrafficSpawner::SpawnIntroWave() {
    laneSpawnFailedThisTick.assign(traffic.LaneCount(), false);
    int placed = 0;
    for (int pass = 0; pass < rules.introSpawnCount * 6 && placed < rules.introSpawnCount && CollectCandidateLanes(); ++pass)
        for (const int lane : candidateLanes) {
            if (placed >= rules.introSpawnCount || !PassesReducedDensityRoll(lane)) continue;
            const auto waypoint =
                points.FindWavePoint(lane, {rules.introMinDistanceFromPlayer, rules.introMaxDistanceFromPlayer});
            if (!waypoint) continue;
            traffic.SpawnCar(lane, *waypoint, 0, false);
            ++placed;
        }
}

void TrafficSpawner::FillRoadAheadAtStart(int lane) {
    const TrafficMergedLane& road = *traffic.Lanes()[lane];
    const TrafficDensityPreset& preset = traffic.ActivePreset();
    const Vector3 position = traffic.player->Position(), forward = traffic.player->Forward();
    List<std::pair<float, int>> ahead;  // metres along his direction, waypoint
    for (int i = 0; i + 1 < road.waypoints.Count(); ++i) {
        const Vector3 way = road.waypoints[i] - position;
        if (Dot(way, forward) >= traffic.Settings().raceStartFillMinAheadMeters && way.Length() <= preset.maxDistanceFromPlayer)
            ahead.push_back({Dot(way, forward), i});
    }
    std::ranges::sort(ahead);

    float spacing = preset.DrawSpacing(road.slot, Random::Value());
    for (const auto& [along, waypoint] : ahead) {
        if (!HasRoom(lane)) break;
        if (points.GetNearestSameLaneGap(lane, road.waypoints[waypoint]) < spacing || !points.IsSpawnPointFree(lane, waypoint))
            continue;
        traffic.SpawnCar(lane, waypoint, traffic.GetLaneSpeedKmh(lane) / 3.6f, false);
        spacing = preset.DrawSpacing(road.slot, Random::Value());
    }
}

void TrafficSpawner::TrySpawn() {
    if (!CanSpawn()) return;
    laneSpawnFailedThisTick.assign(traffic.LaneCount(), false);
    const int most = traffic.ActivePreset().maxSpawnPerTick;
    int placed = 0;
    for (int attempt = 0; attempt < most * 10 && placed < most && CollectCandidateLanes(); ++attempt)
        if (TrySpawnBalancedLane()) ++placed;
}

// Into the emptiest of the candidate lanes that has a place.
bool TrafficSpawner::TrySpawnBalancedLane() {
    SortInPlace(candidateLanes, [&](int lane) { return traffic.Lanes().ActiveCount(lane); });
    for (const int lane : candidateLanes) {
        if (!PassesReducedDensityRoll(lane)) continue;
        if (const std::optional<int> waypoint = FindTickWaypoint(lane)) {
            traffic.SpawnCar(lane, *waypoint, rules.normalTrafficStartSpeed, false);
            return true;
        }
        laneSpawnFailedThisTick[lane] = true;
    }
    return false;
}

// A car is best put where it will meet the player: behind him in a lane that is faster than he.
std::optional<int> TrafficSpawner::FindTickWaypoint(int lane) {
    const TrafficDensityPreset& preset = traffic.ActivePreset();
    const SpawnPoints::Window ahead{preset.minDistanceFromPlayer, preset.maxDistanceFromPlayer, true};
    const SpawnPoints::Window behind{rules.minDistanceBehindPlayer, rules.maxDistanceBehindPlayer, false};
    const float playerKmh = traffic.GetPlayerSpeed() * 3.6f;
    const bool mayBeBehind = rules.enableBehindPlayerSpawn && traffic.Lanes().IsOnPlayerSide(lane);
    const bool behindFirst = mayBeBehind && playerKmh < traffic.GetLaneSpeedKmh(lane);

    if (const std::optional<int> waypoint = points.TryPickSpawnWaypoint(lane, behindFirst ? behind : ahead)) return waypoint;
    if (behindFirst) return points.TryPickSpawnWaypoint(lane, ahead);
    if (mayBeBehind && playerKmh < rules.behindSpawnMaxPlayerSpeedKmh) return points.TryPickSpawnWaypoint(lane, behind);
    return {};
}
