#include "roads/scenery/road_reflections.h"

#include "engine/assets/content.h"
#include "engine/render/cube_capture.h"
#include "engine/render/reflection_probe.h"
#include "engine/text/format.h"
#include "graphics/road_reflections/track_reflection_driver.h"
#include "graphics/road_reflections/track_reflection_set.h"
#include "roads/course/road.h"

namespace {

constexpr int kStandardCube = 128, kHighCube = 256;  // pixels
constexpr int kCapturedLane = 1;
constexpr float kCapturedDistance = 5000;  // m
constexpr float kFromPortal = 16;          // m to either side: so the light changes just where a tunnel begins

bool IsBuried(const Road& road, float distance) { return road.StructureAt(distance).level == RoadLevel::Buried; }

// Evenly over each tunnel, and over each way from one to the next.
List<float> CaptureDistances(const Road& road, float spacing) {
    const RoadCourse& course = road.Course();
    List<float> distances;
    float from = 0;
    for (int section = 0; section < road.sections.Count(); ++section) {
        const float to = course.LegEnd(section);
        if (section + 1 < road.sections.Count() && IsBuried(road, to + 1) == IsBuried(road, to - 1)) continue;
        const float length = std::max(to - from - 2 * kFromPortal, 1.f), steps = std::ceil(length / spacing);
        for (float step = 0; step <= steps; ++step) distances.push_back(from + kFromPortal + length * step / steps);
        from = to;
    }
    return distances;
}

Ref<CubeTexture> CubeAt(const TrackReflectionSet& set, Vector3 position, std::string name) {
    const CubeCapture capture{position, set.resolution, set.nearClip, set.farClip, static_cast<uint32_t>(set.cullingMask)};
    const Ref<CubeTexture> cube = capture.MakeCube();
    cube->name = std::move(name);
    return cube;
}

// It and its cubes become assets.
Ref<TrackReflectionSet> MakeSet(const Road& road, int resolution) {
    const Ref<TrackReflectionSet> set = New<TrackReflectionSet>();
    set->name = Format("{0}_Reflections_{1}", road.name, resolution);
    set->layoutId = road.name;
    set->variantName = road.night ? "Night" : "Day";
    set->loopLength = road.Course().Length();
    set->resolution = set->bakeResolution = resolution;
    set->farClip = kCapturedDistance;
    set->cullingMask = static_cast<int>(LayerMask({"Road", "Scenery", "Vista"}));
    set->grade = false;
    for (const float distance : CaptureDistances(road, set->spacing)) {
        TrackReflectionSet::Point& point = set->points.emplace_back();
        point.id = set->TakeId();
        point.distance = distance;
        point.position = point.bakedPosition = road.Course().At(distance).Beside(Road::LaneOffset(kCapturedLane), set->height);
        point.bakedResolution = resolution;
        point.bakedSettings = set->SettingsStamp(set->Count() - 1);
        point.cube = Format("{0}_P{1:000}", set->name, point.id);
        Assets::Keep(CubeAt(*set, point.position, point.cube), point.cube);
    }
    Assets::Keep(set, set->name);
    return set;
}

}  // namespace

void AddRoadReflections(SceneObject& part, const Road& road) {
    const Ref<TrackReflectionSet> standard = MakeSet(road, kStandardCube);
    const auto open = std::ranges::find_if(standard->points, [&](const auto& point) { return !IsBuried(road, point.distance); });
    const Vector3 usual = (open == standard->points.end() ? standard->points.front() : *open).position;
    part.Add<ReflectionProbe>()->texture = CubeAt(*standard, usual, road.name + " probe");

    const Ref<TrackReflectionDriver> driver = part.Add<TrackReflectionDriver>();
    driver->standardSet = standard->name;
    driver->highSet = MakeSet(road, kHighCube)->name;
    driver->trackRoot = part.transform;
}
