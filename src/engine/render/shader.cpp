#include "engine/render/shader.h"

#include "engine/assets/asset.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/render/gl.h"
#include "engine/render/quality.h"
#include "engine/render/texture.h"

DESCRIBE_ENUM(Blend, None, Alpha, Premultiplied, Add, Multiply);
DESCRIBE(Shader) {}

namespace {

struct Names {
    std::deque<std::string> names;
    std::unordered_map<std::string_view, int> numbers;  // of those names
};
Names& Known() {
    static auto& names = *new Names;
    return names;
}

const ShaderProgram* programInUse = nullptr;

constexpr const char* kVertexParts[] = {"position", "normal", "tangent", "color", "uv0", "uv1", "uv2", "uv3", "uv4", "uv5"};

unsigned Compile(unsigned stage, const std::string& text, const std::string& name) {
    const unsigned shader = gl.CreateShader(stage);
    const char* start = text.c_str();
    gl.ShaderSource(shader, 1, &start, nullptr);
    gl.CompileShader(shader);
    int good = 0;
    gl.GetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (!good) {
        char words[2000] = "";
        gl.GetShaderInfoLog(shader, sizeof words, nullptr, words);
        throw ContentError("the shader " + name + " cannot be compiled: " + words);
    }
    return shader;
}

}  // namespace

PropertyId::PropertyId(std::string_view name) {
    Names& known = Known();
    auto at = known.numbers.find(name);
    if (at == known.numbers.end()) at = known.numbers.emplace(known.names.emplace_back(name), std::ssize(known.numbers)).first;
    number = at->second;
}
const std::string& PropertyId::Name() const { return Known().names.at(static_cast<size_t>(number)); }

void DrawState::Use() const {
    auto toggle = [](bool on, unsigned what) { on ? gl.Enable(what) : gl.Disable(what); };
    toggle(blend != Blend::None, GL_BLEND);
    switch (blend) {
        case Blend::None: break;
        case Blend::Alpha: gl.BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case Blend::Premultiplied: gl.BlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
        case Blend::Add: gl.BlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE); break;
        case Blend::Multiply: gl.BlendFuncSeparate(GL_DST_COLOR, GL_ZERO, GL_ZERO, GL_ONE); break;
    }
    toggle(depth != DepthTest::Always || depthWrite, GL_DEPTH_TEST);
    gl.DepthFunc(depth == DepthTest::Less ? GL_LEQUAL : depth == DepthTest::Equal ? GL_EQUAL : GL_ALWAYS);
    gl.DepthMask(depthWrite);
    toggle(cull != Cull::None, GL_CULL_FACE);
    gl.CullFace(cull == Cull::Front ? GL_FRONT : GL_BACK);
}

// --- ShaderProgram ---

ShaderProgram::ShaderProgram(Origin from, const std::string& vertex, const std::string& fragment,
                             std::span<const PropertyId> textures)
    : origin(std::move(from)), textures(textures.begin(), textures.end()) {
    NeedGl();
    const auto begun = std::chrono::steady_clock::now();
    const std::string name = origin.shader + " (" + origin.pass + ")";
    const unsigned stages[] = {Compile(GL_VERTEX_SHADER, vertex, name), Compile(GL_FRAGMENT_SHADER, fragment, name)};
    handle = gl.CreateProgram();
    for (unsigned stage : stages) gl.AttachShader(handle, stage);
    gl.LinkProgram(handle);
    for (unsigned stage : stages) gl.DeleteShader(stage);
    int good = 0;
    gl.GetProgramiv(handle, GL_LINK_STATUS, &good);
    if (!good) {
        char words[2000] = "";
        gl.GetProgramInfoLog(handle, sizeof words, nullptr, words);
        throw ContentError("the shader " + name + " cannot be linked: " + words);
    }
    ++GraphicsMemory::programs;
    Use();
    for (size_t unit = 0; unit < textures.size(); ++unit) Set(textures[unit], static_cast<int>(unit));
    for (int i = 0; i < static_cast<int>(std::size(kOwnTextures)); ++i) Set(kOwnTextures[i], kFirstOwnUnit + i);
    for (unsigned i = 0; i < std::size(kOwnBlocks); ++i)
        if (const unsigned block = gl.GetUniformBlockIndex(handle, kOwnBlocks[i]); block != GL_INVALID_INDEX)
            gl.UniformBlockBinding(handle, block, i);
    OnMade(origin, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begun).count());
}

ShaderProgram::~ShaderProgram() {
    if (programInUse == this) programInUse = nullptr;
    gl.DeleteProgram(handle);
    --GraphicsMemory::programs;
}

void ShaderProgram::Use() const {
    gl.UseProgram(handle);
    if (std::exchange(programInUse, this) != this) ++uses;
}
Event<const ShaderProgram::Origin&, double> ShaderProgram::OnMade;

