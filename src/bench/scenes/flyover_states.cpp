/*
 * Prepares the states that a flight compares and puts one of them in force at a time. SetUpStates
 * comes first: it chooses the kind of comparison, gathers the objects for it and answers how many
 * states there are. ApplyState and StateLabel then take an index below that count and rely on what
 * set-up stored, such as categoryLayers, swapRenderers, lodForceGroups and offStateIndex. Values
 * go straight into shared things: the current quality level, the camera, the main light and the
 * scene's objects. The destructor puts back lights, materials, visibility and clear mode, while
 * textures, bloom, fog and cutoff have helpers with destructors of their own.
 */
#include "bench/scenes/flyover_states.h"

#include "bench/knobs/pipeline.h"
#include "bench/triangles.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/text/words.h"
#include "graphics/scenery/terrain_fade_quality.h"

namespace {

// Added to the log where a set-up finds fewer than two states, since one alone has nothing to be
// compared with.
constexpr const char* kOneState = "  <<< ONE STATE ONLY, THIS RUN HAS NO A/B";
// Indexed by the mode number after it is capped at 2, the same cap that ApplyPicture uses, so the
// order must stay that of the numbers.
constexpr const char* kAnisoModes[] = {"Off", "PerTex", "Force"};  // of anisoModeStates

// The value of a state; null where the list ends before it.
template <class T>
const T* ValueIn(const List<T>& list, int state) {
    // Lists may differ in length, so callers test the pointer before they use it. The state must
    // not be negative.
    return state < list.Count() ? &list[state] : nullptr;
}
// The blank in front is part of the result, so a list that is not set vanishes from the log line
// without leaving a gap.
template <class List>
std::string WhenSet(const char* name, const List& list) {
    return list.empty() ? "" : Format(" {0}={1}", name, Listed(list));
}

// The count lets callers warn about a state that would change nothing.
int MoveToLayer(const List<Ref<Renderer>>& renderers, int layer) {
    for (const Ref<Renderer>& renderer : renderers) renderer->object->layer = layer;
    return renderers.Count();
}

// The part is sought in the name of the renderer's own object; the names of its parents do not
// count.
List<Ref<Renderer>> RenderersNamed(const Transform& parent, const std::string& part) {
    List<Ref<Renderer>> named = parent.object->GetAllInChildren<Renderer>(true);
    std::erase_if(named, [&](const Ref<Renderer>& renderer) { return !Contains(renderer->object->name, part); });
    return named;
}

std::string FogText() {
    const Surroundings& scene = Environment::Current();
    return Format(Culture::Device(), "{0:F0}->{1:F0}", scene.fogStart, scene.fogEnd);
}

}  // namespace

// Of the suns that cast shadows the brightest becomes mainLight, and on a tie the first one found
// stays. Its shadow mode is kept here, before a state can change it, for the destructor to put
// back. Without such a light the soft shadow states are passed over.
FlyoverStates::FlyoverStates(const FlyoverSettings& settings, Ref<Camera> camera)
    : settings(settings), camera(std::move(camera)) {
    for (Light* light : Light::All())
        if (light->type == LightType::Sun && light->shadows != LightShadows::Off &&
            (!mainLight || light->intensity > mainLight->intensity))
            mainLight = light;
    if (mainLight) lightShadows = mainLight->shadows;
}

// Objects may have gone since set-up, hence the tests. The toggle targets are all made active,
// whichever was shown last. savedClear is filled in SetUpSampler, so other kinds of run leave the
// camera's clear mode alone.
FlyoverStates::~FlyoverStates() {
    if (mainLight) mainLight->shadows = lightShadows;
    for (const auto& [renderer, materials] : swapRenderers)
        if (renderer) renderer->SetSharedMaterials(materials);
    if (swapsMaterials && settings.materialTargetRoot) settings.materialTargetRoot->SetActive(true);
    for (const Ref<SceneObject>& target : settings.toggleTargets)
        if (target) target->SetActive(true);
    if (camera && savedClear) camera->clear = *savedClear;
}

