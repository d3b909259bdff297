// Fades one cube into another, with all their smaller copies.
#pragma once

#include "engine/core/object.h"

class CubeTexture;
class Material;
class Shader;

class TrackReflectionBlend {
public:
    static constexpr const char* ShaderName = "Hidden/Quenbrel/Track Reflection Blend";

    static int SizeFor(int sourceSize, int cap);  // a power of two from 16 to 1024; a cap below 1 is none

    const Ref<CubeTexture>& Result() const { return result; }  // empty before Resize and after Release
    void Resize(int size);
    void Release();

    // It is drawn with the next picture. Without a shader, the one of ShaderName serves; false when that cannot blend.
    bool Blend(const Ref<Shader>& shader, const Ref<CubeTexture>& a, const Ref<CubeTexture>& b, float alpha);
    void DrawNow();

    int Updates() const { return updates; }
    double CpuMsPerUpdate() const { return cpuSamples == 0 ? 0 : cpuMsTotal / cpuSamples; }

private:
    struct Sources {
        Ref<Material> material;
        Ref<CubeTexture> a, b;
        float alpha = 0;
        void Draw(CubeTexture& into, int face) const;
    };

    Ref<CubeTexture> result;
    std::shared_ptr<Sources> sources;  // that the result is drawn from
    Ref<Material> material;
    int updates = 0, cpuSamples = 0;
    double cpuMsTotal = 0;
};
