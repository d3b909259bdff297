#pragma once

#include "engine/standard.h"

// Smooth noise over a plane, 0 to 1, with hills about one unit apart; the same place always has the same value,
// and places with whole coordinates 0.5.
float Noise(float x, float y);
