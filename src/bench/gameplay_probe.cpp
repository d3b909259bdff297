#include "bench/gameplay_probe.h"

namespace {

struct Known {
    GameplayProbe::Install install;
    GameplayProbe::LogSummary logSummary;
};
auto& All() {
    static auto& all = *new std::map<GameplayProbe::Place, Known>;
    return all;
}

}  // namespace

GameplayProbe::GameplayProbe(Place place, Install install, LogSummary logSummary) { All()[place] = {install, logSummary}; }

void GameplayProbe::InstallAll(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    for (const auto& [place, probe] : All()) probe.install(config, drive);
}
void GameplayProbe::LogAll(const std::string& at) {
    for (const auto& [place, probe] : All()) probe.logSummary(at);
}
