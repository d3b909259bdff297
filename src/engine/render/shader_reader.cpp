// Reads shader files; their form stands in shader.h.
#include <fstream>
#include <sstream>

#include "engine/assets/asset.h"
#include "engine/assets/content.h"
#include "engine/render/cube_texture.h"
#include "engine/render/shader.h"
#include "engine/render/texture.h"

class ShaderReader {
public:
    explicit ShaderReader(std::string path) : path(std::move(path)) {}

    Ref<Object> Read() {
        const size_t begin = path.rfind('/') + 1;
        shader->name = path.substr(begin, path.rfind('.') - begin);
        text = &shader->shared;
        ReadFile(path);
        if (shader->passes.empty()) Fail("a shader needs a @pass");
        return shader;
    }

private:
    [[noreturn]] void Fail(const std::string& what) const { throw ContentError(path + ":" + std::to_string(line) + ": " + what); }

    void ReadFile(const std::string& from) {
        std::ifstream file(from);
        if (!file) Fail("the file " + from + " cannot be read");
        const int outside = std::exchange(line, 0);
        std::string words;
        while (std::getline(file, words)) {
            ++line;
            if (words.starts_with("@")) Directive(words.substr(1));
            else *text += words + "\n";
        }
        line = outside;
    }

    void Directive(const std::string& words) {
        std::istringstream in(words);
        std::string what, first;
        in >> what;
        if (what == "property" || what == "global") return ReadProperty(in, what == "global");
        if (what == "name") {
            std::getline(in >> std::ws, shader->name);
            return;
        }
        if (what == "merges") {
            shader->merges = true;
            return;
        }
        if (what == "instanced") {
            while (in >> first) shader->instanced.emplace_back(first);
            return;
        }
        if (what == "keywords") {
            while (in >> first) shader->keywords.push_back(first);
            if (shader->keywords.size() > 32) Fail("a shader has up to 32 keywords");
            return;
        }
        if (what == "vertex" || what == "fragment") {
            text = what == "vertex" ? &Pass().vertex : &Pass().fragment;
            *text += "#line " + std::to_string(line + 1) + "\n";
            return;
        }
        if (!(in >> first)) Fail("@" + what + " needs a value");
        if (what == "queue") shader->queue = std::atoi(first.c_str());
        else if (what == "reads" && first == "depth") shader->readsDepth = true;
        else if (what == "include") Include(first);
        else if (what == "pass") shader->passes.emplace_back().name = first;
        else if (what == "blend")
            Pass().state.blend = Choose<Blend>(first, {"none", "alpha", "premultiplied", "add", "multiply"});
        else if (what == "cull") Pass().state.cull = Choose<Cull>(first, {"back", "front", "none"});
        else if (what == "stencil") {
            constexpr StencilRule kRules[] = {StencilRule::Mark, StencilRule::Unmark, StencilRule::Draw};
            Pass().stencil = kRules[Choose<int>(first, {"mark", "unmark", "marked"})];
        } else if (what == "depth") {
            Pass().state.depth = Choose<DepthTest>(first, {"less", "always", "equal"});
            Pass().state.depthWrite = static_cast<bool>(in >> first) && first == "write";
        } else {
            Fail("there is no @" + what);
        }
    }

    void Include(const std::string& name) {
        const std::string file = Assets::FileOf(name, ".glsl");
        if (file.empty()) Fail("there is no file " + name + ".glsl");
        ReadFile(file);
    }

    Shader::Pass& Pass() {
        if (shader->passes.empty()) Fail("this belongs after a @pass");
        return shader->passes.back();
    }

    template <class E>
    E Choose(const std::string& word, std::initializer_list<std::string_view> words) const {
        auto at = std::find(words.begin(), words.end(), word);
        if (at == words.end()) Fail("\"" + word + "\" is not known here");
        return static_cast<E>(at - words.begin());
    }

    void ReadProperty(std::istringstream& in, bool global) {
        std::string kind, name, word;
        in >> kind >> name;
        if (name.empty()) Fail("@property needs a kind and a name");
        Shader::Property property;
        property.id = PropertyId(name);
        property.global = global;
        property.kind = Choose<Shader::Kind>(kind, {"float", "vector", "color", "texture", "vectors"});
        switch (property.kind) {
            case Shader::Kind::Float: in >> property.value.x; break;
            case Shader::Kind::Vector: in >> property.value.x >> property.value.y >> property.value.z >> property.value.w; break;
            case Shader::Kind::Vectors: in >> property.count; break;
            case Shader::Kind::Color: {
                in >> word;
                const auto color = Color::FromHex(word);
                if (!color) Fail("\"" + word + "\" is no colour");
                property.value = {color->r, color->g, color->b, color->a};
                break;
            }
            case Shader::Kind::Texture: {
                in >> word;
                const Ref<Texture>* plain[] = {&Texture::White(), &Texture::Black(), &Texture::Gray(), &Texture::FlatNormal()};
                if (word == "cube") property.texture = CubeTexture::Empty();
                else property.texture = *plain[Choose<int>(word, {"white", "black", "gray", "bump"})];
                shader->textures.push_back(property.id);
                if (shader->textures.size() > ShaderProgram::kFirstOwnUnit) Fail("a shader reads up to 11 textures of its own");
            }
        }
        shader->properties.push_back(std::move(property));
    }

    std::string path;
    int line = 0;
    Ref<Shader> shader = New<Shader>();
    std::string* text = nullptr;
};

static const Assets::Registration loader(".shader", typeid(Shader),
                                         [](const std::string& path) { return ShaderReader(path).Read(); });
