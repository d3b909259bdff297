#pragma once

#include "engine/standard.h"

// How the speed changes on the way. In: it begins slowly; Out: it ends slowly; InOut: both.
enum class Ease {
    Linear,
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce,
};

// The part of the way after the part `t` of the time; both run from 0 to 1, and some eases leave that range in between.
// `overshoot`: how far the Back eases swing out; 1.7 is a tenth of the way.
float Evaluate(Ease ease, float t, float overshoot = 1.70158f);
