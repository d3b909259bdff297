/*
 * Checks how a place is matched to a path of reflection points, how the blend along a segment is
 * worked out, and how a set reports stale or faulty points. The path is a ten-point loop made by
 * hand, and the blend and range rules are static functions tried with bare numbers. The last test
 * spoils one set step by step, so its lines depend on their order.
 */
#include "engine/render/cube_texture.h"
#include "graphics/road_reflections/track_reflection_blend.h"
#include "graphics/road_reflections/track_reflection_path.h"
#include "graphics/road_reflections/track_reflection_set.h"
#include "support/engine_test.h"

namespace {

using Line = TrackReflectionPath;

TEST(ReflectionPath, IsSearchedNearTheLastSegmentUntilThePlaceIsFarOff) {
    List<Vector3> points;
    List<float> distances;
    for (int i = 0; i < 10; ++i) {  // five out along z, and five back 50 m beside them
        points.push_back(i < 5 ? Vector3{0, 0, 100.f * i} : Vector3{50, 0, 100.f * (9 - i)});
        distances.push_back(10 + 100.f * i);
    }
    const Line loop(points, distances, 1000, true);
    EXPECT_EQ(loop.SegmentCount(), 10);
    EXPECT_EQ(loop.SegmentEnd(9), 1010);

    // The search keeps near hint while the best match is close: 59 m off is accepted, 61 m off
    // brings on the full search. At (40, 0, 250) segment 6 is 10 m away, yet hint 0 settles for
    // segment 2 at 40 m, and hint -1 finds 6.
    const struct {
        Vector3 place;
        int hint, segment;
        bool full;
    } cases[] = {{{-59, 0, 50}, 0, 0, false}, {{-61, 0, 50}, 0, 0, true},  {{50, 0, 50}, 0, 8, false},
                 {{40, 0, 250}, 0, 2, false}, {{40, 0, 250}, -1, 6, true}, {{0, 0, 390}, 0, 3, true}};
    for (auto [place, hint, segment, full] : cases) {
        Line::Sample sample;
        EXPECT_EQ(loop.Locate(place, hint, false, sample), full) << place.z;
        EXPECT_EQ(sample.segment, segment) << place.z;
        EXPECT_EQ(hint, segment);
    }
    // The closing segment runs from the tenth point to the first, so halfway gives 910 + 0.5 * 100
    // = 960 in path distance, though the points stand 50 m apart.
    EXPECT_EQ(loop.Project(9, {25, 0, -3}).b, 0);
    EXPECT_FLOAT_EQ(loop.Project(9, {25, 0, -3}).distance, 960);

    int hint = 0;
    Line::Sample sample;
    EXPECT_FALSE(Line({{}}, {0.f}, 100, true).Locate({}, hint, true, sample));
    EXPECT_EQ(Line(points, distances, 0, true).SegmentCount(), 9);
}

TEST(ReflectionPath, BlendsAroundTheMiddleOfASegmentAndReachesFurtherAtSpeed) {
    using enum Line::Pick;
    // The blend spans half to both sides of the middle but stays within the segment: 70 acts as
    // 50, so 10 along gives 0.1. With 0 it is a hard switch at 50.
    const struct {
        float along, half;
        Line::Pick pick;
        float alpha;
    } cases[] = {{20, 25, A, 0}, {50, 25, Blend, 0.5f}, {80, 25, B, 1}, {10, 70, Blend, 0.1f}, {49, 0, A, 0}, {50, 0, B, 1}};
    for (const auto& [along, half, pick, alpha] : cases) {
        float share = -1;
        EXPECT_EQ(Line::Window({.distance = 200 + along, .segmentStart = 200, .segmentLength = 100}, half, share), pick) << along;
        EXPECT_FLOAT_EQ(share, alpha);
    }
    EXPECT_EQ(Line::Reach(0, 100, 3, 3), 1);
    EXPECT_EQ(Line::Reach(80, 100, 3, 3), 3);
    EXPECT_EQ(Line::Reach(INFINITY, 100, 3, 3), 1);
    EXPECT_TRUE(Line::InRange(9, 0, 1, 10, true) && Line::InRange(2, 0, 1, 10, true) && Line::InRange(5, 0, 3, 8, true));
    EXPECT_FALSE(Line::InRange(9, 0, 1, 10, false) || Line::InRange(3, 0, 1, 10, true));

    // A cap of 0 sets no limit. Results are powers of two from 16 to 1024; a cap of 96, midway,
    // rises to 128.
    for (const auto [source, cap, size] : {std::array{128, 0, 128}, {256, 96, 128}, {256, 95, 64}, {4096, 0, 1024}, {4, 0, 16}})
        EXPECT_EQ(TrackReflectionBlend::SizeFor(source, cap), size);
}

TEST(ReflectionSet, TellsWhatIsStaleAndWhatIsWrong) {
    const Ref<TrackReflectionSet> set = New<TrackReflectionSet>();
    EXPECT_EQ((set->points = {{.distance = 50, .cube = "Somewhere"}}, set->SettingsStamp(0)),
              "res128/bake512/near0.3/far8000/mask524417/fog0.0004/grade1/clouds1");
    set->points[0].bakedSettings = set->SettingsStamp(0);
    // The baked settings now match, so the position alone decides.
    for (const float moved : {0.05f, 0.2f}) {
        set->points[0].position.x = moved;
        EXPECT_EQ(set->IsStale(0), moved > 0.1f);
    }
    set->points.push_back({.distance = 50, .memory = New<CubeTexture>(64)});
    set->loopLength = 40;
    List<std::string> problems;
    set->CollectProblems(problems);
    EXPECT_THAT(problems,
                testing::ElementsAre("P000: cubemap missing", "P001: cubemap 64 px, expected 128 px",
                                     testing::StartsWith("P001: distance 50"), testing::StartsWith("last point beyond")));
}

}  // namespace
