#include "roads/scenery/planter.h"

#include "engine/math/noise.h"
#include "models/prop_mesh.h"
#include "models/seeded_chance.h"
#include "models/template_parts.h"

namespace {

void Append(Facets& facets, const PropMesh& prop, const Planter::Pose& pose, Color tint = Color::White()) {
    facets.Append(prop.Shape(), Matrix::Place(pose.position, pose.rotation, pose.scale), tint);
}

}  // namespace

Planter::Planter(const Road& road, const Land& land) : road(road), land(land) {
    for (int section = 0; section < road.sections.Count(); ++section)
        for (const Sight& sight : road.sections[section].sights)
            for (int copy = 0; copy < sight.copies && sight.clearing > 0; ++copy)
                clearings.push_back({PoseOf(sight, section, copy).position.Flat(), sight.clearing});
}

Planter::Pose Planter::PoseAt(const Standing& standing, float distance, RoadSide side, float out, Land::Spot* ground) const {
    const RoadCourse::Place place = road.Course().At(distance).Turned(side == RoadSide::Left);
    const bool builtOnRoad = standing.on == Footing::Road || standing.on == Footing::Across;
    Pose pose{place.Beside(road.HalfWidth() + out), Quaternion::LookRotation(builtOnRoad ? place.forward : place.forward.Flat()) *
                                                        Quaternion::Euler(0, standing.turn, 0)};
    if (standing.on == Footing::Across) {
        pose.position = place.position;
        pose.scale.x = road.Widening();
    } else if (standing.on == Footing::Water) {
        pose.position.y = 0;
        if (ground) *ground = land.At(distance, side, out);
    } else if (standing.on == Footing::Ground) {
        const Land::Spot spot = land.At(distance, side, out);
        pose.position = spot.position;
        if (ground) *ground = spot;
    }
    pose.position.y += standing.up;
    return pose;
}

Planter::Pose Planter::PoseOf(const Sight& sight, int section, int copy) const {
    const Vector2 step = sight.step * static_cast<float>(copy);
    const float distance = Lerp(road.Course().LegStart(section), road.Course().LegEnd(section), sight.at) + step.y;
    Pose pose = PoseAt(sight, distance, sight.side, sight.out + step.x);
    pose.scale *= sight.scale;
    return pose;
}

void Planter::AddProps(Facets& facets, Prominence seen, float from, float to) const {
    const float middle = (from + to) / 2;
    for (const RoadSide side : kRoadSides)
        for (const List<Planting>* plantings : {&road.StructureAt(middle).rows, &road.VergeAt(middle, side).plants})
            for (const Planting& planting : *plantings) {
                const bool isThere = planting.on == Footing::Across && side == RoadSide::Left;
                if (planting.seen == seen && !isThere) AddPlanting(facets, planting, side, from, to);
            }
    if (seen != Prominence::Landmark) return;
    AddSights(facets, from, to);
    AddPortals(facets, from, to);
}

void Planter::AddSights(Facets& facets, float from, float to) const {
    const int section = road.Course().LegAt(from);
    for (const Sight& sight : road.sections[section].sights) {
        const float distance = Lerp(road.Course().LegStart(section), road.Course().LegEnd(section) - 1, sight.at);
        if (sight.prop.empty() || distance < from || distance >= to) continue;
        for (int copy = 0; copy < sight.copies; ++copy)
            Append(facets, *NamedAsset<PropMesh>(sight.prop), PoseOf(sight, section, copy));
    }
}

// Each looks into its tunnel.
void Planter::AddPortals(Facets& facets, float from, float to) const {
    const RoadStructure& structure = road.StructureAt(from);
    if (structure.portal.empty()) return;
    const Ref<PropMesh> portal = NamedAsset<PropMesh>(structure.portal);
    if (&road.StructureAt(from - 1) != &structure) Append(facets, *portal, PoseAt({Footing::Across}, from, RoadSide::Right, 0));
    if (&road.StructureAt(to + 1) != &structure) Append(facets, *portal, PoseAt({Footing::Across}, to, RoadSide::Left, 0));
}

