/*
 * Checks how pieces of a track are placed and set from marks and lanes. The fixture's helpers
 * build these as plain transforms with round coordinates, so that distances can be added up in the
 * head. Speed traps, checkpoints and the finish are worked out from distances along a route, the
 * hologram from the colliders beside the road. Arrow gates are different: a gate tells listeners
 * which way to turn, filtered by group, kind and who drove through.
 */
#include "career/constants/race_rules.h"
#include "engine/physics/collider.h"
#include "engine/render/mesh.h"
#include "engine/render/mesh_filter.h"
#include "race/scene_scripts/track_finish_resolver.h"
#include "race/speed_traps/hologram_road_fit.h"
#include "race/speed_traps/speed_trap_layout.h"
#include "race/track/arrow_gates.h"
#include "race/track/check_points.h"
#include "race/track/lane_collider_generator.h"
#include "support/engine_test.h"

namespace {

class TrackPieces : public EngineTest {
protected:
    static Ref<Transform> Mark(Vector3 place, float heading = 0, std::string name = "Mark", Transform* parent = nullptr) {
        const Ref<Transform> mark = SceneObject::Make(std::move(name), parent)->transform;
        mark->SetPose(place, Quaternion::Euler({0, heading, 0}));
        return mark;
    }
    // The waypoints become children in the order of the list, and their numbered names follow the
    // same order.
    static Ref<Transform> Lane(const List<Vector3>& points, Transform* parent = nullptr) {
        const Ref<Transform> lane = Mark({}, 0, "Lane_0", parent);
        for (int i = 0; i < points.Count(); ++i) Mark(points[i], 0, Format("WP_{0}", i), lane.Get());
        return lane;
    }
};

TEST_F(TrackPieces, SpeedTrapsAskLessInBendsAndAverageTheTarget) {
    List<Ref<Transform>> checkPoints;
    // The route is 1150 m long and straight up to 640 m; from mark 65 on it heads 50 degrees
    // aside.
    for (int i = 0; i <= 115; ++i) checkPoints.push_back(Mark({0, 0, 10.f * static_cast<float>(i)}, i < 65 ? 0 : 50));
    const auto traps = SpeedTrapLayout::Build(checkPoints, 0, 115, 4, 161, {});
    ASSERT_EQ(traps.Count(), 4);
    // The traps lie 250 m apart, the last at the very end. The one at the bend asks least, and the
    // others make up for it: 179 + 125 + 170 + 170 is 644, a quarter of which is the 161 asked
    // for.
    const std::pair<float, float> expected[] = {{400, 179}, {650, 125}, {900, 170}, {1150, 170}};
    for (int i = 0; i < 4; ++i) {
        EXPECT_NEAR(traps[i].DistanceMeters, expected[i].first, 0.1);
        EXPECT_FLOAT_EQ(traps[i].TargetKmh, expected[i].second);
    }
}

TEST_F(TrackPieces, CheckpointsAreLaidForwardThroughTheSeamOfAClosedLane) {
    LogCapture log;
    const Ref<SceneObject> track = SceneObject::Make("Track");
    const auto generator = track->Add<LaneColliderGenerator>();
    generator->checkPoints = SceneObject::Make("Checkpoints")->Add<CheckPoints>();
    // The lane ends 5 m short of its first point, and this gap is the seam. From the start near x
    // 20 the way forward is 15 m to the last point, 5 m over the seam and 25 m up the first side.
    generator->laneRoot = Lane({{0, 0, 0}, {0, 0, 100}, {100, 0, 100}, {100, 0, 0}, {5, 0, 0}});
    generator->startPoint = Mark({20, 0, -1});
    generator->finishPoint = Mark({1, 0, 25});
    generator->laneCount = 1;
    // A second run must replace the earlier checkpoints; if it added to them, the total below
    // would be 12.
    for (int time = 0; time < 2; ++time) EXPECT_EQ(generator->Generate(), 6);

    const CheckPointColliders& laid = generator->checkPoints->CheckPointColliders;
    EXPECT_EQ(laid.totalCheckpointCount, 6);
    // Index -1 wraps round to the last checkpoint, which lies on the lane beside the finish mark
    // and not on the mark itself.
    EXPECT_LT(Distance(laid.GetCheckPointTransformByIndexWithLoop(-1)->Position(), {0, 0, 25}), 0.01);
    // With no spacing there is no step to advance by, so nothing is laid.
    generator->spacing = 0;
    EXPECT_EQ(generator->Generate(), 0);
}

TEST_F(TrackPieces, AGateTurnsTheArrowsOfItsGroupsAndKind) {
    const auto arrow = [] { return SceneObject::Make("Arrow")->Add<MeshFilter>(); };
    const Ref<MeshFilter> named = arrow(), other = arrow();
    const auto listener = SceneObject::Make("Arrows")->Add<MeshSwitcherGateListener>();
    // The place in the array is the group's number: other is group 0 and named is group 1, the
    // only one the gate below addresses.
    listener->switchDataArray = {{{other}}, {{named}}};
    listener->leftSource = New<Mesh>();
    listener->rightSource = New<Mesh>();

    const auto gate = SceneObject::Make("Gate")->Add<MeshSwitcherGate>();
    gate->groupIndexes = {1};
    gate->direction = SwitcherGate_Base::Direction::RIGHT;
    const Ref<Collider> car = SceneObject::Make("Car")->Add<BoxCollider>();
    gate->OnTriggerEnter(*car);
    EXPECT_FALSE(named->SharedMesh()) << "only the player turns them";
    car->object->tag = TrackTags::Player;
    gate->OnTriggerEnter(*car);
    EXPECT_EQ(named->SharedMesh(), listener->rightSource);
    EXPECT_FALSE(other->SharedMesh());

    // The gate now turns another kind of arrow than the listener's, so the right mesh stays
    // although LEFT is asked. ChangeDirection is called directly, so the driver's tag plays no
    // part in this.
    gate->switchType = SwitchType::ROAD_ARROW;
    gate->direction = SwitcherGate_Base::Direction::LEFT;
    gate->ChangeDirection();
    EXPECT_EQ(named->SharedMesh(), listener->rightSource);
}

TEST_F(TrackPieces, AFinishLiesItsDistanceAlongTheLane) {
    const Ref<Transform> lanes = Mark({});
    Lane({{0, 0, 0}, {0, 0, 100}, {100, 0, 100}}, lanes.Get());
    Vector3 place;
    Quaternion heading;
    ASSERT_TRUE(TrackFinishResolver::Resolve(lanes, {2, 0, 3}, 130, place, heading));
    // The 130 m count from the lane's first point: 100 m up the first side and 30 m along the
    // second. Counted from z 3, the finish would lie at x 33.
    EXPECT_LT(Distance(place, {30, 0, 100}), 0.01);
    EXPECT_GT((heading * Vector3::Forward()).x, 0.99);

    LogCapture log;
    // The lane is only 200 m long, so the finish stops at its last point. That still succeeds, but
    // is logged.
    ASSERT_TRUE(TrackFinishResolver::Resolve(lanes, {}, 500, place, heading));
    EXPECT_LT(Distance(place, {100, 0, 100}), 0.01);
    EXPECT_TRUE(log.Has("targetDistance (500m)"));
    // Without a lane the call fails and hands back the position passed in, overwriting the earlier
    // result.
    EXPECT_FALSE(TrackFinishResolver::Resolve(Mark({}), {2, 0, 3}, 130, place, heading));
    EXPECT_EQ(place, Vector3(2, 0, 3));
}

TEST_F(TrackPieces, AHologramSpansTheRoadFromBarrierToBarrier) {
    // The boxes are 1 m wide, so their inner faces lie at -4 and 6: a road of 10 m with its middle
    // at 1.
    for (const float x : {-4.5f, 6.5f}) Mark({x, 0, 0})->object->Add<BoxCollider>()->SetSize({1, 4, 10});
    const Ref<Transform> gate = Mark({});
    // The doubled scale of the parent must not carry over into the fit: the middle stays at 1 and
    // the panel at 8.8, inside the 10 m.
    gate->SetLocalScale(Vector3::One() * 2);
    const auto fit = Mark({}, 0, "Display", gate.Get())->object->Add<HologramRoadFit>();
    fit->panel = Mark({}, 0, "Panel", fit->transform);
    fit->floor = Mark({}, 0, "Floor", fit->transform);
    // Lets the boxes count as roadside whatever layer they are on.
    fit->roadSideMask.mask = ~0u;
    fit->Fit();
    EXPECT_NEAR(fit->transform->Position().x, 1, 0.01);
    EXPECT_NEAR(fit->panel->Scale().x, 8.8, 0.01);
}

}  // namespace