// A toggle target of that name comes before any other object of the scene. The answer can be null,
// and callers then go on with nothing moved or found.
Ref<SceneObject> FlyoverStates::FindRoot(const std::string& name) const {
    for (const Ref<SceneObject>& target : settings.toggleTargets)
        if (target && target->name == name) return target;
    const Ref<SceneObject> found = Scenes::FindObject(name);
    if (!found) LogWarning("FLYOVER root '" + name + "' not found");
    return found;
}

// --- what the states are: the first kind of list that is there decides ---

int FlyoverStates::SetUpStates() {
    // The kind that decides gives the number of states, but lists of later kinds can still act
    // alongside it. Two toggle targets make three states, and shadowResStates {512, 1024} would
    // still be applied in states 0 and 1. Anisotropy levels and cutoffs are different, as they
    // need textures or materials that their own set-up collects. Categories, cull distances and
    // forced levels end ApplyState early, so nothing else changes with them.
    const FlyoverSettings& s = settings;
    const auto isAnySet = [](const auto&... lists) { return (!lists.empty() || ...); };
    // One more than the categories, as state 0 shows them all: three categories make four states.
    if (SetUpCategories()) return static_cast<int>(categoryLabels.size()) + 1;
    if (!s.cullLayerRoot.empty() && isAnySet(s.cullDistances)) return SetUpCullDistances();
    if (!s.lodForceRoot.empty() && isAnySet(s.lodForceStates)) return SetUpForcedLods();
    if (s.materialTargetRoot && isAnySet(s.materialVariants)) return SetUpMaterials();
    if (isAnySet(s.toggleTargets)) return SetUpToggles();
    if (isAnySet(s.upscalingStates, s.cascadeStates)) return SetUpUpscaling();
    if (isAnySet(s.farClipStates)) return SetUpFarClip();
    if (isAnySet(s.anisoStates, s.anisoCapStates, s.anisoModeStates, s.skyboxStates)) return SetUpSampler();
    if (isAnySet(s.shadowResStates)) {
        const QualityLevel& quality = Quality::Current();
        LogProbe("FLYOVER shadowRes tierRes={0} tierCascades={1} shadowDist={2:F0} states={3}", quality.shadowSize,
                 quality.shadowCascades, quality.shadowDistance, Listed(s.shadowResStates));
        return s.shadowResStates.Count();
    }
    if (isAnySet(s.bloomStates, s.fogModeStates)) return SetUpPost();
    if (isAnySet(s.lodBiasStates, s.msaaStates, s.softShadowStates, s.cutoffStates)) return SetUpQuality();
    // Shadow distances go before render scales: 3 of the first and 5 of the second make 3 states.
    // With neither there is still one state, so the count is never 0 here.
    return std::max({1, s.shadowDistanceStates.empty() ? s.renderScaleStates.Count() : s.shadowDistanceStates.Count()});
}

// False sends SetUpStates on to the next kind of list. That is also the answer when specs were
// given but none could be used.
bool FlyoverStates::SetUpCategories() {
    if (settings.categorySpecs.empty()) return false;
    if (!settings.categoryParent) return LogError("FLYOVER categorySpecs set but categoryParent is null"), false;
    for (const std::string& spec : settings.categorySpecs) {
        if (spec.empty()) continue;
        const size_t colon = spec.find(':');
        // A label needs at least one character before the colon. A bad spec is skipped and uses up
        // no layer.
        if (colon == spec.npos || colon == 0) {
            LogError("FLYOVER bad category spec '" + spec + "' (want Label:child|child)");
            continue;
        }
        const std::string label(Trim(std::string_view(spec).substr(0, colon)));
        // Counted from the categories accepted so far: with a base of 25 the third gets layer 27,
        // and the seventh gets 31, the last there is.
        const int layer = settings.categoryBaseLayer + static_cast<int>(categoryLabels.size());
        if (layer > 31) {
            LogError(Format("FLYOVER category '{0}' would need layer {1}; only 0-31 exist", label, layer));
            // The number of labels no longer grows, so each later spec would ask for this same
            // layer.
            break;
        }
        AddCategory(label, spec.substr(colon + 1), layer);
    }
    if (categoryLabels.empty()) return false;
    // ApplyState starts from this mask for each state, so it has to be kept before the first one
    // is applied.
    if (camera) baseCullingMask = camera->cullingMask;
    LogProbe("FLYOVER state0 = ALL (reference) cullingMask={0} categories={1}", static_cast<int>(baseCullingMask),
             categoryLabels.size());
    return true;
}

