// Colours along a way from 0 to 1. In content: [[0, "#FF8000"], [1, "#FF800000"]]. The ends go on outside.
#pragma once

#include "engine/core/list.h"
#include "engine/math/shapes.h"
#include "engine/members/value_type.h"

struct GradientStop {
    float at = 0;
    Color color;
    bool operator==(const GradientStop&) const = default;
};

struct Gradient {
    List<GradientStop> stops;  // by their place

    Color At(float place) const;  // white without stops
    bool operator==(const Gradient&) const = default;
};

class GradientValue : public ValueTypeBase<Gradient> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<Gradient> { using Type = GradientValue; };
