/*
 * Turns the waypoint objects of one lane into rows of box colliders between a start and a finish
 * point. Generate gathers the waypoints, measures them as a path and works out at which distances
 * the rows stand; only then does it clear the old boxes, so a refused call leaves the earlier
 * result in place. Clear runs before CreateContainer, and CreateRow and CreateCollider need the
 * container that these two leave behind. New boxes are also entered in the list of checkPoints, if
 * that is set.
 */
#include "race/track/lane_collider_generator.h"

#include "engine/physics/collider.h"
#include "race/track/check_points.h"
#include "traffic/authoring/waypoint_objects.h"
#include "traffic/lanes/measured_path.h"

DESCRIBE(LaneColliderGenerator) {
    FIELD(laneRoot).MayBeEmpty();
    FIELD(startPoint).MayBeEmpty();
    FIELD(finishPoint).MayBeEmpty();
    FIELD(waypointPrefix);
    FIELD(centerLaneIndex);
    FIELD(laneCount);
    FIELD(laneWidth);
    FIELD(lateralOffset);
    FIELD(spacing);
    FIELD(includeFinish);
    FIELD(closedLoopThreshold);
    FIELD(boxSize);
    FIELD(boxCenter);
    FIELD(isTrigger);
    FIELD(layer);
    FIELD(checkPoints).MayBeEmpty();
    FIELD(containerName);
    FIELD(container).MayBeEmpty();
}

namespace {

// The sort is stable, so things whose names give the same index keep the order they had as
// children.
void SortByWaypointIndex(List<Ref<Transform>>& things) {
    std::ranges::stable_sort(things, {}, [](const Ref<Transform>& it) { return GetWaypointIndex(it->object->name); });
}

int Refused(std::string_view why) {
    LogWarning(why);
    return 0;
}

}  // namespace

List<Ref<Transform>> LaneColliderGenerator::CollectWaypoints(const Transform& parent) const {
    List<Ref<Transform>> waypoints;
    // The container can hang under this same parent when the component sits on the lane root. It
    // is passed over so that generated objects are not read as waypoints or lanes.
    for (Transform* child : parent.Children())
        if (container != child && child->object->name.starts_with(waypointPrefix)) waypoints.push_back(child);
    SortByWaypointIndex(waypoints);
    return waypoints;
}

// A root with two or more waypoints of its own counts as the lane itself, and groups below it are
// then ignored. With no usable group either, the too short list goes back and Generate refuses it.
List<Ref<Transform>> LaneColliderGenerator::GetWaypoints() const {
    const List<Ref<Transform>> own = CollectWaypoints(*laneRoot);
    List<Ref<Transform>> lanes;
    for (Transform* child : laneRoot->Children())
        if (container != child && CollectWaypoints(*child).size() > 1) lanes.push_back(child);
    if (own.size() > 1 || lanes.empty()) return own;
    SortByWaypointIndex(lanes);
    // The index counts among the sorted lanes that have at least two waypoints, not among all
    // children. It is clamped: with 3 such lanes, 5 picks the last one and -1 the first.
    return CollectWaypoints(*lanes[Clamp(centerLaneIndex, 0, lanes.Count() - 1)]);
}

