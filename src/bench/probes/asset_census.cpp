// What the cars that nobody drives take of the memory.
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/probes/memory_figures.h"
#include "cars/catalogue/car_model.h"
#include "engine/assets/content.h"
#include "engine/core/all_objects.h"
#include "engine/render/texture.h"

namespace {

void LogScenes() {
    const auto numberOf = [](const std::string& scene) {
        for (int i = 0; !Scenes::NameOf(i).empty(); ++i)
            if (Scenes::NameOf(i) == scene) return i;
        return -1;
    };
    std::string names;
    for (int i = 0; i < Scenes::Count(); ++i)
        names += Format("{0}(build={1}) ", Scenes::At(i)->name, numberOf(Scenes::At(i)->name));
    BenchLog("CENSUS scenes loaded={0}: {1}", Scenes::Count(), names);
}

void LogCars() {
    int models = 0;
    ForEachCounted([&](Object& thing) { models += dynamic_cast<CarModel_SO*>(&thing) != nullptr; });
    const std::string none = Format(Culture::Device(), "tex=0 {0:0.0} MB, meshes=0 {0:0.0} MB", 0);
    BenchLog(
        "CENSUS summary carModelsLoaded={0} carsWithPrefab=0 driven= unique all: {1} | driven car: {1} | idle cars only: {1} "
        "mipLimit={2}",
        models, none, TextureDetail::MipLimit());
}

void LogMem(std::string_view when) {
    const MemoryFigures now = MemoryFigures::Now();
    BenchLog("CENSUS mem {0}: {1}", when,
             Format(Culture::Device(), "texMB={0:0.0} texCurMB={1:0.0} allocMB={2:0.0} reservedMB={3:0.0}", now.textures,
                    now.texturesNow, now.allocated, now.reserved));
}

// Here a car's definition never holds its object: that is loaded for those who drive it, and goes with them. So no car has
// anything to count, and nothing can be cut off from it.
Routine TakeCensus(const BenchConfig& config) {
    if (!config.AssetCensus) co_return;
    LogScenes();
    LogCars();
    LogMem("before");
    Assets::ReleaseUnused();
    co_await NextFrame();
    LogMem("control unload (nothing cut)");
    const std::string none = Format(Culture::Device(), "tex 0/0 ({0:0.0} MB) meshes 0/0 ({0:0.0} MB)", 0);
    BenchLog("CENSUS alive after control unload: driven car {0} | idle cars only {0}", none);
    BenchLog("CENSUS cut idle CarModel_SO.prefab refs=0");
    Assets::ReleaseUnused();
    co_await NextFrame();
    LogMem("after cut + unload");
}
const GameplayProbe censusOfDrive(GameplayProbe::Census, {.after = TakeCensus});

}  // namespace
