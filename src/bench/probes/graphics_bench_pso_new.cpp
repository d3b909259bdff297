#include "bench/autopilot/graphics_bench_auto_drive.h"
#include "bench/camera_motion_blur_bench.h"
#include "bench/gameplay_probe.h"
#include "bench/probes/graphics_state_probes.h"
#include "engine/app/loop.h"
#include "engine/assets/content.h"
#include "engine/render/camera.h"
#include "engine/render/graphics_states.h"
#include "engine/render/lod_group.h"
#include "engine/render/mesh.h"
#include "engine/render/renderer.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "foundation/graphics/graphics_log.h"

namespace {

std::string VariantKey(const ShaderVariant& variant) {
    return Format("{0}|0.{1}|{2}", variant.shaderName, variant.passName, SortedKeywords(variant.keywords, " "));
}

const Shader::Pass* PassOf(const ShaderVariant& variant) {
    const Ref<Shader> shader = variant.GetShader();
    return shader ? &shader->Passes().at(static_cast<size_t>(shader->PassIndex(variant.passName))) : nullptr;
}

template <class Things, class Describe>
std::string ListOf(const Things& things, Describe describe) {
    List<std::string> texts;
    for (const auto& thing : things) texts.push_back(describe(thing));
    return Join(texts, ",");
}

std::string FormatsOf(const GraphicsState& state) {
    return ListOf(state.attachments, [](PixelFormat format) { return ToText(format); });
}

std::string DescribeState(const GraphicsState& state, const DrawState& drawing) {
    constexpr const char* kBlends[] = {"One/Zero", "SrcAlpha/OneMinusSrcAlpha", "One/OneMinusSrcAlpha", "SrcAlpha/One",
                                       "DstColor/Zero"};
    constexpr const char* kTests[] = {"LessEqual", "Always", "Equal"};
    constexpr const char* kCulls[] = {"Back", "Front", "Off"};
    const auto describe = [](const VertexAttribute& one) {
        return Format("{0}:{1}x{2}@s{3}", one.part, one.bytes ? "UNorm8" : "Float32", one.numbers, one.stream);
    };
    const auto depth = std::ranges::find(state.attachments, PixelFormat::Depth);
    std::string text =
        Format("va[{0}]att[{1}]msaa={2} depthIdx={3} topo=Triangles cull={4} blend={5} wmask=All ztest={6} zw={7}",
               ListOf(state.vertex, describe), FormatsOf(state), state.samples,
               depth == state.attachments.end() ? -1 : depth - state.attachments.begin(), kCulls[static_cast<int>(drawing.cull)],
               kBlends[static_cast<int>(drawing.blend)], kTests[static_cast<int>(drawing.depth)], drawing.depthWrite);
    std::ranges::replace(text, ' ', ';');
    return text;
}

std::string PathOf(const Renderer& renderer) {
    std::string path = renderer.object->name;
    const Transform* above = renderer.transform->Parent();
    for (int i = 0; i < 3 && above; ++i, above = above->Parent()) path = above->object->name + "/" + path;
    return path;
}

std::string LodText(const Renderer& renderer) {
    const Ref<LodGroup> group = renderer.GetInParents<LodGroup>(true);
    if (!group) return "-";
    const auto level = std::ranges::find_if(group->Levels(), [&](const LodGroup::Level& one) {
        return std::ranges::any_of(one.renderers, [&](const Ref<Renderer>& its) { return its == &renderer; });
    });
    return level == group->Levels().end() ? "-" : Format("LOD{0}", level - group->Levels().begin());
}

float DistanceTo(const Renderer& renderer, const Camera* camera) {
    const Ref<Camera> main = Camera::Main();
    if (main) camera = main.Get();
    const Vector3 from = camera ? camera->transform->Position() : Vector3();
    return Distance(from, renderer.GetBounds().ClosestPoint(from));
}

int Triangles(const Mesh& mesh) {
    return std::accumulate(mesh.Parts().begin(), mesh.Parts().end(), 0,
                           [](int sum, const Mesh::Part& part) { return sum + part.count / 3; });
}

bool Wears(const Material& material, const ShaderVariant& variant) {
    return material.GetShader() && material.GetShader()->name == variant.shaderName &&
           std::ranges::all_of(material.Keywords(), [&](const std::string& one) {
               return std::ranges::find(variant.keywords, one) != variant.keywords.end();
           });
}

// Renderers that come into sight for the first time between two places.
class FirstSights {
public:
    void Look(float distance, float from, float to) {
        if (done || distance < from) return;
        if (distance > to) {
            done = true;
            return BenchLog("VISNEW done lines={0} seen={1}", lines, seen.size());
        }
        int now = 0;
        for (const Renderer* const renderer : Renderer::All())
            if (renderer->WasSeen() && seen.insert(renderer->Id()).second && armed && lines < kMostLines && now < kMostInFrame) {
                ++now, ++lines;
                Tell(*renderer, distance);
            }
        if (!std::exchange(armed, true))
            BenchLog("VISNEW armed d={0:0} baseline={1} renderers={2}", distance, seen.size(), Renderer::All().size());
    }

private:
    static constexpr int kMostLines = 600, kMostInFrame = 40;

