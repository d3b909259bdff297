#include "race/scene_scripts/hud/ecg_monitor_ui.h"

#include "engine/math/noise.h"
#include "engine/math/random.h"
#include "engine/render/texture.h"
#include "engine/ui/picture.h"

DESCRIBE(EcgMonitorUI) {
    FIELD(textureWidth);
    FIELD(textureHeight);
    FIELD(scrollColumnsPerSecond);
    FIELD(backgroundColor);
    FIELD(normalColor);
    FIELD(warningColor);
    FIELD(criticalColor);
    Operation("SetBpm", &EcgMonitorUI::SetBpm);
    Operation("SetNormalizedRisk", &EcgMonitorUI::SetNormalizedRisk);
}

namespace {

float OvalPulse(float phase, float centre, float halfWidth) {
    const float height = std::cos(Clamp01(std::abs(phase - centre) / halfWidth) * kPi / 2);
    return height * height;
}

}  // namespace

void EcgMonitorUI::Awake() {
    jitterSeed = static_cast<float>(Random::Range(0, 100));
    pixels = Image(textureWidth, textureHeight);
    for (int y = 0; y < pixels.height; ++y)
        for (int x = 0; x < pixels.width; ++x) pixels.SetColor(x, y, backgroundColor);
    texture = New<Texture>(pixels, false);
    texture->SetWrap(Wrap::Clamp);
    Get<Picture>()->SetTexture(texture);
}

void EcgMonitorUI::Update() {
    columnAccumulator += Time::Delta() * scrollColumnsPerSecond;
    const int columns = std::min(ToInt(columnAccumulator), MaxColumnsPerFrame);
    for (int i = 0; i < columns; ++i) AdvanceColumn();
    columnAccumulator -= static_cast<float>(columns);
    if (columns > 0) texture->Write(pixels);
}

void EcgMonitorUI::AdvanceColumn() {
    for (int y = 0; y < pixels.height; ++y) std::copy(pixels.At(1, y), pixels.At(pixels.width, y), pixels.At(0, y));
    const float jitter = Noise(jitterSeed + static_cast<float>(Time::UnscaledNow()) * 4, 0) - 0.5f;
    const float beatsPerSecond = bpm / 60 * (1 + 0.6f * normalizedRisk) * std::max(0.15f, 1 + normalizedRisk * jitter);
    phase01 = Repeat(phase01 + beatsPerSecond / scrollColumnsPerSecond, 1);
    noiseTime += (1 + 3 * normalizedRisk) / scrollColumnsPerSecond;
    DrawColumn(SampleWaveform());
}

float EcgMonitorUI::SampleWaveform() const {
    const float beat = Clamp01(0.5f + OvalPulse(phase01, 0.28f, 0.11f) * 0.55f + OvalPulse(phase01, 0.58f, 0.14f) * 0.18f);
    const float chaos = InverseLerp(0.55f, 1, normalizedRisk);
    return Lerp(beat, SampleChaoticWaveform(), chaos * chaos);
}

float EcgMonitorUI::SampleChaoticWaveform() const {
    const float slow = Noise(jitterSeed + noiseTime * 2.5f, 0.2f) - 0.5f, fast = Noise(jitterSeed + noiseTime * 6, 5.7f) - 0.5f;
    return Clamp01(0.5f + slow * 0.6f + fast * 0.3f);
}

Color EcgMonitorUI::EvaluateColor() const {
    return normalizedRisk < 0.5f ? Lerp(normalColor, warningColor, normalizedRisk * 2)
                                 : Lerp(warningColor, criticalColor, normalizedRisk * 2 - 1);
}

// From the value before to this one, so that steep parts have no gaps.
void EcgMonitorUI::DrawColumn(float value) {
    const float low = std::min(previousValue, value), high = std::max(previousValue, value);
    const float softness = 1.2f / static_cast<float>(pixels.height);
    for (int row = 0; row < pixels.height; ++row) {
        const float y = static_cast<float>(row) / static_cast<float>(pixels.height - 1);
        const float away = std::abs(y - Clamp(y, low, high));
        pixels.SetColor(pixels.width - 1, row, Lerp(backgroundColor, EvaluateColor(), SmoothStep(0, 1, 1 - away / softness)));
    }
    previousValue = value;
}
