#pragma once

#include "engine/render/detail/render_view.h"

// What the sun sees, in several pictures side by side: the near ones are fine, the far ones cover more.
struct ShadowMap {
    static constexpr int kMostCascades = 4;

    // Draws them for this camera, and leaves the map where shaders read it. Without shadows it holds no cascade.
    static const ShadowMap& Draw(const Camera& camera, const RenderView& view);

    Matrix matrices[kMostCascades];
    Vector4 ends;
    Vector4 parameters;
};
