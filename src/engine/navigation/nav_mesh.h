// Where agents can go, and the ways there. The mesh is worked out of the shapes of the ground when it is first needed.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/vector.h"

class CollisionMesh;

class NavMeshData : public DataAsset {
public:
    NavMeshData();
    ~NavMeshData() override;

    struct Block {
        Vector3 center, size;
    };
    // Floors and obstacles alike, in the world.
    List<Block> blocks;
    List<Ref<CollisionMesh>> meshes;

    float agentRadius = 1.2f, agentHeight = 3;  // m
    float highestStep = 0.4f;                   // m
    float steepestSlope = 45;                   // degrees
    float cell = 0.4f;                          // m; what is smaller is overlooked

    bool IsUnder(Vector3 place);
    // The corners of the shortest way, both ends included. It ends as near to the goal as one can get; empty off the mesh.
    List<Vector3> FindPath(Vector3 from, Vector3 to);

private:
    struct Baked;
    Baked& GetBaked();
    std::unique_ptr<Baked> baked;
};

// The meshes that are in use. A way never leads from one onto another.
class NavMesh {
public:
    static void Add(const Ref<NavMeshData>& data) { InUse().push_back(data); }
    static void Remove(const Ref<NavMeshData>& data) { InUse().Remove(data); }
    static Ref<NavMeshData> Under(Vector3 place);  // or none

private:
    static List<Ref<NavMeshData>>& InUse();
};
