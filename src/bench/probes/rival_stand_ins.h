// Copies of the player's car that stand round it: what rivals cost the picture.
#pragma once

#include "engine/core.h"

class RivalStandIns {
public:
    static constexpr int MaxCopies = 4;
    static constexpr Vector3 Offsets[MaxCopies] = {
        {-3.6f, 0, 7}, {3.6f, 0, 7}, {-3.6f, 0, 15}, {3.6f, 0, 15}};  // m, from the car

    static std::string Spawn(int count);  // answers the line for the log
    static void Despawn();

private:
    [[clang::no_destroy]] static inline List<Ref<SceneObject>> owned;
};
