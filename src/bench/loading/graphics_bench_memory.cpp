#include "bench/loading/graphics_bench_memory.h"

#include <malloc.h>

#include <random>

#include "bench/camera_motion_blur_bench.h"
#include "bench/stopwatch.h"
#include "engine/app/loop.h"
#include "engine/platform/counter.h"
#include "engine/routines/jobs.h"
#include "engine/services/device.h"
#include "graphics/adaptation/memory_pressure_brake.h"
#include "graphics/adaptation/mip_streaming_budget.h"

namespace {

constexpr size_t kMegabyte = 1 << 20;

struct MemoryStatus {
    int footprint = -1, available = -1;  // MB
};
[[clang::no_destroy]] std::optional<Task<MemoryStatus>> statusSample;

void OnLowMemoryOfBench() {
    using Memory = GraphicsBenchMemory;
    BenchLog(Culture::Device(), "LOWMEM n={0} t={1:0.0} footMB={2} availMB={3}", ++Memory::LowMemoryCount, Time::Real(),
             Memory::FootprintMB(), Memory::AvailableMB());
}

// Every page is touched and holds noise, so that the system can neither leave it out nor pack it.
std::unique_ptr<uint64_t[]> MakeBallastBlock(std::mt19937_64& noise) {
    constexpr size_t kNumbers = kMegabyte / sizeof(uint64_t);
    auto block = std::make_unique_for_overwrite<uint64_t[]>(kNumbers);
    std::generate_n(block.get(), kNumbers, std::ref(noise));
    return block;
}

}  // namespace

void GraphicsBenchMemory::Install() {
    static bool installed = false;
    if (std::exchange(installed, true)) return;
    const GraphicsLogSink log = [](const std::string& text) { CameraMotionBlurBench::Log(text); };
    Loop::OnLowMemory += &OnLowMemoryOfBench;
    MemoryPressureBrake::FootprintMB = &FootprintMB;
    MemoryPressureBrake::Log = log;
    MipStreamingBudget::Sink = log;
}

int GraphicsBenchMemory::FootprintMB() {
    const std::optional<int64_t> bytes = Counter::Read("Total Used Memory");
    return bytes ? static_cast<int>(*bytes >> 20) : -1;
}

int GraphicsBenchMemory::AvailableMB() { return DeviceMemory::AvailableMB(); }

int GraphicsBenchMemory::Sample() {
    const int footprint = FootprintMB();
    PeakMB = std::max(PeakMB, footprint);
    return footprint;
}

std::string GraphicsBenchMemory::Fields() {
    const int footprint = Sample();
    return FieldsOf(footprint, AvailableMB());
}

std::string GraphicsBenchMemory::FieldsOf(int footprint, int available) {
    return Format("footMB={0} footPeakMB={1} availMB={2} ballastMB={3} lowMem={4} heapMB={5} heapUsedMB={6}", footprint, PeakMB,
                  available, BallastMB, LowMemoryCount, mallinfo2().arena / kMegabyte,
                  HeapInUse() / static_cast<int64_t>(kMegabyte));
}

int GraphicsBenchMemory::AllocBallast(int megabytes, const std::string& at) {
    if (megabytes < 1) return 0;
    [[clang::no_destroy]] static std::vector<std::unique_ptr<uint64_t[]>> ballast;
    const int footprint = FootprintMB(), available = AvailableMB();
    const Stopwatch watch;
    // The system would end the game for more than there is.
    const int got = available >= 0 && megabytes > available ? 0 : megabytes;
    std::mt19937_64 noise(std::random_device{}());
    for (int i = 0; i < got; ++i) ballast.push_back(MakeBallastBlock(noise));
    BallastMB += got;
    BenchLog("BALLAST at={0} reqMB={1} gotMB={2} totalMB={3} ms={4} footBefore={5} footAfter={6} availMB={7}", at, megabytes, got,
             BallastMB, static_cast<int>(watch.Ms()), footprint, FootprintMB(), AvailableMB());
    return got;
}

void GraphicsBenchMemory::BeginStatusSample() {
    if (!statusSample) statusSample = InBackground([] { return MemoryStatus{FootprintMB(), AvailableMB()}; });
}

bool GraphicsBenchMemory::TryEndStatusSample(std::string& fields, std::string& regions) {
    fields.clear();
    regions.clear();
    if (!statusSample || !statusSample->IsDone()) return false;
    const MemoryStatus status = statusSample->Result();
    statusSample.reset();
    fields = FieldsOf(status.footprint, status.available) + " footSrc=" + FrameFootprintSource;
    return true;
}

void GraphicsBenchMemory::LogRegions(const std::string& at) {
    const std::string regions = RegionsText();
    if (regions.empty()) return;
    BenchLog("VMREGIONS at={0} footMB={1} {2}", at, FootprintMB(), regions);
    static bool imagesLogged = false;
    if (!std::exchange(imagesLogged, true)) BenchLog("DYLDIMAGES {0}", ImagesText());
}
