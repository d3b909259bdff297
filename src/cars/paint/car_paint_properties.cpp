/*
 * Carries car paint materials from an old shader to the present one and back, and writes their
 * values as text so that they can be compared. One table pairs the old names with the present ones
 * and drives both the translation and the dump. The direction follows from the shader of the
 * source material. Values without a counterpart are reported when they are lost on the way
 * forward, and set to a neutral value on the way back. The keywords of the present shader are
 * worked out last, because they depend on the textures and switches just written.
 */
#include "cars/paint/car_paint_properties.h"

#include "cars/paint/car_material_name.h"
#include "engine/render/texture.h"
#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"
#include "foundation/helpers/settings.h"

using Paint = CarPaintProperties;

namespace {

constexpr std::string_view kCompiledAlways = "_CLEARCOAT";  // the present shader cannot switch it off

std::string OldShaderSetting(std::string_view name) { return Setting("oldCarPaintShader").Get(name, ""); }

// A property of the old shader, and what it has become.
struct Carried {
    // The kinds are named in the direction from old to present; on the way back they are read the
    // other way round. VectorXToFloat stands for an old vector of which only x matters.
    enum Kind { Color, Float, Texture, VectorXToFloat, KeywordToKeyword, KeywordToFloat };
    std::string old, now;
    Kind kind;
    // Core rows have the same name in both shaders and are the ones that Dump keeps when it is
    // asked for the core only.
    bool isCore = false;
};

// Built anew on each call, as one old name comes from the settings. Dump writes its items in the
// order of these rows, so moving a row changes its text.
List<Carried> LegacyMap() {
    const auto core = [](const char* name, Carried::Kind kind) { return Carried{name, name, kind, true}; };
    using enum Carried::Kind;
    return {core("_BaseColor", Color),
            core("_BaseMap", Texture),
            core("_Metallic", Float),
            core("_Smoothness", Float),
            core("_BumpMap", Texture),
            core("_BumpScale", Float),
            core("_OcclusionMap", Texture),
            core("_OcclusionStrength", Float),
            core("_ClearCoatMask", Float),
            core("_ClearCoatSmoothness", Float),
            {"_FresnelColor2", "_PaintMidColor", Color},
            {"_FresnelColor", "_PaintEdgeColor", Color},
            {"_FresnelGapPercentage", "_PaintFlopGap", VectorXToFloat},
            {"_FresnelGap", "_PaintFlopGeometry", Float},
            {"_FresnelPower", "_PaintFlopPower", Float},
            {"_LiveryMap", "_LiveryMap", Texture},
            {"_LiveryColor", "_LiveryColor", Color},
            {"_LiveryMetalic", "_LiveryMetallic", Float},
            {"_LiverySmoothness", "_LiverySmoothness", Float},
            core("_Cull", Float),
            core("_ReceiveShadows", Float),
            core("_SpecularHighlights", Float),
            core("_EnvironmentReflections", Float),
            {"_QueueOffset", "_QueueOffset", Float},
            core("_CLEARCOAT", KeywordToKeyword),
            core("_OCCLUSIONMAP", KeywordToKeyword),
            core("_NORMALMAP", KeywordToKeyword),
            {OldShaderSetting("liveryKeyword"), "_LiveryOn", KeywordToFloat}};
}

// Properties of the old shader that the present one lacks, and the value at which they did nothing.
struct Neutral {
    std::string_view name;
    // One number for a float, four for a vector or colour. Drop reads and writes by this length,
    // so no other length will do.
    std::vector<float> value;
};
// clang-format off
const Neutral kDroppedWithNeutral[] = {
    {"_Brightness", {1}}, {"_CustomBrightnessIntensity", {1}}, {"_FresnelIntensity", {1}}, {"_ClearCoat", {1}}, {"_WorkflowMode", {1}},
    {"_Surface", {0}}, {"_Blend", {0}}, {"_SrcBlend", {1}}, {"_DstBlend", {0}}, {"_SrcBlendAlpha", {1}}, {"_DstBlendAlpha", {0}},
    {"_BlendModePreserveSpecular", {1}}, {"_ZWrite", {1}}, {"_AlphaClip", {0}}, {"_AlphaToMask", {0}},
    {"_AddPrecomputedVelocity", {0}}, {"_EnableRealTimeReflection", {0}}, {"_MixMultiplier", {1}},
    {"_UV0TileOffset", {1, 1, 0, 0}}, {"_UV1TileOffset", {1, 1, 0, 0}}, {"_UV2TileOffset", {1, 1, 0, 0}},
    {"_UV3TileOffset", {1, 1, 0, 0}}, {"_BaseMapUV", {0}}, {"_NormalUV", {0}}, {"_MetallicUV", {0}}, {"_SpecularUV", {0}},
    {"_OcclusionUV", {0}}, {"_ClearCoatUV", {0}}, {"_EmissionUV", {0}}, {"_LiveryUV", {0}}, {"_SmoothnessTextureChannel", {0}},
    {"_EmissionColor", {0, 0, 0, 1}}};
// Covers alone looks at these names. Translate neither carries them nor reports their values as
// lost.
constexpr std::string_view kDroppedWithout[] = {
    "_Cutoff", "_XRMotionVectorsPass", "_Color", "_Glossiness", "_GlossMapScale", "_GlossyReflections", "_SpecColor", "_Mode",
    "_UVSec", "_DetailAlbedoMapScale", "_DetailNormalMapScale", "_Parallax", "_ParallaxUV", "_FlakesBumpMapScale",
    "_FlakesBumpStrength", "_DirtColor", "_DirtMapCutoff", "_DirtMetalic", "_DirtSmoothness", "_DirtUV", "_WeatherType",
    "_RainBigRivulets", "_RainDropStrength", "_RainReflectionIntensity", "_RainSmallRivulets", "_RainSpeed", "_RainStrength",
    "_RainUV", "_RainZoom", "_RivuletLockDirection", "_RivuletRotation", "_RivuletSpeed", "_RivuletsStrength", "_TilingDroplet",
    "_TilingRivulet", "_Droplets_Strength", "_DropletsGravity", "_DropletsStrikeSpeed", "_SnowColor", "_SnowDirection",
    "_SnowGlossiness", "_SnowLevel", "_SnowMetallic", "_SnowNormalUV", "_SnowUV", "_EnviCubeMapLength", "_EnviCubeMapPos",
    "_EnviRotation", "_BBoxMin", "_BBoxMax", "_Distortion", "_DistortionDistance", "_WaveDistortion", "_WaveSize", "_WaveSpeed",
    "_Marker", "_StencilRef", "_CullEx", "_ZTestEx", "_ZWriteEx", "_SrcBlendEx", "_DstBlendEx"};
// The order is that of the items in FeatureDump.
constexpr std::string_view kNewOnly[] = {
    "_LiveryCoatMask", "_PaintFlopHueShift", "_PaintFlopEnd", "_DualColorOn", "_FlakeOn", "_FlakeColor", "_FlakeIntensity",
    "_FlakeSize", "_FlakeDensity", "_FlakeSpread", "_CoatTint", "_TileOn", "_TileMap", "_TileColor", "_TileST", "_TileRotation",
    "_TileMetallic", "_TileSmoothness", "_TileCoatMask"};
// clang-format on

bool Lacks(const Material& material, std::string_view property) { return !material.Has(property); }
// Tells whether the shader knows the keyword at all, not whether the material has it on.
bool HasKeyword(const Material& material, std::string_view keyword) { return material.GetShader()->KeywordBit(keyword) != 0; }
bool IsAlwaysOn(const Material& material, const Carried& row) {
    return Paint::IsNew(material.GetShader()) && row.now == kCompiledAlways;
}

std::vector<float> ReadVector(const Material& material, std::string_view property, size_t count) {
    const Vector4 value = material.GetVector(property);
    std::vector<float> numbers{value.x, value.y, value.z, value.w};
    // Floats are read as vectors as well and taken from x, so a count of 1 leaves just that
    // number.
    numbers.resize(count);
    return numbers;
}

std::string Written(const std::vector<float>& numbers) {
    List<std::string> texts;
    // At most four decimals are kept, so smaller differences do not show in dumps or reports.
    for (float number : numbers) texts.push_back(ToText(number, "0.####"));
    return Join(texts, ",");
}

// Gives "-" both for no texture and for the one the shader itself provides by default. The
// property must exist, as its entry in the shader is used unchecked; callers ask Lacks first.
std::string TextureName(const Material& material, std::string_view property) {
    const PropertyId id(property);
    const Ref<Texture> texture = material.GetTexture(id);
    const bool isOwn = texture && texture != material.GetShader()->FindProperty(id)->texture;
    // Dumps separate their items by semicolons, so a name must not contain one.
    return isOwn ? Replace(texture->name, ";", "_") : "-";
}

std::vector<float> TilingOf(const Material& material, const std::string& texture) {
    // A texture without tiling of its own counts as shown once and unshifted.
    return Lacks(material, texture + "_ST") ? std::vector<float>{1, 1, 0, 0} : ReadVector(material, texture + "_ST", 4);
}

// Each step answers whether a value was carried over.
struct Translation {
    const Material& source;
    Material& destination;
    // Any source that does not have the old shader is read by the present names.
    const bool forward = Paint::IsOld(source.GetShader());
    // Filled on the way forward only, with items such as "_Brightness=1.2".
    List<std::string> lost;

