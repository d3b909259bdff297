#pragma once

#include "bench/scenes/blob_shadow_device_pixel_probe.h"
#include "bench/scenes/measured_frame.h"

class Canvas;

// What many blob shadows cost: it parks rows of cars and times each kind of shadow under more and more of them. In the scene
// "BlobShadowStress", which the line "stress=1" of the file "blobab.cfg" opens at the start.
class BlobShadowStressRig : public Component {
    using enum BlobShadowMode;
    using enum BlobShadowInstancedRenderer::BlobDrawPath;

public:
    using Case = BlobShadowDevicePixelProbe::Case;
    static const std::array<Case, 4> Modes;

    Ref<SceneObject> trafficPrefab, playerPrefab;  // templates with blobs; either may be missing
    List<int> countLevels{0, 32, 64, 128, 256};    // cars
    bool hideCarBodies = true;
    bool disableDistanceFade = true;
    int carsPerRow = 8;
    float lateralSpacing = 3, rowSpacing = 6, firstRowDistance = 14;  // m
    int framesPerCell = 180, warmupFrames = 30;                       // of which so many are not measured
    int passes = 2;
    std::string runTag = "stress";
    bool runDeviceProbe = true;
    int probeSettleFrames = 40;
    std::string qualityLevelName = "Android - Medium";  // empty: as it is

    Vector3 PlaceOf(int car) const;
    void Start();
    void Update();
    void OnDisable();

private:
    void ApplyQualityLevel() const;
    void HideSurvivingUI();
    Ref<SceneObject> Park(const Ref<SceneObject>& original, std::string name, Vector3 place) const;
    void SpawnCars();
    void SpawnPlayer();
    static void HideBody(const SceneObject& car);
    Routine ProbeThenSweep();
    void ApplyCell();
    void LogCell() const;
    void Advance();

    std::optional<KeptRendering> rendering;
    std::optional<KeptBlobShadows> shadows;
    List<Ref<Canvas>> hiddenScreens;
    List<Ref<SceneObject>> cars;
    int pass = 0, levelIndex = 0, modeIndex = 0, cellFrame = 0;
    bool probing = false, done = false;

    // Of the cell so far
    FrameCost cost;
    double blobs = 0;
    int samples = 0;
};