int LaneColliderGenerator::Generate() {
    if (!laneRoot || !startPoint || !finishPoint) return Refused("laneRoot, startPoint ve finishPoint atanmalı.");
    // Written as a negation so that NaN is refused along with 0 and negative values; the route is
    // divided by it below.
    if (!(spacing > 0)) return Refused("The spacing of the rows must be above 0.");
    MeasuredPath path;
    for (const Ref<Transform>& waypoint : GetWaypoints()) path.points.push_back(waypoint->Position());
    if (path.points.size() < 2)
        return Refused(laneRoot->object->name + " altında en az 2 '" + waypointPrefix +
                       "' noktası bulunamadı. Root'a doğrudan bir Lane_X ata ya da Lane_X gruplarını içeren üst objeyi atayıp "
                       "Center Lane Index seç.");
    const bool isClosed = closedLoopThreshold > 0 && Distance(path.points.front(), path.points.back()) <= closedLoopThreshold;
    // Repeating the first point adds the stretch across the seam, so this must happen before the
    // length is measured.
    if (isClosed) path.points.push_back(path.points.front());
    const float length = path.PathLength();
    if (!(length > 0)) return Refused("Yol uzunluğu hesaplanamadı.");

    const float start = path.ProjectDistance(startPoint->Position());
    // The route carries a sign. On an open lane whose finish lies before its start it stays
    // negative, and the rows are laid backwards from the start.
    float route = path.ProjectDistance(finishPoint->Position()) - start;
    // With a length of 1000, a start at 900 and a finish at 100, the route of -800 becomes 200.
    if (isClosed && route < 0) route += length;  // forward through the seam
    const int spaces = FloorToInt(std::abs(route) / spacing);
    List<float> rows;
    // A route of 95 with a spacing of 10 has 9 full spaces and so 10 rows, at 0 to 90 from the
    // start. A route of 0 still gives one row.
    for (int i = 0; i <= spaces; ++i) rows.push_back(start + static_cast<float>(i) * spacing * Sign(route));
    // In that example 5 m are left over, so one more row stands at 95. The small tolerance keeps
    // rounding from doubling a last row that already stands on the finish.
    if (includeFinish && std::abs(route) - static_cast<float>(spaces) * spacing > 0.001f) rows.push_back(start + route);

    Clear();
    CreateContainer();
    for (int row = 0; row < rows.Count(); ++row) {
        // On a closed lane the distances can run past the seam: 1050 on a length of 1000 is
        // wrapped to 50.
        const Ray place = path.Evaluate(isClosed ? Repeat(rows[row], length) : rows[row]);
        CreateRow(place.origin, place.direction, row);
    }
    LogInfo(Format("{0} collider oluşturuldu ({1} nokta × {2} şerit).", rows.Count() * laneCount, rows.Count(), laneCount));
    return rows.Count() * laneCount;
}

void LaneColliderGenerator::CreateRow(Vector3 position, Vector3 direction, int row) {
    constexpr float kTiny = 0.0001f;  // m²
    if (direction.LengthSquared() < kTiny) direction = Vector3::Forward();
    // The direction is levelled so that the boxes stand upright on slopes; one that is almost
    // vertical has too little left when levelled and is used as it is.
    const Vector3 forward = (direction.Flat().LengthSquared() < kTiny ? direction : direction.Flat()).Normalized();
    const Vector3 right = Cross(Vector3::Up(), forward).Normalized();
    for (int lane = 0; lane < laneCount; ++lane) {
        // Centres the row on the path: 3 lanes of 3 m stand at -3, 0 and 3, and 4 lanes at -4.5,
        // -1.5, 1.5 and 4.5, before the offset is added.
        const float aside = (static_cast<float>(lane) - static_cast<float>(laneCount - 1) / 2) * laneWidth + lateralOffset;
        CreateCollider(position + right * aside, Quaternion::LookRotation(forward), row, lane);
    }
}

void LaneColliderGenerator::CreateCollider(Vector3 position, Quaternion rotation, int row, int lane) {
    const Ref<SceneObject> trigger = SceneObject::Make(Format("LaneCollider_{0:D3}_L{1}", row, lane), container.Get());
    trigger->layer = layer;
    trigger->tag = TrackTags::CheckPoint;
    trigger->transform->SetPose(position, rotation);
    const Ref<BoxCollider> box = trigger->Add<BoxCollider>();
    box->SetTrigger(isTrigger);
    box->SetCenter(boxCenter);
    box->SetSize(boxSize);
    // Entries are added row by row from the start, and within a row by lane number, so the order
    // of the list follows the route.
    if (checkPoints) checkPoints->CheckPointColliders.Add(*trigger->transform);
}

// Looks for the container by name below this object when the reference is empty. If there is none,
// nothing happens and the list of checkPoints keeps its entries.
void LaneColliderGenerator::Clear() {
    if (!container) container = transform->Find(containerName);
    if (!container) return;
    // The whole list is emptied, including entries that were not made here. The loop after it
    // relies on DestroyNow removing the child at once; with a delayed removal the count would not
    // fall and the loop would not end.
    if (checkPoints) checkPoints->CheckPointColliders = {};
    while (container->ChildCount() > 0) DestroyNow(container->Child(0)->object);
}

void LaneColliderGenerator::CreateContainer() {
    if (container) return;
    // An object of that name elsewhere in the scene is taken over and moved below this one, rather
    // than a second being made.
    const Ref<SceneObject> existing = Scenes::FindObject(containerName);
    container = (existing ? existing : SceneObject::Make(containerName))->transform;
    container->SetParent(transform, false);
    container->SetLocalPosition({});
    container->SetLocalRotation({});
    container->SetLocalScale(Vector3::One());
}
