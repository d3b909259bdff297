/*
 * Times how long content packs take to open, load, copy and unload, over several repetitions. Run
 * reads the description of each set, switches the enabled cameras off and hands the sets to
 * MicroRun. For each set that reads the shared packs first, then the variants, and then lets the
 * shared packs go. MicroStep holds the figures of one pack, and the results are collected by key
 * for a summary at the end. A pack that cannot be opened ends the run by an exception, which Run
 * catches and logs.
 */
#include "bench/loading/graphics_bench_bundle_micro.h"

#include <fstream>

#include "bench/camera_motion_blur_bench.h"
#include "bench/loading/content_pack.h"
#include "bench/loading/graphics_bench_memory.h"
#include "bench/ranked.h"
#include "bench/stopwatch.h"
#include "bench/undo.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "engine/routines/jobs.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "foundation/graphics/graphics_log.h"

namespace {

using MicroSet = GraphicsBenchBundleMicro::Set;

// One pack, from its file to what is in it.
struct MicroStep {
    std::shared_ptr<ContentPack> Bundle;  // none: it could not be opened
    Ref<SceneObject> Template;
    double OpenMs = 0, LoadMs = 0, MaxMs = 0;  // MaxMs: the longest frame
    int Frames = 0, Objects = 0;

    Routine Open(std::string path) {
        const Stopwatch watch;
        // The path is copied into the job, which runs on another thread while frames go on here.
        // Completion is only noticed after a frame, so OpenMs includes the wait for that frame.
        const auto reading = InBackground([path] { return ContentPack::Read(path); });
        while (!reading.IsDone()) co_await Tick();
        Bundle = reading.Result();
        OpenMs = watch.Ms();
    }
    Routine LoadAll() {
        const Stopwatch watch;
        // Everything is made without a pause, within one frame. The watch stops before Tick, so
        // LoadMs is pure making time, while the long frame itself shows up in MaxMs.
        for (; Bundle->HasNext(); ++Objects) Bundle->MakeNext();
        LoadMs = watch.Ms();
        co_await Tick();
    }
    Routine LoadTemplate() {
        const Stopwatch watch;
        // Only the first entry is made. If it is no scene object, Template stays empty and the
        // variant is later logged as not ok.
        if (Bundle->HasNext()) Template = Bundle->MakeNext().As<SceneObject>();
        LoadMs = watch.Ms();
        co_await Tick();
    }
    Routine Tick() {
        co_await NextFrame();
        ++Frames;
        MaxMs = std::max(MaxMs, Time::UnscaledDelta() * 1000.0);
    }
    std::string ToText() const {
        return Format("openMs={0:0.0} loadMs={1:0.0} frames={2} maxMs={3:0.0}", OpenMs, LoadMs, Frames, MaxMs);
    }
};

// The plain speed of the disk.
void RawRead(const std::string& label, const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) return BenchLog("RAWREAD file={0} missing", label);
    std::vector<char> buffer(4 << 20);
    double bytes = 0;
    const Stopwatch watch;
    // The last piece is usually short: read then fails, but gcount still tells its size. A file of
    // 10 MB comes as 4, 4 and 2 MB, and the next try with 0 bytes ends the loop.
    while (file.read(buffer.data(), static_cast<std::streamsize>(buffer.size())) || file.gcount() > 0)
        bytes += static_cast<double>(file.gcount());
    const double megabytes = bytes / (1 << 20), ms = watch.Ms();
    BenchLog("RAWREAD file={0} MB={1:0.0} ms={2:0.0} MBps={3:0.0}", label, megabytes, ms, megabytes / (ms / 1000));
}

// All repetitions, and what they took.
class MicroRun {
public:
    explicit MicroRun(List<MicroSet> sets) : sets(std::move(sets)) {}

