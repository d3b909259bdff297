/*
 * Places numbered markers at equal distances along a closed lane. Waypoints are gathered from the
 * children and sorted, the line through them is closed and measured, and each marker is set at its
 * distance along it. Old markers are removed before the checks, so a run that stops with a warning
 * leaves none behind.
 */
#include "traffic/authoring/loop_road_debug_markers.h"

#include "engine/ui/label.h"
#include "engine/ui/world_text.h"
#include "traffic/authoring/waypoint_objects.h"
#include "traffic/lanes/flat_geometry.h"
#include "traffic/lanes/measured_path.h"

DESCRIBE(LoopRoadDebugMarkers) {
    FIELD(markerTemplate).MayBeEmpty();
    FIELD(markerCount);
    FIELD(startPoint).MayBeEmpty();
    FIELD(verticalOffset);
    FIELD(alignWithLane);
    FIELD(markerParent).MayBeEmpty();
    Operation("CreateDebugMarkers", &Self::CreateDebugMarkers);
    Operation("ClearDebugMarkers", &Self::ClearDebugMarkers);
}

List<Ref<Transform>> LoopRoadDebugMarkers::GetWaypoints() const {
    List<Ref<Transform>> waypoints;
    for (Transform* child : transform->Children())
        if (markerParent != child && child->object->name.starts_with("WP_")) waypoints.push_back(child);
    // Sorts by number because the order of the children needn't follow the lane; the stable sort
    // keeps child order where numbers are equal.
    std::ranges::stable_sort(waypoints, {}, [](const Ref<Transform>& it) { return GetWaypointIndex(it->object->name); });
    return waypoints;
}

void LoopRoadDebugMarkers::ClearDebugMarkers() {
    if (markerParent) RemoveChildren(*markerParent);
}

void LoopRoadDebugMarkers::CreateDebugMarkers() {
    ClearDebugMarkers();
    MeasuredPath loop{PositionsOf(GetWaypoints())};
    if (loop.points.Count() < 2) return LogWarning(object->name + " altında en az 2 waypoint bulunmalı.");
    if (!markerTemplate) return LogWarning("Marker Prefab atanmalı.");
    // Made once and then kept in the field, so the next ClearDebugMarkers finds the markers under
    // it.
    if (!markerParent) markerParent = SceneObject::Make("DebugMarkers", transform)->transform;
    // The first point is repeated at the end so that the stretch back to it counts towards the
    // length.
    loop.points.push_back(loop.points.front());
    const float length = loop.PathLength();
    // Written as a negation so that a length that is not a number is turned away as well as zero.
    if (!(length > 0)) return LogWarning("Lane uzunluğu hesaplanamadı.");

    const float start = startPoint ? loop.ProjectDistance(startPoint->Position()) : 0,
                apart = length / static_cast<float>(markerCount);
    // Repeat wraps distances past the end: with a length of 100, a start of 80 and four markers,
    // they stand at 80, 5, 30 and 55. A markerCount of 0 places none.
    for (int i = 0; i < markerCount; ++i) AddMarker(i, loop.Evaluate(Repeat(start + apart * static_cast<float>(i), length)));
}

void LoopRoadDebugMarkers::AddMarker(int number, const Ray& place) const {
    // A stretch without a flat direction gives no heading to turn to, so its marker stays
    // unrotated.
    const bool aligned = alignWithLane && HasFlatDirection(place.direction);
    const Quaternion rotation = aligned ? Quaternion::LookRotation(FlatDirection(place.direction)) : Quaternion();
    const Ref<SceneObject> marker =
        Clone(markerTemplate, place.origin + Vector3::Up() * verticalOffset, rotation, markerParent.Get());
    marker->name = Format("DebugMarker_{0}", number);
    for (const Ref<WorldText>& text : marker->GetAllInChildren<WorldText>(true)) text->SetText(ToText(number));
    for (const Ref<Label>& text : marker->GetAllInChildren<Label>(true)) text->SetText(ToText(number));
}
