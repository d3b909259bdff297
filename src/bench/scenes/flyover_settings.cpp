/*
 * Fills a flight's settings from the key and value lines of flyover.cfg, over whatever the fields
 * held before. LoadConfigOverrides hands each line to Override, which treats three keys itself and
 * looks up the others in kOverrides, a table from key to member pointer. The type of that member
 * picks how the text is read, so one path serves numbers, switches, names and lists. Problem
 * checks the ranges that a flight relies on, so it has to see the values after the overrides are
 * in.
 */
#include "bench/scenes/flyover_settings.h"

#include "engine/render/camera.h"
#include "engine/text/parse.h"
#include "engine/text/words.h"

DESCRIBE(FlyoverSettings) {
    FIELD(runTag);
    FIELD(staticBatchRoots);
    FIELD(forceLod);
    FIELD(lanePath);
    FIELD(targetCamera).MayBeEmpty();
    FIELD(heightAboveLane);
    FIELD(pitchDown);
    FIELD(tangentLookahead);
    FIELD(fieldOfView);
    FIELD(farClipOverride);
    FIELD(speed);
    FIELD(bins);
    FIELD(warmupFrames);
    FIELD(uncapFrameRate);
    FIELD(screenResolutionScale);
    FIELD(forceQualityLevel);
    FIELD(overrideRenderScale);
    FIELD(disableAtStart);
    FIELD(materialTargetRoot).MayBeEmpty();
    FIELD(materialVariants);
    FIELD(includeOffState);
    FIELD(toggleTargets);
    FIELD(categoryParent).MayBeEmpty();
    FIELD(categorySpecs);
    FIELD(categoryBaseLayer);
    FIELD(residentDrawer);
    FIELD(gpuOcclusionCulling);
    FIELD(shadowDistanceStates);
    FIELD(shadowResStates);
    FIELD(softShadowStates);
    FIELD(msaaStates);
    FIELD(lodBiasStates);
    FIELD(cutoffStates);
    FIELD(spikeThresholdMs);
    FIELD(cutoffMaterialNames);
    FIELD(renderScaleStates);
    FIELD(cullLayerRoot);
    FIELD(cullDistances);
    FIELD(lodForceRoot);
    FIELD(lodForceStates);
    FIELD(upscalingStates);
    FIELD(cascadeStates);
    FIELD(farClipStates);
    FIELD(fogStartOverride);
    FIELD(fogEndOverride);
    FIELD(fogDensityOverride);
    FIELD(dpiFactor);
    FIELD(anisoStates);
    FIELD(anisoCapStates);
    FIELD(anisoScopeRoot);
    FIELD(anisoScopeStates);
    FIELD(anisoModeStates);
    FIELD(skyboxStates);
    FIELD(bloomStates);
    FIELD(fogModeStates);
    FIELD(abBlockFrames);
    FIELD(abSettleFrames);
    FIELD(oneStatePerLap);
    FIELD(lapChangeSettleFrames);
}

