#include "bench/loading/load_policy_arms.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/text/parse.h"
#include "engine/text/words.h"
#include "foundation/scenes/load_policy.h"
#include "graphics/warmup/first_race_draw_warmup.h"

namespace {

using P = LoadPolicy;
using Spawn = AddressedInstantiateHelper::Spawn;

auto AllSwitches() {
    return std::tie(P::PrefabSceneSpawn, P::PrefabSceneSliceMs, P::TrafficPoolFirst, P::TrafficPoolSliceMs, P::SingleClose,
                    P::AssetSystemInitAtBoot, P::BootFrameRate, P::LoadUploadSliceMs, P::LoadUploadBufferMB, P::SkipCloseUnused,
                    P::SkipRemoteConfigWaitWithoutFetch, P::BootTimeWaitJoinsFetch, P::LoadShowFadeMs, P::SkipMenuCloseUnused,
                    P::RuntimeTrackPrefab, P::FirstRaceDrawWarmup, P::FirstRaceWarmPerProcess, P::LatePolicePrewarm,
                    P::CollectBeforeUnload, FirstRaceDrawWarmup::Force);
}
template <class... T>
std::tuple<T...> ValuesOf(std::tuple<T&...> switches) {
    return switches;
}

void SpawnAs(Spawn spawn, float sliceMs) {
    P::PrefabSceneSpawn = spawn;
    if (sliceMs > 0) P::PrefabSceneSliceMs = sliceMs;
}

// Each token is one of these words, or one of them and a number.
const std::map<std::string_view, void (*)(float)> kTokens = {
    {"ps7a0",
     [](float) {
         P::SkipCloseUnused = P::AssetSystemInitAtBoot = P::SingleClose = false;
         P::LoadUploadBufferMB = P::LoadUploadSliceMs = P::BootFrameRate = 0;
     }},
    {"close", [](float) { P::SingleClose = true; }},
    {"addr", [](float) { P::AssetSystemInitAtBoot = true; }},
    {"bootfps", [](float number) { P::BootFrameRate = static_cast<int>(number); }},
    {"skipu", [](float) { P::SkipCloseUnused = true; }},
    {"upl", [](float number) { P::LoadUploadSliceMs = static_cast<int>(number); }},
    {"buf", [](float number) { P::LoadUploadBufferMB = static_cast<int>(number); }},
    {"tpx", [](float) { P::PrefabSceneSpawn = Spawn::AssetSystem; }},
    {"tpa", [](float number) { SpawnAs(Spawn::Async, number); }},
    {"tps", [](float number) { SpawnAs(Spawn::Sliced, number); }},
    {"poolms", [](float number) { P::TrafficPoolSliceMs = number; }},
    {"pool", [](float number) { P::TrafficPoolFirst = static_cast<int>(number); }},
    {"fade", [](float number) { P::LoadShowFadeMs = static_cast<int>(number); }},
    {"gc", [](float) { P::CollectBeforeUnload = true; }},
    {"rtp", [](float number) { P::RuntimeTrackPrefab = number > 0; }},
    {"pf10", [](float) { P::SkipRemoteConfigWaitWithoutFetch = P::BootTimeWaitJoinsFetch = false; }},
    {"rcskip", [](float) { P::SkipRemoteConfigWaitWithoutFetch = true; }},
    {"tjoin", [](float) { P::BootTimeWaitJoinsFetch = true; }},
    {"pf80",
     [](float) {
         P::LoadShowFadeMs = 0;
         P::SkipMenuCloseUnused = false;
     }},
    {"mskip", [](float number) { P::SkipMenuCloseUnused = number > 0; }},
    {"dw", [](float number) { P::FirstRaceDrawWarmup = number > 0; }},
    {"dwforce", [](float) { FirstRaceDrawWarmup::Force = true; }},
    {"dwproc", [](float number) { P::FirstRaceWarmPerProcess = number > 0; }},
    {"elpwarm", [](float number) { P::LatePolicePrewarm = number > 0; }},
};

void ApplyToken(std::string_view token) {
    auto known = kTokens.find(token);
    const std::string_view word = token.substr(0, token.find_first_of("0123456789."));
    if (known != kTokens.end()) return known->second(0);
    if (known = kTokens.find(word); known != kTokens.end())
        known->second(static_cast<float>(ParseNumber(token.substr(word.size())).value_or(0)));
}

}  // namespace

void ApplyLoadPolicy(const std::string& arm, const std::string& at) {
    static const auto asTheGameHasThem = ValuesOf(AllSwitches());
    AllSwitches() = asTheGameHasThem;
    P::CollectBeforeUnload = FirstRaceDrawWarmup::Force = false;
    for (const std::string& token : Split(arm, "+")) ApplyToken(token);

    const std::string loading = Format("close={0} addr={1} bootfps={2} upl={3} buf={4} skipu={5} spawn={6}/{7:0}", P::SingleClose,
                                       P::AssetSystemInitAtBoot, P::BootFrameRate, P::LoadUploadSliceMs, P::LoadUploadBufferMB,
                                       P::SkipCloseUnused, P::PrefabSceneSpawn, P::PrefabSceneSliceMs);
    const std::string more = Format(
        "pool={0}/{1:0.0} fade={2} gc={3} rcskip={4} tjoin={5} rtp={6} mskip={7} dw={8} dwForce={9} dwProc={10} elpWarm={11}",
        P::TrafficPoolFirst, P::TrafficPoolSliceMs, P::LoadShowFadeMs, P::CollectBeforeUnload,
        P::SkipRemoteConfigWaitWithoutFetch, P::BootTimeWaitJoinsFetch, P::RuntimeTrackPrefab, P::SkipMenuCloseUnused,
        P::FirstRaceDrawWarmup, FirstRaceDrawWarmup::Force, P::FirstRaceWarmPerProcess, P::LatePolicePrewarm);
    BenchLog("LOADPOLICY at={0} spec={1} {2} {3} levelUpl={4}/{5}", at, arm.empty() ? "-" : arm, loading, more,
             P::LoadUploadSliceMs, P::LoadUploadBufferMB);
}
