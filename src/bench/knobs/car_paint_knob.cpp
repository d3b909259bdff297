#include "bench/knobs/car_paint_knob.h"

#include "bench/camera_motion_blur_bench.h"
#include "bench/ranked.h"
#include "cars/paint/car_material_name.h"
#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"
#include "engine/render/renderer.h"
#include "engine/text/words.h"
#include "foundation/graphics/graphics_log.h"

using Bench = CameraMotionBlurBench;
using Paint = CarPaintProperties;

namespace {

constexpr std::string_view kComplexLit = "Lit";

// A place among a renderer's materials that shows paint.
struct PaintSlot {
    Ref<Renderer> renderer;
    int index = 0;
    Ref<Material> original;
};
struct PaintState {
    std::vector<PaintSlot> slots;
    std::map<std::pair<uint64_t, std::string>, Ref<Material>> variants;  // by the original's identity, and arm
    std::set<std::string> dumped;                                        // arms whose materials are in the log
    std::optional<Vector4> savedSpecAA;
    int foreign = 0;  // slots that somebody else has painted meanwhile
    bool fallbackWarned = false;
};
[[clang::no_destroy]] PaintState paint;

List<std::string> TokensOf(const std::string& arm) {
    if (arm == CarPaintKnob::NewFeatures) return {CarPaintPresets::Recommended.begin(), CarPaintPresets::Recommended.end()};
    if (!arm.starts_with(CarPaintKnob::FeaturePrefix)) return {};
    List<std::string> tokens = Split(arm.substr(CarPaintKnob::FeaturePrefix.size()), ".");
    std::erase(tokens, "");
    return tokens;
}

struct ArmShader {
    Ref<Shader> shader;
    bool isFallback = false;
};
ArmShader ResolveShader(const std::string& arm) {
    const auto find = [](std::string_view name) { return name.empty() ? nullptr : Shader::Find(name); };
    if (arm == CarPaintKnob::Old) return {find(Paint::OldShaderName())};
    if (arm == CarPaintKnob::ComplexLit) return {find(kComplexLit)};
    if (arm == CarPaintKnob::New || arm == CarPaintKnob::NewFeatures || arm.starts_with(CarPaintKnob::FeaturePrefix)) {
        const Ref<Shader> own = find(Paint::ShaderName);
        return own ? ArmShader{own} : ArmShader{find(kComplexLit), true};
    }
    const Ref<Shader> named = find(arm);
    return {named ? named : find(Replace(arm, "_", " "))};
}

Ref<Material> BuildVariant(const Material& original, const std::string& arm, const Ref<Shader>& shader, std::string& drift) {
    Ref<Material> variant;
    if (original.GetShader() == shader) {
        variant = original.Copy();
    } else {
        variant = New<Material>(shader);
        Paint::Translate(original, *variant, &drift);
    }
    variant->name = original.name;
    for (const std::string& token : TokensOf(arm)) CarPaintPresets::ApplyToken(token, *variant);
    return variant;
}

std::string CleanName(const Material& material) { return AsOneWord(std::string(CarMaterialName::Clean(material.name))); }

void Discover() {
    std::erase_if(paint.slots, [](const PaintSlot& slot) { return !slot.renderer; });
    std::set<std::pair<uint64_t, int>> known;
    for (const PaintSlot& slot : paint.slots) known.insert({slot.renderer.Id(), slot.index});
    for (const Ref<Renderer>& renderer : Scenes::FindAll<Renderer>(true)) {
        const List<Ref<Material>>& materials = renderer->SharedMaterials();
        for (int i = 0; i < materials.Count(); ++i) {
            if (!Paint::IsBody(materials[i]) || known.contains({renderer.Id(), i})) continue;
            const Ref<Shader>& shader = materials[i]->GetShader();
            if (Paint::IsOld(shader) || Paint::IsNew(shader)) paint.slots.push_back({renderer, i, materials[i]});
        }
    }
}

// Each renderer's materials are read and written once.
void Repaint(const std::function<void(const PaintSlot& slot, Ref<Material>& material)>& change) {
    std::map<uint64_t, List<Ref<Material>>> materials;
    for (const PaintSlot& slot : paint.slots) {
        if (!slot.renderer) continue;
        List<Ref<Material>>& own = materials.try_emplace(slot.renderer.Id(), slot.renderer->SharedMaterials()).first->second;
        if (slot.index < own.Count()) change(slot, own[slot.index]);
    }
    for (const PaintSlot& slot : paint.slots)
        if (const auto own = materials.extract(slot.renderer.Id())) slot.renderer->SetSharedMaterials(own.mapped());
}

void RestoreSlots() {
    paint.foreign = 0;
    const auto isVariant = [](const Ref<Material>& material) {
        return std::ranges::any_of(paint.variants, [&](const auto& variant) { return variant.second == material; });
    };
    Repaint([&](const PaintSlot& slot, Ref<Material>& material) {
        if (material && isVariant(material)) material = slot.original;
        else if (material != slot.original) ++paint.foreign;
    });
    CarPaintKnob::Mode.reset();
}

Vector4 SpecAA() {
    const PropertyValues::Value* value = ShaderGlobals::Values().Find(Paint::CarPaintSpecAA);
    return value ? value->number : Vector4();
}
void SetGlobals(const std::string& arm) {
    if (std::ranges::any_of(TokensOf(arm), CarPaintPresets::IsGlobal)) {
        if (paint.savedSpecAA) return;
        paint.savedSpecAA = SpecAA();
        CarPaintPresets::SetSpecAA(CarPaintPresets::SpecAA);
    } else if (paint.savedSpecAA) {
        CarPaintPresets::SetSpecAA(*std::exchange(paint.savedSpecAA, std::nullopt));
    }
}

std::string ProofText(const std::string& arm) {
    std::set<uint64_t> renderers;
    std::set<std::string> shaders;
    std::map<std::pair<std::string, uint64_t>, Ref<Material>> shown;  // by the original's name and identity
    for (const PaintSlot& slot : paint.slots) {
        if (!slot.renderer) continue;
        renderers.insert(slot.renderer.Id());
        const Ref<Material> material = slot.renderer->SharedMaterial(slot.index);
        if (!material) continue;
        shown[{CleanName(*slot.original), slot.original.Id()}] = material;
        shaders.insert(AsOneWord(material->GetShader()->name));
    }

    std::string all, core, features;
    std::map<std::string, std::string> fields;
    for (const auto& [key, material] : shown) {
        const std::string dump = Paint::Dump(*material, false);
        all += key.first + "{" + dump + "}";
        core += key.first + "{" + Paint::Dump(*material, true) + "}";
        features += key.first + "{" + Paint::FeatureDump(*material) + "}";
        fields.try_emplace(key.first, dump);
    }
    if (paint.dumped.insert(arm).second) {
        for (const auto& [name, dump] : fields)
            BenchLog("CARPAINT dump arm={0} mat={1} hash={2} fields={3}", arm, name, Paint::Hash(dump), dump);
    }
    const Vector4 specAA = SpecAA();
    return Format("PROOF carPaint={0} mats={1} slots={2} renderers={3} shader={4} ", arm, shown.size(), paint.slots.size(),
                  renderers.size(), Join(shaders, ",")) +
           Format("dump={0} core={1} features={2} specAA={3:0.###}/{4:0.###} foreign={5}", Paint::Hash(all), Paint::Hash(core),
                  Paint::Hash(features), specAA.x, specAA.y, paint.foreign);
}

std::string Told(const std::string& line) {
    Bench::Log(line);
    return line;
}

}  // namespace

