// What the parts of the benchmark call of each other and nobody has written yet. A definition of its own replaces each.
#include "bench/camera_motion_blur_bench.h"
#include "bench/knobs/car_paint_knob.h"
#include "bench/knobs/low_knobs.h"
#include "bench/knobs/thermal_auto_bench.h"
#include "bench/probes/asset_census.h"
#include "bench/probes/finish_tour.h"
#include "bench/probes/rival_stand_ins.h"
#include "bench/probes/secondary_camera_probe.h"

#define PENDING [[gnu::weak]]

using Bench = CameraMotionBlurBench;

// probes/
PENDING std::string RivalStandIns::Spawn(int) { return {}; }
PENDING void RivalStandIns::Despawn() {}
PENDING void SecondaryCameraProbe::Install() {}
PENDING void SecondaryCameraProbe::Uninstall() {}
PENDING void SecondaryCameraProbe::RunEquivalence() {}
PENDING void SecondaryCameraProbe::LogSummary() {}
PENDING void SecondaryCameraProbe::LogSummary(const std::string&, const std::string&) {}
PENDING Routine GraphicsBenchAssetCensus::Run() { co_return; }
PENDING Routine GraphicsBenchFinishTour::Run(std::string, bool, bool) { co_return; }
