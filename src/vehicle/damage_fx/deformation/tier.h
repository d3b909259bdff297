#pragma once

// How well a car's body is simulated, from the best to the cheapest.
enum class Torvex_DeformationTier {
    Full,
    Softened,  // normals are worked out only when an island falls asleep
    Legacy,    // nothing is solved: Torvex_Damage makes the dents itself
    Dormant,   // the same, and the islands have given their memory back
};
