/*
 * Tests how road pieces drawn from points become lanes with waypoints, and how a builder joins the
 * lanes of several pieces into merged ones. Each test gets a fresh builder and log. Piece adds
 * roads below the builder, BuildLaneConnections joins them, and Merged and MergedCount read the
 * result below LaneRoot. Later tests cover debug markers, lane guides and a whole scene with
 * traffic.
 */
#include "traffic/authoring/road_path.h"

#include "engine/ui/world_text.h"
#include "foundation/lanes/lane_waypoints.h"
#include "support/engine_test.h"
#include "traffic/authoring/lane_guides.h"
#include "traffic/authoring/loop_road_debug_markers.h"
#include "traffic/authoring/road_network_builder.h"
#include "traffic/authoring/traffic_direction_toggle.h"
#include "traffic/car/traffic_car.h"
#include "traffic/lanes/merged_lane_info.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

// Places are compared with a tolerance of 2 cm, as curves and rotations don't give exact floats.
MATCHER_P(IsAt, place, "") { return Distance(arg, place) < 0.02f; }

class Authoring : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        builder = SceneObject::Make("Road")->Add<RoadNetworkBuilder>();
    }

    RoadPath& Piece(std::initializer_list<Vector3> points) {
        RoadPath& path =
            *SceneObject::Make(Format("Piece{0}", builder->transform->ChildCount()), builder->transform)->Add<RoadPath>();
        for (const Vector3 point : points) path.AddBezierPoint(point);
        return path;
    }
    List<Vector3> Merged(int lane) const {
        return LaneWaypoints::Of(builder->transform->Find(Format("LaneRoot/Lane_{0}", lane))).All();
    }
    int MergedCount() const { return builder->transform->Find("LaneRoot")->ChildCount(); }

    Ref<RoadNetworkBuilder> builder;
    LogCapture log;
};

TEST_F(Authoring, TwoPointsMakeALaneWithWaypointsAndConnectors) {
    RoadPath& path = Piece({{0, 0, 0}});
    EXPECT_TRUE(path.waypoints.empty());
    path.AddBezierPoint({0, 0, 100});
    // A length of 100 with a waypoint every 10 makes 11, both ends included, so WP_3 lies at 30.
    ASSERT_EQ(path.lanes[0].waypoints.Count(), 11);
    EXPECT_THAT(path.transform->Find("WaypointRoot/Lane_0/WP_3")->Position(), IsAt(Vector3{0, 0, 30}));
    EXPECT_THAT(path.transform->Find("ConnectorRoot/Lane_0_End")->Position(), IsAt(Vector3{0, 0, 100}));

    // Only the middle one is taken. The first repeats the end of the lane, and the third lies 2
    // from its start.
    for (const Vector3 point : {Vector3{0, 0, 100}, Vector3{50, 0, 100}, Vector3{2, 0, 0}}) path.AddBezierPoint(point);
    EXPECT_EQ(path.lanes[0].bezierPoints.Count(), 3) << "neither the last point again, nor one beside the first";
    path.RemoveLastPointFromActiveLane();
    EXPECT_EQ(path.waypoints.Count(), 11);

    // A spacing of 0 could never get to the end of the lane. It is reported, and the lane still
    // has its 11 waypoints.
    path.waypointSpacing = 0;
    path.RebuildActiveLane();
    EXPECT_TRUE(log.Has("waypointSpacing"));
    EXPECT_EQ(path.lanes[0].waypoints.Count(), 11);
}

