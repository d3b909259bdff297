// Content with gaps, which are filled from named values:
//
//     "position": "$seat"                          the value itself
//     "mesh": "@${car} Body"                       a text, within a text
//     [{ "each": "$pipes", "position": "$at" }]    one element for each of a list, whose members are further values
//     [{ "each": "$wheels", "is": "#rim ${wheel}" }]   the same where the elements are no objects
#pragma once

#include "engine/json/json.h"

// Throws JsonError where it names a value that there is not.
Json FillBlueprint(const Json& blueprint, const Json& values);
