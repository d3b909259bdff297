#include "presentation/warmup/race_draw_warmup.h"

#include "cars/paint/custom_paint.h"
#include "engine/app/loop.h"
#include "engine/objects/scene.h"
#include "engine/objects/templates.h"
#include "engine/particles/particle_system.h"
#include "engine/render/lod_group.h"
#include "engine/ui/world_text.h"
#include "presentation/car_references.h"
#include "vehicle_bridge/extras/traffic_car_paint.h"

using Warmup = RaceDrawWarmup;

DESCRIBE_ENUM(RaceDrawWarmup::Mode, Off, On, All);

static const AtStart resetWarmup(StartMoment::ResetStatics, Warmup::ResetStatics);

void Warmup::ResetStatics() {
    Sink = nullptr;
    LiveList = DefaultLiveList;
    LivePerFrame = 8;
    LivePoses = LiveBooth = true;
    Override = Mode::Off;
    Filter = DefaultFilter;
    LiveLayout = false;
}

// --- lists ---

List<std::string> Warmup::Split(std::string_view text, char between) {
    List<std::string> pieces{std::string()};
    for (const char letter : text) {
        if (letter == between) pieces.emplace_back();
        else pieces.back() += letter;
    }
    return pieces;
}

List<Warmup::Entry> Warmup::ParseList(std::string_view list) {
    List<Entry> entries;
    for (const std::string& text : Split(list, '|')) {
        if (text.empty()) continue;
        const size_t at = text.find('@');
        const auto hasFlag = [&](char flag) { return text.find(flag, at) != std::string::npos; };
        List<std::string> names = Split(text.substr(0, at), '+');
        const std::string shader = names.front();
        names.erase(names.begin());
        entries.push_back({text, shader, std::move(names), hasFlag('x'), hasFlag('r'), hasFlag('s')});
    }
    return entries;
}

List<std::string> Warmup::DescribeList(std::string_view list) {
    List<std::string> texts;
    for (const Entry& entry : ParseList(list)) {
        std::string& text = texts.emplace_back(entry.shader);
        for (const std::string& keyword : entry.keywords) text += "+" + keyword;
        const std::string flags =
            std::string(entry.crossFade, 'x') + std::string(entry.nearCar, 'r') + std::string(entry.shadowOnly, 's');
        if (!flags.empty()) text += "@" + flags;
    }
    return texts;
}

bool Warmup::Entry::Matches(const Ref<Material>& material) const {
    return material && material->GetShader() && material->GetShader()->name.starts_with(shader) &&
           std::ranges::all_of(keywords, [&](const std::string& keyword) { return material->IsKeywordOn(keyword); });
}

bool Warmup::ListSelects(std::string_view list, const Ref<Material>& material) {
    return std::ranges::any_of(ParseList(list), [&](const Entry& entry) { return entry.Matches(material); });
}

// --- what there is to draw ---

std::string Warmup::MaterialKeywords(const Material& material) {
    std::string text;
    for (const std::string& keyword : std::set(material.Keywords().begin(), material.Keywords().end()))
        text += (text.empty() ? "" : ",") + keyword;
    return text;
}

bool Warmup::CrossFades(const Renderer& renderer) {
    const Ref<LodGroup> group = renderer.GetInParents<LodGroup>(true);
    return group && group->crossFade;
}

void Warmup::Collection::Add(const Ref<Material>& material, const Ref<Renderer>& renderer, bool crossFade, bool nearCar,
                             const std::string& source, bool shadowOnly) {
    const int layer = renderer ? renderer->object->layer : 0;
    const std::string variant =
        Format("{0}|{1}|{2}|{3}|{4}", material->GetShader().Id(), MaterialKeywords(*material), crossFade, nearCar, shadowOnly);
    const bool isNewVariant = keys.insert(variant).second;
    if ((!renderer && !isNewVariant) || !keys.insert(Format("{0}|{1}", variant, layer)).second) return;

    const ShadowCasting usual = renderer && !source.starts_with("list") ? renderer->shadowCasting : ShadowCasting::On;
    items.push_back({material, layer, renderer ? renderer->renderingLayers : 1, shadowOnly ? ShadowCasting::ShadowOnly : usual,
                     crossFade, shadowOnly, nearCar,
                     source + ":" + AsOneWord(material->ShaderName()) + (crossFade ? ":xf" : "") + (shadowOnly ? ":sh" : "")});
}

int Warmup::Collection::CollectCars() {
    const int before = items.Count();
    const auto addAll = [this](const auto& cars) {
        for (const auto& car : cars)
            for (const Ref<MeshRenderer>& renderer : car->template GetAllInChildren<MeshRenderer>(true))
                for (const Ref<Material>& material : renderer->SharedMaterials()) {
                    if (!material || !material->GetShader()) continue;
                    Add(material, renderer, false, true, "car", false);
                    if (CrossFades(*renderer)) Add(material, renderer, true, true, "car", false);
                }
    };
    const List<Ref<CarReferenceHolderOnCarPrefab>> templates = Templates::FindAll<CarReferenceHolderOnCarPrefab>();
    prefabCars = templates.Count();
    addAll(Scenes::FindAll<CarReferenceHolderOnCarPrefab>(true));
    addAll(templates);
    addAll(Scenes::FindAll<TrafficCarPaint>(true));
    return items.Count() - before;
}

int Warmup::Collection::CollectList() {
    const List<Entry> entries = ParseList(LiveList);
    if (entries.empty()) return 0;
    WheelPaintFinish::LoadTemplate();  // so that it is among the loaded ones

    const int before = items.Count();
    std::set<const Entry*> matched;
    std::set<Ref<Material>> seen;
    const auto addMatches = [&](const Ref<Material>& material, const Ref<Renderer>& renderer, bool mayFade) {
        for (const Entry& entry : entries) {
            if (!entry.Matches(material)) continue;
            matched.insert(&entry);
            seen.insert(material);
            Add(material, renderer, false, entry.nearCar, "list", entry.shadowOnly);
            if (entry.crossFade && mayFade) Add(material, renderer, true, entry.nearCar, "list", entry.shadowOnly);
        }
    };
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>(true))
        if (renderer.As<MeshRenderer>() || renderer.As<ParticleSystem>())
            for (const Ref<Material>& material : renderer->SharedMaterials()) addMatches(material, renderer, true);
    for (const Ref<WorldText>& text : Scenes::FindAll<WorldText>(true))
        if (!seen.contains(text->SharedMaterial())) addMatches(text->SharedMaterial(), nullptr, false);
    for (const Ref<Material>& material : Material::Loaded())
        if (!seen.contains(material)) addMatches(material, nullptr, true);

    for (const Entry& entry : entries)
        if (!matched.contains(&entry)) Tell("DRAWWARM live miss entry={0}", AsOneWord(entry.text));
    return items.Count() - before;
}