// A piece is either a child's name, and then all renderers below that child move, or "~" with a
// part of a renderer's name. An object has just one layer: if two categories catch it, it ends in
// the later one and stays visible while the earlier is hidden. A piece that finds nothing is
// logged and does not stop the others.
void FlyoverStates::AddCategory(const std::string& label, const std::string& children, int layer) {
    const Transform& parent = *settings.categoryParent;
    int moved = 0, missing = 0;
    const auto isMissing = [&](const std::string& what) {
        LogError("FLYOVER category '" + label + "': " + what);
        ++missing;
    };
    for (const std::string& piece : Split(children, "|")) {
        const std::string name(Trim(piece));
        // A bare "~" asks for an empty part, which each name contains, and would move everything
        // below the parent.
        if (name.empty() || name == "~") continue;
        if (name.starts_with('~')) {
            const int found = MoveToLayer(RenderersNamed(parent, name.substr(1)), layer);
            if (found == 0) isMissing("no renderer name contains '" + name.substr(1) + "'");
            moved += found;
        } else if (const Transform* child = parent.Find(name)) {
            moved += MoveToLayer(child->object->GetAllInChildren<Renderer>(true), layer);
        } else {
            isMissing("no child '" + name + "' under " + parent.object->name);
        }
    }
    // Label and layer are added together, even if nothing moved, so that index i in both belongs
    // to state i + 1.
    categoryLabels.push_back(label);
    categoryLayers.push_back(layer);
    LogProbe("FLYOVER state{0} = hide '{1}' layer={2} renderers={3}{4}{5}", categoryLabels.size(), label, layer, moved,
             missing > 0 ? Format(" missingChildren={0}", missing) : "",
             moved == 0 ? "  <<< NOTHING MOVED, THIS STATE MEASURES NOTHING" : "");
}

// The camera keeps its cull distances by layer, so the root's renderers are first gathered on one.
// It can be the layer where categories start, as SetUpStates comes here only if no category was
// set up.
int FlyoverStates::SetUpCullDistances() {
    cullLayer = settings.categoryBaseLayer;
    const Ref<SceneObject> root = FindRoot(settings.cullLayerRoot);
    const int moved = root ? MoveToLayer(root->GetAllInChildren<Renderer>(true), cullLayer) : 0;
    LogProbe("FLYOVER cullLayer root='{0}' layer={1} renderers={2} distances=[{3}]{4}", settings.cullLayerRoot, cullLayer, moved,
             Listed(settings.cullDistances), moved == 0 ? "   <<< NOTHING MOVED, THIS RUN MEASURES NOTHING" : "");
    return settings.cullDistances.Count();
}

int FlyoverStates::SetUpForcedLods() {
    const Ref<SceneObject> root = FindRoot(settings.lodForceRoot);
    // Once this holds a value, even an empty list, ApplyState and StateLabel take their branch for
    // forced levels.
    lodForceGroups = root ? root->GetAllInChildren<LodGroup>(true) : List<Ref<LodGroup>>();
    std::string triangles;
    for (const int level : settings.lodForceStates) {
        int64_t count = 0;
        for (const Ref<LodGroup>& group : *lodForceGroups)
            if (const int last = static_cast<int>(group->Levels().size()) - 1; level >= 0 && last >= 0)
                count += TrianglesOf(group->Levels()[std::min(level, last)].renderers);
        triangles += Format(" lod{0}={1}tri", level, count);
    }
    LogProbe("FLYOVER lodForce root='{0}' groups={1} states={2}{3}{4}", settings.lodForceRoot, lodForceGroups->Count(),
             settings.lodForceStates.Count(), triangles,
             lodForceGroups->empty() ? "  <<< NO LODGROUPS, THIS RUN MEASURES NOTHING" : "");
    return settings.lodForceStates.Count();
}

