#pragma once

#include "foundation/init/mono_init.h"

class Camera;
class RenderTarget;

// The base of those who take pictures of cars. It can set up a camera and a target for plain snapshots; cards bring their own.
class GeneralShapshotManager : public MonoInit_Base {
public:
    // From Setup to CleanUp
    Ref<Camera> snapshotCamera;
    Ref<RenderTarget> renderTexture;

    virtual int renderTextureWidth() const { return 256; }
    virtual int renderTextureHeight() const { return 128; }

    void Setup();
    virtual void SetUpCamera();
    void CleanUp();
};
