#pragma once

#include "engine/objects/scene_object.h"
#include "engine/render/image.h"

class Texture;

// A heart's trace that runs through the Picture beside it. With the risk it gets faster, uneven and red, and at last loses
// its shape.
class EcgMonitorUI : public Component {
public:
    static constexpr int MaxColumnsPerFrame = 4;  // it catches up later

    int textureWidth = 256, textureHeight = 80;
    float scrollColumnsPerSecond = 44;
    Color backgroundColor{0, 0.05f, 0.02f, 1};
    Color normalColor{0.2f, 1, 0.4f, 1};
    Color warningColor{1, 235 / 255.f, 4 / 255.f, 1};
    Color criticalColor{1, 0, 0, 1};

    void SetBpm(float beatsPerMinute) { bpm = std::max(beatsPerMinute, 1.f); }
    void SetNormalizedRisk(float risk) { normalizedRisk = Clamp01(risk); }
    const Image& Pixels() const { return pixels; }

    void Awake();
    void Update();

private:
    void AdvanceColumn();
    void DrawColumn(float value);
    float SampleWaveform() const;  // 0 to 1, from the bottom
    float SampleChaoticWaveform() const;
    Color EvaluateColor() const;

    Image pixels;
    Ref<Texture> texture;
    float bpm = 80;
    float normalizedRisk = 0;
    float phase01 = 0;            // of a beat
    float columnAccumulator = 0;  // that are due
    float previousValue = 0.5f;
    float noiseTime = 0, jitterSeed = 0;
};
