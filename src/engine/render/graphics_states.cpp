#include "engine/render/graphics_states.h"

#include <sstream>

#include "engine/render/drawing.h"
#include "engine/render/quality.h"
#include "engine/storage/files.h"
#include "engine/text/format.h"

DESCRIBE_ENUM(VertexPart, Position, Normal, Tangent, Color, Uv0, Uv1, Uv2, Uv3, Uv4, Uv5);

namespace {

using Collection = GraphicsStateCollection;

[[clang::no_destroy]] std::optional<Collection> recording;

ShaderVariant& VariantIn(Collection& collection, const ShaderVariant& wanted) {
    const auto name = [](const ShaderVariant& one) { return std::tie(one.shaderName, one.passName, one.keywords); };
    const auto found = std::ranges::find(collection.variants, name(wanted), name);
    return found == collection.variants.end() ? collection.variants.emplace_back(wanted) : *found;
}

// --- the file ---

std::vector<std::string> TrimmedPieces(const std::string& text, char between) {
    std::vector<std::string> pieces;
    std::istringstream in(text + between);
    for (std::string piece; std::getline(in, piece, between);) {
        piece.erase(piece.find_last_not_of(' ') + 1).erase(0, piece.find_first_not_of(' '));
        if (between != ' ' || !piece.empty()) pieces.push_back(piece);
    }
    return pieces;
}

template <class E>
E Named(std::string_view name, E last) {
    for (int value = 0; value <= static_cast<int>(last); ++value)
        if (EnumName(static_cast<E>(value)) == name) return static_cast<E>(value);
    throw std::invalid_argument("unknown name");
}

GraphicsState ReadState(const std::string& vertex, const std::string& formats, const std::string& samples) {
    GraphicsState state{.samples = std::stoi(samples)};
    int stream = 0;
    for (const std::string& word : TrimmedPieces(vertex, ' ')) {
        const size_t colon = word.find(':');
        if (word == "/") ++stream;
        else
            state.vertex.push_back(
                {Named(word.substr(0, colon), VertexPart::Uv5), std::stoi(word.substr(colon + 1)), word.ends_with('b'), stream});
    }
    for (const std::string& word : TrimmedPieces(formats, ' ')) state.attachments.push_back(Named(word, PixelFormat::Depth));
    return state;
}

std::string StateText(const GraphicsState& state) {
    std::string text = " |";
    int stream = 0;
    for (const VertexAttribute& attribute : state.vertex) {
        if (std::exchange(stream, attribute.stream) != attribute.stream) text += " /";
        text += Format(" {0}:{1}{2}", attribute.part, attribute.numbers, attribute.bytes ? "b" : "");
    }
    text += " |";
    for (const PixelFormat format : state.attachments) text += " " + ToText(format);
    return text + Format(" | {0}", state.samples);
}

}  // namespace

Ref<Shader> ShaderVariant::GetShader() const {
    const Ref<Shader> shader = Shader::Find(shaderName);
    return shader && shader->PassIndex(passName) >= 0 ? shader : nullptr;
}

// --- StateRehearsal ---

const GpuMesh* StateRehearsal::MeshFor(const VertexLayout& layout) {
    for (const auto& [known, mesh] : meshes)
        if (known == layout) return mesh.get();
    std::array<std::vector<GpuMesh::Field>, 2> streams;
    std::array<int, 2> bytes{};
    for (const auto& [part, numbers, asBytes, stream] : layout) {
        if (numbers < 1 || numbers > 4 || stream < 0 || stream > 1) return nullptr;
        streams[stream].push_back({part, numbers, bytes[stream], asBytes});
        bytes[stream] += asBytes ? 4 : 4 * numbers;
    }
    if (layout.empty()) return nullptr;

    auto mesh = std::make_unique<GpuMesh>(streams[0], bytes[0], streams[1], bytes[1]);
    const std::vector<uint8_t> zeros(3 * static_cast<size_t>(bytes[0] + bytes[1]));
    mesh->SetVertices(zeros.data(), 3);
    if (bytes[1] > 0) mesh->SetMoving(zeros.data(), 3);
    mesh->SetIndices(std::array<uint16_t, 3>{0, 1, 2});
    return meshes.emplace_back(layout, std::move(mesh)).second.get();
}

