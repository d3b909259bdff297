#include "engine/render/material.h"

#include "engine/objects/life.h"
#include "engine/render/texture.h"

DESCRIBE(Material) {
    Property("shader", &Material::ShaderName, &Material::SetShaderName);
    Property("floats", &Material::Floats, &Material::SetFloats);
    Property("vectors", &Material::Vectors, &Material::SetVectors);
    Property("colors", &Material::Colors, &Material::SetColors);
    Property("textures", &Material::Textures, &Material::SetTextures);
    Property("keywords", &Material::Keywords, &Material::SetKeywords);
    Property("queue", &Material::OwnQueue, &Material::SetQueue);
}

// --- PropertyValues ---

PropertyValues::Value& PropertyValues::Place(PropertyId id, Shader::Kind kind) {
    ++changes;
    auto at = std::lower_bound(values.begin(), values.end(), id, [](const Value& value, PropertyId id) { return value.id < id; });
    if (at == values.end() || at->id != id) at = values.insert(at, Value{id});
    at->kind = kind;
    return *at;
}

const PropertyValues::Value* PropertyValues::Find(PropertyId id) const {
    auto at = std::lower_bound(values.begin(), values.end(), id, [](const Value& value, PropertyId id) { return value.id < id; });
    return at != values.end() && at->id == id ? &*at : nullptr;
}

bool PropertyValues::Remove(PropertyId id) {
    ++changes;
    return std::erase_if(values, [&](const Value& value) { return value.id == id; }) > 0;
}

// --- ShaderGlobals ---

namespace {
struct Globals {
    PropertyValues values;
    std::set<std::string, std::less<>> keywords, everSet;
    uint32_t keywordChanges = 0;
};
Globals& All() {
    static auto& globals = *new Globals;
    return globals;
}
}  // namespace

PropertyValues& ShaderGlobals::Values() { return All().values; }
void ShaderGlobals::SetKeyword(std::string_view keyword, bool on) {
    All().everSet.emplace(keyword);
    const bool changed = on ? All().keywords.emplace(keyword).second : All().keywords.erase(std::string(keyword)) > 0;
    if (changed) ++All().keywordChanges;
}
bool ShaderGlobals::IsKeywordOn(std::string_view keyword) { return All().keywords.contains(keyword); }
bool ShaderGlobals::IsGlobalKeyword(std::string_view keyword) { return All().everSet.contains(keyword); }
const std::set<std::string, std::less<>>& ShaderGlobals::Keywords() { return All().keywords; }
uint32_t ShaderGlobals::KeywordChanges() { return All().keywordChanges; }

// --- Material ---

static auto& MaterialsInMemory() {
    static auto& byNumber = *new std::map<uint32_t, Material*>;
    return byNumber;
}

Material::Material() { MaterialsInMemory()[sortNumber] = this; }
Material::Material(std::string_view shaderName) : Material() { SetShaderName(std::string(shaderName)); }
Material::~Material() { MaterialsInMemory().erase(sortNumber); }

std::vector<Ref<Material>> Material::Loaded() {
    std::vector<Ref<Material>> all;
    for (const auto& [number, material] : MaterialsInMemory())
        if (!Lifetimes::HasEnded(material)) all.emplace_back(material);
    return all;
}

uint32_t Material::NextSortNumber() {
    static uint32_t last = 0;
    return ++last;
}

void Material::SetShaderName(const std::string& next) { SetShader(Shader::Needed(next)); }

Ref<Material> Material::Copy() const {
    Ref<Material> copy = New<Material>(shader);
    copy->name = name;
    copy->CopyValuesFrom(*this);
    return copy;
}

void Material::CopyValuesFrom(const Material& other) {
    values = other.values;
    keywords = other.keywords;
    passesOff = other.passesOff;
    queue = other.queue;
    ++changes;
}

Vector4 Material::GetVector(PropertyId id) const {
    if (const PropertyValues::Value* value = values.Find(id)) return value->number;
    const Shader::Property* property = shader ? shader->FindProperty(id) : nullptr;
    return property ? property->value : Vector4();
}
Color Material::GetColor(PropertyId id) const {
    const Vector4 value = GetVector(id);
    return {value.x, value.y, value.z, value.w};
}
Ref<Texture> Material::GetTexture(PropertyId id) const {
    const PropertyValues::Value* value = values.Find(id);
    return value ? value->texture : nullptr;
}

