// Screens that stand behind the others. Their picture is seen while any screen or pop-up asks for a background.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/view_manager_base.h"

class Camera;
class Material;
class Picture;
class RenderTarget;

class BackgroundViewManagerBase : public ViewManagerBase {
public:
    Ref<Picture> uiImage;

    // Requests are counted, and take effect after the frame's updates: one screen hands over to the next without a flash.
    static void BlurrViewEnabled(bool isEnabled);
    [[clang::no_destroy]] static inline constinit Event<bool> OnBlurrViewEnabled;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    virtual void EnableImage(bool isEnabled);

protected:
    static inline int backgroundRequestCount = 0;
    Subscriptions subscriptions{this};

private:
    static Routine DelayedUpdate();
    static inline int pendingRequestCount = 0;
    static inline bool updateScheduled = false;
};

class StaticBackgroundViewManager : public BackgroundViewManagerBase {};

// Shows what the main camera saw when the background was asked for, blurred.
class BlurryBackgroundViewManager : public BackgroundViewManagerBase {
public:
    Ref<Material> blurMaterial;  // reads the global "_offset"
    int downSample = 4;          // the picture has so many times fewer pixels to each side
    int blurPasses = 4;

    static List<float> BlurOffsets(int passes);  // texels, for each pass

    void OnEnableInit() override;
    void EnableImage(bool isEnabled) override;

private:
    struct CameraPose {
        float fov;
        Vector3 position;
        Quaternion rotation;
    };
    void OnSceneReadyToPlayEarly();
    void OnRefreshBlur(float fov, Vector3 position, Quaternion rotation, int layerMask);
    void StartSnapshot();
    Routine TakeSnapshotDelayed(std::optional<CameraPose> pose, uint32_t layerMask);
    Ref<RenderTarget> TakeSnapshot(Camera& camera, uint32_t layerMask) const;
    Ref<RenderTarget> ApplyBlur(Ref<RenderTarget> picture, int width, int height) const;

    Ref<Camera> mainCamera;
    bool onSceneReadyToPlay = false;
    bool takeSnapshotOnReady = false;
    RunningRoutine snapShotCoroutine;
};
