#include "engine/render/detail/merged_meshes.h"

#include "support/engine_test.h"

namespace {

Ref<Mesh> Triangle() {
    Ref<Mesh> mesh = New<Mesh>();
    mesh->SetPositions({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->SetPart(0, {0, 1, 2});
    return mesh;
}

TEST_F(EngineTest, TwoCamerasThatSeeDifferentMeshesEachKeepTheirMergedOne) {
    const Ref<Mesh> near = Triangle(), far = Triangle();
    MergedMeshes merged;
    const auto whole = [&](std::initializer_list<Ref<Mesh>> pieces) {
        merged.Begin();
        for (const Ref<Mesh>& piece : pieces) merged.Add(*piece, 0);
        return &merged.Finish();
    };
    Mesh* const both = whole({near, far});
    Mesh* const one = whole({far});
    EXPECT_EQ(whole({near, far}), both);
    EXPECT_EQ(whole({far}), one);
    EXPECT_EQ(one->VertexCount(), 3);
    EXPECT_EQ(both->Parts()[0].indices, (std::vector<uint32_t>{0, 1, 2, 3, 4, 5}));
    EXPECT_EQ(both->Tangents()[3].x, 1);  // the second mesh
    // Others take the place of those that nobody has asked for lately.
    for (int i = 0; i < 40; ++i) EXPECT_EQ(whole({Triangle()})->VertexCount(), 3);
    EXPECT_EQ(whole({near, far})->VertexCount(), 6);
}

}  // namespace
