/*
 * Gives one view of a lane's points, whether they are stored in the component or stand as child
 * objects.
 */
#include "foundation/lanes/lane_waypoints.h"

DESCRIBE(LaneWaypoints) { FIELD(localPoints); }

LaneWaypoints::Points LaneWaypoints::Of(const Ref<Transform>& lane) {
    return lane ? Points{lane, lane->Get<LaneWaypoints>()} : Points{};
}

int LaneWaypoints::Points::Count() const {
    // A component with no points still wins, giving 0 even if the lane has children.
    if (data) return data->Count();
    return lane ? lane->ChildCount() : 0;
}

Vector3 LaneWaypoints::Points::operator[](int index) const {
    return data ? lane->ToWorld(data->localPoints[index]) : lane->Child(index)->Position();
}

List<Vector3> LaneWaypoints::Points::All() const {
    List<Vector3> all(Count());
    for (int i = 0; i < all.Count(); ++i) all[i] = (*this)[i];
    return all;
}
