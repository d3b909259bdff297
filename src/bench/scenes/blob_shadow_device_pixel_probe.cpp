#include "bench/scenes/blob_shadow_device_pixel_probe.h"

#include "bench/knobs/pipeline.h"
#include "bench/scenes/measured_frame.h"
#include "engine/render/graphics_states.h"
#include "engine/render/screen.h"
#include "engine/services/device.h"

DESCRIBE(BlobShadowDevicePixelProbe) {}

const std::array<BlobShadowDevicePixelProbe::Case, 8> BlobShadowDevicePixelProbe::Cases = {{
    {"legacy", Legacy, Instanced},
    {"instanced", GroundFit, Instanced},
    {"rightsized", GroundFit, InstancedRightSized},
    {"noninstanced", GroundFit, NonInstanced},
    {"instanced_075", GroundFit, Instanced, 0.75f},
    {"instanced_060", GroundFit, Instanced, 0.6f},
    {"noninstanced_075", GroundFit, NonInstanced, 0.75f},
    {"noninstanced_060", GroundFit, NonInstanced, 0.6f},
}};

KeptBlobShadows::~KeptBlobShadows() {
    BlobShadowSettings::SetMode(mode);
    BlobShadowInstancedRenderer::DrawPath = path;
    BlobShadowSettings::FootprintScale = footprintScale;
    BlobShadowSettings::DisableDistanceFade = disableDistanceFade;
}

Routine BlobShadowDevicePixelProbe::Run(int settleFrames) {
    const auto [width, height] = BenchPipeline::ScreenSize();
    LogProbe("BLOBPIX device gfx={0} '{1}' instancing={2} screen={3}x{4} quality='{5}'", GraphicsStateCollection::kApi,
             Device::Get().GraphicsLibrary(), true, width, height, Quality::Current().name);
    {
        const KeptBlobShadows players;
        BlobShadowSettings::SetMode(Off);
        BlobShadowInstancedRenderer::DrawPath = Instanced;
        for (int i = 0; i < settleFrames; ++i) co_await NextFrame();
        co_await EndOfFrame();
        baseline = Sample(Screen::Read());
        LogProbe("BLOBPIX baseline mode=Off samples={0} ({1}x{2} of {3}x{4})", baseline.pixels.size(), baseline.width,
                 baseline.height, baseline.imageWidth, baseline.imageHeight);

        for (const Case& next : Cases) {
            BlobShadowSettings::SetMode(next.Mode);
            BlobShadowInstancedRenderer::DrawPath = next.Path;
            BlobShadowSettings::FootprintScale = next.Scale;
            for (int i = 0; i < settleFrames; ++i) co_await NextFrame();
            BlobShadowSettings::VisibleThisFrame = 0;
            co_await EndOfFrame();
            Measure(next);
        }
    }
    baseline = {};
    LogInfo("BLOBPIX done");
}

BlobShadowDevicePixelProbe::Samples BlobShadowDevicePixelProbe::Sample(const Image& screen) {
    Samples samples{screen.width, screen.height, screen.width / SampleStep, screen.height / SampleStep, {}};
    samples.pixels.reserve(static_cast<size_t>(samples.width) * static_cast<size_t>(samples.height));
    for (int y = 0; y < samples.height; ++y)
        for (int x = 0; x < samples.width; ++x) {
            const uint8_t* pixel = screen.At(x * SampleStep, y * SampleStep);
            samples.pixels.push_back({pixel[0], pixel[1], pixel[2], pixel[3]});
        }
    return samples;
}

BlobShadowDevicePixelProbe::Difference BlobShadowDevicePixelProbe::Compare(const Samples& before, const Samples& after) {
    Difference found;
    int left = INT_MAX, right = INT_MIN, low = INT_MAX, high = INT_MIN;
    for (size_t i = 0; i < before.pixels.size(); ++i) {
        const auto &was = before.pixels[i], &is = after.pixels[i];
        if (std::abs(was[0] - is[0]) + std::abs(was[1] - is[1]) + std::abs(was[2] - is[2]) <= ChangeThreshold) continue;
        const int x = static_cast<int>(i) % before.width, y = static_cast<int>(i) / before.width;
        ++found.changed;
        found.darker += is[0] < was[0];
        left = std::min(left, x), right = std::max(right, x);
        low = std::min(low, y), high = std::max(high, y);
    }
    if (found.changed > 0) found.spanX = right - left, found.spanY = high - low;
    return found;
}

void BlobShadowDevicePixelProbe::Measure(const Case& wanted) const {
    const Samples now = Sample(Screen::Read());
    const size_t all = baseline.pixels.size();
    if (now.pixels.size() != all || now.width != baseline.width)
        return LogWarning(std::string("BLOBPIX label=") + wanted.Label + " skipped: capture size changed");
    const Difference found = Compare(baseline, now);
    LogProbe(
        "BLOBPIX label={0} mode={1} path={2} scale={3:F2} blobs={4} changed={5}/{6} ({7:F2}%) darker={8} "
        "spanX={9}/{10} spanY={11}/{12}",
        wanted.Label, wanted.Mode, wanted.Path, wanted.Scale, BlobShadowSettings::VisibleThisFrame, found.changed, all,
        found.changed * 100.0 / static_cast<double>(std::max<size_t>(all, 1)), found.darker, found.spanX, now.width, found.spanY,
        now.height);
}
