#pragma once

#include "engine/math/random.h"
#include "engine/text/date_time.h"

// Seeds for choices that must come out the same again.
class RandomHelper {
public:
    static void SetRandomSeedToDaily(const DateTime& date) { Random::Seed(date.Year() * 360 + date.Month() * 30 + date.Day()); }
    static void SetRandomSeedForDriverName(int raceSOInstanceId) { Random::Seed(raceSOInstanceId); }
    static void SetRandomSeed(int seed) { Random::Seed(seed); }
    static void RevertRandom() { Random::Seed(static_cast<int>(DateTime::UtcNow().Ticks())); }  // nobody can tell what comes
    static Random::State GetRandomState() { return Random::GetState(); }
    static void SetRandomState(const Random::State& state) { Random::SetState(state); }
};

// Puts the generator of chance back as it was, when a passage with a seed of its own is left.
class BorrowedRandom {
public:
    BorrowedRandom() = default;
    BorrowedRandom(const BorrowedRandom&) = delete;
    ~BorrowedRandom() { Random::SetState(state); }

private:
    Random::State state = Random::GetState();
};