TEST_F(Authoring, LanesAreOffsetDuplicatedMirroredAndRemoved) {
    RoadPath& path = Piece({{2, 0, 0}, {2, 0, 100}});
    path.DuplicateExistingLanes();
    EXPECT_EQ(path.lanes.Count(), 1) << "that takes two";
    path.AddOffsetLane(4);
    path.DuplicateExistingLanes();
    path.MirrorExistingLanes();
    // The lanes at 2 and 6 are duplicated 16 to the left and run the other way, which gives -14
    // and -10. Mirroring then turns the sign of x and the direction of all four, so -14 becomes 14
    // and runs forward again.
    const Vector3 starts[] = {{2, 0, 0},    {6, 0, 0},    {-14, 0, 100}, {-10, 0, 100},
                              {-2, 0, 100}, {-6, 0, 100}, {14, 0, 0},    {10, 0, 0}};
    ASSERT_EQ(path.lanes.Count(), 8);
    for (int i = 0; i < 8; ++i) {
        EXPECT_THAT(path.lanes[i].startConnector->transform->Position(), IsAt(starts[i])) << i;
        // Reversed lanes start at the far end, where z is 100.
        EXPECT_EQ(path.lanes[i].direction == TrafficDirection::Reverse, starts[i].z > 0) << i;
        EXPECT_EQ(path.lanes[i].waypoints.Count(), 11) << i;
    }
    path.RemoveLastLane();
    // Seven lanes are left after the removal. The refresh finds waypoints by name, so the renamed
    // lane is dropped and six remain.
    path.transform->Find("WaypointRoot/Lane_0")->object->name = "Old";
    path.RefreshWaypointListFromChildren();
    EXPECT_EQ(path.lanes.Count(), 6);
    path.ClearAll();
    EXPECT_EQ(path.GetConnectorRoot().ChildCount() + path.GetWaypointRoot().ChildCount(), 0);
}

TEST_F(Authoring, LanesSnapOntoTheHighestSurfaceThatFacesUp) {
    const Ref<SceneObject> meshes = SceneObject::Make("Meshes");
    // Heights and rolls: the plane at 8 is upside down and the one at 11 too steep, which leaves 5
    // as the highest that counts. The lane comes to lie 0.05 above it.
    for (const auto [height, roll] : {std::pair{2.f, 0.f}, {5.f, 0.f}, {8.f, 180.f}, {11.f, 75.f}})
        Clone(Assets::Load<SceneObject>("Plane"), {0, height, 0}, Quaternion::Euler(0, 0, roll), meshes->transform)
            ->transform->SetLocalScale({10, 1, 50});
    RoadPath& path = Piece({{0, 0, 0}, {0, 0, 20}});
    // The copy lies 40 to the side, beyond the planes, and so has to keep its height of 0.
    path.AddDuplicatedLaneFromSource(path.lanes[0], 40);
    path.visualSnapRoot = meshes->transform;
    builder->SnapAllRoadPathsToRoad();
    EXPECT_THAT(path.lanes[0].endConnector->transform->Position(), IsAt(Vector3{0, 5.05f, 20}));
    ASSERT_EQ(path.lanes[1].waypoints.Count(), 3);
    EXPECT_THAT(path.lanes[1].waypoints[1]->Position(), IsAt(Vector3{40, 0, 10})) << "there is nothing below it";
}

TEST_F(Authoring, PiecesAreJoinedIntoOneEvenLane) {
    Piece({{0, 0, 0}, {0, 0, 60}});
    Piece({{0, 0, 60}, {0, 0, 100}}).lanes[0].direction = TrafficDirection::Reverse;
    builder->BuildLaneConnections();
    // Built twice on purpose: the second build has to replace the merged lanes, not add to them.
    builder->BuildLaneConnections();
    ASSERT_EQ(MergedCount(), 1);
    // Merged lanes have a point every 8: 0 to 96 makes 13, and the end at 100 is the fourteenth.
    ASSERT_EQ(Merged(0).Count(), 14);
    EXPECT_THAT(Merged(0)[12], IsAt(Vector3{0, 0, 96}));
    EXPECT_THAT(Merged(0)[13], IsAt(Vector3{0, 0, 100}));
    // One piece runs forward and one in reverse, so neither direction has a majority.
    EXPECT_EQ(Scenes::FindWithTag("LaneRoot")->GetInChildren<MergedLaneInfo>()->direction, TrafficDirection::Forward) << "a tie";
}

