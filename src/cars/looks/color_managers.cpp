/*
 * Paints materials and tyre smoke in the colour of an option, either an authored preset or one
 * that the player mixed. For materials, the shared base class first puts the authored finish back,
 * then lets the body or rim painter write colour and finish, and reports OnLoaded within the same
 * call. The body painter works on each renderer's own copies, found once at initialisation. The
 * rim painter starts with shared materials and can be handed others later through SetMaterials.
 */
#include "cars/looks/color_managers.h"

#include "cars/paint/car_material_name.h"
#include "cars/paint/car_paint_presets.h"
#include "cars/paint/car_paint_properties.h"
#include "cars/paint/custom_color.h"
#include "engine/particles/particle_system.h"

using Paint = CarPaintProperties;
using BodyPainter = SetColorToMaterialCustomizationApplyManager;
using RimPainter = SetColorToMaterialWithLODCustomizationApplyManager;

DESCRIBE(MaterialPaintingApplyManager) {
    FIELD(materialName);
    FIELD(colorPropertyHasADifferentName);
    FIELD(colorPropertyNameInShader);
}
DESCRIBE(SetColorToMaterialCustomizationApplyManager) { FIELD(meshRenderers); }
DESCRIBE(SetColorToMaterialWithLODCustomizationApplyManager) { FIELD(LODMeshHolders); }
DESCRIBE(SetColorToParticleCustomizationApplyManager) { FIELD(particleSystems); }

namespace {

const PropertyId kSpecularColor("_SpecColor");

// None for other kinds of options, and for a preset without its colour, which is logged.
std::optional<Color> PresetColorOf(const CustomizationItem& item, const Transform& car) {
    const auto preset = item.PropertiesAs<ColorCustomizationItemProperties>();
    if (!preset) return std::nullopt;
    if (preset->colorAndMaterial.colorSO) return preset->GetColor();
    LogError(car.object->name + " aracindaki COLOR SO sorunlu!" + preset->name);
    return std::nullopt;
}

void ApplyFinishOf(const CustomizationItem& item, Material& material) {
    const auto option = item.PropertiesAs<MaterialBaseCustomizationItemProperties>();
    // Options without a finish leave the material as it is.
    if (option && option->MaterialPropertiesSo()) option->MaterialPropertiesSo()->SetMaterialProperties(material);
}

// Over the glass as it was authored.
void ApplyGlassFilm(Material& glass, const WindowTintFilm::Film& film, PropertyId mainColor) {
    const float share = film.reflectionShare;
    if (glass.IsKeywordOn("_SPECULAR_SETUP") && glass.Has(kSpecularColor)) {
        CarPaintPresets::Set(glass, mainColor, film.color);
        // Mixes from the glass's present value, which is the authored one only because Restore ran
        // just before. Without that, each new film would add its reflection to the last one's.
        glass.SetColor(kSpecularColor, Lerp(glass.GetColor(kSpecularColor), film.reflection, share));
    } else {
        // Without a specular colour to tint, the reflection is mixed into the main colour, while
        // the film's own alpha is kept, so that reflection does not change how much one sees
        // through.
        CarPaintPresets::Set(glass, mainColor, Lerp(film.color, film.reflection, share).WithAlpha(film.color.a));
        // Moves the authored value towards 1 by the share: 0.2 with a share of 0.5 becomes 0.6.
        CarPaintPresets::Set(glass, Paint::Metallic, Lerp(glass.GetFloat(Paint::Metallic), 1, share));
    }
    CarPaintPresets::Set(glass, Paint::Smoothness, WindowTintFilm::Smoothness);
}

}  // namespace

void AuthoredFinishes::Restore(const Ref<Material>& material) {
    // Undone before the values below are noted or written back, so that the first note is taken
    // after it.
    WheelPaintFinish::Restore(*material);
    const auto [entry, isNew] = known.try_emplace(material);
    // Noted only once per material, as later values may come from a paint job. Properties that the
    // shader lacks are not noted and so never written.
    if (isNew)
        for (PropertyId id : {Paint::Metallic, Paint::Smoothness, Paint::ClearCoatMask, Paint::ClearCoatSmoothness,
                              Paint::PaintFlopGap, Paint::PaintFlopEnd, Paint::PaintFlopPower, Paint::PaintFlopGeometry,
                              Paint::PaintFlopHueShift, Paint::DualColorOn, Paint::FlakeOn, Paint::FlakeIntensity,
                              Paint::FlakeSize, Paint::FlakeDensity, Paint::FlakeSpread, Paint::CoatTint, kSpecularColor})
            if (material->Has(id)) entry->second.emplace_back(id, material->GetVector(id));
    for (const auto& [id, value] : entry->second) {
        // Everything was noted as a vector; for plain numbers only x has a meaning.
        if (id == Paint::CoatTint || id == kSpecularColor) material->SetColor(id, {value.x, value.y, value.z, value.w});
        else material->SetFloat(id, value.x);
    }
}

