/*
 * Builds the ordered list of checkpoints from a parent's active children and lets indexes run
 * round it in both directions.
 */
#include "race/track/check_points.h"

#include "engine/physics/collider.h"

DESCRIBE_ENUM(CheckPointType, DRIFT_FORCE, STANDARD_CHECKPOINT);
DESCRIBE(CheckPointColliders) {
    FIELD(colliderTransformList);
    FIELD(colliderList);
    FIELD(totalCheckpointCount);
}
DESCRIBE(CheckPoints_Base) { FIELD(CheckPointColliders); }
DESCRIBE(CheckPoints) {}
DESCRIBE(Quenbrel::InGameSystem::DrawCheckPoint) {}

CheckPointColliders::CheckPointColliders(const Transform& parent) {
    for (Transform* child : parent.Children())
        if (child->object->IsActiveSelf()) Add(*child);
}

// Both lists grow together, so one index names the same checkpoint in each.
void CheckPointColliders::Add(Transform& checkPoint) {
    colliderTransformList.push_back(&checkPoint);
    colliderList.push_back(checkPoint.Get<Collider>());
    totalCheckpointCount = colliderTransformList.Count();
}

// The remainder of a negative number is negative in C++, hence the added count: with 8
// checkpoints, -1 becomes 7 and 8 becomes 0. An empty list gives 0, so callers must rule it out
// before the lookup.
size_t CheckPointColliders::Wrap(int index) const {
    const int count = colliderList.Count();
    return count == 0 ? 0 : static_cast<size_t>((index % count + count) % count);
}

void CheckPoints_Base::Awake() {
    if (CheckPointColliders.colliderTransformList.empty()) CheckPointColliders = ::CheckPointColliders(*transform);
}

void Quenbrel::InGameSystem::DrawCheckPoint::Awake() {
    for (Transform* child : transform->Children()) {
        if (child->object->tag == TrackTags::CheckPoint) child->object->layer = kCheckPointLayer;
        else if (child->object->tag == TrackTags::DriftCheckPoint) child->object->layer = kDriftCheckPointLayer;
    }
}