TEST_F(Authoring, AnEndTakesTheStartThatLiesBestOrTellsWhyNone) {
    const RoadPath& first = Piece({{0, 0, -50}, {0, 0, 0}});
    // This start is the closest, but 3 to the side, more than the 2.25 allowed. The next one lies
    // straight ahead at 8 but is turned by 46 degrees, and is refused as well.
    Piece({{3, 0, 0}, {3, 0, 50}});
    Piece({{0, 0, 8}, Vector3{0, 0, 8} + Quaternion::Euler(0, 46, 0) * Vector3{0, 0, 50}});
    builder->BuildLaneConnections();
    EXPECT_TRUE(
        log.Has("Lane_0_End (Piece0, lane 0, End) could not find direction-aligned connection. Closest rejected: "
                "Lane_0_Start (Piece1, lane 0, Start) at 3.00m rejected because lateral reject 3.00 > 2.25."));
    // This start is only 2 away but lies behind the end. The one 10 ahead must win, although it is
    // farther.
    Piece({{0, 0, -2}, {0, 0, 50}});
    const RoadPath& ahead = Piece({{0, 0, 10}, {0, 0, 50}});
    builder->BuildLaneConnections();
    EXPECT_EQ(first.lanes[0].endConnector->connectedTo, ahead.lanes[0].startConnector);
}

TEST_F(Authoring, ARingBecomesOneLane) {
    // Two halves that meet at both ends. The walk comes back to the connector it began at, and the
    // merged lane has to end on its first point.
    Piece({{0, 0, 0}, {0, 0, 100}, {100, 0, 100}, {100, 0, 0}});
    Piece({{100, 0, 0}, {100, 0, -100}, {0, 0, -100}, {0, 0, 0}});
    builder->logConnectionDiagnostics = true;
    builder->BuildLaneConnections();
    ASSERT_EQ(MergedCount(), 1);
    EXPECT_THAT(Merged(0).back(), IsAt(Merged(0).front()));
    EXPECT_TRUE(log.Has("Lane_0 closed its loop at Lane_0_Start (Piece0"));
}

TEST_F(Authoring, ADeadEndGoesOnAlongANeighbourWithinReach) {
    // The second lane stops at 100 beside one that goes on to 200, only 4 away, so its points move
    // over and follow that one. The third is 30 away from it and ends with its own road.
    Piece({{0, 0, 0}, {0, 0, 200}});
    Piece({{4, 0, 0}, {4, 0, 100}});
    Piece({{30, 0, 0}, {30, 0, 100}});
    builder->BuildLaneConnections();
    EXPECT_THAT(Merged(1)[14], IsAt(Vector3{0, 0, 104}));
    EXPECT_THAT(Merged(1).back(), IsAt(Vector3{0, 0, 200}));
    EXPECT_THAT(Merged(2).back(), IsAt(Vector3{30, 0, 100}));
}

TEST_F(Authoring, OfTwoLanesThatMergeTheSecondEndsAtTheJointAndIsNamed) {
    Piece({{0, 0, 0}, {0, 0, 48}});
    Piece({{1, 0, 0}, {1, 0, 48}});
    // Both lanes lead to this start. The first one merged takes it, so the second stops at its own
    // end, 1 to the side, and the log names the connector.
    Piece({{0, 0, 48}, {0, 0, 96}});
    builder->BuildLaneConnections();
    EXPECT_THAT(Merged(0).back(), IsAt(Vector3{0, 0, 96}));
    EXPECT_THAT(Merged(1).back(), IsAt(Vector3{1, 0, 48}));
    EXPECT_TRUE(log.Has("Lane_1 reached an already processed connector: Lane_0_Start (Piece2, lane 0, Start)."));
}

