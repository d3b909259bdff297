#include "graphics/road_reflections/track_reflection_blend.h"

#include "engine/render/cube_texture.h"
#include "engine/render/material.h"

int TrackReflectionBlend::SizeFor(int sourceSize, int cap) {
    const int size = std::clamp(cap > 0 ? std::min(cap, sourceSize) : sourceSize, 16, 1024);
    const auto above = static_cast<int>(std::bit_ceil(static_cast<unsigned>(size)));
    return size - above / 2 < above - size ? above / 2 : above;
}

void TrackReflectionBlend::Resize(int size) {
    if (result && result->Width() == size) return;
    result = New<CubeTexture>(size, PixelFormat::Rg11B10F);
    result->name = "TrackReflection Blend";
}

void TrackReflectionBlend::Release() {
    result = nullptr;
    material = nullptr;
}

bool TrackReflectionBlend::Blend(const Ref<Shader>& shader, const Ref<CubeTexture>& a, const Ref<CubeTexture>& b, float alpha) {
    static const PropertyId idA("_TrackReflA"), idB("_TrackReflB"), idDecodeA("_TrackReflDecodeA"),
        idDecodeB("_TrackReflDecodeB"), idParams("_TrackReflParams"), idLod("_TrackReflLod");
    if (!material) material = New<Material>(shader ? shader : Shader::Find(ShaderName));
    if (!material->Has(idA)) return false;

    const auto finerBy = [this](const Ref<CubeTexture>& source) {
        return std::log2(static_cast<float>(source->Width()) / static_cast<float>(result->Width()));
    };
    material->SetTexture(idA, a);
    material->SetTexture(idB, b);
    material->SetVector(idDecodeA, a->DecodeValues());
    material->SetVector(idDecodeB, b->DecodeValues());
    material->SetVector(idLod, {finerBy(a), finerBy(b), 0, 0});
    result->DrawWhenNeeded([material = material, a, b, alpha](CubeTexture& into, int face) {
        a->Finish();
        b->Finish();
        for (int mip = 0; mip < into.MipCount(); ++mip) {
            const auto size = static_cast<float>(std::max(into.Width() >> mip, 1));
            material->SetVector(idParams, {alpha, static_cast<float>(mip), static_cast<float>(face), size});
            into.DrawFace(face, mip, *material);
        }
    });
    ++updates;
    return true;
}

void TrackReflectionBlend::DrawNow() {
    const auto began = std::chrono::steady_clock::now();
    result->Finish();
    cpuMsTotal += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count();
    ++cpuSamples;
}
