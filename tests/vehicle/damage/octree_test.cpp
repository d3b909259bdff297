/*
 * Compares the octree's nearest vertex with a plain scan over the same points, and checks when
 * nodes split and which child box takes a point.
 */
#include "vehicle/damage_fx/damage/octree.h"

#include <gtest/gtest.h>

#include "engine/math/random.h"

TEST(Octree, FindsWhatAScanOfAllPointsFinds) {
    Torvex_Octree tree(Bounds{{}, Vector3::One()});
    EXPECT_EQ(tree.FindNearestVertex({1, 2, 3}), Vector3());
    const auto anywhere = [](float reach) {
        return Vector3{Random::Range(-reach, reach), Random::Range(-reach, reach), Random::Range(-reach, reach)};
    };
    std::vector<Vector3> points;
    // The root stays a leaf up to 5000 points. The 5001st splits it and moves them all into its
    // eight children.
    while (points.size() <= 5000) {
        ASSERT_TRUE(tree.root.IsLeaf());
        tree.Insert(points.emplace_back(anywhere(1)));
    }
    ASSERT_EQ(tree.root.children.size(), 8u);
    EXPECT_TRUE(tree.root.vertices.empty());
    for (int i = 0; i < 50; ++i) {
        // Alternates between queries among the points and queries from far outside.
        const Vector3 point = anywhere(i % 2 ? 1 : 30);
        EXPECT_EQ(tree.FindNearestVertex(point), NearestVertexSearch{point}.Consider(points).best);
    }
}

TEST(Octree, APointOnABorderGoesToTheFirstBoxAndOneOutsideToTheNearest) {
    Torvex_Octree tree(Bounds{{}, Vector3::One()});
    Torvex_Octree::Subdivide(tree.root);
    // The box number adds 1 for a high x, 2 for y and 4 for z, so (-0.5, 0.5, 0.5) goes to 2 + 4 =
    // 6. A zero counts as low.
    const std::pair<Vector3, size_t> cases[] = {{{0, 0, 0}, 0}, {{0.5f, 0, 0}, 1}, {{-0.5f, 0.5f, 0.5f}, 6}, {{9, 9, 9}, 7}};
    for (const auto& [point, box] : cases) {
        tree.Insert(point);
        EXPECT_EQ(tree.root.children[box].vertices, std::vector{point});
    }
    tree.maxVerticesPerNode = 2;
    // More equal points than a node may hold: splitting has to end somewhere, or Insert would
    // never return.
    for (int i = 0; i < 10; ++i) tree.Insert({0.3f, 0.3f, -0.3f});  // no depth parts these
    EXPECT_EQ(tree.FindNearestVertex({0.3f, 0.4f, -0.3f}), (Vector3{0.3f, 0.3f, -0.3f}));
}
