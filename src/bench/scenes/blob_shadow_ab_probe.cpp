#include "bench/scenes/blob_shadow_ab_probe.h"

#include "app/boot/game_loader.h"
#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/render/camera.h"
#include "engine/render/frame_timings.h"
#include "engine/text/parse.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"

DESCRIBE(BlobShadowAbProbe) {
    FIELD(runTag);
    FIELD(cycleStates);
    FIELD(holdMode);
    FIELD(blockFrames);
    FIELD(binMetres);
    FIELD(minBinFrames);
}

namespace {

const AtStart armBlobShadowAbProbe(StartMoment::AfterFirstScene, BlobShadowAbProbe::BootstrapFromConfig);

}  // namespace

void BlobShadowAbProbe::BootstrapFromConfig() {
    const Options& options = Program::GetOptions();
    if (!options.scene.empty() || !options.preview.empty()) return;
    const auto file = OverrideFile::Read("blobab.cfg");
    if (!file) return;
    if (IsStressAsked(file->text)) {
        LogInfo("BLOBSTRESS loading bench scene from cfg");
        if (const auto loader = Scenes::FindFirst<GameLoader>()) DestroyNow(loader->object);  // or the menu would follow
        Scenes::LoadNow("BlobShadowStress");
        return;
    }

    const Ref<SceneObject> object = SceneObject::Make("BlobShadowAbProbe", nullptr, false);
    Scenes::KeepAcrossScenes(*object);
    const auto probe = object->Add<BlobShadowAbProbe>();
    for (const auto& [written, value] : file->lines) {
        const std::string key = ToLower(written);
        if (!probe->ApplySetting(key, value)) {
            LogWarning(Format("BLOBAB cfg {0} cannot be \"{1}\": the probe stays off", key, value));
            return Destroy(object);
        }
    }
    object->SetActive(true);
    LogInfo("BLOBAB probe armed from " + file->path);
}

bool BlobShadowAbProbe::IsStressAsked(std::string_view text) {
    for (const std::string& line : Split(text, "\n")) {
        std::string bare = ToLower(Trim(line));
        std::erase(bare, ' ');
        if (bare == "stress=1") return true;
    }
    return false;
}

bool BlobShadowAbProbe::ApplySetting(const std::string& key, const std::string& value) {
    const auto whole = [&](int& field) {
        const std::optional<int> number = ParseInteger<int>(value);
        field = number.value_or(field);
        return number.has_value();
    };
    bool fits = true;
    if (key == "tag") {
        runTag = value;
    } else if (key == "cycle") {
        cycleStates = value == "1" || ToLower(value) == "true";
    } else if (key == "mode") {
        int mode = 0;
        fits = whole(mode);
        holdMode = static_cast<BlobShadowMode>(Clamp(mode, 0, StateCount - 1));
    } else if (key == "blockframes") {
        fits = whole(blockFrames);
    } else if (key == "minbinframes") {
        fits = whole(minBinFrames);
    } else if (key == "binmetres") {
        const auto metres = ParseNumber(value, Culture::Invariant(), GroupMarks::Refused);
        fits = metres && *metres >= 0.01 && *metres <= 1e6;
        if (fits) binMetres = static_cast<float>(*metres);
    } else {
        LogWarning("BLOBAB cfg unknown key '" + key + "'");
        return true;
    }
    if (fits) LogInfo("BLOBAB cfg " + key + " -> " + value);
    return fits;
}

void BlobShadowAbProbe::OnEnable() {
    players = BlobShadowSettings::Mode;
    frameCounter = previousState = 0;
    ResetBin();
    BlobShadowSettings::SetMode(cycleStates ? BlobShadowMode::Off : holdMode);
}

void BlobShadowAbProbe::OnDisable() {
    FlushBin();
    BlobShadowSettings::SetMode(players);
}

void BlobShadowAbProbe::Update() {
    const int blobs = std::exchange(BlobShadowSettings::VisibleThisFrame, 0);
    if (!cycleStates) return BlobShadowSettings::SetMode(holdMode);
    FrameTimings::Capture();
    const FrameCost cost = FrameCost::Latest().value_or(FrameCost{});
    const int state = frameCounter++ / std::max(2, blockFrames) % StateCount;
    if (const Ref<Camera> camera = Camera::Main()) Gather(*camera, cost, blobs, state);
    previousState = state;
    BlobShadowSettings::SetMode(static_cast<BlobShadowMode>(state));
}

// The frame in which the kind changes counts for neither.
void BlobShadowAbProbe::Gather(const Camera& camera, const FrameCost& cost, int blobs, int state) {
    const std::string key = BinKey(*camera.transform);
    const std::string& tier = Quality::Current().name;
    if (binKey != key || binTier != tier) {
        FlushBin();
        binKey = key;
        binTier = tier;
    }
    if (previousState != state) return;
    Turn& turn = bin[static_cast<size_t>(state)];
    ++turn.frames;
    turn.cost += cost;
    turn.blobs += blobs;
}

std::string BlobShadowAbProbe::BinKey(const Transform& camera) const {
    const Vector3 at = camera.Position(), forward = camera.Forward();
    const int octant = RoundToInt(std::atan2(forward.z, forward.x) * 4 / kPi) & 7;
    return Format("{0}_{1}_{2}", FloorToInt(at.x / binMetres), FloorToInt(at.z / binMetres), octant);
}

void BlobShadowAbProbe::FlushBin() {
    if (!binKey) return;
    const std::array<Turn, StateCount> turns = std::exchange(bin, {});
    for (const Turn& turn : turns)
        if (turn.frames < std::max(1, minBinFrames)) return;

    const std::string about = "BLOBAB tag='" + runTag + "' tier='" + binTier + "' bin=" + *binKey + " ";
    std::array<FrameCost, StateCount> mean;
    for (size_t i = 0; i < turns.size(); ++i) {
        const double frames = turns[i].frames;
        mean[i] = turns[i].cost / frames;
        LogProbe("{0}mode={1} frames={2} frameMs={3:F2} gpu={4:F2} main={5:F2} rend={6:F2} blobs={7:F1}", about,
                 static_cast<BlobShadowMode>(i), turns[i].frames, mean[i].frame, mean[i].gpu, mean[i].main, mean[i].render,
                 turns[i].blobs / frames);
    }
    const auto& [off, legacy, fit] = mean;
    LogProbe(
        "{0}DELTA gpu_legacy_off={1:F3} gpu_fit_off={2:F3} gpu_fit_legacy={3:F3} "
        "main_legacy_off={4:F3} main_fit_off={5:F3} main_fit_legacy={6:F3}",
        about, legacy.gpu - off.gpu, fit.gpu - off.gpu, fit.gpu - legacy.gpu, legacy.main - off.main, fit.main - off.main,
        fit.main - legacy.main);
}