    Routine Repeat(int repetitions) {
        co_await RealSeconds(1);
        RawRead("obb", "");  // content is not packed here
        // Needs at least one set, as the first one supplies the folder.
        RawRead("deps_tex", sets[0].Dir + "/deps_tex");
        for (int r = 1; r <= repetitions; ++r)
            for (int i = 0; i < sets.Count(); ++i) {
                // Repetitions 1, 4 and 5 go forwards, 2 and 3 backwards. Two sets A and B are thus
                // read as AB, BA, BA, AB, so that neither gains from its place in the order.
                const bool backwards = r % 4 == 2 || r % 4 == 3;
                co_await ReadSet(r, sets[static_cast<size_t>(backwards ? sets.Count() - 1 - i : i)]);
            }
        for (const auto& [key, values] : results) {
            const Ranked ms(values);
            BenchLog("MICROSUM key={0} med={1:0.0} min={2:0.0} max={3:0.0} n={4}", key, ms.Median(), ms.Least(), ms.Most(),
                     ms.Count());
        }
    }

private:
    static Routine Open(MicroStep& step, const MicroSet& set, std::string name) {
        if (const std::optional<std::string> path = Files::Inside(set.Dir, name)) co_await step.Open(*path);
        // A name that leads out of the folder and a pack that cannot be read both leave Bundle
        // empty and end here.
        if (!step.Bundle) throw std::runtime_error("open " + name);
    }

    Routine ReadSet(int r, const MicroSet& set) {
        List<std::shared_ptr<ContentPack>> open;
        double total = 0;
        for (const std::string& name : set.Deps) {
            MicroStep step;
            co_await Open(step, set, "deps_" + name);
            co_await step.LoadAll();
            // The pack is moved into the list so that its assets live on while the variants are
            // read. The times stay in the step and can still be used below.
            open.push_back(std::move(step.Bundle));
            total += step.OpenMs + step.LoadMs;
            results[set.Name + ".deps." + name].push_back(step.OpenMs + step.LoadMs);
            BenchLog("MICRO rep={0} set={1} step=deps.{2} {3} objs={4}", r, set.Name, name, step.ToText(), step.Objects);
        }
        results[set.Name + ".deps"].push_back(total);
        // The start moves on by one with each repetition: three variants run as 0, 1, 2 in the
        // first and as 1, 2, 0 in the second.
        for (int k = 0; k < set.Variants.Count(); ++k)
            co_await ReadVariant(r, set, set.Variants[static_cast<size_t>((k + r - 1) % set.Variants.Count())]);

        const Stopwatch watch;
        // Dropping the packs comes first, as only then are their assets free for the release and
        // the sweep. The time logged below also includes one frame.
        open.clear();
        Assets::ReleaseUnused();
        Lifetimes::SweepCycles();
        co_await NextFrame();
        BenchLog("MICRO rep={0} set={1} step=unload ms={2:0.0} {3}", r, set.Name, watch.Ms(), GraphicsBenchMemory::Fields());
        co_await RealSeconds(2);
    }

    Routine ReadVariant(int r, const MicroSet& set, std::string name) {
        MicroStep step;
        co_await Open(step, set, "v_" + name);
        co_await step.LoadTemplate();
        const Stopwatch copying;
        const Ref<SceneObject> copy = step.Template ? CloneInactive(step.Template) : nullptr;
        const double instMs = copying.Ms();
        // Noted now, because the copy is destroyed before the line is logged.
        const bool ok = static_cast<bool>(copy);
        // The copy lives through one frame before it is destroyed, and the wait lies between the
        // watches, so it counts in neither figure.
        co_await NextFrame();
        const Stopwatch ending;
        if (copy) DestroyNow(copy);
        const double destroyMs = ending.Ms();
        const Stopwatch unloading;
        // This was the only owner of the pack, so its destructor runs here and destroys the
        // template too; unloadMs includes that.
        step.Bundle.reset();
        const double unloadMs = unloading.Ms();
        results[set.Name + "." + name + ".load"].push_back(step.OpenMs + step.LoadMs);
        results[set.Name + "." + name + ".inst"].push_back(instMs);
        BenchLog("MICRO rep={0} set={1} step=var.{2} {3} instMs={4:0.0} destroyMs={5:0.0} unloadMs={6:0.0} ok={7}", r, set.Name,
                 name, step.ToText(), instMs, destroyMs, unloadMs, ok);
        co_await RealSeconds(0.5);
    }