    bool Carry(const Carried& row) {
        if (row.kind == Carried::KeywordToKeyword) return Keyword(row);
        if (row.kind == Carried::KeywordToFloat) return Switch(row);
        const std::string &from = forward ? row.old : row.now, &to = forward ? row.now : row.old;
        // Both sides must have the property; otherwise the destination keeps its value and the row
        // is not counted.
        if (Lacks(source, from) || Lacks(destination, to)) return false;
        const PropertyId read(from), written(to);
        if (row.kind == Carried::Color) {
            destination.SetColor(written, source.GetColor(read));
        } else if (row.kind == Carried::Texture) {
            const std::vector<float> tiling = TilingOf(source, from);
            // A default texture belongs to the source's shader, so null is passed on instead of
            // it.
            destination.SetTexture(written, TextureName(source, from) == "-" ? nullptr : source.GetTexture(read));
            destination.SetVector(PropertyId(to + "_ST"), {tiling[0], tiling[1], tiling[2], tiling[3]});
        } else if (row.kind == Carried::VectorXToFloat && !forward) {
            // The old vector is read first, so that its y, z and w survive and only x is replaced.
            // The way forward needs no such care and ends in the last branch, as a plain float.
            Vector4 vector = destination.GetVector(written);
            vector.x = source.GetFloat(read);
            destination.SetVector(written, vector);
        } else {
            destination.SetFloat(written, source.GetFloat(read));
        }
        return true;
    }