// Just outside a tunnel, where its face is.
bool Planter::StandsInPortal(float distance) const {
    constexpr float kDepth = 3;  // m
    const auto isTunnel = [&](float at) { return !road.StructureAt(at).portal.empty(); };
    return !isTunnel(distance) && (isTunnel(distance - kDepth) || isTunnel(distance + kDepth));
}

void Planter::AddPlanting(Facets& facets, const Planting& planting, RoadSide side, float from, float to) const {
    if (planting.props.empty() || planting.every < 0.1f) throw ContentError(road.name + ": a planting needs props and a spacing");
    List<Ref<PropMesh>> props;
    for (const std::string& name : planting.props) props.push_back(NamedAsset<PropMesh>(name));
    SeededChance chance(RoundToInt(from + planting.every * 131 + planting.out.y * 17) * 2 + static_cast<int>(side));

    const float first = std::ceil((from - planting.phase) / planting.every) * planting.every + planting.phase;
    for (float at = first; at < to; at += planting.every) {
        const float distance = planting.loose ? std::min(at + chance.Between(0, planting.every), to) : at;
        if (planting.on == Footing::Across && StandsInPortal(distance)) continue;
        const float far = chance.Between(0, 1);  // loose things stand closer together near the road, where they are seen
        const float out = Lerp(planting.out.x, planting.out.y, planting.loose ? far * std::sqrt(far) : far);
        Land::Spot ground;
        Pose pose = PoseAt(planting, distance, side, out, &ground);
        if (!MayGrow(planting, pose.position, ground)) continue;

        pose.scale *= chance.Between(planting.scale.x, planting.scale.y);
        pose.scale.y *= chance.Between(planting.tall.x, planting.tall.y);
        Color tint = planting.tints.empty() ? Color::White() : chance.OneOf(planting.tints);
        if (planting.loose) {
            pose.rotation = Quaternion::Euler(0, chance.Between(0, 360), 0);
            tint = (tint * chance.Between(0.84f, 1.08f)).WithAlpha(1);
        }
        Append(facets, *chance.OneOf(props), pose, tint);
        if (!planting.wires.empty()) AddWires(facets, planting, side, at, pose);
    }
}

void Planter::AddWires(Facets& facets, const Planting& planting, RoadSide side, float at, const Pose& pole) const {
    constexpr float kSag = 0.9f, kThickness = 0.06f;  // m
    const float next = at + planting.every;
    const bool goesOn = std::ranges::any_of(road.VergeAt(next, side).plants, [&](const Planting& other) {
        return other.props == planting.props && other.phase == planting.phase && other.out == planting.out;
    });
    Land::Spot ground;
    const Pose there = PoseAt(planting, next, side, planting.out.x, &ground);
    if (!goesOn || !MayGrow(planting, there.position, ground)) return;
    for (const Vector3 wire : planting.wires) {
        const Vector3 from = pole.position + pole.rotation * wire, to = there.position + there.rotation * wire;
        const Vector3 middle = Lerp(from, to, 0.5f) - Vector3::Up() * kSag;
        for (const Vector3 end : {from, to})
            facets.Append(ShapeOf({{.shape = PropShape::Column,
                                    .at = end,
                                    .to = middle,
                                    .size = {kThickness, 1, kThickness},
                                    .sides = 3,
                                    .color = {0.16f, 0.14f, 0.13f, 1}}}),
                          {});
    }
}

bool Planter::MayGrow(const Planting& planting, Vector3 position, const Land::Spot& ground) const {
    constexpr float kShore = 0.8f, kShallows = -1, kSteepestSoil = 1.1f, kGlade = 0.4f;
    if (planting.on == Footing::Road) return true;
    if (ground.nearRoad) return false;
    // From the outside of a loop, the sea is not endless: beyond it lies the road's other side.
    if (planting.on == Footing::Water && ground.position.y > kShallows) return false;
    if (planting.on == Footing::Ground && !road.water.empty() && position.y - planting.up < kShore) return false;
    if (planting.loose && (ground.steepness > kSteepestSoil || Noise(position.x / 55 + planting.every, position.z / 55) < kGlade))
        return false;
    return std::ranges::none_of(clearings,
                                [&](const Clearing& clear) { return Distance(position.Flat(), clear.middle) < clear.radius; });
}
