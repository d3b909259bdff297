#pragma once

#include "bench/scenes/measured_frame.h"

class Camera;
class LodGroup;

// What drawing the ground costs. For each configuration it shows and hides it in turns, and tells by how much the two differ.
// Which of them comes first changes from pair to pair, so that a machine that grows slower does not count.
class TerrainPerfProbe : public Component {
public:
    Ref<SceneObject> terrainRoot;
    List<Ref<Transform>> viewpoints;  // none: the camera stays where it is
    List<float> fadeScales{1, 0.7f, 0.5f, 0.35f, 0.001f};
    List<int> forceLods{-1, 0, 1, 2};        // -1: as far away as it is
    List<float> shadowDistances{-1, 0};      // m; -1: the quality level's
    List<int> hdrModes{-1};                  // 0: off; -1: the quality level's
    int blockFrames = 12, settleFrames = 4;  // of them so many are not measured
    int cycles = 16;                         // pairs for each configuration
    int warmupFrames = 150;
    int uncapFrameRate = 1000;
    float overrideRenderScale = 0;                     // 0: the quality level's
    std::string forceQualityLevel = "Android - High";  // empty: as it is

    struct Config {
        int View = 0;
        float Fade = 1;
        int ForceLod = -1;
        float ShadowDist = -1;
        int Hdr = -1;
        std::string_view Tag = "lod";
    };
    List<Config> BuildConfigs() const;

    static double Mean(const List<double>& values);
    static double Median(const List<double>& values);
    static double StandardDeviation(const List<double>& values);

    void Start();
    void Update();
    void OnDisable();

private:
    struct Sample {
        double Gpu = 0, Cpu = 0;  // ms
    };

    void MeasureLodGeometry();
    void ApplyConfig();
    void BeginBlock(bool on);
    void EndWarmup();
    void TakeSample();
    void EndBlock();
    void EndPair();
    void Report() const;

    std::optional<KeptRendering> rendering;
    Ref<Camera> camera;
    float savedShadowDistance = 0;
    bool savedHdr = false;
    List<Config> configs;
    int configIndex = 0, warmup = 0;

    int cycle = 0;  // pairs that are complete
    int blockInPair = 0, frameInBlock = 0, sampledFrames = 0;
    bool blockIsOn = false;
    Sample blockSum, onMean, offMean;
    List<double> gpuDeltas, cpuDeltas, offGpu;  // of each pair

    List<Ref<LodGroup>> lodGroups;
    std::array<int64_t, 8> trianglesPerLod{};
};
