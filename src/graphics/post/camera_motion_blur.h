// Blurs the main camera's picture along the camera's own motion. CameraMotionBlurRuntime says whether, and how finely.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/matrix.h"

class Camera;
class CameraPicture;
class Material;
class RenderTarget;
class Shader;

class CameraMotionBlurSettings : public DataAsset {
public:
    Ref<Shader> shader;             // without one nothing is blurred
    float exposureTime = 1 / 60.f;  // s for which the shutter is open
    float intensity = 1;
    float maxBlur = 0.05f;                                // of the picture's size
    List<std::string> vehicleLayers = {"Torvex_Vehicle", "Traffic"};  // stay sharp
    bool ignoreCameraNoise = true;                        // a shake blurs nothing
    float cutDistance = 10;                               // m in one frame from which on it is a cut
    bool halfResolution = false;                          // where the tier does not say
    bool debugShowMask = false;
};

class CameraMotionBlurPass {
public:
    // Once in each frame, whether it is drawn or not. True when there is something to blur.
    bool Setup(const Ref<Camera>& camera, const CameraMotionBlurSettings& settings);
    void Draw(CameraPicture& picture, const CameraMotionBlurSettings& settings);

private:
    struct Eye {
        Vector3 position;
        Quaternion rotation;
        Matrix projection;
        Matrix ViewProjection(Vector3 origin) const;  // for places that count from there
    };
    void WriteMaterial(const Camera& camera, const CameraMotionBlurSettings& settings);
    RenderTarget& DrawVehicleMask(CameraPicture& picture, const CameraMotionBlurSettings& settings) const;

    Ref<Material> material;
    Ref<Camera> trackedCamera;
    Eye now, previous;
};
