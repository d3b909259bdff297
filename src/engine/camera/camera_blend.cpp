/*
 * Keeps a stack of cameras in which each newer one fades in over the mix of those below. SwitchTo
 * pushes a layer, and empties the stack first for a cut; Step advances the times, drops what is
 * fully covered and mixes from the bottom up. The bottom layer counts in full, so a first camera
 * appears at once whatever its blend.
 */
#include "engine/camera/camera_blend.h"

DESCRIBE_ENUM(BlendStyle, Cut, EaseInOut, Linear, Custom);

DESCRIBE(CameraBlend) {
    FIELD(style);
    FIELD(time);
    FIELD(customCurve);
    FIELD(arc);
}

DESCRIBE(CameraBlendTable::Entry) {
    FIELD(from);
    FIELD(to);
    FIELD(blend);
}

DESCRIBE(CameraBlendTable) { FIELD(blends); }

Curve CameraBlend::WeightCurve() const {
    switch (style) {
        case BlendStyle::EaseInOut: return Curve::EaseInOut(0, 0, 1, 1);
        case BlendStyle::Linear: return Curve::Linear({{0, 0}, {1, 1}});
        case BlendStyle::Custom: return customCurve;
        default: return {};
    }
}

const CameraBlend* CameraBlendTable::Find(const VirtualCameraBase& from, const VirtualCameraBase& to) const {
    for (const Entry& entry : blends)
        if ((entry.from.empty() || entry.from == from.object->name) && (entry.to.empty() || entry.to == to.object->name))
            return &entry.blend;
    return nullptr;
}

bool CameraBlender::Shows(const VirtualCameraBase& camera) const {
    return std::ranges::any_of(layers, [&](const Layer& layer) { return layer.camera == &camera; });
}

void CameraBlender::SwitchTo(const Ref<VirtualCameraBase>& camera, const CameraBlend& blend) {
    if (blend.IsCut() || !camera) layers.clear();
    if (camera) layers.push_back({camera, blend.WeightCurve(), blend.time, 0, blend.arc});
}

void CameraBlender::DropBlend() {
    // The newest layer becomes the bottom one and so shows in full, however far its fade had come.
    if (IsBlending()) layers.erase(layers.begin(), layers.end() - 1);
}

CameraState CameraBlender::Step(const CameraFrame& frame) {
    // From the newest down, the first layer whose time is up hides all below it, so those go.
    // Index 0 is left out, as it needs no fade and may have a time of 0.
    for (size_t i = layers.size(); i-- > 1;) {
        layers[i].elapsed += frame.seconds;
        if (layers[i].elapsed < layers[i].time) continue;
        layers.erase(layers.begin(), layers.begin() + static_cast<ptrdiff_t>(i));
        break;
    }
    CameraState shown;
    for (Layer& layer : layers) {
        if (layer.camera && layer.camera->IsActiveAndEnabled()) layer.last = layer.camera->Evaluate(frame);
        const float weight = &layer == &layers.front() ? 1 : layer.weight.At(layer.elapsed / layer.time);
        shown = BlendStates(shown, layer.last, weight);
        // Half an ellipse: it comes down steeply, close behind what it has passed over.
        if (weight > 0 && weight < 1) shown.rawPosition.y += layer.arc * 2 * std::sqrt(weight * (1 - weight));
    }
    return shown;
}