// Each renderer's materials are stored before the first swap, because the destructor hands exactly
// these back. The off state follows the variants: with 3 of them, states 0 to 2 swap materials and
// state 3 hides the root.
int FlyoverStates::SetUpMaterials() {
    swapsMaterials = true;
    size_t slots = 0;
    for (const Ref<MeshRenderer>& renderer : settings.materialTargetRoot->GetAllInChildren<MeshRenderer>(true)) {
        swapRenderers.emplace_back(renderer, renderer->SharedMaterials());
        slots += renderer->SharedMaterials().size();
    }
    const int variants = settings.materialVariants.Count();
    if (settings.includeOffState) offStateIndex = variants;
    LogProbe("FLYOVER material swap on '{0}': renderers={1} materialSlots={2} variants={3} offState={4}",
             settings.materialTargetRoot->name, swapRenderers.size(), slots, variants, settings.includeOffState);
    return variants + settings.includeOffState;
}

// State i shows target i alone, and one more state shows none: two targets make three states. A
// null target keeps its turn, so the numbers of the others stay as they are in the list.
int FlyoverStates::SetUpToggles() {
    offStateIndex = settings.toggleTargets.Count();
    for (int i = 0; i < offStateIndex; ++i) {
        const Ref<SceneObject>& target = settings.toggleTargets[i];
        LogProbe("FLYOVER state{0} = '{1}' renderers={2}", i, target ? target->name : "<null>",
                 target ? target->GetAllInChildren<Renderer>(true).Count() : 0);
    }
    LogProbe("FLYOVER state{0} = <all toggle targets hidden>", offStateIndex);
    return offStateIndex + 1;
}

// The longer list gives the count: filters {1, 3} with cascades {1, 2, 4} make three states, and
// the third changes the cascades but keeps the second's filter.
int FlyoverStates::SetUpUpscaling() const {
    const auto &filters = settings.upscalingStates, &cascades = settings.cascadeStates;
    const QualityLevel& quality = Quality::Current();
    LogProbe("FLYOVER highStates tierUpscaler={0} tierCascades={1} shadowDist={2:F0} {3}{4}", BenchPipeline::UpscalingFilter(),
             quality.shadowCascades, quality.shadowDistance, filters.empty() ? "" : "upscaling=" + Listed(filters) + " ",
             cascades.empty() ? "" : "cascades=" + Listed(cascades));
    return std::max(filters.Count(), cascades.Count());
}

// Far clip and lod bias are paired by index, so each distance can have a bias of its own. The
// longer list gives the count.
int FlyoverStates::SetUpFarClip() const {
    const int count = std::max(settings.farClipStates.Count(), settings.lodBiasStates.Count());
    std::string distances;
    for (const float metres : settings.farClipStates) distances += Format(" {0:F0}", metres);
    const Surroundings& scene = Environment::Current();
    LogProbe("FLYOVER farClipStates ={0}{1} tierLodBias={2:F2} fog={3} mode={4} on={5}{6}", distances,
             WhenSet("lodBias", settings.lodBiasStates), Quality::Current().lodBias, FogText(), scene.fog,
             scene.fog != FogKind::Off, count < 2 ? kOneState : "");
    return count;
}

