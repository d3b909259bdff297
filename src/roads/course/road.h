// A road as content describes it: a loop of sections, each with how it is built and what lies to its sides.
//
// All roads are read when the game starts. So what is dear to load stands here by its name, and is fetched by Template.
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/scene_object.h"
#include "foundation/lanes/lane_kinds.h"
#include "roads/course/road_course.h"
#include "roads/course/roadside.h"

struct RoadSection : RoadLeg {
    std::string name;          // stretches begin at it
    Ref<RoadStructure> build;  // none: the road's usual one
    std::string left, right;   // among the road's verges
    List<Sight> sights;
};

class Road : public DataAsset {
public:
    // To either side of the middle: half the median, a margin, the lanes, the hard shoulder, a barrier. Metres.
    static constexpr float kMedian = 0.35f, kMargin = 1, kLaneWidth = 3.5f, kShoulder = 3.5f;

    int lanes = 3;  // each way: 3 or 4
    bool night = false;
    std::string light;            // a template
    std::string asphalt, ground;  // materials
    std::string water;            // a material, for all that lies below the height 0; none: dry land
    Ref<RoadStructure> build;
    OrderedMap<std::string, Verge> verges;
    List<RoadSection> sections;

    const RoadCourse& Course() const { return course; }
    static float HalfWidth(int lanes) { return kMedian + kMargin + kLaneWidth * static_cast<float>(lanes) + kShoulder; }
    float HalfWidth() const { return HalfWidth(lanes); }
    float Widening() const { return HalfWidth() / HalfWidth(3); }  // for what was drawn to span three lanes
    static float LaneOffset(int lane) {
        return kMedian + kMargin + kLaneWidth * (static_cast<float>(lane) + 0.5f);
    }  // 0: innermost
    TrafficLaneSlot SlotOf(int lane) const {
        return lane == lanes - 1 ? TrafficLaneSlot::RightMost : static_cast<TrafficLaneSlot>(lane);
    }

    const RoadStructure& StructureAt(float distance) const;
    const Verge& VergeAt(float distance, RoadSide side) const;

    const Ref<SceneObject>& Template();  // surface, barriers, scenery and light; made when it is first asked for

    void OnLoaded() override;

private:
    RoadCourse course;
    Ref<SceneObject> made;
};
