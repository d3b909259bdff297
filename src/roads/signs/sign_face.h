// Electronic signs never change their shape: each cell is a square that shows another part of one picture.
#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/mesh.h"

// Places in the picture: top left, top right, bottom left, bottom right.
using CellCorners = std::array<Vector2, 4>;
constexpr CellCorners CellAt(float left, float top, float right, float bottom) {
    return {{{left, top}, {right, top}, {left, bottom}, {right, bottom}}};
}

// What all signs of one kind share.
struct SignKind {
    const char* logName;
    List<CellCorners> markers;  // by which the cells of a sign's mesh are known

    // By the id of the source mesh.
    std::map<uint64_t, List<int>> cellVertices;
    std::map<std::pair<uint64_t, std::string>, Ref<Mesh>> stillMeshes;  // and what they show

    void ResetSharedCaches();
};

// A flat mesh with the markers of a kind of sign. It is read looking along z.
class SignFaceMesh : public Mesh {
public:
    bool arrow = false;  // else a board for messages
    Vector2 size = {1, 1};

    void OnLoaded() override;
};

class ElectronicSign : public Component {
public:
    bool pauseWhenOffscreen = true;
    Ref<Mesh> sourceMeshRef;  // none: that of its object
    bool baked = false;       // the mesh shows all there is already: the sign does nothing

    bool IsBaked() const { return baked; }

    void Awake();

protected:
    virtual SignKind& Kind() const = 0;
    virtual void Apply() = 0;  // what it shows has changed

    void Changed();
    bool HasRunOut(float& timer) const;  // counts it down, unless nobody looks
    // A sign that never changes shares its mesh with all that show the same, and rests. Others have their own.
    void ShowStill(const std::string& content, const List<CellCorners>& cells);
    void ShowMoving(const List<CellCorners>& cells);

private:
    bool Initialize();
    void Write(Mesh& mesh, const List<CellCorners>& cells) const;

    Ref<Mesh> source, own;
    bool isAwake = false;
};