void Material::SetKeyword(const std::string& keyword, bool on) {
    if (IsKeywordOn(keyword) == on) return;
    if (on) keywords.push_back(keyword);
    else std::erase(keywords, keyword);
    ++changes;
}
bool Material::IsKeywordOn(std::string_view keyword) const {
    return std::find(keywords.begin(), keywords.end(), keyword) != keywords.end();
}

void Material::SetPassOn(const std::string& pass, bool on) {
    std::erase(passesOff, pass);
    if (!on) passesOff.push_back(pass);
}
bool Material::IsPassOn(std::string_view pass) const {
    return std::find(passesOff.begin(), passesOff.end(), pass) == passesOff.end();
}

uint32_t Material::KeywordBits() const {
    if (bitsFrom == changes && globalBitsFrom == ShaderGlobals::KeywordChanges()) return keywordBits;
    keywordBits = 0;
    for (const std::string& keyword : keywords) keywordBits |= shader->KeywordBit(keyword);
    for (const std::string& keyword : ShaderGlobals::Keywords()) keywordBits |= shader->KeywordBit(keyword);
    bitsFrom = changes, globalBitsFrom = ShaderGlobals::KeywordChanges();
    return keywordBits;
}

const ShaderProgram& Material::Use(const Shader::Pass& pass, const PropertyValues* block) const {
    const ShaderProgram& program = shader->Program(pass, KeywordBits());
    program.Use();
    for (const Shader::Property& property : shader->Properties()) {
        if (program.PlaceOf(property.id) < 0) continue;
        const PropertyValues::Value* value = block ? block->Find(property.id) : nullptr;
        if (!value) value = (property.global ? ShaderGlobals::Values() : values).Find(property.id);
        switch (property.kind) {
            case Shader::Kind::Float: program.Set(property.id, value ? value->number.x : property.value.x); break;
            case Shader::Kind::Texture:
                program.Set(property.id, value && value->texture ? *value->texture : *property.texture);
                break;
            case Shader::Kind::Vectors:
                if (value && !value->numbers.empty())
                    program.Set(property.id,
                                std::span(value->numbers).first(std::min<size_t>(value->numbers.size(), property.count)));
                break;
            default: program.Set(property.id, value ? value->number : property.value);
        }
    }
    return program;
}

// --- as content tells it ---

template <class V, class Get>
OrderedMap<std::string, V> Material::Listed(Shader::Kind kind, Get get) const {
    OrderedMap<std::string, V> all;
    for (const PropertyValues::Value& value : values.All())
        if (value.kind == kind) all[value.id.Name()] = get(value);
    return all;
}

using Held = PropertyValues::Value;
OrderedMap<std::string, float> Material::Floats() const {
    return Listed<float>(Shader::Kind::Float, [](const Held& value) { return value.number.x; });
}
OrderedMap<std::string, Vector4> Material::Vectors() const {
    return Listed<Vector4>(Shader::Kind::Vector, [](const Held& value) { return value.number; });
}
OrderedMap<std::string, Color> Material::Colors() const {
    return Listed<Color>(Shader::Kind::Color, [](const Held& value) {
        return Color{value.number.x, value.number.y, value.number.z, value.number.w};
    });
}
OrderedMap<std::string, Ref<Texture>> Material::Textures() const {
    return Listed<Ref<Texture>>(Shader::Kind::Texture, [](const Held& value) { return value.texture; });
}
void Material::SetFloats(const OrderedMap<std::string, float>& next) {
    for (const auto& [id, value] : next) SetFloat(PropertyId(id), value);
}
void Material::SetVectors(const OrderedMap<std::string, Vector4>& next) {
    for (const auto& [id, value] : next) SetVector(PropertyId(id), value);
}
void Material::SetColors(const OrderedMap<std::string, Color>& next) {
    for (const auto& [id, value] : next) SetColor(PropertyId(id), value);
}
void Material::SetTextures(const OrderedMap<std::string, Ref<Texture>>& next) {
    for (const auto& [id, value] : next) SetTexture(PropertyId(id), value);
}
