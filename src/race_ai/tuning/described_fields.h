// For records of many plain numbers, which content names as the code does:
//
//     DESCRIBE(RivalTuning) { FIELDS(RivalTuning, roadGrip, steerGain); }
#pragma once

#include "engine/members/describe.h"

#define FIELDS(Class, ...) DESCRIBE_EXPAND(FIELDS_OF(Class, __VA_ARGS__))
#define FIELDS_OF(Class, first, ...) Field(#first, &Class::first) __VA_OPT__(; FIELDS_AGAIN DESCRIBE_PARENS(Class, __VA_ARGS__))
#define FIELDS_AGAIN() FIELDS_OF
