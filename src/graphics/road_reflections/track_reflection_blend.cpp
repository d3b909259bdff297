/*
 * Mixes two cube textures into a third by a share alpha. Resize has to come before Blend, which
 * reads the width of the result. Blend records the inputs and marks the result for drawing;
 * Sources::Draw fills it face by face, later or at once through DrawNow.
 */
#include "graphics/road_reflections/track_reflection_blend.h"

#include "engine/render/cube_texture.h"
#include "engine/render/material.h"

namespace {
struct Properties {
    PropertyId a{"_TrackReflA"}, b{"_TrackReflB"}, decodeA{"_TrackReflDecodeA"}, decodeB{"_TrackReflDecodeB"},
        params{"_TrackReflParams"}, lod{"_TrackReflLod"};
};
const Properties& Ids() {
    static const Properties ids;
    return ids;
}
}  // namespace

int TrackReflectionBlend::SizeFor(int sourceSize, int cap) {
    const int size = std::clamp(cap > 0 ? std::min(cap, sourceSize) : sourceSize, 16, 1024);
    const auto above = static_cast<int>(std::bit_ceil(static_cast<unsigned>(size)));
    // Picks the nearer power of two, the upper one on a tie: 300 lies between 256 and 512 and
    // gives 256, while 384 gives 512.
    return size - above / 2 < above - size ? above / 2 : above;
}

void TrackReflectionBlend::Resize(int size) {
    if (result && result->Width() == size) return;
    result = New<CubeTexture>(size, PixelFormat::Rg11B10F);
    result->name = "TrackReflection Blend";
    // The drawing callback belongs to the old texture, so Blend has to register one on the new.
    sources = nullptr;
}

void TrackReflectionBlend::Release() {
    result = nullptr;
    sources = nullptr;
    material = nullptr;
}

bool TrackReflectionBlend::Blend(const Ref<Shader>& shader, const Ref<CubeTexture>& a, const Ref<CubeTexture>& b, float alpha) {
    if (!material) material = New<Material>(shader ? shader : Shader::Find(ShaderName));
    if (!material->Has(Ids().a)) return false;

    const auto finerBy = [this](const Ref<CubeTexture>& source) {
        // Mip levels by which a source is finer than the result: 512 over 256 gives 1.
        return std::log2(static_cast<float>(source->Width()) / static_cast<float>(result->Width()));
    };
    material->SetTexture(Ids().a, a);
    material->SetTexture(Ids().b, b);
    material->SetVector(Ids().decodeA, a->DecodeValues());
    material->SetVector(Ids().decodeB, b->DecodeValues());
    material->SetVector(Ids().lod, {finerBy(a), finerBy(b), 0, 0});
    if (!sources) {
        sources = std::make_shared<Sources>();
        result->DrawWhenNeeded([sources = sources](CubeTexture& into, int face) { sources->Draw(into, face); });
    }
    *sources = {material, a, b, alpha};
    result->DrawAgain();
    ++updates;
    return true;
}

void TrackReflectionBlend::Sources::Draw(CubeTexture& into, int face) const {
    // The mix samples both sources, so they have to be complete first.
    a->Finish();
    b->Finish();
    for (int mip = 0; mip < into.MipCount(); ++mip) {
        const auto size = static_cast<float>(std::max(into.Width() >> mip, 1));
        material->SetVector(Ids().params, {alpha, static_cast<float>(mip), static_cast<float>(face), size});
        into.DrawFace(face, mip, *material);
    }
}

void TrackReflectionBlend::DrawNow() {
    const auto began = std::chrono::steady_clock::now();
    result->Finish();
    cpuMsTotal += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count();
    ++cpuSamples;
}
