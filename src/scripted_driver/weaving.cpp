#include "scripted_driver/weaving.h"

#include "engine/math/numbers.h"

namespace {

constexpr float kHorizon = 3.6f, kTick = 0.12f;       // s
constexpr float kOwnHalfLength = 3.6f, kOwnHalfWidth = 1.25f;  // m, with room to spare
constexpr float kBraking = 7, kPull = 1.5f;           // m/s²
constexpr float kSidePull = 6, kMostDrift = 4.5f;     // m/s² and m/s of a lane change
constexpr float kSecondChangeAt[] = {1.2f, 2.2f};     // s
constexpr float kSlowerBy[] = {4, 8, 13, 19, 26};     // m/s

struct Attempt {
    float first, second;  // laterals
    float secondAt;       // s
    float speed;          // m/s
};

// s until it would touch another car.
float FreeFor(const OwnMotion& own, const Attempt& attempt, std::span<const OtherCar> others) {
    float along = 0, lateral = own.lateral, drift = own.drift, speed = own.speed;
    for (float time = kTick; time < kHorizon; time += kTick) {
        const float way = (time < attempt.secondAt ? attempt.first : attempt.second) - lateral;
        const float mostDrift = std::min(kMostDrift, speed * 0.25f);
        drift = MoveTowards(drift, Clamp(way * 1.8f, -mostDrift, mostDrift), kSidePull * kTick);
        speed = MoveTowards(speed, attempt.speed, (attempt.speed < speed ? kBraking : kPull) * kTick);
        lateral += drift * kTick;
        along += speed * kTick;
        for (const OtherCar& other : others) {
            const float ahead = other.ahead + other.speed * time - along;
            const float beside = std::abs(other.lateral + other.drift * std::min(time, 1.f) - lateral);
            if (std::abs(ahead) > other.halfLength + kOwnHalfLength || beside > other.halfWidth + kOwnHalfWidth) continue;
            // Who is already that near counts only when the way leads nearer; who comes from behind looks out for himself.
            const bool inItsWay = std::abs(other.lateral - own.lateral) < other.halfWidth + kOwnHalfWidth;
            const bool alongside = std::abs(other.ahead) < other.halfLength + kOwnHalfLength - 1.3f;
            if (inItsWay && (other.ahead < 0 || alongside) && beside >= std::abs(other.lateral - own.lateral) - 0.05f) continue;
            if (inItsWay && other.ahead < 0 && !alongside) continue;
            return time;
        }
    }
    return kHorizon;
}

// m of open road in a lane, as it will be after the horizon.
float RoomIn(float lane, const OwnMotion& own, std::span<const OtherCar> others) {
    float room = 150;
    for (const OtherCar& other : others)
        if (const float ahead = other.ahead + (other.speed - own.speed) * kHorizon; ahead > 0 && other.ahead > 0 && std::abs(other.lateral - lane) < 2)
            room = std::min(room, ahead);
    return room;
}

struct Choice {
    float lateral = 0, free = 0, worth = -INFINITY;
};

Choice BestAt(float speed, const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others) {
    Choice best;
    for (const float first : lanes)
        for (const float second : lanes)
            for (const float secondAt : kSecondChangeAt) {
                const float free = FreeFor(own, {first, second, secondAt, speed}, others);
                const float worth = free * 100 + RoomIn(second, own, others) * 0.04f - std::abs(first - own.aim) * 0.5f -
                                    std::abs(second - first) * 0.9f;
                if (worth > best.worth) best = {first, free, worth};
            }
    return best;
}

}  // namespace

WeavingPlan PlanWeaving(const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others) {
    Choice choice = BestAt(INFINITY, own, lanes, others);
    WeavingPlan plan{choice.lateral};
    for (const float less : kSlowerBy) {
        if (choice.free >= kHorizon) break;
        const float speed = std::max(own.speed - less, 3.f);
        if (const Choice slower = BestAt(speed, own, lanes, others); slower.free >= choice.free) {
            choice = slower;
            plan = {slower.lateral, speed};
        }
    }
    return plan;
}