namespace {

using S = FlyoverSettings;

// What cannot be read leaves a value as it is, and out of a list.
std::optional<int> ReadAs(std::type_identity<int>, std::string_view text) { return ParseInteger<int>(text); }
std::optional<bool> ReadAs(std::type_identity<bool>, std::string_view text) { return ParseBool(text); }
std::optional<std::string> ReadAs(std::type_identity<std::string>, std::string_view text) { return std::string(text); }
// The check comes after narrowing to float, so a number too big for one is refused and not kept as
// infinity. The invariant culture makes the decimal mark the same whatever the device's language.
std::optional<float> ReadAs(std::type_identity<float>, std::string_view text) {
    const auto number = ParseNumber(text, Culture::Invariant(), GroupMarks::Refused);
    return number && std::isfinite(static_cast<float>(*number)) ? std::optional(static_cast<float>(*number)) : std::nullopt;
}

// The type_identity tag picks the ReadAs for exactly T. Without it the overloads would differ in
// their return type alone, which C++ does not allow.
template <class T>
void ReadInto(T& value, std::string_view text) {
    if (auto read = ReadAs(std::type_identity<T>(), text)) value = *read;
}
// For a List this form wins, as it is the more specialised. The text replaces the old entries and
// does not add to them. A piece that cannot be read leaves no gap: "1,x,3" in a list of int gives
// 1 and 3, and the 3 then belongs to state 1.
template <class T>
void ReadInto(List<T>& list, std::string_view text) {
    list.clear();
    for (const std::string& piece : Split(text, ","))
        if (auto read = ReadAs(std::type_identity<T>(), Trim(piece))) list.push_back(*read);
}

// Names are trimmed and blank ones dropped, so a separator at the end adds no empty name.
List<std::string> NamesIn(std::string_view text, std::string_view separator) {
    List<std::string> names;
    for (const std::string& piece : Split(text, separator))
        if (const std::string_view name = Trim(piece); !name.empty()) names.emplace_back(name);
    return names;
}

using FieldOfSettings =
    std::variant<int S::*, float S::*, bool S::*, std::string S::*, List<int> S::*, List<float> S::*, List<std::string> S::*>;
// Keys are compared letter for letter and need not be the field's name: shadowDistances fills
// shadowDistanceStates. A field without a row, such as tangentLookahead, cannot be set from the
// file. A field of a new type needs a place in the variant above and a ReadAs of its own.
const std::pair<std::string_view, FieldOfSettings> kOverrides[] = {
    {"bins", &S::bins},
    {"forceLod", &S::forceLod},
    {"warmupFrames", &S::warmupFrames},
    {"abBlockFrames", &S::abBlockFrames},
    {"uncapFrameRate", &S::uncapFrameRate},
    {"abSettleFrames", &S::abSettleFrames},
    {"residentDrawer", &S::residentDrawer},
    {"gpuOcclusionCulling", &S::gpuOcclusionCulling},
    {"lapChangeSettleFrames", &S::lapChangeSettleFrames},
    {"speed", &S::speed},
    {"dpiFactor", &S::dpiFactor},
    {"pitchDown", &S::pitchDown},
    {"fieldOfView", &S::fieldOfView},
    {"fogEndOverride", &S::fogEndOverride},
    {"heightAboveLane", &S::heightAboveLane},
    {"farClipOverride", &S::farClipOverride},
    {"spikeThresholdMs", &S::spikeThresholdMs},
    {"fogStartOverride", &S::fogStartOverride},
    {"fogDensityOverride", &S::fogDensityOverride},
    {"overrideRenderScale", &S::overrideRenderScale},
    {"screenResolutionScale", &S::screenResolutionScale},
    {"oneStatePerLap", &S::oneStatePerLap},
    {"runTag", &S::runTag},
    {"lodForceRoot", &S::lodForceRoot},
    {"cullLayerRoot", &S::cullLayerRoot},
    {"anisoScopeRoot", &S::anisoScopeRoot},
    {"staticBatchRoots", &S::staticBatchRoots},
    {"forceQualityLevel", &S::forceQualityLevel},
    {"msaaStates", &S::msaaStates},
    {"anisoStates", &S::anisoStates},
    {"skyboxStates", &S::skyboxStates},
    {"cascadeStates", &S::cascadeStates},
    {"anisoCapStates", &S::anisoCapStates},
    {"lodForceStates", &S::lodForceStates},
    {"shadowResStates", &S::shadowResStates},
    {"upscalingStates", &S::upscalingStates},
    {"anisoModeStates", &S::anisoModeStates},
    {"softShadowStates", &S::softShadowStates},
    {"anisoScopeStates", &S::anisoScopeStates},
    {"cutoffStates", &S::cutoffStates},
    {"lodBiasStates", &S::lodBiasStates},
    {"cullDistances", &S::cullDistances},
    {"farClipStates", &S::farClipStates},
    {"shadowDistances", &S::shadowDistanceStates},
    {"bloomStates", &S::bloomStates},
    {"fogModeStates", &S::fogModeStates},
};

}  // namespace

// Having no file is no error: the path that was tried is logged and the fields stay as they are.
// An unknown key costs a warning, and the lines after it are still read.
void FlyoverSettings::LoadConfigOverrides() {
    const auto file = OverrideFile::Read("flyover.cfg");
    if (!file) return LogInfo("FLYOVER cfg none at " + OverrideFile::PathOf("flyover.cfg"));
    for (const auto& [key, value] : file->lines)
        if (Override(key, value)) LogInfo("FLYOVER cfg " + key + " -> " + value);
        else LogWarning("FLYOVER cfg unknown key '" + key + "'");
}

// True tells that the key is known, not that its value could be read. Categories are parted by ";"
// while ":" and "|" belong to a single spec: "Trees:Firs|~Oak;Rocks:Stone" makes two.
bool FlyoverSettings::Override(const std::string& key, const std::string& value) {
    if (key == "cutoffMaterials") return cutoffMaterialNames = NamesIn(value, ","), true;
    if (key == "categories") return categorySpecs = NamesIn(value, ";"), true;
    if (key == "toggleRoots") return FindToggleTargets(value), true;
    const auto* known = std::ranges::find(kOverrides, key, &std::pair<std::string_view, FieldOfSettings>::first);
    if (known == std::end(kOverrides)) return false;
    // The lambda is called with the member pointer's real type, which lets the compiler choose
    // between the single and the list form of ReadInto.
    std::visit([&](auto field) { ReadInto(this->*field, value); }, known->second);
    return true;
}

// What is found replaces the earlier targets. A missing name leaves no hole: of "A,B,C" without B,
// C becomes target 1.
void FlyoverSettings::FindToggleTargets(const std::string& names) {
    toggleTargets.clear();
    for (const std::string& name : NamesIn(names, ","))
        if (const Ref<SceneObject> found = Scenes::FindObject(name)) toggleTargets.push_back(found);
        else LogError("FLYOVER toggleRoots: '" + name + "' NOT FOUND");
    LogProbe("FLYOVER toggleRoots resolved {0} of {1}", toggleTargets.Count(), Split(names, ",").Count());
}

std::string FlyoverSettings::Problem() const {
    constexpr int kMostBins = 100'000;
    if (bins < 1 || bins > kMostBins) return Format("bins are 1 to {0}, not {1}", kMostBins, bins);
    // Written as a negation so that NaN, for which each comparison is false, is refused together
    // with 0 and less.
    if (!(speed > 0)) return Format("a speed of {0} never ends a lap", speed);
    if (categoryBaseLayer < 0 || categoryBaseLayer > 31) return Format("there is no layer {0}", categoryBaseLayer);
    return {};
}