bool CarPaintKnob::IsValidArm(std::string_view arm) {
    if (arm.find_first_of(" |") != std::string_view::npos) return false;
    if (arm.starts_with(CarPaintKnob::FeaturePrefix)) {
        const List<std::string> tokens = TokensOf(std::string(arm));
        return !tokens.empty() && std::ranges::all_of(tokens, CarPaintPresets::IsKnownToken);
    }
    const size_t slash = arm.find('/');
    return arm == CarPaintKnob::Old || arm == CarPaintKnob::New || arm == CarPaintKnob::NewFeatures ||
           arm == CarPaintKnob::ComplexLit || (slash != std::string_view::npos && slash > 0);
}

std::string CarPaintKnob::Apply(const std::string& arm) {
    if (Mode == arm) return ProofText(arm);
    if (Mode) RestoreSlots();
    const ArmShader wanted = ResolveShader(arm);
    if (!wanted.shader) return Told("PROOF carPaint=" + arm + " mats=0 shader=missing");
    if (wanted.isFallback && !std::exchange(paint.fallbackWarned, true)) {
        LogWarning(Format("[CarPaintKnob] '{0}' not found: arm '{1}' runs on {2} (harness proof only, not parity).",
                          Paint::ShaderName, arm, kComplexLit));
    }

    Discover();
    std::string drifts;
    Repaint([&](const PaintSlot& slot, Ref<Material>& material) {
        Ref<Material>& variant = paint.variants[{slot.original.Id(), arm}];
        if (!variant) {
            std::string drift;
            variant = BuildVariant(*slot.original, arm, wanted.shader, drift);
            if (!drift.empty()) drifts += " " + CleanName(*slot.original) + ":" + drift;
        }
        material = variant;
    });
    Mode = arm;
    SetGlobals(arm);
    if (!drifts.empty()) BenchLog("CARPAINT drift arm={0}{1}", arm, drifts);

    const List<std::string> tokens = TokensOf(arm);
    return Told(ProofText(arm) + (wanted.isFallback ? " fallback=" + AsOneWord(std::string(kComplexLit)) : "") +
                (tokens.empty() ? "" : " tokens=" + Join(tokens, ".")));
}

std::string CarPaintKnob::Restore() {
    if (!Mode && paint.slots.empty()) Discover();
    RestoreSlots();
    SetGlobals({});
    return Told(ProofText("base"));
}

void CarPaintKnob::ReleaseAll() {
    RestoreSlots();
    SetGlobals({});
    paint.variants.clear();
    paint.slots.clear();
    paint.dumped.clear();
}

Routine CarPaintKnob::WarmUp(List<std::string> arms, int settleFrames) {
    constexpr int kUsualFrames = 60, kFirstFrames = 3;
    const auto frameMs = [] { return Time::UnscaledDelta() * 1000; };
    List<float> usual;
    for (int i = 0; i < kUsualFrames; ++i) {
        co_await NextFrame();
        usual.push_back(frameMs());
    }
    const float median = Ranked(usual).Median();

    for (const std::string& arm : arms) {
        Apply(arm);
        float first = 0;
        for (int i = 0; i < kFirstFrames; ++i) {
            co_await NextFrame();
            first = std::max(first, frameMs());
        }
        BenchLog("HITCH carPaintFirstDraw arm={0} firstMs={1:0.00} medMs={2:0.00} compileWaitMs=0", arm, first, median);
        for (int i = 0; i < settleFrames; ++i) co_await NextFrame();
        Restore();
        for (int i = 0; i < settleFrames; ++i) co_await NextFrame();
    }
}
