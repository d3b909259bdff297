#include "engine/objects/scene.h"
#include "engine/render/mesh.h"
#include "presentation/warmup/race_draw_warmup.h"

namespace {

std::string Joined(const std::vector<std::string>& words, std::string_view between) {
    std::string text;
    for (const std::string& word : words) text += (text.empty() ? "" : std::string(between)) + word;
    return text;
}

std::string KeywordsText(const ShaderVariant& variant) { return variant.keywords.empty() ? "-" : Joined(variant.keywords, ","); }

std::string LayoutText(const VertexLayout& layout) {
    std::vector<std::string> attributes;
    for (const VertexAttribute& one : layout)
        attributes.push_back(Format("{0}:{1}x{2}@s{3}", one.part, one.bytes ? "UNorm8" : "Float32", one.numbers, one.stream));
    return layout.empty() ? "-" : Joined(attributes, ",");
}

// Every pass of ours is its own first sub-pass.
std::string AttachmentsText(const GraphicsState& state) {
    std::vector<std::string> formats;
    for (const PixelFormat format : state.attachments)
        formats.push_back(ToText(format) + (format == PixelFormat::Depth ? "(d)" : ""));
    return Format("{0}/x{1}/sp0", Joined(formats, ","), std::max(state.samples, 1));
}

// Those that belong to a material, and that its shader knows.
std::set<std::string> LocalKeywords(const Shader& shader, const std::vector<std::string>& keywords) {
    std::set<std::string> local;
    for (const std::string& keyword : keywords)
        if (shader.KeywordBit(keyword) && !ShaderGlobals::IsGlobalKeyword(keyword)) local.insert(keyword);
    return local;
}

std::optional<VertexLayout> LayoutOf(const Ref<Material>& material) {
    for (const Ref<MeshRenderer>& renderer : Scenes::FindAll<MeshRenderer>(true))
        if (renderer->SharedMaterials().Contains(material) && renderer->DrawnMesh()) return renderer->DrawnMesh()->Gpu().Layout();
    return std::nullopt;
}

struct ReplayMaterial {
    Ref<Material> material;
    std::string source;
    std::optional<VertexLayout> sceneLayout;
};

// A real one has real textures, whose kinds some drivers build into the shader.
ReplayMaterial MaterialFor(const ShaderVariant& variant) {
    const Ref<Shader> shader = variant.GetShader();
    const std::set<std::string> required = LocalKeywords(*shader, variant.keywords);
    for (const Ref<Material>& loaded : Material::Loaded()) {
        if (loaded->GetShader() != shader || loaded->name.ends_with(RaceDrawWarmup::CopySuffix)) continue;
        if (LocalKeywords(*shader, loaded->Keywords()) != required) continue;
        const Ref<Material> copy = loaded->Copy();
        copy->name += RaceDrawWarmup::CopySuffix;
        return {copy, AsOneWord(loaded->name), RaceDrawWarmup::LiveLayout ? LayoutOf(loaded) : std::nullopt};
    }
    const Ref<Material> fresh = New<Material>(shader);
    fresh->name = "DrawWarmup";
    fresh->SetKeywords({required.begin(), required.end()});
    return {fresh, "fresh"};
}

// While it exists, the keywords for all materials are those of a variant.
class GlobalKeywordsOf {
public:
    explicit GlobalKeywordsOf(const ShaderVariant& variant) {
        const Ref<Shader> shader = variant.GetShader();
        for (const std::string& keyword : shader->Keywords()) {
            if (!ShaderGlobals::IsGlobalKeyword(keyword)) continue;
            before.emplace_back(keyword, ShaderGlobals::IsKeywordOn(keyword));
            ShaderGlobals::SetKeyword(keyword, std::ranges::count(variant.keywords, keyword) > 0);
        }
    }
    ~GlobalKeywordsOf() {
        for (const auto& [keyword, on] : before) ShaderGlobals::SetKeyword(keyword, on);
    }

private:
    std::vector<std::pair<std::string, bool>> before;
};

}  // namespace

class RaceDrawWarmup::Replay {
public:
    int drawn = 0, selected = 0, skipped = 0;
    double maxFrameMs = 0;

    Routine DrawVariant(const ShaderVariant& variant) {
        ++selected;
        const ReplayMaterial chosen = MaterialFor(variant);
        const std::string shader = AsOneWord(variant.shaderName), keywords = KeywordsText(variant);
        for (GraphicsState state : variant.states) {
            state.vertex = chosen.sceneLayout.value_or(state.vertex);
            if (!Draw(variant, *chosen.material, state)) {
                ++skipped;
                Tell("DRAWWARM v skip reason={0} shader={1} kw={2} att={3} va={4}",
                     rehearsal.MeshFor(state.vertex) ? "attachments" : "mesh", shader, keywords, AttachmentsText(state),
                     LayoutText(state.vertex));
                continue;
            }
            ++drawn;
            const WarmupWatch frame;
            co_await NextFrame();
            maxFrameMs = std::max(maxFrameMs, frame.Elapsed());
            Tell("DRAWWARM v shader={0} pass=0.{1} kw={2} mat={3} att={4} va={5} frameMs={6:0.0}", shader, variant.PassIndex(),
                 keywords, chosen.source, AttachmentsText(state), LayoutText(state.vertex), frame.Elapsed());
        }
    }

private:
    bool Draw(const ShaderVariant& variant, const Material& material, const GraphicsState& state) {
        const GlobalKeywordsOf keywords(variant);
        return rehearsal.Draw(material, variant.PassIndex(), state);
    }

    StateRehearsal rehearsal;
};

bool RaceDrawWarmup::Selected(const ShaderVariant& variant) {
    if (Override == Mode::All) return true;
    const std::string text = variant.shaderName + " " + Joined(variant.keywords, " ");
    return std::ranges::any_of(Split(Filter, '|'), [&](const std::string& alternative) {
        const auto occurs = [&](const std::string& part) { return text.find(part) != std::string::npos; };
        return !alternative.empty() && std::ranges::all_of(Split(alternative, '+'), occurs);
    });
}

Routine RaceDrawWarmup::Run(std::optional<std::string> trace, std::string id, std::string key) {
    if (Override == Mode::Off) co_return Tell("DRAWWARM skip reason=off");
    const std::optional<GraphicsStateCollection> collection = trace ? LoadTrace(*trace, "drawwarm_" + id) : std::nullopt;
    if (!collection) co_return Tell("DRAWWARM skip reason=noTrace entry={0}", id);

    const WarmupWatch watch;
    Replay replay;
    for (const ShaderVariant& variant : collection->variants)
        if (variant.GetShader() && Selected(variant)) co_await replay.DrawVariant(variant);
    Tell("DRAWWARM done drawn={0} selected={1} skipped={2} ms={3:0.0} maxFrameMs={4:0.0} mode={5} filter={6} entry={7} key={8}",
         replay.drawn, replay.selected, replay.skipped, watch.Elapsed(), replay.maxFrameMs, Override, AsOneWord(Filter), id, key);
}
