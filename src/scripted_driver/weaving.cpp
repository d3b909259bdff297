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
constexpr float kLean = 0.7f;                                           // m off a lane's middle, towards the next lane
constexpr float kReachToSpare = 0.15f;                                  // m
// In metres of way.
constexpr float kTouchCosts = 700, kChangeCosts = 1, kNewMindCosts = 2, kPuttingOffCosts = 3;
constexpr float kSpeedIsWorth = 2.5f, kClosePassIsWorth = 40;

struct Way {
    float along = 0, lateral = 0, drift = 0, speed = 0;
    size_t line = 0;  // at which it aims
    float costs = 0;
    bool brakes = true;      // in every move so far
    bool hasLifted = false;  // in any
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
    const float side =
        std::abs(other.lateral + other.drift * std::min(time, 1.f) - way.lateral) - other.halfWidth - kOwnHalfWidth;
    const float nearness = std::clamp(1 - std::max(gap / room, side / kRoomBeside), 0.f, 2.f);
    return Cubed(nearness) * (nearness > 1 ? 1 + Cubed(std::abs(way.speed - other.speed) / 10) : 1);
}

// Whether in the tick that ends at `time` it leaves the other's nose behind, near enough and fast enough.
bool PassesClosely(const Way& way, const OtherCar& other, float time, const ClosePass& sought) {
    const float noseAhead = other.ahead + other.halfLength + other.speed * time - way.along;
    const bool passes = noseAhead < 0 && noseAhead + (way.speed - other.speed) * kTick >= 0;
    const float side = std::abs(other.lateral - way.lateral) - other.halfWidth;
    return passes && way.speed >= sought.leastSpeed && side > kOwnHalfWidth && side < sought.reach - kReachToSpare;
}

// Each lane's middle, and beside it the lines from which the cars of the next lanes are within reach.
std::vector<float> LeaningLines(std::span<const float> lanes) {
    std::vector<float> lines;
    for (const float lane : lanes) {
        if (lane != lanes.front()) lines.push_back(lane - kLean);
        lines.push_back(lane);
        if (lane != lanes.back()) lines.push_back(lane + kLean);
    }
    return lines;
}

struct Search {
    const OwnMotion& own;
    std::span<const float> lines;  // the laterals at which it may aim
    size_t linesInLane;
    std::span<const OtherCar> others;
    std::optional<ClosePass> sought;

    Way Moved(Way way, Pedal pedal, float from, float seconds) const {
        const float pull = pedal == Pedal::Gas ? own.pull : pedal == Pedal::Brake ? -kBraking : -1;
        const float fear = kTouchCosts * Cubed(Clamp(own.speed / 25, 0.1f, 1));  // at a crawl it squeezes past
        for (float time = from + kTick; time < from + seconds + kTick / 2; time += kTick) {
            const float mostDrift = std::min(kMostDrift, way.speed * 0.25f);
            const float wantedDrift = Clamp((lines[way.line] - way.lateral) * 1.6f, -mostDrift, mostDrift);
            way.drift = MoveTowards(way.drift, wantedDrift, kSidePull * kTick);
            way.speed = std::max(way.speed + pull * kTick, 2.f);
            way.lateral += way.drift * kTick;
            way.along += way.speed * kTick;
            for (const OtherCar& other : others) {
                way.costs += Danger(way, own, other, time) * fear / (1 + time);
                // A pass that it has to wait for is worth nothing, or it would wait for ever.
                if (sought && !way.hasLifted && PassesClosely(way, other, time, *sought))
                    way.costs -= kClosePassIsWorth / (1 + time);
            }
        }
        return way;
    }

    // With so many lines it would always find a way that pulls out a moment later, and stay behind a slow car.
    float ChangeCosts(float time) const { return kChangeCosts + (sought && time > 0 ? kPuttingOffCosts : 0); }

    // Of the ways that end alike, only the best goes on. Those that only brake are kept apart: they may be the only way out.
    std::vector<Way> Continued(const std::vector<Way>& ways, float from, float seconds) const {
        std::map<std::tuple<size_t, long, long, bool>, Way> best;
        for (const Way& before : ways) {
            const size_t leftmost = before.line - std::min(before.line, linesInLane);
            const size_t rightmost = std::min(before.line + linesInLane, lines.size() - 1);
            for (size_t line = leftmost; line <= rightmost; ++line)
                for (const Pedal pedal : {Pedal::Gas, Pedal::Coast, Pedal::Brake}) {
                    Way way = before;
                    if (std::exchange(way.line, line) != line) way.costs += ChangeCosts(from);
                    if (from == 0) way.first = {lines[line], pedal};
                    if (from == 0 && std::abs(lines[line] - own.aim) > 1) way.costs += kNewMindCosts;
                    way.brakes &= pedal == Pedal::Brake;
                    way.hasLifted |= pedal != Pedal::Gas;
                    way = Moved(way, pedal, from, seconds);
                    const std::tuple ending(line, std::lround(way.lateral / 1.75f), std::lround(way.speed / 4), way.brakes);
                    const auto [kept, isNew] = best.emplace(ending, way);
                    if (!isNew && way.Worth() > kept->second.Worth()) kept->second = way;
                }
        }
        std::vector<Way> next;
        for (const auto& [ending, way] : best) next.push_back(way);
        return next;
    }
};

}  // namespace

WeavingPlan PlanWeaving(const OwnMotion& own, std::span<const float> lanes, std::span<const OtherCar> others,
                        std::optional<ClosePass> sought) {
    const std::vector<float> lines = sought ? LeaningLines(lanes) : std::vector(lanes.begin(), lanes.end());
    const Search search{own, lines, sought ? 3u : 1u, others, sought};
    const auto aimedAt = std::ranges::min_element(lines, {}, [&](float line) { return std::abs(line - own.aim); });
    std::vector<Way> ways{{0, own.lateral, own.drift, own.speed, static_cast<size_t>(aimedAt - lines.begin())}};
    float time = 0;
    for (const float seconds : kMoves) {
        ways = search.Continued(ways, time, seconds);
        time += seconds;
    }
    return std::ranges::max(ways, {}, &Way::Worth).first;
}
