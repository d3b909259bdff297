// What the tools for lanes do with waypoints.
#pragma once

#include "engine/objects/scene_object.h"

// A new child of the lane, named by its place among the others.
Transform& AddWaypoint(Transform& lane, Vector3 position, Quaternion rotation = {});
void RemoveChildren(const Transform& parent);  // at once
int GetWaypointIndex(std::string_view name);    // the number after the last "_"; the largest int without one
List<Vector3> PositionsOf(const List<Ref<Transform>>& things);

// From a point to the next; at the last one, from the one before.
Vector3 TangentAt(const List<Vector3>& points, int index);

// Points a step apart along a line, from its first on. Pieces below `shortest` are passed over; its end is added unless the last
// point lies within `endTolerance` of it.
List<Vector3> EvenlySpaced(const List<Vector3>& line, float step, float shortest, float endTolerance);
