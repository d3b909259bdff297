/*
 * Measures the cost of the terrain by alternating blocks of frames with it shown and hidden, and
 * logs statistics of the differences. Start saves the settings, builds the configurations and
 * opens the first block. Update then drives the rest: TakeSample sums frame costs, EndBlock turns
 * the sum into a mean, EndPair stores shown minus hidden, and Report runs once a configuration has
 * its pairs. After the last configuration the run begins again with the first, until OnDisable
 * empties the list.
 */
#include "bench/scenes/terrain_perf_probe.h"

#include "bench/knobs/pipeline.h"
#include "bench/ranked.h"
#include "bench/triangles.h"
#include "engine/render/camera.h"
#include "engine/render/frame_timings.h"
#include "engine/render/graphics_states.h"
#include "engine/render/lod_group.h"
#include "engine/services/device.h"
#include "graphics/scenery/terrain_fade_quality.h"

DESCRIBE(TerrainPerfProbe) {
    FIELD(terrainRoot).MayBeEmpty();
    FIELD(viewpoints);
    FIELD(fadeScales);
    FIELD(forceLods);
    FIELD(shadowDistances);
    FIELD(hdrModes);
    FIELD(blockFrames);
    FIELD(settleFrames);
    FIELD(cycles);
    FIELD(warmupFrames);
    FIELD(uncapFrameRate);
    FIELD(overrideRenderScale);
    FIELD(forceQualityLevel);
}

void TerrainPerfProbe::Start() {
    // Has to come before the changes below, as it copies the settings that OnDisable gives back.
    rendering.emplace();
    camera = Camera::Main();
    KeptRendering::SetQualityLevel(forceQualityLevel);
    KeptRendering::Uncap(uncapFrameRate);
    QualityLevel& quality = Quality::Current();
    if (overrideRenderScale > 0) quality.renderScale = overrideRenderScale;
    // Read after the level has been chosen, so that a configuration with -1 falls back to the
    // values of that level and not of the one before.
    savedShadowDistance = quality.shadowDistance;
    savedHdr = quality.hdr;

    const auto [width, height] = BenchPipeline::ScreenSize();
    LogProbe(
        "TPROBE start device={0} gpu={1} api={2} quality={3} screen={4}x{5} renderScale={6:F2} vSync={7} targetFps={8} "
        "tierScale={9:F2}",
        Device::Get().Model(), Device::Get().GraphicsCard(), GraphicsStateCollection::kApi, quality.name, width, height,
        quality.renderScale, 0, Time::TargetFrameRate(), TerrainFadeQuality::Current());
    LogProbe("TPROBE method=paired-block-AB blockFrames={0} settle={1} cycles={2} viewpoints={3} scales={4}", blockFrames,
             settleFrames, cycles, viewpoints.Count(), fadeScales.Count());
    MeasureLodGeometry();
    configs = BuildConfigs();
    LogProbe("TPROBE configs={0} lodBias={1:F2}", configs.Count(), quality.lodBias);
    warmup = warmupFrames;
    ApplyConfig();
    BeginBlock(true);
}

void TerrainPerfProbe::OnDisable() {
    for (const Ref<LodGroup>& group : lodGroups)
        if (group) group->ForceLevel(-1);
    if (terrainRoot) terrainRoot->SetActive(true);
    // Empty when Start has not run or the settings have already been given back, so a second call
    // ends here.
    if (!rendering) return;
    // The saved quality goes back first, so that the fade is applied with it in force. The empty
    // list then makes Update return at once.
    rendering.reset();
    TerrainFadeQuality::Apply();
    configs.clear();
}