// Textures are collected only for the two lists that set levels; mode and skybox need none. The
// clear mode is kept before a state can replace the sky. anisoScopeStates adds no states: its
// entries only narrow the level or cap at the same index.
int FlyoverStates::SetUpSampler() {
    const FlyoverSettings& s = settings;
    if (!s.anisoStates.empty() || !s.anisoCapStates.empty())
        textures.CollectAnisoTextures(s.categoryParent.Get(), s.anisoScopeRoot);
    if (camera) savedClear = camera->clear;
    const int count =
        std::max({s.anisoStates.Count(), s.anisoCapStates.Count(), s.anisoModeStates.Count(), s.skyboxStates.Count()});
    LogProbe("FLYOVER samplerStates states={0} tierMode={1}{2}{3}{4}{5}", count, TextureDetail::Mode(),
             WhenSet("aniso", s.anisoStates), WhenSet("anisoCap", s.anisoCapStates), WhenSet("anisoMode", s.anisoModeStates),
             WhenSet("skybox", s.skyboxStates));
    return count;
}

// Bloom has to be resolved before its text is read, and both come before the first state is
// applied, so that the log shows the values the scene came with.
int FlyoverStates::SetUpPost() {
    const auto &glows = settings.bloomStates, &fogs = settings.fogModeStates;
    if (!glows.empty()) bloom.ResolveBloom();
    const int count = std::max(glows.Count(), fogs.Count());
    const std::string usual = bloom.ToText();
    const Surroundings& scene = Environment::Current();
    LogProbe("FLYOVER postStates states={0} post={1} shipBloom={2} shipFog={3} density={4:F4} linear={5} {6}{7}{8}", count,
             camera ? ToText(camera->postEffects) : "?", usual.empty() ? "<NONE>" : usual, scene.fog, scene.fogDensity, FogText(),
             glows.empty() ? "" : "bloom=" + Join(glows, ",") + " ", fogs.empty() ? "" : "fog=" + Join(fogs, ","),
             count < 2 ? kOneState : "");
    return count;
}

// The cutoff materials are looked up before the log asks for their summary, and only if there are
// cutoff states. The longest of the four lists gives the count.
int FlyoverStates::SetUpQuality() {
    const FlyoverSettings& s = settings;
    const QualityLevel& quality = Quality::Current();
    if (!s.cutoffStates.empty()) cutoff.ResolveCutoffMaterials(s.cutoffMaterialNames);
    const int count =
        std::max({s.lodBiasStates.Count(), s.msaaStates.Count(), s.softShadowStates.Count(), s.cutoffStates.Count()});
    LogProbe(
        "FLYOVER qualityStates states={0} tierLodBias={1:F2} tierMsaa={2} tierLightShadows={3} assetSupportsSoft={4}"
        "{5}{6}{7}{8}{9}",
        count, quality.lodBias, quality.samples, mainLight ? EnumName(mainLight->shadows) : "<NO LIGHT>", quality.softShadows,
        WhenSet("lodBias", s.lodBiasStates), WhenSet("msaa", s.msaaStates), WhenSet("softShadow", s.softShadowStates),
        s.cutoffStates.empty() ? "" : WhenSet("cutoff", s.cutoffStates) + " on " + cutoff.CutoffMaterialSummary(),
        count < 2 ? kOneState : "");
    return count;
}

// --- putting one in force: a list that ends before it leaves things as the last state had them ---

void FlyoverStates::ApplyState(int state) {
    // Categories, cull distances and forced levels each stand alone and return. The other kinds
    // run through all four steps below, whose order matters to the log in ApplyLooks. The mask is
    // built anew from baseCullingMask each time, so the category hidden before comes back. State 2
    // with a base layer of 25 clears bit 26, the layer of the second category.
    if (!categoryLabels.empty()) {
        if (!camera) return;
        camera->cullingMask = baseCullingMask;
        if (state > 0) camera->cullingMask &= ~(1u << categoryLayers[static_cast<size_t>(state) - 1]);
        return;
    }
    if (const float* metres = ValueIn(settings.cullDistances, state); metres && cullLayer >= 0 && camera) {
        camera->layerDistances[static_cast<size_t>(cullLayer)] = *metres;
        return;
    }
    if (const int* level = ValueIn(settings.lodForceStates, state); level && lodForceGroups) {
        // Any negative level becomes -1, which stands for no forcing; StateLabel calls it lodAuto.
        for (const Ref<LodGroup>& group : *lodForceGroups) group->ForceLevel(std::max(*level, -1));
        return;
    }
    ApplyPicture(state);
    ApplyShadows(state);
    ApplyLooks(state);
    ApplyObjects(state);
}