const ShaderProgram* ShaderProgram::InUse() { return programInUse; }

int ShaderProgram::PlaceOf(PropertyId name) const {
    const auto at = static_cast<size_t>(name.number);
    if (at >= places.size()) places.resize(at + 1, -2);
    if (places[at] == -2) places[at] = gl.GetUniformLocation(handle, name.Name().c_str());
    return places[at];
}
int ShaderProgram::TextureUnitOf(PropertyId name) const {
    auto at = std::find(textures.begin(), textures.end(), name);
    return at == textures.end() ? -1 : static_cast<int>(at - textures.begin());
}

void ShaderProgram::Set(PropertyId name, float value) const { gl.Uniform1f(PlaceOf(name), value); }
void ShaderProgram::Set(PropertyId name, int value) const { gl.Uniform1i(PlaceOf(name), value); }
void ShaderProgram::Set(PropertyId name, Vector4 value) const { gl.Uniform4fv(PlaceOf(name), 1, &value.x); }
void ShaderProgram::Set(PropertyId name, const Matrix& value) const { gl.UniformMatrix4fv(PlaceOf(name), 1, 0, value.m); }
void ShaderProgram::Set(PropertyId name, std::span<const Vector4> values) const {
    gl.Uniform4fv(PlaceOf(name), static_cast<int>(values.size()), &values.data()->x);
}
void ShaderProgram::Set(PropertyId name, Texture& texture) const {
    const int unit = TextureUnitOf(name);
    if (unit < 0) return;
    const unsigned handle = texture.Handle();  // it may bind the texture to fill it: so before the unit is chosen
    gl.ActiveTexture(GL_TEXTURE0 + static_cast<unsigned>(unit));
    gl.BindTexture(texture.IsCube() ? GL_TEXTURE_CUBE_MAP : GL_TEXTURE_2D, handle);
}

// --- Shader ---

Ref<Shader> Shader::Find(std::string_view name) {
    const size_t slash = name.rfind('/');
    Ref<Shader> shader = Assets::Load<Shader>(slash == name.npos ? name : name.substr(slash + 1));
    return shader && (slash == name.npos || shader->name == name) ? shader : nullptr;
}

Ref<Shader> Shader::Needed(std::string_view name) {
    if (Ref<Shader> shader = Find(name)) return shader;
    throw ContentError("there is no shader \"" + std::string(name) + "\"");
}

const Shader::Property* Shader::FindProperty(PropertyId id) const {
    for (const Property& property : properties)
        if (property.id == id) return &property;
    return nullptr;
}

uint32_t Shader::KeywordBit(std::string_view keyword) const {
    auto at = std::find(keywords.begin(), keywords.end(), keyword);
    return at == keywords.end() ? 0 : 1u << (at - keywords.begin());
}

int Shader::PassIndex(std::string_view pass) const {
    for (size_t i = 0; i < passes.size(); ++i)
        if (passes[i].name == pass) return static_cast<int>(i);
    return -1;
}

const ShaderProgram& Shader::Program(const Pass& pass, uint32_t on) const {
    constexpr uint32_t kPlain = 1u << 31;
    if (Quality::Current().plainShading) on |= kPlain;
    std::unique_ptr<ShaderProgram>& program = pass.programs[on];
    if (program) return *program;
    std::string head = "#version 330 core\n";
    if (merges) head += "#define MERGES 1\n";
    if (on & kPlain) head += "#define PLAIN 1\n";
    ShaderProgram::Origin origin{name, pass.name};
    for (size_t i = 0; i < keywords.size(); ++i)
        if (on >> i & 1) head += "#define " + origin.keywords.emplace_back(keywords[i]) + " 1\n";
    for (size_t i = 0; i < instanced.size(); ++i)
        head += "#define " + instanced[i].Name() + " InstanceValue(" + std::to_string(i) + ")\n";
    for (const Property& property : properties) {
        const std::string uniform = property.id.Name();
        switch (property.kind) {
            case Kind::Float: head += "uniform float " + uniform + ";\n"; break;
            case Kind::Texture:
                head += (property.texture->IsCube() ? "uniform samplerCube " : "uniform sampler2D ") + uniform + ";\n";
                break;
            case Kind::Vectors: head += "uniform vec4 " + uniform + "[" + std::to_string(property.count) + "];\n"; break;
            default: head += "uniform vec4 " + uniform + ";\n";
        }
    }
    std::string parts = "#define VERTEX 1\n";
    for (size_t i = 0; i < std::size(kVertexParts); ++i)
        parts += "layout(location = " + std::to_string(i) + ") in vec4 " + kVertexParts[i] + ";\n";
    program = std::make_unique<ShaderProgram>(std::move(origin), head + parts + shared + pass.vertex,
                                              head + "#define FRAGMENT 1\n" + shared + pass.fragment, textures);
    return *program;
}
