#include "scripted_driver/weaving.h"

#include "engine/math/numbers.h"

namespace {

constexpr float kMoves[] = {0.3f, 0.4f, 0.5f, 0.6f, 0.6f, 0.8f, 0.8f};  // s for which each is held
constexpr float kTick = 0.1f;                                           // s
constexpr float kOwnHalfLength = 2.4f, kOwnHalfWidth = 1;               // m
constexpr float kRoomAhead = 2, kRoomBeside = 0.7f;                     // m that it likes to have
constexpr float kRoomInTime = 0.3f;                                     // s of its closing speed, on top of that
constexpr float kBraking = 9, kSidePull = 6;                            // m/s², less than the cars can
constexpr float kMostDrift = 4;                                         // m/s of a lane change
// In metres of way.
constexpr float kTouchCosts = 700, kChangeCosts = 1, kNewMindCosts = 2, kSpeedIsWorth = 2.5f;

struct Way {
    float along = 0, lateral = 0, drift = 0, speed = 0;
    size_t lane = 0;  // at which it aims
    float costs = 0;
    bool brakes = true;  // in every move so far
    WeavingPlan first;

    float Worth() const { return along + speed * kSpeedIsWorth - costs; }
};

float Cubed(float x) { return x * x * x; }

// What another car means to it: 0 outside of the room that it likes to have, 1 at a gentle touch, far more in a crash.
// Who comes from behind looks out for himself.
float Danger(const Way& way, const OwnMotion& own, const OtherCar& other, float time) {
    const float ahead = other.ahead + other.speed * time - way.along;
    const float gap = std::abs(ahead) - other.halfLength - kOwnHalfLength;
    const float closing = std::max(ahead > 0 ? way.speed - other.speed : other.speed - way.speed, 0.f);
    const float room = kRoomAhead + closing * kRoomInTime;
    if (gap > room) return 0;
    if (other.ahead < -other.halfLength && std::abs(other.lateral - own.lateral) < other.halfWidth + kOwnHalfWidth) return 0;
    const float side = std::abs(other.lateral + other.drift * std::min(time, 1.f) - way.lateral) - other.halfWidth - kOwnHalfWidth;
    const float nearness = std::clamp(1 - std::max(gap / room, side / kRoomBeside), 0.f, 2.f);
    return Cubed(nearness) * (nearness > 1 ? 1 + Cubed(std::abs(way.speed - other.speed) / 10) : 1);
}

struct Search {
    const OwnMotion& own;
    std::span<const float> lanes;
    std::span<const OtherCar> others;

    Way Moved(Way way, Pedal pedal, float from, float seconds) const {
        const float pull = pedal == Pedal::Gas ? own.pull : pedal == Pedal::Brake ? -kBraking : -1;
        const float fear = kTouchCosts * Cubed(Clamp(own.speed / 25, 0.1f, 1));  // at a crawl it squeezes past
        for (float time = from + kTick; time < from + seconds + kTick / 2; time += kTick) {
            const float mostDrift = std::min(kMostDrift, way.speed * 0.25f);
            const float wantedDrift = Clamp((lanes[way.lane] - way.lateral) * 1.6f, -mostDrift, mostDrift);
            way.drift = MoveTowards(way.drift, wantedDrift, kSidePull * kTick);
            way.speed = std::max(way.speed + pull * kTick, 2.f);
            way.lateral += way.drift * kTick;
            way.along += way.speed * kTick;
            for (const OtherCar& other : others) way.costs += Danger(way, own, other, time) * fear / (1 + time);
        }
        return way;
    }

    // Of the ways that end alike, only the best goes on. Those that only brake are kept apart: they may be the only way out.
    std::vector<Way> Continued(const std::vector<Way>& ways, float from, float seconds) const {
        std::map<std::tuple<size_t, long, long, bool>, Way> best;
        for (const Way& before : ways)
            for (size_t lane = before.lane ? before.lane - 1 : 0; lane < std::min(before.lane + 2, lanes.size()); ++lane)
                for (const Pedal pedal : {Pedal::Gas, Pedal::Coast, Pedal::Brake}) {
                    Way way = before;
                    if (std::exchange(way.lane, lane) != lane) way.costs += kChangeCosts;
                    if (from == 0) way.first = {lanes[lane], pedal};
                    if (from == 0 && std::abs(lanes[lane] - own.aim) > 1) way.costs += kNewMindCosts;
                    way.brakes &= pedal == Pedal::Brake;
                    way = Moved(way, pedal, from, seconds);
                    const std::tuple ending(lane, std::lround(way.lateral / 1.75f), std::lround(way.speed / 4), way.brakes);
                    const auto [kept, isNew] = best.emplace(ending, way);
                    if (!isNew && way.Worth() > kept->second.Worth()) kept->second = way;
                }
        std::vector<Way> next;
        for (const auto& [ending, way] : best) next.push_back(way);
        return next;
    }
};

}  // namespace

WeavingPlan PlanWeaving(const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others) {
    const auto aimedAt = std::ranges::min_element(lanes, {}, [&](float lane) { return std::abs(lane - own.aim); });
    std::vector<Way> ways{{0, own.lateral, own.drift, own.speed, static_cast<size_t>(aimedAt - lanes.begin())}};
    const Search search{own, lanes, others};
    const float wholeTime = std::accumulate(std::begin(kMoves), std::end(kMoves), 0.f);
    if (search.Moved(ways[0], Pedal::Gas, 0, wholeTime).costs == 0) return {*aimedAt, Pedal::Gas};  // nothing beats a free lane
    float time = 0;
    for (const float seconds : kMoves) {
        ways = search.Continued(ways, time, seconds);
        time += seconds;
    }
    return std::ranges::max(ways, {}, &Way::Worth).first;
}
