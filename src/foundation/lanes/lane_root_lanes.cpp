/*
 * Turns the object tree of a track into a flat list of lanes. Collect opens the groups that
 * IsGroup recognises, and Find searches its result.
 */
#include "foundation/lanes/lane_root_lanes.h"

#include "engine/objects/scene.h"

Ref<Transform> LaneRootLanes::FindRoot() {
    const Ref<SceneObject> root = Scenes::FindWithTag(RootTag);
    return root ? root->transform : nullptr;
}

void LaneRootLanes::Collect(const Ref<Transform>& laneRoot, List<Ref<Transform>>& result) {
    result.clear();
    if (!laneRoot) return;
    for (Transform* child : laneRoot->Children()) {
        // Groups are opened one level deep, so a group within a group would be listed as a lane.
        if (IsGroup(*child)) result.insert(result.end(), child->Children().begin(), child->Children().end());
        else result.push_back(child);
    }
}

Ref<Transform> LaneRootLanes::Find(const Ref<Transform>& laneRoot, std::string_view laneName) {
    List<Ref<Transform>> lanes;
    Collect(laneRoot, lanes);
    for (const Ref<Transform>& lane : lanes)
        if (lane->object->name == laneName) return lane;
    // When names repeat, the first in collected order wins.
    return {};
}

bool LaneRootLanes::IsGroup(const Transform& child) {
    const std::string& name = child.object->name;
    // The count is tested first because Child(0) needs a child to exist.
    return name == ForwardGroupName || name == ReverseGroupName || (child.ChildCount() > 0 && child.Child(0)->ChildCount() > 0);
}