RenderTarget& StateRehearsal::TargetFor(const GraphicsState& state) {
    const RenderTarget::Options options{.format = state.attachments.front(),
                                        .depth = state.attachments.back() == PixelFormat::Depth,
                                        .samples = RenderTarget::SupportedSamples(std::max(state.samples, 1))};
    for (const Ref<RenderTarget>& target : targets)
        if (target->GetOptions() == options) return *target;
    return *targets.emplace_back(New<RenderTarget>(kTargetSize, kTargetSize, options));
}

bool StateRehearsal::Draw(const Material& material, int pass, const GraphicsState& state) {
    const GpuMesh* mesh = MeshFor(state.vertex);
    if (!mesh || state.attachments.empty()) return false;
    Drawing::DrawTriangle(TargetFor(state), *mesh, material, pass);
    return true;
}

// --- GraphicsStateCollection ---

std::optional<Collection> Collection::FromText(std::string_view text) try {
    Collection read;
    read.graphicsApi.clear();
    for (const std::string& line : TrimmedPieces(std::string(text), '\n')) {
        const std::vector<std::string> cells = TrimmedPieces(line, '|');
        if (line.starts_with("api ")) {
            read.graphicsApi = line.substr(4);
        } else if (line.starts_with("level ")) {
            read.qualityLevelName = line.substr(6);
        } else if (!line.empty()) {
            ShaderVariant& variant = VariantIn(read, {cells.at(0), cells.at(1), TrimmedPieces(cells.at(2), ' ')});
            if (cells.size() > 3) variant.states.push_back(ReadState(cells.at(3), cells.at(4), cells.at(5)));
        }
    }
    if (read.graphicsApi.empty()) return std::nullopt;
    return read;
} catch (const std::logic_error&) {
    return std::nullopt;
}

std::optional<Collection> Collection::Load(const std::string& path) {
    const std::optional<std::string> text = Files::Read(path);
    return text ? FromText(*text) : std::nullopt;
}

std::string Collection::ToText() const {
    std::set<std::string> lines;
    for (const ShaderVariant& variant : variants) {
        std::string name = variant.shaderName + " | " + variant.passName + " |";
        for (const std::string& keyword : variant.keywords) name += " " + keyword;
        if (variant.states.empty()) lines.insert(name);
        for (const GraphicsState& state : variant.states) lines.insert(name + StateText(state));
    }
    std::string text = Format("api {0}\nlevel {1}\n", graphicsApi, qualityLevelName);
    for (const std::string& line : lines) text += line + "\n";
    return text;
}

int Collection::StateCount() const {
    size_t count = 0;
    for (const ShaderVariant& variant : variants) count += variant.states.size();
    return static_cast<int>(count);
}

void Collection::BeginRecording() { recording.emplace(); }

const Collection* Collection::Recording() { return recording ? &*recording : nullptr; }

Collection Collection::EndRecording() {
    Collection recorded = std::exchange(recording, std::nullopt).value_or(Collection());
    recorded.qualityLevelName = Quality::Current().name;
    return recorded;
}

void Collection::Record(const VertexLayout& layout) {
    if (!recording || !ShaderProgram::InUse() || !RenderTarget::Current()) return;
    if (layout.empty()) return;  // a mesh that has no vertices yet: such a state could never be warmed up
    const RenderTarget::Options& target = RenderTarget::Current()->GetOptions();
    GraphicsState state{layout, {target.format}, target.samples};
    if (target.depth && target.format != PixelFormat::Depth) state.attachments.push_back(PixelFormat::Depth);
    const ShaderProgram::Origin& origin = ShaderProgram::InUse()->GetOrigin();
    std::vector<GraphicsState>& states = VariantIn(*recording, {origin.shader, origin.pass, origin.keywords}).states;
    if (std::ranges::count(states, state) == 0) states.push_back(std::move(state));
}

void Collection::WarmUp(int count) {
    for (; count > 0 && nextVariant < variants.size(); --count) {
        const ShaderVariant& variant = variants[nextVariant];
        if (const Ref<Shader> shader = variant.GetShader()) {
            const Ref<Material> material = New<Material>(shader);
            material->SetKeywords(variant.keywords);
            shader->Program(variant.PassIndex(), material->KeywordBits());
            if (!variant.states.empty()) completed += rehearsal.Draw(*material, variant.PassIndex(), variant.states[nextState]);
        }
        if (++nextState < variant.states.size()) continue;
        nextState = 0;
        ++nextVariant;
    }
}
