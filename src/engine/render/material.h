// The look of a surface: a shader and the values of its properties.
#pragma once

#include "engine/assets/asset.h"
#include "engine/render/shader.h"

// Values by name, whatever shader reads them. A renderer's own values are held in one of these.
class PropertyValues {
public:
    struct Value {
        PropertyId id;
        Shader::Kind kind = Shader::Kind::Float;
        Vector4 number;  // floats in x
        Ref<Texture> texture;
        std::vector<Vector4> numbers;
    };

    void SetFloat(PropertyId id, float value) { Place(id, Shader::Kind::Float).number = {value, 0, 0, 0}; }
    void SetVector(PropertyId id, Vector4 value) { Place(id, Shader::Kind::Vector).number = value; }
    void SetColor(PropertyId id, Color value) { Place(id, Shader::Kind::Color).number = {value.r, value.g, value.b, value.a}; }
    void SetTexture(PropertyId id, const Ref<Texture>& value) { Place(id, Shader::Kind::Texture).texture = value; }
    void SetArray(PropertyId id, std::span<const Vector4> value) {
        Place(id, Shader::Kind::Vectors).numbers.assign(value.begin(), value.end());
    }
    const Value* Find(PropertyId id) const;
    const std::vector<Value>& All() const { return values; }
    bool Remove(PropertyId id);
    void Clear() { values.clear(), ++changes; }
    bool Empty() const { return values.empty(); }
    uint32_t Changes() const { return changes; }

private:
    Value& Place(PropertyId id, Shader::Kind kind);
    std::vector<Value> values;  // by id
    uint32_t changes = 0;
};

// Values and keywords that hold for all materials; shaders say which with @global.
class ShaderGlobals {
public:
    static PropertyValues& Values();
    static void SetKeyword(std::string_view keyword, bool on);
    static bool IsKeywordOn(std::string_view keyword);
    static bool IsGlobalKeyword(std::string_view keyword);  // it has been set here, on or off
    static const std::set<std::string, std::less<>>& Keywords();  // that are on
    static uint32_t KeywordChanges();
};

// In content: { "kind": "Material", "shader": "Lit", "colors": { "_BaseColor": "#B01020" }, "floats": { "_Smoothness": 0.8 },
//               "textures": { "_BaseMap": "@Asphalt" }, "vectors": { ... }, "keywords": ["_NORMALMAP"], "queue": 3000 }
class Material : public DataAsset {
public:
    Material();
    explicit Material(const Ref<Shader>& shader) : Material() { SetShader(shader); }
    explicit Material(std::string_view shaderName);  // throws when there is none
    Material(const Material&) = delete;
    ~Material() override;
    static std::vector<Ref<Material>> Loaded();  // all that are in memory, the oldest first
    // A copy with the same name and values.
    Ref<Material> Copy() const;
    void CopyValuesFrom(const Material& other);

    // Values keep their names and stay, whether the next shader reads them or not.
    void SetShader(const Ref<Shader>& next) { shader = next, ++changes; }
    const Ref<Shader>& GetShader() const { return shader; }

    // Whether the shader has such a property; setting one that it lacks changes nothing that is seen.
    bool Has(PropertyId id) const { return shader && shader->Has(id); }
    void SetFloat(PropertyId id, float value) { values.SetFloat(id, value); }
    void SetVector(PropertyId id, Vector4 value) { values.SetVector(id, value); }
    void SetColor(PropertyId id, Color value) { values.SetColor(id, value); }
    void SetTexture(PropertyId id, const Ref<Texture>& value) { values.SetTexture(id, value); }
    void SetArray(PropertyId id, std::span<const Vector4> value) { values.SetArray(id, value); }
    // What was set, else what the shader begins with, else zero.
    float GetFloat(PropertyId id) const { return GetVector(id).x; }
    Vector4 GetVector(PropertyId id) const;
    Color GetColor(PropertyId id) const;
    Ref<Texture> GetTexture(PropertyId id) const;
    const PropertyValues& Values() const { return values; }

    void SetKeyword(const std::string& keyword, bool on);
    bool IsKeywordOn(std::string_view keyword) const;
    const std::vector<std::string>& Keywords() const { return keywords; }

    int Queue() const { return queue >= 0 || !shader ? queue : shader->queue; }
    void SetQueue(int next) { queue = next; }  // -1: the shader's
    bool IsSeeThrough() const { return Queue() >= 3000; }
    void SetPassOn(const std::string& pass, bool on);
    bool IsPassOn(std::string_view pass) const;

    // For drawing. Counts up with every change.
    uint32_t Changes() const { return changes + values.Changes(); }
    uint32_t SortNumber() const { return sortNumber; }
    uint32_t KeywordBits() const;  // of its shader, with the global ones
    // Puts the pass's program to use with all values; those of the block come before the material's.
    const ShaderProgram& Use(const Shader::Pass& pass, const PropertyValues* block = nullptr) const;

private:
    template <class V, class Get>
    OrderedMap<std::string, V> Listed(Shader::Kind kind, Get get) const;

public:
    // What content files hold.
    std::string ShaderName() const { return shader ? shader->name : ""; }
    void SetShaderName(const std::string& next);
    OrderedMap<std::string, float> Floats() const;
    OrderedMap<std::string, Vector4> Vectors() const;
    OrderedMap<std::string, Color> Colors() const;
    OrderedMap<std::string, Ref<Texture>> Textures() const;
    void SetFloats(const OrderedMap<std::string, float>& next);
    void SetVectors(const OrderedMap<std::string, Vector4>& next);
    void SetColors(const OrderedMap<std::string, Color>& next);
    void SetTextures(const OrderedMap<std::string, Ref<Texture>>& next);
    void SetKeywords(const std::vector<std::string>& next) { keywords = next, ++changes; }
    int OwnQueue() const { return queue; }

private:
    static uint32_t NextSortNumber();

    Ref<Shader> shader;
    PropertyValues values;
    std::vector<std::string> keywords;
    std::vector<std::string> passesOff;
    int queue = -1;
    uint32_t changes = 0;
    uint32_t sortNumber = NextSortNumber();
    mutable uint32_t keywordBits = 0, bitsFrom = UINT_MAX, globalBitsFrom = UINT_MAX;
};
