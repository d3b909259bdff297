#include "roads/course/road.h"

#include "engine/assets/content.h"
#include "engine/physics/physics.h"
#include "engine/render/mesh_filter.h"
#include "engine/render/renderer.h"
#include "roads/road_assets.h"
#include "roads/scenery/land.h"
#include "roads/scenery/road_view.h"
#include "support/engine_test.h"
#include "traffic/lanes/flat_geometry.h"

namespace {

class EachRoad : public EngineTest, public testing::WithParamInterface<std::string> {
protected:
    const Ref<Road> road = Assets::Load<Road>(GetParam());
    const RoadCourse& course = road->Course();
};

INSTANTIATE_TEST_SUITE_P(Roads, EachRoad, testing::ValuesIn(RoadAssets("Road")));

TEST_P(EachRoad, ItsBendsSlopesAndCrestsSuitARaceAndItKeepsAwayFromItself) {
    for (float at = 0; at < course.Length(); at += RoadCourse::kStep) {
        const RoadCourse::Place here = course.At(at), next = course.At(at + RoadCourse::kStep);
        ASSERT_NEAR(Distance(here.position, next.position), RoadCourse::kStep, 0.1) << at;
        ASSERT_LT(std::abs(course.CurvatureAt(at)), 1 / 235.f) << at;
        ASSERT_LT(std::abs(here.forward.y), 0.06f) << at;
        const float liftAt300Kmh = (here.forward.y - next.forward.y) / RoadCourse::kStep * 83 * 83;
        ASSERT_LT(liftAt300Kmh, 4) << at;
        for (float other = 700; other < course.Length() - 700; other += 96)
            ASSERT_GT(Distance(here.position, course.At(at + other).position), 430) << at;
    }
}

TEST_P(EachRoad, NothingStandsInTheWayOfTheCarsAndItIsLightToDraw) {
    constexpr float kHeadroom = 4.5f;
    // The road by squares of the ground, each with a distance along it from which to look for the nearest place.
    auto squareOf = [](Vector3 point) { return FloorToInt(point.x / 16) * 4096 + FloorToInt(point.z / 16); };
    std::unordered_map<int, float> near;
    for (float at = 0; at < course.Length(); at += 4)
        for (float across = -20; across <= 20; across += 4) near[squareOf(course.At(at).Beside(across))] = at;

    const auto distanceTo = [&](Vector3 point) -> std::optional<float> {
        const auto found = near.find(squareOf(point));
        if (found == near.end()) return {};
        const RoadCourse::Place place = course.At(found->second);
        return found->second + Dot(point - place.position, place.forward);
    };
    const auto expectOutOfTheWay = [&](Vector3 point, const std::string& name) {
        const std::optional<float> at = distanceTo(point);
        if (!at) return;
        const RoadCourse::Place place = course.At(*at);
        const float across = std::abs(Dot(point - place.position, place.right)), up = point.y - place.position.y;
        const bool overLanes = across > Road::kMedian + 0.15f && across < road->HalfWidth() - 0.15f;
        ASSERT_FALSE(overLanes && up > 0.1f && up < kHeadroom) << name << " at " << *at << ": " << across << ", " << up;
    };

    size_t triangles = 0;
    for (const Ref<MeshFilter>& filter : road->Template()->transform->Find("Scenery")->GetAllInChildren<MeshFilter>(true)) {
        const Mesh& mesh = *filter->SharedMesh();
        for (const Vector3 point : mesh.Positions()) ASSERT_NO_FATAL_FAILURE(expectOutOfTheWay(point, filter->object->name));
        for (const Mesh::Part& part : mesh.Parts()) {
            triangles += part.indices.size() / 3;
            // What is tall has no corner between the road and the headroom, but edges that go through there.
            for (size_t i = 0; i < part.indices.size(); ++i) {
                const Vector3 from = mesh.Positions()[part.indices[i]];
                const Vector3 to = mesh.Positions()[part.indices[i % 3 == 2 ? i - 2 : i + 1]];
                const std::optional<float> at = distanceTo(from);
                if (!at) continue;
                const float middle = course.At(*at).position.y + kHeadroom / 2;
                if ((from.y < middle) == (to.y < middle)) continue;
                const Vector3 between = from + (to - from) * ((middle - from.y) / (to.y - from.y));
                ASSERT_NO_FATAL_FAILURE(expectOutOfTheWay(between, filter->object->name));
            }
        }
    }
    EXPECT_LT(triangles, 600'000u);
    EXPECT_LT(road->Template()->GetAllInChildren<Transform>(true).Count(), 900);
}

TEST_P(EachRoad, WhatStandsFarFromItStandsOnTheGroundThatIsDrawn) {
    const Land land(*road);
    Facets drawn;
    for (int tile = 0; tile < Land::kTilesAcross * Land::kTilesAcross; ++tile) land.AddTile(drawn, tile);
    Mesh ground;
    drawn.Fill(ground);
    const auto heightAt = [&](Vector3 spot) {
        const auto& corners = ground.Positions();
        const auto& indices = ground.Parts()[0].indices;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vector3 a = corners[indices[i]], b = corners[indices[i + 1]], c = corners[indices[i + 2]];
            if (std::abs(a.x - spot.x) > 64 || std::abs(a.z - spot.z) > 64) continue;
            const Vector3 up = Cross(b - a, c - a);
            const auto isInside = [&](Vector3 from, Vector3 to) { return Cross(to - from, (spot - from).Flat()).y >= -0.1f; };
            if (isInside(a.Flat(), b.Flat()) && isInside(b.Flat(), c.Flat()) && isInside(c.Flat(), a.Flat()))
                return a.y - Dot((spot - a).Flat(), up.Flat()) / up.y;
        }
        return -FLT_MAX;
    };
    for (float at = 0; at < course.Length(); at += 500)
        for (const float out : {216.f, 230.f, 500.f})
            if (const Land::Spot spot = land.At(at, RoadSide::Right, out); !spot.nearRoad)
                EXPECT_NEAR(spot.position.y, heightAt(spot.position), 0.1) << at << ", " << out;
}

// The plainer qualities show only the layer "Vista" beyond a few hundred metres.
TEST_P(EachRoad, WhatStandsTallIsSeenToTheHorizonOrRisesOutOfTheGround) {
    constexpr float kTall = 12;  // m, beyond what the road's steepest slope explains
    const SceneObject& root = *road->Template();
    for (const Ref<MeshFilter>& filter : root.GetAllInChildren<MeshFilter>(true)) {
        const bool sinks = root.GetInChildren<RoadView>(true)->sinkingProps.Contains(filter->Get<Renderer>());
        if (sinks || filter->object->layer == LayerNamed("Vista") || filter->SharedMesh()->VertexCount() == 0) continue;
        const auto [low, high] = std::ranges::minmax(filter->SharedMesh()->Positions(), {}, &Vector3::y);
        const float foot = std::max(low.y, 0.f);  // posts reach far into the ground
        EXPECT_LT(high.y - foot, kTall + 0.06f * FlatDistance(high, low)) << filter->object->name;
    }
}

TEST(RoadCourse, WhatIsNoLoopIsRefused) {
    const RoadLeg straight{.straight = 500}, corner{.bend = 90, .radius = 200};
    const RoadCourse square({straight, corner, straight, corner, {.straight = 560}, corner, straight, corner});
    EXPECT_LT(Distance(square.At(-0.01f).position, square.At(0).position), 0.02f);
    EXPECT_NEAR(square.LegEnd(0) - square.LegStart(0), square.LegEnd(4) - square.LegStart(4), RoadCourse::kLegUnit);

    EXPECT_THROW(RoadCourse({straight, corner, straight, corner, straight, corner}), std::invalid_argument);
    EXPECT_THROW(RoadCourse({straight, corner, straight, corner, {.straight = 5000}, corner, straight, corner}),
                 std::invalid_argument);
    EXPECT_THROW(RoadCourse({corner, corner, corner, {.bend = 90}}), std::invalid_argument);
}

TEST_F(EngineTest, TriggersOfATrackMeetOnlyThoseOfCars) {
    auto meet = [](const char* a, const char* b) {
        return LayerMask({a}) && LayerMask({b}) && !Physics::AreLayersIgnored(LayerNamed(a), LayerNamed(b));
    };
    EXPECT_TRUE(meet("Checkpoint", "PlayerCarTriggerCollider"));
    EXPECT_TRUE(meet("Checkpoint", "AICarTriggerCollider"));
    EXPECT_FALSE(meet("Checkpoint", "Traffic"));
    EXPECT_FALSE(meet("AICarTriggerCollider", "Barrier"));
    EXPECT_FALSE(meet("ResetLayer", "Traffic"));
    EXPECT_TRUE(meet("ResetLayer", "Road"));
}

}  // namespace
