/*
 * Lists the fields of a reflection set and its points, and judges whether their cubes still fit.
 * SettingsStamp writes what a cube depends on as one text; IsStale compares it with the text kept
 * in the point. CollectProblems looks at the row of points itself: their order, their cubes and
 * the length of the loop.
 */
#include "graphics/road_reflections/track_reflection_set.h"

#include "engine/render/cube_texture.h"
#include "engine/text/format.h"

DESCRIBE(TrackReflectionSet::Point) {
    FIELD(id);
    FIELD(position);
    FIELD(distance);
    FIELD(resolution);
    FIELD(cube);
    FIELD(memory).MayBeEmpty();
    FIELD(bakedPosition);
    FIELD(bakedResolution);
    FIELD(bakedSettings);
    FIELD(bakedAt);
    FIELD(bakedTrack);
}
DESCRIBE(TrackReflectionSet) {
    FIELD(layoutId);
    FIELD(variantName);
    FIELD(sourceTemplateGuid);
    FIELD(laneName);
    FIELD(spacing);
    FIELD(height);
    FIELD(nextId);
    FIELD(loopLength);
    FIELD(closedLoop);
    FIELD(points);
    FIELD(resolution);
    FIELD(bakeResolution);
    FIELD(nearClip);
    FIELD(farClip);
    FIELD(cullingMask);
    FIELD(fogDensity);
    FIELD(grade);
    FIELD(clouds);
}

// An empty one leaves the point with neither cube nor address, and so stale.
void TrackReflectionSet::Point::SetCubemap(const Ref<CubeTexture>& next) {
    cube.clear();
    memory = next;
}

// Compared as a whole, so another order, wording or rounding here makes cubes stale that were
// stamped before. A change smaller than the digits written goes unnoticed: the far end counts in
// whole metres.
std::string TrackReflectionSet::SettingsStamp(int index) const {
    return Format("res{0}/bake{1}/near{2:0.###}/far{3:0}/mask{4}/fog{5:0.######}/grade{6}/clouds{7}", ResolutionOf(index),
                  bakeResolution, nearClip, farClip, cullingMask, fogDensity, int{grade}, int{clouds});
}

bool TrackReflectionSet::IsStale(int index) const {
    const Point& point = points[index];
    // The limit is squared: a point may move by 0.1 m before its cube counts as stale.
    return !point.HasCube() || point.bakedSettings != SettingsStamp(index) ||
           (point.position - point.bakedPosition).LengthSquared() > 0.01f;
}

// Adds to the list and leaves what is in it. Without points it stops at once, since the check of
// the loop needs a last one.
void TrackReflectionSet::CollectProblems(List<std::string>& problems) const {
    const auto tell = [&](std::string_view text, const auto&... values) {
        problems.push_back(Format(Culture::Device(), text, values...));
    };
    if (points.empty()) return tell("no points");
    if (Count() == 1) tell("fewer than two points");
    for (int i = 0; i < Count(); ++i) {
        const Point& point = points[i];
        if (!point.memory) tell("P{0:000}: cubemap missing", i);
        else if (point.memory->Width() != ResolutionOf(i))
            tell("P{0:000}: cubemap {1} px, expected {2} px", i, point.memory->Width(), ResolutionOf(i));
        // Equal distances count too, as the segment between the two would have no length.
        if (i > 0 && point.distance <= points[i - 1].distance)
            tell("P{0:000}: distance {1:0.0} m not after P{2:000} ({3:0.0} m)", i, point.distance, i - 1, points[i - 1].distance);
    }
    // A last point at 1200 m in a loop of 1200 m would leave nothing for the way back to a first
    // one at 0.
    if (closedLoop && loopLength > 0 && loopLength <= points.back().distance)
        tell("last point beyond the loop length {0:0.0} m", loopLength);
}
