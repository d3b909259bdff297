#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class CarRealtimeReflectionProfile_SO;
class Material;
class Renderer;

// Glass and chrome mirror the live cube through twins of their materials, which are made once and kept.
class MaterialTwins {
public:
    void Swap(const List<Ref<Renderer>>& renderers, const CarRealtimeReflectionProfile_SO& profile, bool toTwin);
    int Count() const { return static_cast<int>(twinBySource.size()); }

private:
    Ref<Material> GetTwin(const Ref<Material>& source, const CarRealtimeReflectionProfile_SO& profile);
    Ref<Material> PlainOf(const Ref<Material>& material, const CarRealtimeReflectionProfile_SO& profile);
    void Pair(const Ref<Material>& plain, const Ref<Material>& twin);

    std::map<Ref<Material>, Ref<Material>> twinBySource, sourceByTwin;
};
