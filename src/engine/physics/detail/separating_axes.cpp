/*
 * Finds when a moving box enters and leaves another box or a triangle, by comparing shadows on
 * separating axes. Each PassageOf brings the other thing and the way into the moving box's space
 * and gives an AxisTrial the axes and a function for the shadows. Run feeds the axes to Try, which
 * narrows one shared Passage: the latest enter and the earliest leave count. It stops at the first
 * axis that keeps them apart, and then only the failed Meets() has a meaning.
 */
#include "engine/physics/detail/separating_axes.h"

namespace {

// Works in the moving box's own space. `ShadowOn(axis)` tells where the other thing begins and ends along an axis.
template <class ShadowOn>
class AxisTrial {
public:
    AxisTrial(const btVector3& half, const btVector3& way, ShadowOn shadowOn) : half(half), way(way), shadowOn(shadowOn) {}

    // False when that axis keeps them apart all the way.
    bool Try(btVector3 axis) {
        if (axis.length2() < 1e-8f) return true;  // of two parallel edges
        axis.normalize();
        const float reach = axis.absolute().dot(half), speed = axis.dot(way);
        const auto [low, high] = shadowOn(axis);
        // With reach 1, a shadow from 3 to 5 and a speed of 4, the middle overlaps from 2 to 6:
        // enter is 0.5 and leave is 1.5.
        const float from = low - reach, to = high + reach;  // between these the box's middle overlaps
        if (const float depth = std::min(-from, to); depth < leastDepth) {
            leastDepth = depth;
            // The nearer end is the shallow side. Moving away from it goes deeper and counts as
            // positive, moving back out as negative.
            closingInside = -from < to ? speed : -speed;
        }
        if (std::abs(speed) < 1e-6f) {
            // Without motion along this axis a gap stays a gap, and an infinite enter makes
            // Meets() fail.
            if (from > 0 || to < 0) passage.enter = INFINITY;
        } else {
            const float enter = (speed > 0 ? from : to) / speed, leave = (speed > 0 ? to : from) / speed;
            // The axis that is entered last is the side really met, so closing is taken from it.
            if (enter > passage.enter) passage.enter = enter, passage.closing = std::abs(speed);
            passage.leave = std::min(passage.leave, leave);
        }
        return passage.Meets();
    }

    Passage Run(std::span<const btVector3> faces, std::span<const btVector3> edges) {
        const btMatrix3x3& own = btMatrix3x3::getIdentity();
        for (int i = 0; i < 3; ++i)
            if (!Try(own[i])) return passage;
        for (const btVector3& face : faces)
            if (!Try(face)) return passage;
        for (int i = 0; i < 3; ++i)
            for (const btVector3& edge : edges)
                if (!Try(own[i].cross(edge))) return passage;
        // They overlap from the start, so the entering side lies in the past. The axis of least
        // depth tells instead whether the way leads further in.
        if (passage.enter <= 0) passage.closing = closingInside;
        return passage;
    }

private:
    btVector3 half, way;
    ShadowOn shadowOn;
    Passage passage;
    float leastDepth = INFINITY, closingInside = 0;
};

}  // namespace

TurnedBox TurnedBox::Around(const btCollisionShape& shape, const btTransform& place) {
    if (shape.getShapeType() == BOX_SHAPE_PROXYTYPE) return {place, static_cast<const btBoxShape&>(shape).getHalfExtentsWithMargin()};
    btVector3 low, high;
    shape.getAabb(btTransform::getIdentity(), low, high);
    // The bounds need not lie around the shape's origin, so the box is moved to their middle.
    return {btTransform(place.getBasis(), place * ((low + high) / 2)), (high - low) / 2};
}

bool TurnedBox::Holds(const btVector3& point) const {
    constexpr float kInside = 0.01f;  // m
    const btVector3 within = place.invXform(point).absolute();
    // A box with a half size of 1 cm or less holds no point.
    return within.x() < half.x() - kInside && within.y() < half.y() - kInside && within.z() < half.z() - kInside;
}

Passage PassageOf(const TurnedBox& box, const btVector3& way, const TurnedBox& other) {
    const btTransform within = box.place.inverseTimes(other.place);
    const btMatrix3x3& turn = within.getBasis();
    const btVector3 axes[] = {turn.getColumn(0), turn.getColumn(1), turn.getColumn(2)};
    auto shadow = [&](const btVector3& axis) {
        const float middle = axis.dot(within.getOrigin()), reach = (axis * turn).absolute().dot(other.half);
        return std::pair(middle - reach, middle + reach);
    };
    // A box's edges run along its face normals, so the same three axes serve as both.
    return AxisTrial(box.half, way * box.place.getBasis(), shadow).Run(axes, axes);
}

Passage PassageOf(const TurnedBox& box, const btVector3& way, const btVector3 (&triangle)[3]) {
    const btVector3 a = box.place.invXform(triangle[0]), b = box.place.invXform(triangle[1]), c = box.place.invXform(triangle[2]);
    const btVector3 edges[] = {b - a, c - b, a - c}, face[] = {edges[0].cross(edges[1])};
    // Given a list, std::minmax returns values, not references to these temporaries.
    auto shadow = [&](const btVector3& axis) { return std::minmax({axis.dot(a), axis.dot(b), axis.dot(c)}); };
    return AxisTrial(box.half, way * box.place.getBasis(), shadow).Run(face, edges);
}
