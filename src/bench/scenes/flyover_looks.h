// What states of a flight change in textures, bloom, fog and see-through edges. Each puts it right again at its end.
#pragma once

#include "engine/core.h"
#include "engine/render/post_volume.h"

class Camera;
class Environment;
class Material;
class Renderer;
class Texture;

enum class FogKind;

std::string Listed(const List<float>& values);
std::string Listed(const List<int>& values);

// The textures of what is seen, but not the sky's.
class FlyoverTextures {
public:
    FlyoverTextures() = default;
    FlyoverTextures(const FlyoverTextures&) = delete;
    ~FlyoverTextures();

    void CollectAnisoTextures(const Transform* parent, const std::string& scopeRoot);  // no parent: of the whole scene
    // A level below 0: as the textures are. Scope 0: all, 1: those of the root, 2: the others. Answers what it did.
    std::string ApplyAniso(int level, bool asCap, int scope);
    bool Empty() const { return all.empty(); }

private:
    struct Found {
        Ref<Texture> texture;
        int original;
        bool inScope = false;
    };
    void CollectScope(const Transform& parent, const std::string& root);

    std::vector<Found> all;
};

// Of the first volume that says how much glows.
class FlyoverBloom {
public:
    FlyoverBloom() = default;
    FlyoverBloom(const FlyoverBloom&) = delete;
    ~FlyoverBloom();

    void ResolveBloom();
    void ApplyBloomToken(const std::string& token);
    std::string ToText() const;  // empty without one
    static std::string ResolvedText(const Camera& camera);

private:
    Ref<PostOverrides> profile;
    PostOverrides::Bloom original;
};

class FlyoverFog {
public:
    FlyoverFog() = default;
    FlyoverFog(const FlyoverFog&) = delete;
    ~FlyoverFog();

    void ApplyFogToken(const std::string& token);

private:
    Ref<Environment> scene;
    std::optional<FogKind> original;
};

class FlyoverCutoff {
public:
    FlyoverCutoff() = default;
    FlyoverCutoff(const FlyoverCutoff&) = delete;
    ~FlyoverCutoff();

    void ResolveCutoffMaterials(const List<std::string>& names);
    std::string CutoffMaterialSummary() const;
    void Apply(float cutoff) const;
    float ReadBack() const;  // -1 without materials
    bool IsAsked() const { return isAsked; }
    int Count() const { return static_cast<int>(all.size()); }

private:
    struct Found {
        Ref<Material> material;
        float original;  // -1: it has none
    };
    std::vector<Found> all;
    bool isAsked = false;  // materials were named, whether they are here or not
};
