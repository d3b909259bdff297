/*
 * Copies the graphics settings out of the game and back, and holds one such copy while a run
 * changes them. SettingsSnapshotFields pairs each field with its setting in one list, which
 * capturing, applying and both JSON directions walk. Keep stores the copy in memory and as JSON in
 * the preferences; GiveBack applies it, saves and removes both. If the program ends in between,
 * the stored text is found after the next loading of a save and goes through the same GiveBack.
 */
#include "bench/tiers/settings_snapshot.h"

#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"

using Snapshot = BenchSettingsSnapshot;
namespace CommonHub = Quenbrel::Common::EventManager;

// Each field beside the setting that it keeps.
struct SettingsSnapshotFields {
    // Calls each with the JSON name, the kept field and the live setting. A new setting needs a
    // field in the class and one line here, and then all four users handle it. Renaming a key
    // makes a text stored under the old name fall back to the current setting. Kept may be const,
    // for the walks that only read the snapshot.
    template <class Kept, class Each>
    static void ForEach(Kept& kept, Each each) {
        SettingsVariablesHolder_SO& settings = *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO;
        each("quality", kept.quality, settings.qualitySettings);
        each("custom", kept.custom, settings.isGraphicsCustom);
        each("resolution", kept.resolution, settings.graphicsResolution->Value);
        each("texture", kept.texture, settings.graphicsTextureQuality->Value);
        each("distance", kept.distance, settings.graphicsRenderDistance->Value);
        each("shadows", kept.shadows, settings.graphicsShadows->Value);
        each("post", kept.post, settings.graphicsPostProcessing->Value);
        each("fps", kept.fps, settings.targetFPS->Value);
        each("reflections", kept.reflections, settings.graphicsRealtimeReflections->Value);
        each("reflectionQuality", kept.reflectionQuality, settings.graphicsReflectionQuality->Value);
        each("blur", kept.blur, settings.graphicsMotionBlur->Value);
        each("blurQuality", kept.blurQuality, settings.graphicsMotionBlurQuality->Value);
        each("postMaster", kept.postMaster, settings.graphicsPostMaster);
        each("antiAliasing", kept.antiAliasing, settings.graphicsAntiAliasing);
        each("bloom", kept.bloom, settings.graphicsBloom);
        each("bloomQuality", kept.bloomQuality, settings.graphicsBloomQuality);
        each("lensFlare", kept.lensFlare, settings.graphicsLensFlare);
        each("lensFlareQuality", kept.lensFlareQuality, settings.graphicsLensFlareQuality);
        each("rearMirror", kept.rearMirror, settings.graphicsRearMirror);
        each("mirrorQuality", kept.mirrorQuality, settings.graphicsMirrorQuality);
        each("cameraMode", kept.cameraMode, settings.preferredRaceCameraMode->Value);
        each("shadowsOn", kept.shadowsOn, settings.graphicsShadowsOn);
        each("upscaler", kept.upscaler, settings.graphicsUpscaler);
        each("colorCorrection", kept.colorCorrection, settings.graphicsColorCorrection);
        each("vignette", kept.vignette, settings.graphicsVignette);
        each("chromaticAberration", kept.chromaticAberration, settings.graphicsChromaticAberration);
    }
    static std::string ToJson(const Snapshot& snapshot) {
        Json json;
        // All values are stored as integers: a bool as 0 or 1, an enum as its number. The live
        // setting is not used, but ForEach still reaches for it, so the settings holder must
        // exist.
        ForEach(snapshot, [&](const char* name, const auto& kept, const auto&) { json.Set(name, static_cast<int>(kept)); });
        return json.Text();
    }
    static Snapshot FromJson(const std::string& text) {
        const Json json = Json::Parse(text);
        Snapshot snapshot;
        // T is deduced from field and setting together, so a pair of different types does not
        // compile. A key that the text lacks takes the current setting, and applying the snapshot
        // then leaves that setting as it is.
        ForEach(snapshot, [&]<class T>(const char* name, T& kept, const T& setting) {
            kept = static_cast<T>(json.Get(name, static_cast<int>(setting)));
        });
        return snapshot;
    }
};

Snapshot Snapshot::Capture() {
    Snapshot snapshot;
    SettingsSnapshotFields::ForEach(snapshot, [](const char*, auto& kept, const auto& setting) { kept = setting; });
    return snapshot;
}

void Snapshot::Apply() const {
    // All values are written before the first event goes out, so a listener that reads other
    // settings finds the complete set.
    SettingsSnapshotFields::ForEach(*this, [](const char*, const auto& kept, auto& setting) { setting = kept; });
    CommonHub::SettingsChanged(static_cast<int>(quality));
    CommonHub::GraphicsSettingChanged();
    CommonHub::TargetFPSChanged(fps);
    GlobalVariablesHolder_SO::Instance()->SaveAtEndOfTheFrame();
}

// Leaves out shadowsOn, upscaler, colorCorrection, vignette and chromaticAberration, so two
// snapshots that differ only in these give the same text.
std::string Snapshot::ToText() const {
    return Format("{0}/custom:{1}/res{2}/tex{3}/dist{4}/sh{5}/pp{6}/fps{7}", quality, custom, resolution, texture, distance,
                  shadows, post, fps) +
           Format("/refl:{0}{1}/mb:{2}{3}", reflections, reflectionQuality, blur, blurQuality) +
           Format("/post:{0}/aa:{1}/bloom:{2}{3}/flare:{4}{5}", postMaster, antiAliasing, bloom, bloomQuality, lensFlare,
                  lensFlareQuality) +
           Format("/mirror:{0}{1}/cam{2}", rearMirror, mirrorQuality, cameraMode);
}

// --- For the player ---

namespace {

constexpr std::string_view kKey = "bench.playersSettings";
// Holds a value from Keep until GiveBack; this is what AreKept tells.
std::optional<Snapshot> keptSettings;

void GiveBackAfterAKill() {
    const std::string text = Preferences::GetText(kKey);
    // With a copy in memory, the stored text belongs to the run that is still going on and must
    // stay.
    if (keptSettings || text.empty()) return;
    Preferences::Delete(kKey);
    keptSettings = SettingsSnapshotFields::FromJson(text);
    PlayersSettings::GiveBack();
}
// Only subscribes at this moment; the giving back waits until a save has been loaded.
const AtStart looks(StartMoment::ResetStatics, [] { CommonHub::OnSaveLoaded += GiveBackAfterAKill; });

}  // namespace

void PlayersSettings::Keep() {
    // A second capture would take the values that the run itself has set for the player's own.
    if (keptSettings) return;
    keptSettings = Snapshot::Capture();
    Preferences::SetText(kKey, SettingsSnapshotFields::ToJson(*keptSettings));
}

void PlayersSettings::GiveBack() {
    if (!keptSettings) return;
    // The copy is taken out before Apply sends its events, so a listener that calls GiveBack again
    // finds nothing to do, and AreKept is already false.
    std::exchange(keptSettings, std::nullopt)->Apply();
    GlobalVariablesHolder_SO::Instance()->SaveInstant();  // reaches the disk together with the next line
    Preferences::Delete(kKey);
}

bool PlayersSettings::AreKept() { return keptSettings.has_value(); }