// An entry that is out of range, such as a filter below 0 or a cascade count below 1, is passed
// over, and what was in force before stays. Cascades are capped at 4 and modes at 2.
void FlyoverStates::ApplyPicture(int state) {
    const FlyoverSettings& s = settings;
    QualityLevel& quality = Quality::Current();
    if (const int* filter = ValueIn(s.upscalingStates, state); filter && *filter >= 0)
        quality.sharpUpscaling = BenchPipeline::IsSharpFilter(*filter);
    if (const int* cascades = ValueIn(s.cascadeStates, state); cascades && *cascades > 0)
        quality.shadowCascades = std::min(*cascades, 4);
    // The far plane stays at least 1 beyond the near one, so that there is some depth left to
    // draw: near 0.3 with an entry of 0 gives 1.3.
    if (const float* far = ValueIn(s.farClipStates, state); far && camera) camera->far = std::max(*far, camera->near + 1);
    if (const int* mode = ValueIn(s.anisoModeStates, state); mode && *mode >= 0)
        TextureDetail::SetMode(static_cast<TextureDetail::Anisotropy>(std::min(*mode, 2)));

    // A cap goes before a plain level where both have an entry, and SamplerLabel follows the same
    // order. The cap pointer itself serves as the asCap flag. Without a scope entry the scope is
    // 0, which means all textures.
    const int *cap = ValueIn(s.anisoCapStates, state), *level = ValueIn(s.anisoStates, state);
    if ((cap || level) && !textures.Empty()) {
        const int* scope = ValueIn(s.anisoScopeStates, state);
        const std::string done = textures.ApplyAniso(cap ? *cap : *level, cap, scope ? *scope : 0);
        if (IsFirst("aniso", state)) LogProbe("FLYOVER aniso state={0} {1}", state, done);
    }
    if (const int* sky = ValueIn(s.skyboxStates, state); sky && camera)
        camera->clear = *sky != 0 ? ClearMode::Sky : ClearMode::Color;
}

// Shadow distance is written as it stands, 0 included, while the other entries need a usable value
// to take effect. An entry of 0 for soft shadows means hard ones and does not switch them off.
void FlyoverStates::ApplyShadows(int state) {
    const FlyoverSettings& s = settings;
    QualityLevel& quality = Quality::Current();
    if (const float* metres = ValueIn(s.shadowDistanceStates, state)) quality.shadowDistance = *metres;
    if (const int* size = ValueIn(s.shadowResStates, state); size && *size > 0) quality.shadowSize = *size;
    if (const int* samples = ValueIn(s.msaaStates, state); samples && *samples > 0) quality.samples = *samples;
    if (const int* soft = ValueIn(s.softShadowStates, state); soft && *soft >= 0 && mainLight)
        mainLight->shadows = *soft > 0 ? LightShadows::Soft : LightShadows::Hard;
    if (const float* bias = ValueIn(s.lodBiasStates, state); bias && *bias > 0) quality.lodBias = *bias;
}

