#pragma once

#include "engine/members/values.h"

// Distances from the four sides of a rectangle. In content: one number for all, [horizontal, vertical],
// or [left, top, right, bottom].
struct Edges {
    float left = 0, top = 0, right = 0, bottom = 0;

    constexpr float Across() const { return left + right; }
    constexpr float Down() const { return top + bottom; }
    constexpr bool operator==(const Edges&) const = default;
};

class EdgesValue : public ValueTypeBase<Edges> {
public:
    void Write(const void* value, Writing& to) const override;
    void Read(void* value, const Json& from, Reading& by) const override;
};
template <>
struct ValueTypeOf<Edges> { using Type = EdgesValue; };
