/*
 * Resolves the blur's settings into the numbers the effect works with: an override comes first,
 * then what the level or the tier says. The settings call OnChanged when they change, which raises
 * StateVersion and logs the state, so a reader can compare versions instead of values.
 */
#include "graphics/quality/camera_motion_blur_runtime.h"

#include "engine/core/log.h"
#include "engine/members/describe.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"

using Blur = CameraMotionBlurRuntime;

DESCRIBE_ENUM(CameraMotionBlurRuntime::CostMode, Full, SetupOnly, MaskOnly);

namespace {
constexpr std::array kLevelSamples = {2, 3, 4, 5, 6}, kLevelMaskDownsample = {4, 2, 2, 2, 1};
}

void Blur::OnChanged() {
    ++StateVersion;
    LogState();
}

// Level is clamped to 1 to 5 when set, so the index fits the table. At level 3 an override of 0
// gives 4 samples, one of 9 gives 6.
int Blur::SamplesPerSide() { return Clamp(SamplesOverride < 1 ? kLevelSamples[Level - 1] : SamplesOverride.Value(), 2, 6); }

int Blur::MaskDownsample() {
    const int wanted = MaskDownsampleOverride < 1 ? kLevelMaskDownsample[Level - 1] : MaskDownsampleOverride.Value();
    // Only 1, 2 and 4 are handed out, so a wish for 3 becomes 4.
    return wanted >= 3 ? 4 : wanted;
}

// The asset's own choice counts only when neither override nor tier has one.
int Blur::ResolveBlurDownsample(bool assetHalfResolution) {
    if (BlurDownsampleOverride >= 1) return std::min(BlurDownsampleOverride.Value(), 2);
    if (TierBlurDownsample >= 1) return TierBlurDownsample;
    return assetHalfResolution ? 2 : 1;
}

void Blur::ClearOverrides() {
    Mode = CostMode::Full;
    VehicleMask = true;
    SamplesOverride = -1;
    BlurDownsampleOverride = -1;
    MaskDownsampleOverride = -1;
}

// Samples and maskDS are the resolved values; ovr shows the raw overrides behind them.
std::string Blur::Describe() {
    return Format("level={0} mode={1} samples={2} blurDS={3} mask={4} ", Level.Value(), Mode.Value(), SamplesPerSide(),
                  LastBlurDownsample, VehicleMask.Value()) +
           Format("maskDS={0} ovr={1}/{2}/{3} tierDS={4} ", MaskDownsample(), SamplesOverride.Value(),
                  BlurDownsampleOverride.Value(), MaskDownsampleOverride.Value(), TierBlurDownsample.Value()) +
           Format("intensity={0:0.##} exposure={1:0.####} maxBlur={2:0.###}", IntensityOverride.Value(), ExposureOverride.Value(),
                  MaxBlurOverride.Value());
}

void Blur::LogState() { LogInfo(Format("MBSTATE enabled={0} {1} t={2:0.0}", Enabled.Value(), Describe(), Time::Real())); }