void TerrainPerfProbe::MeasureLodGeometry() {
    if (!terrainRoot) return;
    lodGroups = terrainRoot->GetAllInChildren<LodGroup>(true);
    // Adds up each level over all groups. Levels beyond the eight that the array holds are left
    // out, and a group with fewer adds nothing to the higher ones.
    for (const Ref<LodGroup>& group : lodGroups)
        for (size_t level = 0; level < std::min(group->Levels().size(), trianglesPerLod.size()); ++level)
            trianglesPerLod[level] += TrianglesOf(group->Levels()[level].renderers);
    LogProbe("TPROBE lodGroups={0} trisPerLod=[{1}, {2}, {3}, {4}]", lodGroups.Count(), trianglesPerLod[0], trianglesPerLod[1],
             trianglesPerLod[2], trianglesPerLod[3]);
}

// The fade, shadow and hdr lists are crossed; forced levels are not, and keep the defaults of
// Config. With the default lists and no viewpoints that makes 1 * 5 * 2 * 1 = 10 crossed
// configurations and 4 forced ones, 14 in all.
List<TerrainPerfProbe::Config> TerrainPerfProbe::BuildConfigs() const {
    // An empty list becomes a single -1, as a loop over nothing would drop the whole product.
    const auto orAsItIs = [](const auto& list) { return list.empty() ? std::remove_cvref_t<decltype(list)>{-1} : list; };
    List<Config> all;
    for (int view = 0; view < std::max(1, viewpoints.Count()); ++view) {
        // Shadows decide the tag first: a distance of 0 gives "noshadow" even when hdr is 0 too.
        for (const float fade : fadeScales)
            for (const float shadows : orAsItIs(shadowDistances))
                for (const int hdr : orAsItIs(hdrModes))
                    all.push_back({view, fade, -1, shadows, hdr, shadows == 0 ? "noshadow" : hdr == 0 ? "nohdr" : "fade"});
        for (const int level : forceLods) all.push_back({.View = view, .ForceLod = level});
    }
    return all;
}

void TerrainPerfProbe::ApplyConfig() {
    if (configs.empty()) return;
    const Config& config = configs[configIndex];
    if (camera && config.View < viewpoints.Count() && viewpoints[config.View])
        camera->transform->SetPose(viewpoints[config.View]->Position(), viewpoints[config.View]->Rotation());
    TerrainFadeQuality::SetScale(config.Fade);
    for (const Ref<LodGroup>& group : lodGroups) group->ForceLevel(config.ForceLod);
    // Written for every configuration, because the one before may have left its own value. A
    // distance of 0 counts as a setting; a negative one brings back the saved value.
    Quality::Current().shadowDistance = config.ShadowDist >= 0 ? config.ShadowDist : savedShadowDistance;
    Quality::Current().hdr = config.Hdr < 0 ? savedHdr : config.Hdr != 0;
}

void TerrainPerfProbe::BeginBlock(bool on) {
    blockIsOn = on;
    if (terrainRoot) terrainRoot->SetActive(on);
    frameInBlock = sampledFrames = 0;
    blockSum = {};
}

void TerrainPerfProbe::Update() {
    if (configs.empty()) return;
    FrameTimings::Capture();
    if (warmup > 0) {
        if (--warmup == 0) EndWarmup();
        return;
    }
    // Settling frames count towards the length of the block. With 12 frames and 4 to settle,
    // frames 5 to 12 are sampled, which makes 8.
    if (++frameInBlock > settleFrames) TakeSample();
    if (frameInBlock >= blockFrames) EndBlock();
}

void TerrainPerfProbe::EndWarmup() {
    LogProbe(
        "TPROBE warmup done, achieved fps={0:F1} cpuFrame={1:F2}ms "
        "(near 30.0 or 60.0 means the cap was NOT lifted - switch the frame pacing off)",
        1 / std::max(Time::UnscaledDelta(), 0.00001f), Time::UnscaledDelta() * 1000);
    BeginBlock(blockIsOn);
}

void TerrainPerfProbe::TakeSample() {
    const auto latest = FrameCost::Latest();
    // Cpu takes the time of the whole frame, not the main thread's work. Without a timing the
    // frame's duration stands in for it and Gpu gains 0, yet the frame still counts in the mean.
    blockSum.Cpu += latest ? latest->frame : Time::UnscaledDelta() * 1000;
    blockSum.Gpu += latest ? latest->gpu : 0;
    ++sampledFrames;
}