    const List<MicroSet> sets;
    std::map<std::string, List<double>> results;  // ms
};

}  // namespace

GraphicsBenchBundleMicro::Set::Set(std::string name, std::string dir, std::string_view description)
    : Name(std::move(name)), Dir(std::move(dir)) {
    static constexpr std::string_view DepOrder[] = {"mesh", "tex", "audio", "rest"};
    List<std::string> listed;
    for (const std::string& line : Split(Replace(description, "\r", ""), "\n")) {
        const List<std::string> tokens = Split(line, " ");
        // A line needs a kind, a name and a third word, which is not used here. "deps tex 12 a b"
        // lists tex and gives it the info "a,b"; with just three words the info is empty.
        if (tokens.size() < 3) continue;
        const std::string &kind = tokens[0], &called = tokens[1];
        if (kind == "deps") listed.push_back(called);
        if (kind == "var") Variants.push_back(called);
        Info[called] = Join(std::span(tokens).subspan(3), ",");
    }
    // Known kinds come first in this fixed order, then the others as listed, each name once:
    // audio, extra, mesh becomes mesh, audio, extra.
    for (const std::string_view known : DepOrder)
        if (listed.Contains(known)) Deps.emplace_back(known);
    for (const std::string& other : listed)
        if (!Deps.Contains(other)) Deps.push_back(other);
}

Routine GraphicsBenchBundleMicro::Run(std::string folder, int repetitions, List<std::string> names) {
    const std::optional<std::string> root = Files::Inside(Files::PersistentFolder(), folder);
    if (!root) co_return BenchLog("MICRO abort {0} is no folder of the data folder", folder);
    List<Set> sets;
    List<std::string> infos;
    for (const std::string& name : names) {
        // A name that does not lead into the folder gives an empty dir. The list is then not read
        // at all, and the run stops before a camera is touched.
        const std::string dir = Files::Inside(*root, name).value_or(""), list = dir + "/micro.txt";
        const std::optional<std::string> description = dir.empty() ? std::nullopt : Files::Read(list);
        if (!description) co_return BenchLog("MICRO abort set={0} missing {1}", name, list);
        const Set& set = sets.emplace_back(name, dir, *description);
        for (const auto& [of, info] : set.Info) infos.push_back(Format("{0}.{1}=[{2}]", name, of, info));
    }
    BenchLog("MICRO begin dir={0} reps={1} sets={2} q={3} {4} {5}", *root, repetitions, Join(names, ","),
             AsOneWord(Quality::Current().name), Join(infos, " "), GraphicsBenchMemory::Fields());

    List<Ref<Camera>> cameras = Scenes::FindAll<Camera>();
    // Only cameras that are on now are kept, so that the undo does not switch on one that was off
    // before.
    std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera->IsEnabled(); });
    // Set up before the cameras go off. Each Ref is tested because a camera may vanish during the
    // long run.
    const Undo undo([cameras] {
        for (const Ref<Camera>& camera : cameras)
            if (camera) camera->SetEnabled(true);
    });
    for (const Ref<Camera>& camera : cameras) camera->SetEnabled(false);
    try {
        MicroRun run(sets);
        co_await run.Repeat(repetitions);
    } catch (const std::runtime_error& error) {
        // Leaves before the end line, so a log with an abort has no "MICRO end".
        co_return BenchLog("MICRO abort {0}", error.what());
    }
    BenchLog("MICRO end {0}", GraphicsBenchMemory::Fields());
}