TEST_F(Authoring, MarkersTellWhatTheyLack) {
    // The markers report one lack at a time, so the test supplies waypoints, then a template, and
    // reads the next message after each.
    const Ref<LoopRoadDebugMarkers> ring = builder->object->Add<LoopRoadDebugMarkers>();
    ring->CreateDebugMarkers();
    EXPECT_TRUE(log.Has("Road altında en az 2 waypoint bulunmalı."));
    for (const char* name : {"WP_x", "WP_12"}) SceneObject::Make(name, ring->transform);
    // A name without a number is sorted to the end, though this waypoint was made first.
    EXPECT_EQ(ring->GetWaypoints().back()->object->name, "WP_x");
    ring->CreateDebugMarkers();
    EXPECT_TRUE(log.Has("Marker Prefab atanmalı."));
    ring->markerTemplate = SceneObject::Make("Marker");
    ring->CreateDebugMarkers();
    // Neither waypoint has been moved since it was made, so there is no length to spread markers
    // over.
    EXPECT_TRUE(log.Has("Lane uzunluğu hesaplanamadı."));
}

TEST_F(Authoring, GuidesAnswerWithTheNearestLaneThatThereIs) {
    const Ref<PlayerLaneGuide> guide = builder->object->Add<PlayerLaneGuide>();
    EXPECT_EQ(guide->GetLaneTargetPoint(0, 120, 2), (Vector3{-3.5f, 2, 120}));
    // There is no lane 7, so the answer is the centre of the rightmost one.
    EXPECT_EQ(guide->GetLaneCenterX(7), 3.5f);
    const Ref<RoadPathLaneManager> manager = builder->object->Add<RoadPathLaneManager>();
    // -1 tells that the manager has no lanes at all yet.
    EXPECT_EQ(manager->GetLeftLaneIndex(0), -1);
    // The first piece has no points and must be passed over. From x = 3 the lane at 4 is nearer
    // than the one at 0, which gives index 2.
    manager->lanes = {&Piece({}), &Piece({{0, 0, 0}, {0, 0, 50}}), &Piece({{4, 0, 0}, {4, 0, 50}})};
    EXPECT_EQ(manager->GetNearestLaneIndex({3, 0, 20}), 2);
    // To the right of the last lane there is none, so the index stays.
    EXPECT_EQ(manager->GetRightLaneIndex(2), 2);
}

TEST_F(Authoring, TheWorkshopMakesLanesThatTrafficDrivesOn) {
    Scenes::LoadNow("LaneWorkshop");
    RunSeconds(1);
    const Ref<TrafficController> traffic = Scenes::FindFirst<TrafficController>();
    ASSERT_EQ(traffic->LaneCount(), 4);
    // Without this, an empty list would let the loop below pass without checking a single car.
    ASSERT_FALSE(traffic->ActiveTrafficCars().empty());
    const Ref<TrafficDirectionToggle> toggle = Scenes::FindFirst<TrafficDirectionToggle>();
    toggle->ToggleDirection();
    EXPECT_EQ(toggle->playerCar->Position().z, 60);
    // After the toggle each car has to be between 18 and 46 from the player's car.
    for (const Ref<TrafficCar>& car : traffic->ActiveTrafficCars())
        EXPECT_NEAR(Distance(car->transform->Position(), toggle->playerCar->Position()), 32, 14);

    const List<RoadLane>& sketch = Scenes::FindObject("Sketch")->Get<RoadPath>()->lanes;
    ASSERT_EQ(sketch.Count(), 2);
    EXPECT_THAT(sketch[1].startConnector->transform->Position(), IsAt(Vector3{-72, 0, 30}));

    const Ref<LoopRoadDebugMarkers> ring = Scenes::FindFirst<LoopRoadDebugMarkers>();
    // The start point is set before the markers are made, as the places expected below are those
    // for this start.
    ring->startPoint = SceneObject::Make("Start")->transform;
    ring->startPoint->SetPosition({50, 0, 5});
    ring->CreateDebugMarkers();
    ASSERT_EQ(ring->markerParent->ChildCount(), 8);
    const Transform& second = *ring->markerParent->Find("DebugMarker_2");
    EXPECT_THAT(second.Position(), IsAt(Vector3{70, 4, -30}));
    // The matcher for places serves for directions too: the marker has to face along -z.
    EXPECT_THAT(second.Forward(), IsAt(Vector3{0, 0, -1}));
    EXPECT_EQ(second.Get<WorldText>()->Text(), "2");
}

}  // namespace
