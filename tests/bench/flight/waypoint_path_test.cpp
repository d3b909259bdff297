#include "bench/flight/waypoint_path.h"
#include "support/engine_test.h"

class WaypointPathTest : public EngineTest {
protected:
    // A piece of road whose lane 1 runs along z.
    static void AddRoad(List<float> waypoints, std::string lane = "Lane_1") {
        Transform* const root = SceneObject::Make("WaypointRoot")->transform;
        Transform* const folder = SceneObject::Make(lane, root)->transform;
        for (const float z : waypoints) SceneObject::Make("WP", folder)->transform->SetPosition({0, 0, z});
    }
    static WaypointPath Build(float near = 0) { return BuildLanePath({0, 0, near}, 1); }
};

TEST_F(WaypointPathTest, PiecesThatNearlyTouchAreOneWayWhicheverWayTheyRun) {
    AddRoad({300, 400});
    AddRoad({0, 100, 100.05f, 200});
    AddRoad({295, 205}, "Lane_7");  // the other way, and of another name
    const WaypointPath found = Build();
    EXPECT_EQ(found.message, "path pieces=3 chained=3 length=400m loopGap=400m");
    EXPECT_TRUE(found.IsLongEnough());
    EXPECT_EQ(found.path.Points().Count(), 7);  // two lie on one place
}

TEST_F(WaypointPathTest, AGapEndsTheWay) {
    AddRoad({0, 90});
    AddRoad({110, 400});
    EXPECT_EQ(Build().message, "path pieces=2 chained=1 length=90m loopGap=90m");
    EXPECT_FALSE(Build().IsLongEnough());
    EXPECT_EQ(Build(300).message, "path pieces=2 chained=1 length=290m loopGap=290m");  // it begins with the nearest piece
}

TEST_F(WaypointPathTest, WithoutTheLaneThereIsNone) {
    AddRoad({0, 400}, "Lane_2");
    AddRoad({0}, "Lane_1");  // a point is no way
    EXPECT_EQ(Build().message, "path none");
    EXPECT_FALSE(Build().IsLongEnough());
}
