#include "race_ai/lanes/lane.h"

#include "engine/math/random.h"
#include "foundation/lanes/lane_waypoints.h"
#include "support/engine_test.h"

namespace {

using namespace RaceAI;

// Out along z, and back 10 m to the right.
List<Vector3> Hairpin() {
    List<Vector3> points;
    for (int i = 0; i <= 100; ++i) points.push_back({0, 0, 8.f * i});
    for (int i = 100; i >= 0; --i) points.push_back({10, 0, 8.f * i});
    return points;
}

TEST(RivalLane, IsSampledByDistanceAndHeldAtItsEnds) {
    const Lane lane(Hairpin());
    EXPECT_EQ(lane.Length(), 1610);
    EXPECT_EQ(lane.Sample(805).point, (Vector3{5, 0, 800}));
    EXPECT_EQ(lane.Sample(-5).point, Vector3::Zero());
    EXPECT_EQ(lane.Sample(2000).point, (Vector3{10, 0, 0}));
}

TEST(RivalLane, ASearchHeedsDirectionReachAndWindow) {
    const Lane lane(Hairpin());
    const Vector3 point{8, 0, 300};
    EXPECT_NEAR(lane.Nearest(point, {})->distance, 1310, 0.01);
    EXPECT_NEAR(lane.Nearest(point, Vector3::Forward())->distance, 300, 0.01);
    EXPECT_NEAR(lane.Nearest(point, Vector3::Forward())->LateralOf(point), 8, 0.01);
    EXPECT_FALSE(lane.Nearest(point, Vector3::Forward(), 7));
    EXPECT_NEAR(lane.Project(point, 260, 380)->distance, 300, 0.01);
    EXPECT_NEAR(lane.Nearest({5, 0, 300}, {})->distance, 300, 0.01) << "the first of equally near ones";
}

TEST(RivalLane, PruningLosesNothing) {
    List<Vector3> spiral;
    for (float turn = 0; turn < 30; turn += 0.05f) spiral.push_back(Vector3{std::cos(turn), 0, std::sin(turn)} * (50 + 5 * turn));
    const Lane lane(spiral);
    Random::Seed(1);
    for (int i = 0; i < 100; ++i) {
        const Vector3 point = Random::InSphere().Flat() * 250;
        float nearest = kNoLimit;
        for (size_t at = 1; at < spiral.size(); ++at) {
            const Vector3 along = spiral[at] - spiral[at - 1];
            nearest = std::min(nearest, Distance(point, spiral[at - 1] + along * NearestShare(spiral[at - 1], along, point)));
        }
        EXPECT_NEAR(Distance(lane.Nearest(point, {})->point, point), nearest, 0.001);
    }
}

using RivalLaneSet = EngineTest;

TEST_F(RivalLaneSet, IsSharedUntilItsRootMovesOrTheSettingsDiffer) {
    RivalTuning tuning;
    tuning.minimumLaneWaypointCount = 100;
    EXPECT_TRUE(LaneSet::For(tuning)->lanes.empty());
    const Ref<SceneObject> root = SceneObject::Make("LaneRoot");
    root->tag = "LaneRoot";
    for (const char* name : {"Lane_1", "Lane_2"})
        SceneObject::Make(name, root->transform)->Add<LaneWaypoints>()->SetLocalPoints(Hairpin());

    const auto first = LaneSet::For(tuning);
    EXPECT_EQ(first->lanes.size(), 2u);
    EXPECT_EQ(LaneSet::For(tuning), first);
    root->transform->SetPosition({1, 0, 0});
    EXPECT_EQ(LaneSet::For(tuning)->lanes[0].Sample(0).point.x, 1);
    tuning.laneWaypointLimits = {{"Lane_1", 99}, {"Lane_2", 101}};
    ASSERT_EQ(LaneSet::For(tuning)->lanes.size(), 1u);
    EXPECT_EQ(LaneSet::For(tuning)->lanes[0].Length(), 800);
}

}  // namespace
