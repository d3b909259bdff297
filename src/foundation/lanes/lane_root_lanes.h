#pragma once

#include "engine/objects/scene_object.h"

// Finds the lanes of a track. They stand below the object with the tag "LaneRoot", directly or in groups.
class LaneRootLanes {
public:
    static constexpr const char* RootTag = "LaneRoot";
    static constexpr const char* ForwardGroupName = "Forward";
    static constexpr const char* ReverseGroupName = "Reverse";

    static Ref<Transform> FindRoot();  // none while no track is there

    // Replaces the list's content. Without a root it stays empty.
    static void Collect(const Ref<Transform>& laneRoot, List<Ref<Transform>>& result);
    static Ref<Transform> Find(const Ref<Transform>& laneRoot, std::string_view laneName);
    // By its name, or because its first child has children: a lane's are mere points.
    static bool IsGroup(const Transform& child);
};
