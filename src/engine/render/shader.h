// Shaders from content files "Name.shader": GLSL with directives, each on a line of its own.
//
//     @name Road/Wet                        what materials and code call it, when it is not the file's name
//     @property color _Color #FFFFFF        float, vector, color, texture (white, black, gray, bump, cube), vectors (with a count)
//     @global float _Wetness 0              the same for a value that holds for all materials: ShaderGlobals
//     @instanced _Corner _Size              vectors that Drawing::DrawMany gives to each copy; for the vertex stage
//     @keywords _ALPHATEST_ON               each is a #define while it is on
//     @queue 2000                           2450 and above: cut out; 3000 and above: see-through, drawn from far to near
//     @reads depth                          calls SceneDistance or ScenePlace, so it is drawn after everything opaque; for see-through things
//     @merges                               small meshes whose order does not matter: all of one material go out in one call.
//                                           They have no tangents, and never change once they are drawn
//     @include Lighting                     the file Lighting.glsl; stands where the text of a stage or of both may stand
//     @pass Main                            then its state, where it differs from: blend none, depth less write, cull back
//     @blend alpha                          none, alpha, premultiplied, add, multiply
//     @depth less|always|equal [write]
//     @cull back|front|none
//     @stencil mark|unmark|marked           the first two where something stands before it; the last draws only on marks
//     @vertex / @fragment                   what follows belongs to that stage of the pass; before them: to both, of all passes
//
// Properties are declared as uniforms, and the parts of a vertex as `in vec4 position, normal, tangent, color, uv0 ... uv5`.
// Shaders for the scene include Scene.glsl, and Lighting.glsl when they are lit; their passes are "Main" and "Shadow".
#pragma once

#include "engine/core/object.h"
#include "engine/events/event.h"
#include "engine/math/matrix.h"
#include "engine/math/shapes.h"
#include "engine/render/clip.h"

class Texture;

// A name that is compared as a number.
struct PropertyId {
    PropertyId() = default;
    PropertyId(std::string_view name);
    PropertyId(const char* name) : PropertyId(std::string_view(name)) {}
    const std::string& Name() const;
    auto operator<=>(const PropertyId&) const = default;
    int number = -1;
};

enum class Blend { None, Alpha, Premultiplied, Add, Multiply };
enum class DepthTest { Less, Always, Equal };
enum class Cull { Back, Front, None };
struct DrawState {
    Blend blend = Blend::None;
    DepthTest depth = DepthTest::Less;
    bool depthWrite = true;
    Cull cull = Cull::Back;
    bool operator==(const DrawState&) const = default;
    void Use() const;  // from now on
};

// One linked program. Values stay in it until they are set again.
class ShaderProgram {
public:
    struct Origin {
        std::string shader, pass;
        std::vector<std::string> keywords;
    };
    ShaderProgram(Origin origin, const std::string& vertex, const std::string& fragment, std::span<const PropertyId> textures);
    ShaderProgram(const ShaderProgram&) = delete;
    ~ShaderProgram();

    const Origin& GetOrigin() const { return origin; }
    void Use() const;
    static const ShaderProgram* InUse();  // null for none
    static Event<const Origin&, double> OnMade;  // with the milliseconds that it took
    static inline int64_t uses = 0;              // since the start, without those of the program in use
    // While it is in use. A name that it does not have is passed over.
    void Set(PropertyId name, float value) const;
    void Set(PropertyId name, int value) const;
    void Set(PropertyId name, Vector4 value) const;
    void Set(PropertyId name, Color value) const { Set(name, Vector4{value.r, value.g, value.b, value.a}); }
    void Set(PropertyId name, const Matrix& value) const;
    void Set(PropertyId name, std::span<const Vector4> values) const;
    void Set(PropertyId name, Texture& texture) const;
    // What a shader includes may read textures that belong to no material. They have places of their own.
    static constexpr int kFirstOwnUnit = 11;
    static constexpr const char* kOwnTextures[] = {"_Instances", "_ShadowMap", "_SceneDepth", "_Reflection", "_SecondReflection"};
    static constexpr const char* kOwnBlocks[] = {"CameraData", "LightData"};
    int PlaceOf(PropertyId name) const;        // -1 for none
    int TextureUnitOf(PropertyId name) const;  // -1 for none

private:
    Origin origin;
    unsigned handle = 0;
    std::vector<PropertyId> textures;  // each has the unit of its index
    mutable std::vector<int> places;   // by the number of the name; -2: not asked yet
};

class Shader : public Object {
public:
    enum class Kind { Float, Vector, Color, Texture, Vectors };
    struct Property {
        PropertyId id;
        Kind kind = Kind::Float;
        Vector4 value;  // to begin with
        Ref<Texture> texture;
        int count = 1;        // of Vectors
        bool global = false;  // materials do not have it
    };
    struct Pass {
        std::string name;
        DrawState state;
        StencilRule stencil = StencilRule::Off;
        std::string vertex, fragment;
        mutable std::map<uint32_t, std::unique_ptr<ShaderProgram>> programs;  // by keywords
    };

    // By its whole name, or the name of its file, which is the last part of it. Empty when there is none.
    static Ref<Shader> Find(std::string_view name);
    static Ref<Shader> Needed(std::string_view name);  // throws ContentError when there is none

    std::string name;
    int queue = 2000;
    bool readsDepth = false;
    bool merges = false;
    const std::vector<Property>& Properties() const { return properties; }
    const Property* FindProperty(PropertyId id) const;
    bool Has(PropertyId id) const {
        const Property* found = FindProperty(id);
        return found && !found->global;
    }
    const std::vector<PropertyId>& Instanced() const { return instanced; }
    const std::vector<std::string>& Keywords() const { return keywords; }
    uint32_t KeywordBit(std::string_view keyword) const;  // 0 for one that it does not know

    const std::vector<Pass>& Passes() const { return passes; }
    int PassIndex(std::string_view pass) const;  // -1 for none
    // The program of a pass, made on first use.
    const ShaderProgram& Program(const Pass& pass, uint32_t keywords = 0) const;
    const ShaderProgram& Program(int pass = 0, uint32_t keywords = 0) const {
        return Program(passes.at(static_cast<size_t>(pass)), keywords);
    }

    std::string DisplayName() const override { return name; }
    Copying CopyingRule() const override { return Copying::Shared; }

private:
    friend class ShaderReader;
    std::vector<Property> properties;
    std::vector<PropertyId> instanced;
    std::vector<std::string> keywords;
    std::vector<Pass> passes;
    std::string shared;
    std::vector<PropertyId> textures;
};
