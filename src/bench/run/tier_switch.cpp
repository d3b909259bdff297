// What happens beside a drive: another tier, lists of what lies in memory.
#include <malloc.h>

#include "bench/loading/graphics_bench_memory.h"
#include "bench/run/graphics_bench_auto_run.h"
#include "bench/stopwatch.h"
#include "engine/core/all_objects.h"
#include "engine/render/mesh.h"
#include "engine/render/quality.h"
#include "engine/storage/files.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

using Memory = GraphicsBenchMemory;

Routine GraphicsBenchAutoRun::TierSwitch(double seconds) const {
    const SettingsVariablesHolder_SO& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
    const std::string from = CameraMotionBlurBench::TierName(static_cast<int>(settings.qualitySettings)) +
                             (settings.isGraphicsCustom ? "(custom)" : "");
    const std::string levelBefore = AsOneWord(Quality::Current().name);
    const int before = Memory::FootprintMB(), warningsBefore = Memory::LowMemoryCount;
    const double begin = Time::Real();
    CameraMotionBlurBench::ApplyTierLikeSettingsScreen(config.SwitchTierTo);

    int peak = before, frames = 0;
    double peakAt = 0;
    for (; Time::Real() < begin + 3; co_await NextFrame()) {
        ++frames;
        const int now = Memory::Sample();
        if (now <= peak) continue;
        peak = now;
        peakAt = Time::Real() - begin;
    }
    const int after3s = Memory::FootprintMB();
    co_await RealSeconds(begin + 10 - Time::Real());
    BenchLog(Culture::Device(),
             "TIERSWITCH t={0:0.0} from={1} to={2} qFrom={3} qTo={4} footBefore={5} footPeak={6} peakAtSec={7:0.00} foot3s={8} "
             "footAfter={9} frames={10} ballastMB={11} availMB={12} lowMem={13}->{14}",
             seconds, from, config.SwitchTierTo, levelBefore, AsOneWord(Quality::Current().name), before, peak, peakAt, after3s,
             Memory::FootprintMB(), frames, Memory::BallastMB, Memory::AvailableMB(), warningsBefore, Memory::LowMemoryCount);
    BenchLog("STATE {0}", RenderStateText());
}

// A line for each asset and plain thing: its kind, its bytes here and in the graphics memory, its name.
void GraphicsBenchAutoRun::TakeSnapshot(const std::string& at) const {
    const Stopwatch watch;
    std::string text;
    ForEachCounted([&](Object& thing) {
        const auto texture = dynamic_cast<const Texture*>(&thing);
        const auto mesh = dynamic_cast<const Mesh*>(&thing);
        text += Format("{0}\t{1}\t{2}\t{3}\n", TypeName(typeid(thing)), malloc_usable_size(dynamic_cast<void*>(&thing)),
                       texture ? texture->Bytes()
                       : mesh  ? mesh->Bytes()
                               : 0,
                       thing.DisplayName());
    });
    const std::string file =
        Format("devedu_{0}_{1}.snap", CameraMotionBlurBench::SafeName(config.Tag), CameraMotionBlurBench::SafeName(at));
    bool written = true;
    try {
        Files::Write(Files::PersistentFolder() + "/" + file, text);
    } catch (const FileError& error) {
        LogWarning(error.what());
        written = false;
    }
    BenchLog("MEMSNAP at={0} ok={1} done=1 ms={2} bytes={3} file={4} footMB={5}", at, written ? 1 : 0,
             static_cast<int>(watch.Ms()), written ? text.size() : 0, file, Memory::FootprintMB());
}

Routine GraphicsBenchAutoRun::LogRegionsAfter(std::string at, double seconds) const {
    co_await RealSeconds(seconds);
    Memory::LogRegions(at);
}