void AuthoredFinishes::KeepOnly(const List<Ref<Material>>& materials) {
    // Materials that stay keep their first note, since a new one would take their painted state
    // for the authored one. Dropped ones are also no longer held by this map, and would be noted
    // afresh if they came back.
    std::erase_if(known, [&](const auto& entry) { return !materials.Contains(entry.first); });
}

void MaterialPaintingApplyManager::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    for (const auto& material : materials) {
        // Has to precede painting, as an option writes only some of the properties and the rest
        // would keep the previous option's values. The item must not be null here.
        authoredFinish.Restore(material);
        PaintMaterial(*material, *item);
    }
    OnLoaded();
}

PropertyId MaterialPaintingApplyManager::MainColorId(PropertyId usual) const {
    return colorPropertyHasADifferentName ? PropertyId(colorPropertyNameInShader) : usual;
}

void BodyPainter::FindMaterialsAndSceneObjects() {
    materials.clear();
    for (const auto& renderer : meshRenderers) {
        if (!renderer) continue;
        const auto& own = renderer->OwnMaterials();
        const auto target =
            std::ranges::find_if(own, [&](const auto& one) { return one && CarMaterialName::IsPart(one->name, materialName); });
        // A renderer without such a material adds nothing, so this list may be shorter than
        // meshRenderers.
        if (target != own.end()) materials.push_back(*target);
    }
}

void BodyPainter::PaintMaterial(Material& material, const CustomizationItem& item) {
    const PropertyId mainColor = MainColorId(Paint::BaseColor);
    if (const auto color = PresetColorOf(item, *carTransform)) {
        const auto& preset = *item.PropertiesAs<ColorCustomizationItemProperties>();
        CarPaintPresets::Set(material, mainColor, *color);
        // Only presets bring middle and edge colours; a mixed colour takes the branch below
        // instead.
        CarPaintPresets::Set(material, Paint::PaintMidColor, preset.midColor);
        CarPaintPresets::Set(material, Paint::PaintEdgeColor, preset.endColor);
    } else if (const auto mixed = item.PropertiesAs<CustomColorCustomizationItemProperties>()) {
        // Windows are told by the option's type, the other two cases by the shader: a material
        // with the dual colour switch gets the full custom paint, one without it the wheel finish.
        if (mixed->customizationType == CustomizationType::Window)
            ApplyGlassFilm(material, WindowTintFilm::Evaluate(*mixed), mainColor);
        else if (material.Has(Paint::DualColorOn)) CustomPaint::Apply(material, *mixed, mainColor, false);
        else WheelPaintFinish::Apply(material, *mixed, mainColor);
    }
    // Comes last, so where an option has a finish, its values win over those written above.
    ApplyFinishOf(item, material);
}

void RimPainter::FindMaterialsAndSceneObjects() {
    materials.clear();
    for (const LODMeshHolder& holder : LODMeshHolders)
        for (const auto& renderer : holder.meshRenderers)
            for (const auto& material : renderer->SharedMaterials())
                if (CarMaterialName::Matches(material->name, materialName)) materials.push_back(material);
}

void RimPainter::SetMaterials(List<Ref<Material>> next, bool keepFinish) {
    materials = std::move(next);
    keepMaterialFinish = keepFinish;
    // Needs the new list in place. Nothing is painted here; the new materials get their colour
    // with the next change that is applied.
    authoredFinish.KeepOnly(materials);
}

void RimPainter::PaintMaterial(Material& material, const CustomizationItem& item) {
    const PropertyId mainColor = MainColorId("_Color");
    // A mixed colour brings its own finish, so the preset's steps and keepMaterialFinish play no
    // part.
    if (const auto mixed = item.PropertiesAs<CustomColorCustomizationItemProperties>())
        return WheelPaintFinish::Apply(material, *mixed, mainColor);
    if (const auto color = PresetColorOf(item, *carTransform)) material.SetColor(mainColor, *color);
    // With keepMaterialFinish set, a preset changes the colour alone and the material shines as
    // authored.
    if (!keepMaterialFinish) ApplyFinishOf(item, material);
}

void SetColorToParticleCustomizationApplyManager::SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) {
    for (const auto& smoke : particleSystems)
        if (const auto color = PresetColorOf(*item, *carTransform)) smoke->SetStartColor(*color);
    // Reported even if the option had no preset colour and the smoke stayed as it was, since the
    // owner waits for it.
    OnLoaded();
}
