/*
 * Enabled roofs list themselves, and static questions about a place search that list. NearestTo
 * picks a roof, and CoverAt turns the depth behind its ends into a cover from 0 to 1.
 */
#include "engine/render/roof.h"

DESCRIBE(Roof) {
    FIELD(entrance);
    FIELD(exit);
    FIELD(halfWidth);
    FIELD(light);
}

namespace {
[[clang::no_destroy]] std::vector<const Roof*> enabledRoofs;
}

void Roof::OnEnable() { enabledRoofs.push_back(this); }
void Roof::OnDisable() { std::erase(enabledRoofs, this); }

const Roof* Roof::NearestTo(Vector3 place) {
    // Measured to the edge of the roof's reach and negative inside it, so a long tunnel is not
    // beaten by a short one whose middle is nearer.
    const auto away = [&](const Roof* roof) { return Distance(place, roof->Middle()) - roof->Reach(); };
    return enabledRoofs.empty() ? nullptr : std::ranges::min(enabledRoofs, {}, away);
}

float Roof::CoverAt(Vector3 place) {
    const Roof* roof = NearestTo(place);
    if (!roof || Distance(place, roof->Middle()) > roof->Reach()) return 0;
    const auto [first, second] = roof->Ends();
    // Both planes face inwards, so the smaller distance is the depth from the nearer end: 4 m
    // gives 4 / 16 = 0.25. Before an end it is negative and becomes 0.
    return Clamp01(std::min(first.DistanceTo(place), second.DistanceTo(place)) / kTwilight);
}

std::array<Plane, 2> Roof::Ends() const {
    const auto across = [](const Transform& end) { return Plane{end.Forward(), -Dot(end.Forward(), end.Position())}; };
    return {across(*entrance), across(*exit)};
}