// Bloom and fog are read back after they are set, so the log shows what took hold and not only
// what was asked for.
void FlyoverStates::ApplyLooks(int state) {
    const FlyoverSettings& s = settings;
    const Surroundings& scene = Environment::Current();
    if (const std::string* token = ValueIn(s.bloomStates, state)) {
        bloom.ApplyBloomToken(*token);
        if (IsFirst("bloom", state)) {
            const std::string now = bloom.ToText();
            LogProbe("FLYOVER bloom state={0} token={1} profile={2}", state, *token, now.empty() ? "<NO BLOOM>" : now);
            // The camera's resolved bloom shows a change only after a frame was rendered with it,
            // so the state is noted here and LogResolvedBloom reports it later.
            bloomResolvedPending = state;
        }
    }
    if (const std::string* token = ValueIn(s.fogModeStates, state)) {
        fog.ApplyFogToken(*token);
        if (IsFirst("fog", state))
            LogProbe("FLYOVER fog state={0} token={1} readBack={2} density={3:F4} linear={4}", state, *token, scene.fog,
                     scene.fogDensity, FogText());
    }
    // IsAsked keeps the cutoff alone if no materials were named. If they were named but not found,
    // the log still comes, with a count of 0 and a read-back of -1.
    if (const float* alpha = ValueIn(s.cutoffStates, state); alpha && *alpha >= 0 && cutoff.IsAsked()) {
        cutoff.Apply(*alpha);
        if (IsFirst("cutoff", state))
            LogProbe("FLYOVER cutoff state={0} requested={1:F2} readBack={2:F2} materials={3}", state, *alpha, cutoff.ReadBack(),
                     cutoff.Count());
    }
    // ApplyPicture and ApplyShadows have by now written far clip and lod bias, so the log shows
    // the values of this state and not of the last.
    if (!s.farClipStates.empty() && IsFirst("distance", state))
        LogProbe("FLYOVER distance state={0} label={1} farClip={2:F0} lodBias={3:F2} fog={4} terrainFadeScale={5:F4}", state,
                 StateLabel(state), camera ? camera->far : -1, Quality::Current().lodBias, FogText(),
                 TerrainFadeQuality::Current());
    if (const float* scale = ValueIn(s.renderScaleStates, state)) Quality::Current().renderScale = *scale;
}

// Swapping materials and toggling targets exclude each other: with a swap the method returns
// before it touches the toggle targets.
void FlyoverStates::ApplyObjects(int state) {
    if (swapsMaterials) {
        const bool isOff = state == offStateIndex;
        // The variant is repeated for each slot, three times for a renderer with three, so that no
        // surface keeps its old material. In the off state the swap is left out, as the whole root
        // is hidden.
        for (const auto& [renderer, before] : swapRenderers)
            if (renderer && !isOff)
                renderer->SetSharedMaterials(List<Ref<Material>>(before.size(), settings.materialVariants[state]));
        settings.materialTargetRoot->SetActive(!isOff);
        return;
    }
    // At most one target is active. For the state after the last target no index matches, and all
    // are hidden.
    for (int i = 0; i < settings.toggleTargets.Count(); ++i)
        if (const Ref<SceneObject>& target = settings.toggleTargets[i]) target->SetActive(i == state);
}

// Call it once a frame has been rendered after ApplyState. The exchange clears the note, so each
// is logged once and further calls do nothing. There is room for one note: a second one before
// this call replaces the first.
void FlyoverStates::LogResolvedBloom() {
    const int state = std::exchange(bloomResolvedPending, -1);
    if (state < 0) return;
    LogProbe(
        "FLYOVER bloom state={0} resolved={1}  (what the previous frame actually rendered with; "
        "a tier layer overriding the field this state wrote would show up here and nowhere else)",
        state, camera && camera->postEffects ? FlyoverBloom::ResolvedText(*camera) : "<NO STACK>");
}

// --- names ---

