#pragma once

#include "engine/tween/sequence.h"

class TweenHelper {
public:
    // The outermost sequence that the tween is part of; itself when it is in none.
    static Tween* GetRootTween(Tween* tween) {
        while (tween->Parent()) tween = tween->Parent();
        return tween;
    }
    // Where it begins on that one's timeline, in seconds.
    static float GetTweenSequencedPosition(const Tween* tween) {
        double start = 0;
        for (; tween->Parent(); tween = tween->Parent()) start += tween->StartInParent();
        return static_cast<float>(start);
    }
};
