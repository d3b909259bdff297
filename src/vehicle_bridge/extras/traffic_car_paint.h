#pragma once

#include "engine/objects/scene_object.h"
#include "vehicle_bridge/extras/impact_paint_source.h"

class Material;
class Renderer;

// Gives a traffic car one of its paints, by chance.
class TrafficCarPaint : public Component, public IImpactFxPaintSource {
public:
    struct Entry {
        Ref<Material> material;
        float weight = 1;  // how often, among the others
    };
    List<Ref<Renderer>> bodyRenderers;
    List<Entry> materialPool;

    Ref<Material> PickMaterial() const;
    void ApplyRandomMaterial();  // in place of every material with the same shader
    std::optional<Color> TryGetImpactPaint() const override;

private:
    Ref<Material> applied;
};
