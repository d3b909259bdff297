#include "bench/gameplay_probe.h"

namespace {

auto& All() {
    static auto& all = *new std::map<GameplayProbe::Place, GameplayProbe::Steps>;
    return all;
}

}  // namespace

GameplayProbe::GameplayProbe(Place place, const Steps& steps) { All()[place] = steps; }

void GameplayProbe::BeginAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    for (const auto& [place, probe] : All())
        if (probe.begin) probe.begin(config, drive);
}
Routine GameplayProbe::BeforeDrive(const BenchConfig& config) {
    for (const auto& [place, probe] : All())
        if (probe.before) co_await probe.before(config);
}
Routine GameplayProbe::FrameOfAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    for (const auto& [place, probe] : All())
        if (probe.frame) co_await probe.frame(config, drive);
}
void GameplayProbe::TellAll(const BenchConfig& config, const std::string& at) {
    for (const auto& [place, probe] : All())
        if (probe.tell) probe.tell(config, at);
}
void GameplayProbe::EndAll(const std::string& at) {
    for (const auto& [place, probe] : All())
        if (probe.end) probe.end(at);
}
Routine GameplayProbe::AfterDrive(const BenchConfig& config) {
    for (const auto& [place, probe] : All())
        if (probe.after) co_await probe.after(config);
}
