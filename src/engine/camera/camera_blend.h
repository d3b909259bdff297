#pragma once

#include "engine/assets/asset.h"
#include "engine/camera/virtual_camera.h"
#include "engine/math/curve.h"

enum class BlendStyle { Cut, EaseInOut, Linear, Custom };

// How one camera gives way to another.
struct CameraBlend {
    BlendStyle style = BlendStyle::EaseInOut;
    float time = 0.5f;  // s
    Curve customCurve;  // the weight by the part of the time
    float arc = 0;      // m by which it rises half way, over what stands between the two

    static CameraBlend Cut() { return {BlendStyle::Cut, 0}; }
    bool IsCut() const { return style == BlendStyle::Cut || time <= 0; }
    Curve WeightCurve() const;  // without keys for a cut
};

// Blends for particular pairs of cameras, by the names of their objects. An empty name fits all; the first fitting entry holds.
class CameraBlendTable : public DataAsset {
public:
    struct Entry {
        std::string from, to;
        CameraBlend blend;
    };
    List<Entry> blends;

    const CameraBlend* Find(const VirtualCameraBase& from, const VirtualCameraBase& to) const;
};

// The camera that is shown, and those from which the picture is still on its way. All of them keep moving meanwhile, so a
// blend that interrupts another does not fall behind a fast car.
class CameraBlender {
public:
    Ref<VirtualCameraBase> Current() const { return layers.empty() ? nullptr : layers.back().camera; }
    bool IsBlending() const { return layers.size() > 1; }
    bool Shows(const VirtualCameraBase& camera) const;

    void SwitchTo(const Ref<VirtualCameraBase>& camera, const CameraBlend& blend);
    void DropBlend();                            // the current camera alone
    CameraState Step(const CameraFrame& frame);  // only while there is a current one

private:
    struct Layer {
        Ref<VirtualCameraBase> camera;
        Curve weight;
        float time = 0, elapsed = 0, arc = 0;
        CameraState last;  // what is left of a camera that has ended or was switched off
    };
    std::vector<Layer> layers;  // each fades in over those before it
};