    bool Switch(const Carried& row) {
        // The keyword is on the old side whichever way the translation goes, and the float on the
        // present side.
        if (!HasKeyword(forward ? source : destination, row.old) || Lacks(forward ? destination : source, row.now)) return false;
        // On becomes 1 and off 0. The way back cuts at 0.5, so both return unchanged.
        if (forward) destination.SetFloat(PropertyId(row.now), source.IsKeywordOn(row.old));
        else destination.SetKeyword(row.old, source.GetFloat(PropertyId(row.now)) > 0.5f);
        return true;
    }

    bool Keyword(const Carried& row) {
        // The destination cannot turn this keyword off, so there is nothing to set. If the source
        // had it off, the look changes, and that is noted as "_CLEARCOAT=off".
        if (forward && IsAlwaysOn(destination, row)) {
            if (!source.IsKeywordOn(row.old)) lost.push_back(row.old + "=off");
            return false;
        }
        // On the way back a source that always has the effect counts as on, even if its shader
        // does not know the keyword. Other keywords must be known to both shaders.
        const bool isOn = IsAlwaysOn(source, row) || source.IsKeywordOn(row.old);
        if (!HasKeyword(destination, row.old) || !(IsAlwaysOn(source, row) || HasKeyword(source, row.old))) return false;
        destination.SetKeyword(row.old, isOn);
        return true;
    }

    void Drop(const Neutral& row) {
        const std::vector<float>& neutral = row.value;
        // Only values that did something are worth a report: with a neutral 1, a value of 1.00005
        // is passed over, while 1.2 is noted.
        if (forward && !Lacks(source, row.name)) {
            const std::vector<float> value = ReadVector(source, row.name, neutral.size());
            if (!std::ranges::equal(value, neutral, [](float a, float b) { return std::abs(a - b) <= 0.0001f; }))
                lost.push_back(std::string(row.name) + "=" + Written(value));
        } else if (Paint::IsNew(source.GetShader()) && !Lacks(destination, row.name)) {
            // On the way back the old shader gets the value at which the property does nothing, in
            // place of whatever the destination held.
            if (neutral.size() == 1) destination.SetFloat(row.name, neutral[0]);
            else destination.SetVector(row.name, {neutral[0], neutral[1], neutral[2], neutral[3]});
        }
    }
};

// Reads by the name that fits the material's shader, but answers in the same form for both: "1" or
// "0" for switches, "na" for what is not there. Dumps of a material before and after translation
// can thus be compared item by item.
std::string DumpOf(const Material& material, const Carried& row) {
    const bool isOld = Paint::IsOld(material.GetShader());
    const std::string& name = isOld ? row.old : row.now;
    // Asked first, because the present shader may not know the keyword and would otherwise give
    // "na".
    if (IsAlwaysOn(material, row)) return "1";
    if (row.kind == Carried::KeywordToKeyword || (row.kind == Carried::KeywordToFloat && isOld))
        return !HasKeyword(material, name) ? "na" : material.IsKeywordOn(name) ? "1" : "0";
    if (Lacks(material, name)) return "na";
    if (row.kind == Carried::KeywordToFloat) return material.GetFloat(PropertyId(name)) > 0.5f ? "1" : "0";
    if (row.kind == Carried::Texture) return TextureName(material, name) + "@" + Written(TilingOf(material, name));
    // Of the old vector only x is written, as that is all the present float holds.
    return Written(ReadVector(material, name, row.kind == Carried::Color ? 4 : 1));
}

}  // namespace

