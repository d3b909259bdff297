// What the parts of the benchmark call of each other and nobody has written yet. A definition of its own replaces each.
#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "bench/loading/graphics_bench_bundle_micro.h"
#include "bench/loading/graphics_bench_game_over.h"
#include "bench/loading/graphics_bench_load_time.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/probes/asset_census.h"
#include "bench/probes/finish_tour.h"
#include "bench/probes/frame_capture.h"
#include "bench/probes/graphics_state_probes.h"
#include "bench/probes/rival_stand_ins.h"
#include "bench/probes/secondary_camera_probe.h"

#define PENDING [[gnu::weak]]

using Bench = CameraMotionBlurBench;

// loading/
PENDING void GraphicsBenchMemory::Install() {}
PENDING int GraphicsBenchMemory::FootprintMB() { return 0; }
PENDING int GraphicsBenchMemory::AvailableMB() { return 0; }
PENDING int GraphicsBenchMemory::FrameFootprintMB() { return 0; }
PENDING int GraphicsBenchMemory::Sample() { return 0; }
PENDING std::string GraphicsBenchMemory::Fields() { return {}; }
PENDING int GraphicsBenchMemory::AllocBallast(int, const std::string&) { return 0; }
PENDING void GraphicsBenchMemory::BeginStatusSample() {}
PENDING bool GraphicsBenchMemory::TryEndStatusSample(std::string&, std::string&) { return true; }
PENDING void GraphicsBenchLoadTime::Configure(const BenchConfig&) {}
PENDING void GraphicsBenchLoadTime::Install() {}
PENDING std::string GraphicsBenchLoadTime::NextArm() { return {}; }
PENDING GraphicsBenchGameOver::GraphicsBenchGameOver(const BenchConfig&, std::function<Routine(std::string)>) {}
PENDING Routine GraphicsBenchGameOver::Run() { co_return; }
PENDING Routine GraphicsBenchBundleMicro::Run(std::string, int, List<std::string>) { co_return; }

// probes/
PENDING std::string RivalStandIns::Spawn(int) { return {}; }
PENDING void RivalStandIns::Despawn() {}
PENDING void SecondaryCameraProbe::Install() {}
PENDING void SecondaryCameraProbe::Uninstall() {}
PENDING void SecondaryCameraProbe::RunEquivalence() {}
PENDING void SecondaryCameraProbe::LogSummary() {}
PENDING void SecondaryCameraProbe::LogSummary(const std::string&, const std::string&) {}
PENDING FrameCapture::FrameCapture(const BenchConfig&, Ref<GraphicsBenchAutoDrive>) {}
PENDING bool FrameCapture::FrozenDue() const { return false; }
PENDING Routine FrameCapture::FrozenArms() { co_return; }
PENDING void FrameCapture::Tick() {}
PENDING Routine FrameCapture::MipTrace(float) { co_return; }
PENDING Routine GraphicsBenchAssetCensus::Run() { co_return; }
PENDING Routine GraphicsBenchFinishTour::Run(std::string, bool, bool) { co_return; }
PENDING void GraphicsBenchPsoNew::Install() {}
PENDING void GraphicsBenchPsoNew::VisTick(float, float, float) {}
PENDING void GraphicsBenchVariantUploads::Install() {}
PENDING void GraphicsBenchTrackReflFirst::Install() {}