    static void Tell(const Renderer& renderer, float distance) {
        const Ref<Material> material = renderer.SharedMaterials().empty() ? nullptr : renderer.SharedMaterials().front();
        const Mesh* const mesh = renderer.DrawnMesh();
        BenchLog("VISNEW d={0:0} f={1} r={2} mat={3} shader={4} lod={5} tris={6} size={7:0} dist={8:0} layer={9}", distance,
                 Time::Frame(), AsOneWord(PathOf(renderer)), material ? AsOneWord(material->name) : "-",
                 material ? AsOneWord(material->ShaderName()) : "-", LodText(renderer), mesh ? Triangles(*mesh) : 0,
                 renderer.GetBounds().Size().Length(), DistanceTo(renderer, nullptr), LayerName(renderer.object->layer));
    }

    std::set<uint64_t> seen;
    int lines = 0;
    bool armed = false, done = false;
};
[[clang::no_destroy]] FirstSights firstSights;

Routine LookForFirstSights(const BenchConfig& config, GraphicsBenchAutoDrive* drive) {
    if (drive && config.VisNewTo > 0) firstSights.Look(drive->Distance, config.VisNewFrom, config.VisNewTo);
    co_return;
}
const GameplayProbe sightsOfDrive(GameplayProbe::FirstSights, {.frame = LookForFirstSights});

}  // namespace

float MeasuredDistance() {
    const Ref<GraphicsBenchAutoDrive>& drive = GraphicsBenchAutoDrive::Instance;
    return drive ? drive->Distance : CameraMotionBlurBench::CurrentDistance();
}

std::string SortedKeywords(std::vector<std::string> keywords, std::string_view between) {
    std::ranges::sort(keywords);
    return Join(keywords, between);
}

void GraphicsBenchPsoNew::Install() {
    const GraphicsStateCollection* const recording = GraphicsStateCollection::Recording();
    if (!recording || std::exchange(installed, true)) return;
    Snapshot(nullptr, false);
    Camera::OnAfterRender += &GraphicsBenchPsoNew::AfterCamera;
    static const Loop::Part afterPicture(
        Phase::Picture, [] { Check(nullptr); }, INT_MAX);
    Loop::OnQuit += &GraphicsBenchPsoNew::Uninstall;
    BenchLog("PSONEW armed var={0} pso={1}", known.size(), lastTotal);
}

void GraphicsBenchPsoNew::Uninstall() {
    if (!std::exchange(installed, false)) return;
    Camera::OnAfterRender -= &GraphicsBenchPsoNew::AfterCamera;
    Loop::OnQuit -= &GraphicsBenchPsoNew::Uninstall;
    known.clear();
}

void GraphicsBenchPsoNew::Check(const Camera* camera) {
    const GraphicsStateCollection* const recording = installed ? GraphicsStateCollection::Recording() : nullptr;
    if (recording && (recording->StateCount() != lastTotal || recording->variants.size() != known.size())) Snapshot(camera, true);
}

void GraphicsBenchPsoNew::Snapshot(const Camera* camera, bool logs) {
    const GraphicsStateCollection& recording = *GraphicsStateCollection::Recording();
    lastTotal = recording.StateCount();
    for (const ShaderVariant& variant : recording.variants) {
        const auto [place, isNew] = known.try_emplace(VariantKey(variant), -1);
        const int count = static_cast<int>(variant.states.size()), before = std::exchange(place->second, count);
        if (logs && before < count) LogVariant(variant, camera, before);
    }
}

