// The one generator of chance. Only the main thread uses it: with the same seed a run repeats itself.
#pragma once

#include "engine/math/vector.h"

class Random {
public:
    static void Seed(int seed);

    // For a passage with its own seed: keep the state, seed, draw, put the state back.
    using State = std::array<uint32_t, 4>;
    static State GetState();
    static void SetState(const State& state);

    static float Value();                          // 0 to 1, both included
    static int Range(int low, int high);           // high is left out, unless both are equal
    static float Range(float low, float high);     // both included
    template <class A, class B>
        requires(std::floating_point<A> != std::floating_point<B>)
    static float Range(A low, B high) {
        return Range(static_cast<float>(low), static_cast<float>(high));
    }
    static bool Chance(float probability) { return Value() < probability || probability >= 1; }

    static Vector2 InCircle();                     // within radius 1
    static Vector3 InSphere();
    static Vector3 OnSphere();

private:
    static uint32_t Next();
};
