#pragma once

#include "bench/scenes/flyover_figures.h"
#include "bench/scenes/flyover_path.h"
#include "bench/scenes/flyover_settings.h"
#include "bench/scenes/flyover_states.h"

// Flies the camera once round a road, always at the same speed, and tells what each state of the picture costs and where. In the
// scene "TrackFlyover".
class TrackFlyoverProbe : public Component, public FlyoverSettings {
public:
    using Bin = FlyoverFigures::Bin;

    void Start();
    void Update();
    void OnDisable();

private:
    void SetUpPicture();
    void SetUpSurface();
    void SetUpFog() const;
    bool BuildPath();
    void ApplyStaticBatching() const;
    void ApplyForcedLod() const;
    void SetUpCamera() const;
    void Place(float metres) const;

    void EndWarmup() const;
    void Fly();
    void EndLap();
    void Report() const;

    void ApplyGpuResidentDrawer() const;
    static void LogDepthPriming();
    void LogDeviceCapabilities() const;

    std::optional<KeptRendering> rendering;
    std::optional<float> surfaceShare;  // before it was changed
    Ref<Camera> camera;
    FlyoverPath path;
    std::optional<FlyoverStates> states;
    std::optional<FlyoverFigures> figures;

    int stateCount = 1, state = 0;
    int warmup = 0, frameInBlock = 0;
    float travelled = 0;  // m
    int lastReportedPercent = -1;
    bool done = false;
};