std::string FlyoverStates::StateLabel(int state) const {
    // The first test that fits gives the name, so where several lists are set the earlier test
    // names the state. Entries that the Apply methods pass over, such as a negative filter, are
    // passed over here too.
    const FlyoverSettings& s = settings;
    const auto percent = [](float value) { return RoundToInt(value * 100); };
    if (!categoryLabels.empty()) return state == 0 ? "ALL" : "no_" + categoryLabels[static_cast<size_t>(state) - 1];
    // This has to come before the variants and toggle targets are indexed below, because the off
    // state lies one past the end of those lists.
    if (state == offStateIndex) return "OFF";
    if (const float* metres = ValueIn(s.cullDistances, state); metres && cullLayer >= 0) return Format("cull{0:F0}", *metres);
    if (const int* level = ValueIn(s.lodForceStates, state); level && lodForceGroups)
        return *level < 0 ? "lodAuto" : Format("lod{0}", *level);
    if (const int* filter = ValueIn(s.upscalingStates, state); filter && *filter >= 0)
        return "ups" + BenchPipeline::UpscalingFilter(BenchPipeline::IsSharpFilter(*filter));
    if (const int* cascades = ValueIn(s.cascadeStates, state); cascades && *cascades >= 1) return Format("casc{0}", *cascades);
    // The bias is added as a percentage: 500 m with a bias of 1.5 gives "far500b150", and without
    // a bias entry "far500".
    if (const float* far = ValueIn(s.farClipStates, state)) {
        const float* bias = ValueIn(s.lodBiasStates, state);
        return Format("far{0:F0}", *far) + (bias && *bias > 0 ? Format("b{0}", percent(*bias)) : "");
    }
    if (std::string label = SamplerLabel(state); !label.empty()) return label;
    if (std::string label = PostLabel(state); !label.empty()) return label;
    if (swapsMaterials) {
        const Ref<Material>& variant = s.materialVariants[state];
        return variant ? variant->name : Format("mat{0}", state);
    }
    if (!s.toggleTargets.empty()) return s.toggleTargets[state] ? s.toggleTargets[state]->name : Format("target{0}", state);
    if (const int* size = ValueIn(s.shadowResStates, state); size && *size > 0) return Format("shadowRes{0}", *size);
    if (const float* metres = ValueIn(s.shadowDistanceStates, state)) return Format("shadowDist{0:F0}", *metres);
    if (const float* alpha = ValueIn(s.cutoffStates, state); alpha && *alpha >= 0) return Format("cut{0}", percent(*alpha));
    if (const float* scale = ValueIn(s.renderScaleStates, state)) return Format(Culture::Device(), "renderScale{0:F2}", *scale);
    return "scene";
}

// Joins what the four sampler lists say about a state. A cap of 4 on the root's textures with mode
// 2 and no sky gives "cap4in_Force_nosky". The result is empty if no list has something to say,
// and StateLabel then tries the next kind.
std::string FlyoverStates::SamplerLabel(int state) const {
    const FlyoverSettings& s = settings;
    const int* scope = ValueIn(s.anisoScopeStates, state);
    const char* suffix = !scope ? "" : *scope == 1 ? "in" : *scope == 2 ? "out" : "";
    // A negative level leaves the textures as they are, so neither the kind nor the scope suffix
    // appears in its name.
    const auto leveled = [&](const char* kind, int level) {
        return level < 0 ? "aShip" : Format("{0}{1}{2}", kind, level, suffix);
    };

    std::string label;
    if (const int* cap = ValueIn(s.anisoCapStates, state)) label = leveled("cap", *cap);
    else if (const int* level = ValueIn(s.anisoStates, state)) label = leveled("a", *level);
    const auto join = [&](const char* next) { label += (label.empty() ? "" : "_") + std::string(next); };
    if (const int* mode = ValueIn(s.anisoModeStates, state); mode && *mode >= 0) join(kAnisoModes[std::min(*mode, 2)]);
    if (const int* sky = ValueIn(s.skyboxStates, state); sky && *sky == 0) join("nosky");
    return label;
}

// Bloom "off" with fog "exp2" gives "bl_off_fog_exp2", and the fog alone "fog_exp2". Empty tokens
// add nothing, and an empty label sends StateLabel on to its next test.
std::string FlyoverStates::PostLabel(int state) const {
    const std::string *glow = ValueIn(settings.bloomStates, state), *air = ValueIn(settings.fogModeStates, state);
    std::string label = glow && !glow->empty() ? "bl_" + *glow : "";
    if (air && !air->empty()) label += (label.empty() ? "fog_" : "_fog_") + *air;
    return label;
}
