/*
 * Checks a road's content once it is loaded, fills in what its sections leave out and lays the
 * course through them. Later questions turn a distance into a leg, whose index is also that of its
 * section. The scene object is made on first request and then kept.
 */
#include "roads/course/road.h"

#include "roads/scenery/road_template.h"

DESCRIBE(RoadLeg) {
    FIELD(straight);
    FIELD(bend);
    FIELD(radius);
    FIELD(height);
}

DESCRIBE(RoadSection) {
    FIELD(name);
    FIELD(build);
    FIELD(left);
    FIELD(right);
    FIELD(sights);
}

DESCRIBE(Road) {
    FIELD(lanes);
    FIELD(night);
    FIELD(light);
    FIELD(asphalt);
    FIELD(ground);
    FIELD(water);
    FIELD(build);
    FIELD(verges);
    FIELD(sections);
}

void Road::OnLoaded() {
    if (lanes < 3 || lanes > kLaneSlotCount || !build) throw std::invalid_argument("a road needs 3 or 4 lanes, and a build");
    for (RoadSection& section : sections) {
        // StructureAt and VergeAt dereference without asking, and rely on this loop for it.
        if (!section.build) section.build = build;
        for (const std::string& verge : {section.left, section.right})
            if (!verges.Find(verge)) throw std::invalid_argument("there is no verge \"" + verge + "\"");
    }
    // Only the leg part of each section is copied, in order. The course adjusts its own copies, so
    // the sections keep the straights as written.
    course = RoadCourse(List<RoadLeg>(sections.begin(), sections.end()));
}

const RoadStructure& Road::StructureAt(float distance) const { return *sections[course.LegAt(distance)].build; }

const Verge& Road::VergeAt(float distance, RoadSide side) const {
    const RoadSection& section = sections[course.LegAt(distance)];
    return *verges.Find(side == RoadSide::Left ? section.left : section.right);
}

const Ref<SceneObject>& Road::Template() {
    if (!made) made = MakeRoadTemplate(*this);
    return made;
}