// Copies count as well, since IsPart strips their suffixes. Null is no body.
bool Paint::IsBody(const Ref<Material>& material) { return material && CarMaterialName::IsPart(material->name, BodyPart); }
std::string Paint::OldShaderName() { return OldShaderSetting("name"); }
bool Paint::IsOld(const Ref<Shader>& shader) { return shader && shader->name == OldShaderName(); }

void Paint::ApplyKeywords(Material& material) {
    // A default texture counts as none, so the shader does not sample a map that nobody chose.
    const auto hasTexture = [&](std::string_view name) { return !Lacks(material, name) && TextureName(material, name) != "-"; };
    material.SetKeyword("_BASEMAP", hasTexture("_BaseMap"));
    material.SetKeyword("_NORMALMAP", hasTexture("_BumpMap"));
    material.SetKeyword("_OCCLUSIONMAP", hasTexture("_OcclusionMap"));
    // These three keywords turn something off, so they are on when the float is below 0.5.
    material.SetKeyword("_RECEIVE_SHADOWS_OFF", material.GetFloat(ReceiveShadows) < 0.5f);
    material.SetKeyword("_SPECULARHIGHLIGHTS_OFF", material.GetFloat(SpecularHighlights) < 0.5f);
    material.SetKeyword("_ENVIRONMENTREFLECTIONS_OFF", material.GetFloat(EnvironmentReflections) < 0.5f);
}

bool Paint::Covers(std::string_view oldName) {
    // A keyword name from the settings may be empty, and an empty name would then be found in the
    // table.
    if (oldName.empty()) return false;
    return std::ranges::count(LegacyMap(), oldName, &Carried::old) ||
           std::ranges::count(kDroppedWithNeutral, oldName, &Neutral::name) || std::ranges::count(kDroppedWithout, oldName) ||
           oldName == OldShaderSetting("rainKeyword") || oldName == OldShaderSetting("snowKeyword");
}

// Returns how many rows were carried over. Neutral values, and a keyword that the destination has
// on anyway, are not counted.
int Paint::Translate(const Material& source, Material& destination, std::string* report) {
    Translation translation{source, destination};
    int count = 0;
    for (const Carried& row : LegacyMap()) count += translation.Carry(row);
    for (const Neutral& row : kDroppedWithNeutral) translation.Drop(row);
    // Comes after the rows: it reads the textures and floats they wrote, and it replaces the
    // normal and occlusion keywords carried from the old material.
    if (IsNew(destination.GetShader())) ApplyKeywords(destination);
    destination.SetQueue(source.Queue());
    if (report)
        for (const std::string& item : translation.lost) *report += (report->empty() ? "" : " ") + item;
    return count;
}

std::string Paint::Dump(const Material& material, bool coreOnly) {
    List<std::string> items;
    // The present name is written for the old shader too, such as "_PaintEdgeColor" for the value
    // of "_FresnelColor".
    for (const Carried& row : LegacyMap())
        if (row.isCore || !coreOnly) items.push_back(row.now + "=" + DumpOf(material, row));
    return Join(items, ";");
}

std::string Paint::FeatureDump(const Material& material) {
    List<std::string> items;
    for (std::string_view name : kNewOnly) {
        // Left out altogether, whereas Dump writes "na" for a property that is not there.
        if (Lacks(material, name)) continue;
        const Shader::Kind kind = material.GetShader()->FindProperty(name)->kind;
        // Colours and vectors are written with all four numbers; for a texture the count is not
        // used.
        const size_t count = kind == Shader::Kind::Float ? 1 : 4;
        const std::string value =
            kind == Shader::Kind::Texture ? TextureName(material, name) : Written(ReadVector(material, name, count));
        items.push_back(std::string(name) + "=" + value);
    }
    return Join(items, ";");
}

// FNV-1a over 16-bit units, from a basis of its own. Stored hashes depend on both.
std::string Paint::Hash(std::string_view text) {
    uint64_t hash = 0x14650FB0739D0383;
    // The unsigned product wraps at 64 bits, which the hash relies on.
    const auto mix = [&](char32_t unit) { hash = (hash ^ unit) * 0x100000001B3; };
    for (char32_t character : ToCharacters(text)) {
        // Characters beyond 16 bits are mixed in as two surrogates, as in UTF-16: 0x1F600 gives
        // 0xD7C0 + 0x7D = 0xD83D, then 0xDC00 + 0x200 = 0xDE00. Mixing them in whole would give
        // other hashes.
        if (character > 0xFFFF) mix(0xD7C0 + (character >> 10));
        mix(character > 0xFFFF ? 0xDC00 + (character & 0x3FF) : character);
    }
    return ToText(hash, "x16");
}
