#include "engine/ui/edges.h"

void EdgesValue::Write(const void* value, Writing& to) const {
    const Edges& edges = As(value);
    to.out.BeginArray();
    for (float side : {edges.left, edges.top, edges.right, edges.bottom}) to.out.Number(side);
    to.out.EndArray();
}

void EdgesValue::Read(void* value, const Json& from, Reading&) const {
    Edges& edges = As(value);
    if (from.IsNumber()) {
        auto all = static_cast<float>(from.AsNumber());
        edges = {all, all, all, all};
        return;
    }
    const Json::Array& sides = from.Items();
    auto side = [&](size_t i) { return static_cast<float>(sides[i].AsNumber()); };
    if (sides.size() == 2) edges = {side(0), side(1), side(0), side(1)};
    else if (sides.size() == 4) edges = {side(0), side(1), side(2), side(3)};
    else throw JsonError("one, two or four numbers were expected", from.Line());
}
