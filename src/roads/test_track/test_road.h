// A road along points: what one sees and drives on, and where its middle runs. For test tracks.
#pragma once

#include "engine/objects/scene_object.h"

class CollisionMesh;
class MeshBuilder;
class PhysicsMaterial;

class TestRoad : public Component {
public:
    List<Vector3> points;  // of its middle, within the object; the road bends through them
    bool closed = false;   // the last point leads to the first one
    float width = 12;      // m
    float piece = 3;       // m, length of the pieces that it is made of
    float posts = 30;      // m from one pair of posts beside it to the next; 0: none
    bool lines = true;     // painted ones
    Color color = {0.20f, 0.20f, 0.215f, 1};
    Ref<PhysicsMaterial> surface;

    // By the distance from its beginning. A closed road goes on for ever, another one ends at its ends.
    float Length() const { return length; }
    Vector3 At(float distance) const;
    Vector3 DirectionAt(float distance) const;
    float CurvatureAt(float distance) const;  // 1/m; positive: to the right
    // Where it is nearest to a point; looks only around `from` when that is told.
    float Nearest(Vector3 point, std::optional<float> from = {}) const;

    void Awake();

private:
    Vector3 Sample(int index) const;  // the sample of that number, in the world
    int Samples() const { return static_cast<int>(middle.size()); }
    void FindMiddle();
    int Rows() const { return closed ? Samples() : Samples() - 1; }
    Vector3 Across(int row) const;
    void Build();
    void AddSurface(MeshBuilder& road, CollisionMesh& solid) const;
    void AddKerbs(MeshBuilder& road) const;
    void BuildMarks(Transform& road) const;
    void BuildPosts();

    std::vector<Vector3> middle;  // evenly spaced, in the world
    float length = 0, step = 1;
};
