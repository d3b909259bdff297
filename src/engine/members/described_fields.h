// For records of many plain numbers, which content names as the code does:
//
//     DESCRIBE(RivalTuning) { FIELDS(roadGrip, steerGain); }
#pragma once

#include "engine/members/describe.h"

#define FIELDS(...) DESCRIBE_EXPAND(FIELDS_OF(__VA_ARGS__))
#define FIELDS_OF(first, ...) FIELD(first) __VA_OPT__(; FIELDS_AGAIN DESCRIBE_PARENS(__VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_OF
