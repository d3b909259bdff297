#include "engine/math/random.h"

#include <random>

#include "engine/time/clock.h"

namespace {

Random::State Spread(uint64_t seed) {
    Random::State state;
    for (uint32_t& part : state) {
        // Neighbouring seeds give unlike states, and none is all zero.
        seed += 0x9E3779B97F4A7C15;
        uint64_t mixed = (seed ^ (seed >> 30)) * 0xBF58476D1CE4E5B9;
        mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
        part = static_cast<uint32_t>(mixed >> 32) | 1;
    }
    return state;
}

Random::State& Current() {
    static Random::State state = Spread(Clocks::DrivenByHand() ? 1 : std::random_device()());
    return state;
}

}  // namespace

void Random::Seed(int seed) { Current() = Spread(static_cast<uint32_t>(seed)); }
Random::State Random::GetState() { return Current(); }
void Random::SetState(const State& state) { Current() = state; }

uint32_t Random::Next() {
    State& s = Current();
    uint32_t result = std::rotl(s[1] * 5, 7) * 9, shifted = s[1] << 9;
    s[2] ^= s[0];
    s[3] ^= s[1];
    s[1] ^= s[2];
    s[0] ^= s[3];
    s[2] ^= shifted;
    s[3] = std::rotl(s[3], 11);
    return result;
}

float Random::Value() { return static_cast<float>(Next() >> 8) / 16'777'215.f; }

int Random::Range(int low, int high) {
    if (low == high) return low;
    int64_t span = static_cast<int64_t>(high) - low;  // a range that runs backwards leaves out its end too
    uint64_t drawn = (static_cast<uint64_t>(std::abs(span)) * Next()) >> 32;
    return static_cast<int>(span > 0 ? low + static_cast<int64_t>(drawn) : low - static_cast<int64_t>(drawn));
}

float Random::Range(float low, float high) {
    float part = Value();
    return low * (1 - part) + high * part;
}

Vector2 Random::InCircle() {
    float angle = Value() * 2 * kPi, distance = std::sqrt(Value());
    return Vector2{std::cos(angle), std::sin(angle)} * distance;
}

Vector3 Random::OnSphere() {
    float z = Range(-1.f, 1.f), angle = Value() * 2 * kPi, flat = std::sqrt(std::max(0.f, 1 - z * z));
    return {flat * std::cos(angle), flat * std::sin(angle), z};
}

Vector3 Random::InSphere() {
    Vector3 direction = OnSphere();
    return direction * std::cbrt(Value());
}
