// Traffic on a flat, endless ground, with straight lanes along z and a plain box for the player.
#pragma once

#include "engine/assets/content.h"
#include "engine/math/random.h"
#include "engine/physics/physics.h"
#include "foundation/events/race_flow.h"
#include "foundation/lanes/lane_waypoints.h"
#include "support/engine_test.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/merged_lane_info.h"
#include "traffic/spawning/traffic_controller.h"

class TrafficTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Random::Seed(7);
        const Ref<SceneObject> ground = SceneObject::Make("Ground");
        ground->layer = LayerNamed("Road");
        ground->Add<GroundCollider>();
        laneRoot = SceneObject::Make("LaneRoot");
        laneRoot->tag = "LaneRoot";
    }

    static List<Vector3> Line(Vector3 from, Vector3 to) {
        List<Vector3> points;
        const float steps = std::round(Distance(from, to) / 8);
        for (float i = 0; i <= steps; ++i) points.push_back(Lerp(from, to, i / steps));
        return points;
    }

    Ref<MergedLaneInfo> AddLane(List<Vector3> points, TrafficLaneSlot slot = TrafficLaneSlot::Middle,
                                TrafficDirection direction = TrafficDirection::Forward) {
        const Ref<SceneObject> lane = SceneObject::Make(EnumName(direction) + EnumName(slot), laneRoot->transform);
        lane->Add<LaneWaypoints>()->SetLocalPoints(std::move(points));
        const Ref<MergedLaneInfo> info = lane->Add<MergedLaneInfo>();
        info->slot = slot;
        info->direction = direction;
        return info;
    }

    // Lanes 0 to 2 at x = 0, 3.5 and 7, from z = -400; lane 3 comes the other way at x = -5.
    void AddHighway() {
        const TrafficLaneSlot slots[] = {TrafficLaneSlot::Left, TrafficLaneSlot::Middle, TrafficLaneSlot::RightMost};
        for (int i = 0; i < 3; ++i)
            AddLane(Line({3.5f * static_cast<float>(i), 0, -400}, {3.5f * static_cast<float>(i), 0, 6000}), slots[i]);
        AddLane(Line({-5, 0, 6000}, {-5, 0, -400}), TrafficLaneSlot::Left, TrafficDirection::Reverse);
    }

    // It floats a little, so that it keeps its speed.
    void AddPlayer(Vector3 position, float speed = 0) {
        const Ref<SceneObject> car = SceneObject::Make("Player", nullptr, false);
        car->tag = "Player";
        car->layer = LayerNamed("Torvex_Vehicle");
        car->transform->SetPosition(position);
        car->Add<BoxCollider>()->SetSize({1.8f, 1, 4.4f});
        car->Get<BoxCollider>()->SetCenter({0, 0.7f, 0});
        player = car->Add<RigidBody>();
        player->SetMass(1400);
        player->SetUsesGravity(false);
        player->SetFrozen(false, true, false, true, true, true);
        car->SetActive(true);
        player->SetVelocity({0, 0, speed});
    }

    void StartTraffic(
        TrafficDensity density, const std::function<void(TrafficController&)>& change = [](auto&) {}) {
        const Ref<SceneObject> object = CloneInactive(Assets::Load<SceneObject>("Traffic"));
        traffic = object->Get<TrafficController>();
        traffic->player = player ? player->transform : nullptr;
        traffic->spawning.initialSpawnCount = 0;
        change(*traffic);
        TrafficController::NextRaceDensityOverride = density;
        object->SetActive(true);
    }

    // Only the cars that a test puts down itself, all of one kind and at their lane's speed.
    void StartEmptyRoad(const std::string& vehicle = "TrafficSaloon") {
        StartTraffic(TrafficDensity::Low, [&](TrafficController& controller) {
            controller.fleet.vehicleGroups = {{"Cars", 1, {{Assets::Load<SceneObject>(vehicle)}}}};
            controller.spawning.minSpeedMultiplier = controller.spawning.maxSpeedMultiplier = 1;
        });
        Quenbrel::InGameSystem::Events::EventManager::RaceEnd();
        RunFrames(2);
    }

    Ref<TrafficCar> Spawn(int lane, int waypoint, float speed = 100) {
        traffic->SpawnCar(lane, waypoint, speed, false);
        return traffic->ActiveTrafficCars().back();
    }
    static int WaypointAt(float z) { return RoundToInt((z + 400) / 8); }
    static Vector3 PlaceOf(const Ref<TrafficCar>& car) { return car->transform->Position(); }

    Ref<SceneObject> laneRoot;
    Ref<RigidBody> player;
    Ref<TrafficController> traffic;
};
