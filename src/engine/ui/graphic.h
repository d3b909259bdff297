// Whatever a canvas draws. A kind of graphic builds its own mesh:
//
//     class Needle : public Graphic {
//     public:
//         void BuildMesh(UiMesh& mesh) override { mesh.AddQuad(GetRect(), {0, 0, 1, 1}, GetColor()); }
//     };
#pragma once

#include "engine/ui/mesh.h"
#include "engine/ui/rect_transform.h"

class Material;
class Texture;

class Graphic : public ScreenComponent {
public:
    Graphic();

    bool raycastTarget = true;   // pointers can hit it
    bool maskable = true;        // masks above it cut it

    Color GetColor() const { return color; }
    void SetColor(Color color);
    void SetAlpha(float alpha) { SetColor(color.WithAlpha(alpha)); }
    // Multiplies everything that it draws; the mesh stays as it is. Controls show their state with it.
    Color Tint() const { return tint; }
    void SetTint(Color next) { tint = next; }
    bool IsShown() const { return shown; }   // not shown: takes hits all the same
    void SetShown(bool on) { shown = on; }
    const Ref<Material>& GetMaterial() const { return material; }  // none: the interface's own
    void SetMaterial(const Ref<Material>& next);

    Rect GetRect() const { return Place().GetRect(); }

    // The mesh is built anew before the next picture.
    void SetDirty() { dirty = true; }

    virtual void BuildMesh(UiMesh& mesh) = 0;
    virtual Texture* GetTexture() const { return nullptr; }  // none: white
    virtual Texture* GetGlyphs() const { return nullptr; }   // the letters' distance field
    virtual bool IsHit(Vector2) const { return true; }       // a point within the rectangle, in its space

protected:
    // Sets a member, and has the mesh built anew when it has changed.
    template <class T>
    bool Change(T& member, std::type_identity_t<T> value) {
        if (member == value) return false;
        member = std::move(value);
        SetDirty();
        return true;
    }

private:
    friend class CanvasDrawing;
    Color color;
    Color tint;
    Ref<Material> material;
    bool shown = true;
    bool dirty = true;
    Rect builtFor{0, 0, -1, -1};
    UiMesh mesh;
};

// Draws nothing, and still takes hits.
class NonDrawing : public Graphic {
public:
    void BuildMesh(UiMesh&) override {}
};

// A component beside a graphic that changes its mesh.
class MeshEffect {
public:
    virtual ~MeshEffect() = default;
    virtual void ChangeMesh(UiMesh& mesh) = 0;
};
