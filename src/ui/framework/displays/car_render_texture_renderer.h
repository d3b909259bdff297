// A live picture of a car on the screen, taken by a camera of its own.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Camera;
class CarDatabase_SO;
class CarInstantiateHelper;
class Picture;
class RenderTarget;
class VirtualCamera;

class CarRenderTextureRenderer : public ElementBaseUpdate {
public:
    int width = 486, height = 266;        // pixels
    int targetFrameRate = 30;             // pictures a second; 0: in each frame
    float initialHorizontalAngle = -138;  // degrees
    Ref<Camera> _camera;                  // sees the layer "SnapshotLayer"
    Ref<Transform> carSpawnTransform;
    Ref<VirtualCamera> virtualCamera;

    void Init(Ref<CarDatabase_SO> car, Ref<Picture> image);  // before it is enabled
    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void OnCarSpawned(Ref<SceneObject> car);
    void OnCustomizationApplied(Ref<Transform> car);

    Ref<CarDatabase_SO> _carDatabase;
    Ref<Picture> _image;
    Ref<RenderTarget> _renderTexture;
    Ref<CarInstantiateHelper> carInstantiateHelper;
    double nextRenderTime = 0;  // s, unscaled
    Subscriptions subscriptions{this};
};
