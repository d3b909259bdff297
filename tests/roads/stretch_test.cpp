// What every stretch owes to the races that run on it.
#include "roads/course/stretch.h"

#include "career/constants/race_constants.h"
#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "race/core/additive_references.h"
#include "race/police/emergency_lane_detector.h"
#include "race/track/check_points.h"
#include "race/track/track_constants.h"
#include "race/track/track_lists.h"
#include "roads/road_assets.h"
#include "support/engine_test.h"
#include "traffic/spawning/traffic_controller.h"

namespace {

class EachStretch : public EngineTest, public testing::WithParamInterface<std::string> {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        stretch = Assets::Load<Stretch>(GetParam());
        ASSERT_TRUE(stretch);
        EXPECT_GE(AllTracks_SO::Instance()->GetIndex(stretch), 0) << "no race runs on it";
        root = Clone(Assets::Load<SceneObject>(stretch->additiveScene));
        references = root->GetInChildren<ReferenceManager_RacingSystem_Additive>();
        Physics::SyncTransforms();
    }

    static bool Hits(Vector3 from, Vector3 direction, float reach, const char* layer, RayHit& hit) {
        return Physics::Raycast({from, direction}, hit, reach, LayerMask({layer}));
    }
    static bool IsOnRoad(Vector3 point) {
        RayHit hit;
        return Hits(point + Vector3::Up(), -Vector3::Up(), 2, "Road", hit) && std::abs(hit.point.y - point.y) < 0.03f;
    }
    static void ExpectFromBarrierToBarrier(const Transform& gate) {
        for (const float side : {-1.f, 1.f}) {
            RayHit hit;
            ASSERT_TRUE(Hits(gate.Position() + Vector3::Up(), gate.Right() * side, 30, "Barrier", hit)) << gate.object->name;
            EXPECT_LT(hit.distance, gate.Get<BoxCollider>()->Size().x / 2) << gate.object->name;
        }
    }

    Ref<Stretch> stretch;
    Ref<SceneObject> root;
    Ref<ReferenceManager_RacingSystem_Additive> references;
};

INSTANTIATE_TEST_SUITE_P(Roads, EachStretch, testing::ValuesIn(RoadAssets("Stretch")));

TEST_P(EachStretch, ItsLanesGoRoundOnTheRoadWithTheirSeamOutOfTheRace) {
    ASSERT_EQ(Scenes::FindAllWithTag("LaneRoot").Count(), 1);
    const TrafficLanes& lanes = root->GetInChildren<TrafficController>()->Lanes();
    ASSERT_EQ(lanes.Count(), 2 * stretch->road->lanes);
    for (int lane = 0; lane < lanes.Count(); ++lane) {
        const List<Vector3>& points = lanes[lane]->waypoints;
        EXPECT_GE(points.Count(), 250);
        EXPECT_LT(Distance(points.front(), points.back()), 0.01f);
        EXPECT_EQ(lanes[lane]->IsRightLane(), (lane + 1) % stretch->road->lanes == 0);
        for (const Vector3 point : points) ASSERT_TRUE(IsOnRoad(point)) << lanes[lane]->name;
        for (float metres = -180; metres < stretch->length + 600; metres += 10)
            ASSERT_GT(Distance(stretch->OnLane(metres), points[0]), 15);
    }
}

TEST_P(EachStretch, FromEachSlotACarRollsStraightOnWithinItsLane) {
    const List<Ref<Transform>>& slots = references->trackConstants->spawnPositions;
    ASSERT_EQ(slots.Count(), 5);
    const TrafficLanes& lanes = root->GetInChildren<TrafficController>()->Lanes();
    for (const Ref<Transform>& slot : slots) {
        EXPECT_TRUE(IsOnRoad(slot->Position()));
        const Vector3 ahead = slot->Position() + slot->Forward().Flat().Normalized() * 450;
        int followed = 0;
        for (int lane = 0; lane < lanes.Count(); ++lane) {
            Vector3 nearest, forward;
            lanes[lane]->TryGetClosestPointAndForward(ahead, nearest, forward);
            followed += Distance(nearest.Flat(), ahead.Flat()) < 0.3f && Dot(forward, slot->Forward()) > 0.99f;
        }
        EXPECT_EQ(followed, 1) << slot->object->name;
    }
}

TEST_P(EachStretch, ItsShoulderIsTheEmergencyLaneAndNoLaneIs) {
    const auto& rules = RaceConstants_SO::Instance()->emergencyLanePolice;
    EmergencyLaneDetector detector = EmergencyLaneDetector::CreateFromScene(rules.laneEdgeOffset, rules.maxEdgeOffset).value();
    const int shoulder = stretch->road->lanes;
    for (float metres = 0; metres < stretch->length; metres += 400)
        for (int lane = 0; lane <= shoulder; ++lane)
            EXPECT_EQ(detector.IsInEmergencyLane(stretch->OnLane(metres, lane), stretch->At(metres).forward), lane == shoulder)
                << metres;
}

TEST_P(EachStretch, NoCarGetsPastACheckpointOrTheFinish) {
    const CheckPointColliders& checkpoints = references->checkPoints->CheckPointColliders;
    const int count = checkpoints.totalCheckpointCount;
    EXPECT_EQ(checkpoints.colliderList.Count(), count);
    ASSERT_EQ(checkpoints.colliderTransformList.Count(), count);
    ASSERT_EQ(stretch->aiRoute.Count(), count + 2);
    EXPECT_EQ(stretch->StartCPIndex, 7);
    EXPECT_EQ(stretch->FinishCPIndex, count - 1);
    EXPECT_NEAR(stretch->CalculatedLength, stretch->length - 175, 45);
    for (int i = 0; i < count; ++i) {
        const Transform& gate = *checkpoints.colliderTransformList[i];
        EXPECT_EQ(gate.object->tag, "CheckPoint");
        EXPECT_NEAR(Distance(Vector2{gate.Position().x, gate.Position().z}, stretch->aiRoute[i + 1]), 0, 0.01);
        EXPECT_TRUE(IsOnRoad(gate.Position()));
        ExpectFromBarrierToBarrier(gate);
    }

    const List<Ref<SceneObject>> finishes = Scenes::FindAllWithTag("Finish");
    ASSERT_EQ(finishes.Count(), 1);
    EXPECT_TRUE(finishes[0]->transform->IsChildOf(references->finishPointGO.Get()));
    EXPECT_LT(Distance(finishes[0]->transform->Position(), checkpoints.colliderTransformList.back()->Position()), 0.01f);
    ExpectFromBarrierToBarrier(*finishes[0]->transform);
    EXPECT_TRUE(references->gameOverFinishLineStateDrivenCamera);
    for (const EmptyReferenceIn& empty : EmptyReferences(*root)) ADD_FAILURE() << empty.where << "." << empty.member;
}

}  // namespace
