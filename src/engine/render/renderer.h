// What puts an object into the picture. A coloured box, from content:
//
//     { "template": "Box", "position": [0, 0.5, 0], "scale": [1, 1, 4], "set": { "color": "#B01020" } }
//
// "Sphere", "Cylinder" and "Plane" go the same way. With a mesh and materials of one's own:
//
//     "components": [ { "kind": "MeshFilter", "mesh": "@BoxMesh" }, { "kind": "MeshRenderer", "materials": ["@Asphalt"] } ]
//
// A camera and light: { "template": "Daylight" }, { "template": "Camera", "position": [0, 2, -8] }.
// ./play --preview NAME turns a template in front of a camera.
#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/material.h"

class LodGroup;
class Mesh;
class MeshFilter;
struct RendererRow;

enum class ShadowCasting { Off, On, ShadowOnly };
// Off: it mirrors only what the whole scene does. Simple: one probe, the smallest around its middle. The other two blend two
// probes by how much of its bounds each holds; where there is no second one, BlendProbesAndSkybox takes the sky for it.
enum class ReflectionProbeUsage { Off, BlendProbes, BlendProbesAndSkybox, Simple };

class Renderer : public Component, private PlaceWatcher {
public:
    // The materials as they are shared with others, one for each part of the shape.
    const List<Ref<Material>>& SharedMaterials() const { return materials; }
    void SetSharedMaterials(const List<Ref<Material>>& next);
    Ref<Material> SharedMaterial(int part = 0) const;
    // Copies of this renderer's own, made when they are first asked for. Their names end in " (Instance)".
    const List<Ref<Material>>& OwnMaterials();
    Ref<Material> OwnMaterial(int part = 0);

    // Values that come before those of the materials, for this renderer alone: all its parts, or one.
    const PropertyValues& Values(int part = -1) const;
    void SetValues(PropertyValues next, int part = -1);
    void SetValue(PropertyId id, float value);  // one of those for all parts, in place: for values that change in every frame
    bool HasValues() const { return !values.empty(); }
    const PropertyValues& ValuesFor(int part) const { return Values(part).Empty() ? Values() : Values(part); }

    ShadowCasting shadowCasting = ShadowCasting::On;
    bool receivesShadows = true;
    ReflectionProbeUsage reflectionProbeUsage = ReflectionProbeUsage::Simple;
    Ref<Transform> probeAnchor;        // where it takes its probe from; empty: the middle of its bounds
    float drawDistance = 0;            // m from the camera to its bounds; 0: as far as the camera sees
    bool forcedOff = false;            // not drawn, while it stays enabled
    uint32_t renderingLayers = 1;      // bits apart from the object's layer, for passes that choose objects by them
    uint32_t userValue = 0;            // shaders read its bits with UserValue()
    // Belongs into each userValue with bits: the word travels as a float, and graphics cards may make 0 of a very small one.
    static constexpr uint32_t kNormalFloat = 0x3F800000;
    int sortingOrder = 0;              // see-through ones with a greater number are drawn later

    virtual Bounds LocalBounds() const = 0;
    const Bounds& GetBounds() const;   // in the world
    bool WasSeen() const;              // by any camera in the last frame that was drawn
    virtual Mesh* DrawnMesh() const = 0;

    // The shorthand of content: a base colour of its own for the first part, which is the paint of cars.
    std::optional<Color> OwnColor() const;
    void SetOwnColor(std::optional<Color> color);

    bool IsChosen() const { return LodFade() != 0; }   // its level of detail is the one that the last camera shows
    static const std::vector<Renderer*>& All();   // that are active
    void OnEnable();
    void OnDisable();

protected:
    Renderer() = default;
    ~Renderer() override;

private:
    friend class SceneDrawing;
    friend class LodGroup;
    friend class RendererGrid;

    float LodFade() const;
    void OnMoved() override;

    List<Ref<Material>> materials;
    std::vector<PropertyValues> values;    // of all parts, then of each
    std::vector<bool> own;                 // which materials are its own
    mutable Bounds bounds;
    mutable uint32_t boundsFrom = UINT_MAX;
    mutable Bounds boundsOf;
    size_t place = SIZE_MAX;               // among all
    int seenInFrame = -1;
    RendererRow* row = nullptr;            // of the grid
    size_t placeInRow = 0;
    int restsFromFrame = 0;
    Ref<LodGroup> group;                   // that chooses it
    float lodFade = 1;                     // 0: another level of detail is shown
};

class MeshRenderer : public Renderer {
public:
    Bounds LocalBounds() const override;
    Mesh* DrawnMesh() const override;

private:
    mutable Ref<MeshFilter> filter;
};
