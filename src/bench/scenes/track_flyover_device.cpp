// What the flight tells about the machine and the renderer.
#include <fstream>

#include "bench/knobs/pipeline.h"
#include "bench/scenes/track_flyover_probe.h"
#include "engine/render/frame_timings.h"
#include "engine/render/gl.h"
#include "engine/render/graphics_states.h"
#include "engine/render/light.h"
#include "engine/render/screen.h"
#include "engine/render/texture_streaming.h"
#include "engine/services/device.h"
#include "engine/text/words.h"

namespace {

// Answers what follows the first colon of the first "model name" line. Without a colon the whole
// line comes back, as npos + 1 wraps round to 0. If the file cannot be opened or has no such line,
// the loop ends and the answer is "-".
std::string ProcessorName() {
    std::ifstream file("/proc/cpuinfo");
    for (std::string line; std::getline(file, line);)
        if (line.starts_with("model name")) return std::string(Trim(std::string_view(line).substr(line.find(':') + 1)));
    return "-";
}

int LargestTexture() {
    // Needs a current GL context. The 0 remains if the query fails, since GL then leaves the
    // target untouched.
    int size = 0;
    gl.GetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    return size;
}

}  // namespace

void TrackFlyoverProbe::EndWarmup() const {
    const QualityLevel& quality = Quality::Current();
    // The lower bound keeps the rate finite: a frame time of 0 reads as 100000 fps, while cpuFrame
    // still shows 0.
    LogProbe(
        "FLYOVER warmup done fps={0:F1} cpuFrame={1:F2}ms requested={2} refresh={3:F1}Hz "
        "(pacing quantises to refresh/N; reading below `requested` = a divisor was dropped, run is void)",
        1 / std::max(Time::UnscaledDelta(), 0.00001f), Time::UnscaledDelta() * 1000, uncapFrameRate, Device::Get().ScreenRate());
    // With a main time of 0, mainWork is only the negated wait, for example -3 ms after a wait of
    // 3 ms, hence the warning at the end of the line.
    if (FrameTiming latest; FrameTimings::Latest({&latest, 1}) > 0)
        LogProbe("FLYOVER cpuFields mainThread={0:F2}ms presentWait={1:F2}ms renderThread={2:F2}ms => mainWork={3:F2}ms{4}",
                 latest.main, latest.presentWait, latest.render, latest.main - latest.presentWait,
                 latest.main <= 0 ? "   <<< PER-THREAD FIELDS ARE ZERO ON THIS DEVICE, mainWork IS MEANINGLESS" : "");
    else LogInfo("FLYOVER cpuFields <<< the latest timings held nothing at warmup");

    // The states must exist by now, as the pointer is not checked. The light itself may be
    // missing, and softShadows then reads "?".
    const Light* light = states->MainLight();
    const auto [width, height] = BenchPipeline::ScreenSize();  // also the camera's
    LogProbe(
        "FLYOVER surface screen={0}x{1} dpiFactor={2:F2} renderScale={3:F2} camPixels={4}x{5} msaa={6} softShadows={7} "
        "keywordSoft={8} lodBias={9:F2}",
        width, height, Screen::SurfaceShare(), quality.renderScale, camera ? width : 0, camera ? height : 0, quality.samples,
        light ? ToText(light->shadows == LightShadows::Soft) : "?", ShaderGlobals::IsKeywordOn("_SHADOWS_SOFT"), quality.lodBias);
    LogDepthPriming();
    if (screenResolutionScale > 0)
        LogProbe(
            "FLYOVER surfaceScale applied screen={0}x{1} camPixels={2} renderScale={3:F2} hdr={4} "
            "(no intermediate target only when renderScale=1.00 AND hdr=False)",
            width, height, camera ? Format("{0}x{1}", width, height) : "?", quality.renderScale, quality.hdr);
}

// This renderer draws from the main thread alone: it has neither this drawer nor depth priming.
void TrackFlyoverProbe::ApplyGpuResidentDrawer() const {
    // A negative value asks for nothing, so the error appears once either setting is 0 or more.
    // Nothing in the renderer is changed.
    if (residentDrawer >= 0 || gpuOcclusionCulling >= 0)
        LogError(Format("FLYOVER residentDrawerMode not on this {0} version", GraphicsStateCollection::kApi));
}
void TrackFlyoverProbe::LogDepthPriming() { LogInfo("FLYOVER depthPriming: renderer unreadable"); }

void TrackFlyoverProbe::LogDeviceCapabilities() const {
    const Device& device = Device::Get();
    // These flags are constants written here and not answers from the device; a change in what the
    // renderer can do has to be entered by hand.
    LogProbe(
        "FLYOVER caps compute={0} asyncCompute={1} vrs={2} instancing={3} motionVectors={4} gpuFence={5} "
        "renderTargetArrayIndex={6}",
        false, false, false, true, false, true, false);
    // Shifting 1 by 20 gives 1048576, so a total of 8589934592 bytes is shown as 8192 MB. The
    // graphics memory is a fixed -1, and the number of cores may be 0 where the library cannot
    // tell it.
    LogProbe("FLYOVER caps sysMem={0}MB gfxMem={1}MB cores={2} cpu={3} maxTex={4} shaderLevel={5} gfxApi={6}",
             device.Memory().total / (1 << 20), -1, std::thread::hardware_concurrency(), ProcessorName(), LargestTexture(), 33,
             device.GraphicsLibrary());
    // Here vSync and lodCrossFade are constants. The other values are read at the moment of the
    // call, so the line shows what is in force then.
    LogProbe(
        "FLYOVER caps targetFrameRate={0} vSync={1} refresh={2:F1}Hz lodBias={3:F2} maxLOD={4} lodCrossFade={5} mipStreaming={6} "
        "mipBudget={7:F0}MB",
        Time::TargetFrameRate(), 0, device.ScreenRate(), Quality::Current().lodBias, Quality::Current().maximumLod, true,
        TextureStreaming::IsActive(), TextureStreaming::BudgetMB);
}