void TerrainPerfProbe::EndBlock() {
    // At least 1, so that a block without samples gives means of 0 instead of a division by zero.
    const double frames = std::max(1, sampledFrames);
    (blockIsOn ? onMean : offMean) = {blockSum.Gpu / frames, blockSum.Cpu / frames};
    if (blockInPair == 0) {
        blockInPair = 1;
        BeginBlock(!blockIsOn);
    } else {
        blockInPair = 0;
        EndPair();
    }
}

void TerrainPerfProbe::EndPair() {
    gpuDeltas.push_back(onMean.Gpu - offMean.Gpu);
    cpuDeltas.push_back(onMean.Cpu - offMean.Cpu);
    offGpu.push_back(offMean.Gpu);
    // Even cycles begin with the terrain shown, odd ones with it hidden. If each block costs 1 ms
    // more than the last, the first pair errs by -1 ms and the second by +1 ms, which cancels in
    // the mean.
    if (++cycle < cycles) return BeginBlock(cycle % 2 == 0);

    // Has to run before the lists are cleared and configIndex moves on, since it reads both.
    Report();
    cycle = 0;
    gpuDeltas.clear(), cpuDeltas.clear(), offGpu.clear();
    if (++configIndex == configs.Count()) {
        LogInfo("TPROBE ======== RUN COMPLETE ========");
        configIndex = 0;
    }
    ApplyConfig();
    BeginBlock(true);
}

void TerrainPerfProbe::Report() const {
    const Config& config = configs[configIndex];
    // Without a forced level the groups may draw different levels, so no single count fits and the
    // line shows -1.
    const bool hasTriangles = config.ForceLod >= 0 && config.ForceLod < std::ssize(trianglesPerLod) && terrainRoot;
    // Needs at least one pair, as minmax of an empty range is undefined. EndPair adds its values
    // before it calls Report.
    const auto [least, most] = std::ranges::minmax(gpuDeltas);
    const auto [leastOff, mostOff] = std::ranges::minmax(offGpu);
    LogProbe(
        "TPROBE RESULT sweep={0} vp={1} scale={2:F3} forceLod={3} tris={4} shadowDist={5:F0} hdr={6} pairs={7} "
        "terrainGpu={8:F2}ms median={9:F2}ms sd={10:F2}ms min={11:F2} max={12:F2} "
        "terrainCpu={13:F2}ms offGpu={14:F2}ms offDrift={15:F2}ms",
        config.Tag, config.View, config.Fade, config.ForceLod,
        hasTriangles ? trianglesPerLod[static_cast<size_t>(config.ForceLod)] : -1, Quality::Current().shadowDistance,
        Quality::Current().hdr ? 1 : 0, gpuDeltas.Count(), Mean(gpuDeltas), Median(gpuDeltas), StandardDeviation(gpuDeltas),
        least, most, Mean(cpuDeltas), Mean(offGpu), mostOff - leastOff);
}

double TerrainPerfProbe::Mean(const List<double>& values) {
    return values.empty() ? 0 : std::accumulate(values.begin(), values.end(), 0.0) / static_cast<double>(values.size());
}

double TerrainPerfProbe::Median(const List<double>& values) {
    const Ranked ranked(values);
    // The integer division finds the lower middle: index 7 of 16 values, index 8 of 17.
    return (ranked.At((ranked.Count() - 1) / 2) + ranked.Median()) / 2;
}

double TerrainPerfProbe::StandardDeviation(const List<double>& values) {
    // The sum is divided by one less than the count, which for a single value would be zero. For
    // 1, 2 and 3 the squares add up to 2, and 2 / 2 gives a deviation of 1.
    if (values.size() < 2) return 0;
    const double mean = Mean(values);
    double squares = 0;
    for (const double value : values) squares += (value - mean) * (value - mean);
    return std::sqrt(static_cast<float>(squares / static_cast<double>(values.size() - 1)));
}