void GraphicsBenchPsoNew::LogVariant(const ShaderVariant& variant, const Camera* camera, int before) {
    ++events;
    const Shader::Pass* const pass = PassOf(variant);
    const std::string keywords = SortedKeywords(variant.keywords, ",");
    const int count = static_cast<int>(variant.states.size());
    std::string states;
    for (int i = std::max(0, count - MaxStates); i < count; ++i)
        states +=
            Format(" st{0}={1}", i, DescribeState(variant.states[static_cast<size_t>(i)], pass ? pass->state : DrawState()));
    BenchLog("PSONEW n={0} f={1} d={2:0} cam={3} kind={4} states={5}->{6} shader={7} pass=0.{8}:{9} kw={10}{11}", events,
             Time::Frame(), MeasuredDistance(),
             camera ? Format("{0}:{1}", AsOneWord(camera->object->name), camera->kind) : "context",
             before < 0 ? "variant" : "state", std::max(before, 0), count, AsOneWord(variant.shaderName),
             variant.GetShader() ? variant.PassIndex() : -1, pass ? pass->name : "?", keywords.empty() ? "-" : keywords, states);
    if (GraphicsBenchAutoDrive::Instance) LogCandidates(variant, camera);
}

void GraphicsBenchPsoNew::LogCandidates(const ShaderVariant& variant, const Camera* camera) {
    constexpr float kUnseen = 1e6f, kInexact = 1e7f;
    const auto own = static_cast<size_t>(
        std::ranges::count_if(variant.keywords, [](const std::string& one) { return !ShaderGlobals::IsGlobalKeyword(one); }));
    List<std::pair<float, std::string>> candidates;  // by rank
    for (const Renderer* const renderer : Renderer::All()) {
        const auto& materials = renderer->SharedMaterials();
        const auto found = std::ranges::find_if(materials, [&](const Ref<Material>& one) { return one && Wears(*one, variant); });
        if (found == materials.end()) continue;
        const bool exact = (*found)->Keywords().size() == own;
        const float distance = DistanceTo(*renderer, camera);
        const Mesh* const mesh = renderer->DrawnMesh();
        candidates.push_back({distance + (renderer->WasSeen() ? 0 : kUnseen) + (exact ? 0 : kInexact),
                              Format("{0}|mat={1}|mesh={2}|{3}|vis={4}|sb=False|dist={5:0}{6}", PathOf(*renderer), (*found)->name,
                                     mesh && !mesh->name.empty() ? mesh->name : "-", LodText(*renderer), renderer->WasSeen(),
                                     distance, exact ? "|exact" : "")});
    }
    std::ranges::stable_sort(candidates, {}, &std::pair<float, std::string>::first);
    std::string text;
    for (int i = 0; i < std::min(candidates.Count(), MaxRenderers); ++i)
        text += Format(" r{0}={1}", i, AsOneWord(candidates[i].second));
    BenchLog("PSONEWR n={0} candidates={1}{2}", events, candidates.Count(), text);
}

int GraphicsBenchPsoNew::DumpStates(const std::string& recording, const std::string& output, std::string_view shaders) {
    const std::optional<GraphicsStateCollection> all = GraphicsStateCollection::Load(recording);
    if (!all) return -1;
    const auto isWanted = [&](const ShaderVariant& variant) {
        return std::ranges::any_of(Split(shaders, "|"),
                                   [&](const std::string& piece) { return variant.shaderName.find(piece) != std::string::npos; });
    };
    List<std::string> lines;
    for (const ShaderVariant& variant : all->variants) {
        if (!isWanted(variant)) continue;
        for (const GraphicsState& state : variant.states) {
            const std::string parts = ListOf(state.vertex, [](const VertexAttribute& one) { return ToText(one.part); });
            lines.push_back(Format("{0} 0.{1} | {2} | {3} | {4}\n", AsOneWord(variant.shaderName),
                                   variant.GetShader() ? variant.PassIndex() : -1, SortedKeywords(variant.keywords, " "), parts,
                                   FormatsOf(state)));
        }
    }
    std::ranges::sort(lines);
    Files::Write(output, Join(lines, ""));
    return lines.Count();
}
