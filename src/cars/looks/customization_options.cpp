#include "cars/looks/customization_options.h"

#include "cars/catalogue/car_database.h"
#include "cars/paint/custom_color.h"
#include "cars/paint/custom_paint.h"
#include "cars/paint/decals.h"

using CamberOption = CamberCustomizationItemProperties;
using RimOption = ChangeRimModelCustomizationItemProperties;
using ColorOption = ColorCustomizationItemProperties;
using TextOption = ChangeTextCustomizationItemProperties;
using Livery = DecalSlotCustomizationItemProperties;

namespace {

// Decals that the game no longer has drop out of a saved livery.
void SetKnownDecals(Livery& livery, List<Ref<DecalData>> decals) {
    if (std::erase_if(decals, [](const auto& decal) { return !decal || !decal->decalSo; }) > 0) livery.hasLostDecals = true;
    if (decals.Count() > Livery::kMostDecals) decals.resize(Livery::kMostDecals);  // no editor makes more
    livery.decalList = std::move(decals);
}

// Saves hold only what players can make.
[[maybe_unused]] const Kinds& savedKinds = Kinds::Of<CustomizationItemProperties>()
                                               .By({"l"})
                                               .Add<CustomColorCustomizationItemProperties>({0})  // the body's colour
                                               .Add<CustomColorCustomizationItemProperties>({1})  // calipers
                                               .Add<CustomColorCustomizationItemProperties>({2})  // windows
                                               .Add<Livery>({3})
                                               .Add<CustomColorCustomizationItemProperties>({4})  // rims
                                               .Add<TextOption>({11});

}  // namespace

DESCRIBE(CustomizationModel_SO) {
    FIELD(thumbnailImage);
    FIELD(modelReferenceList);
}
DESCRIBE(CamberCustomizationItemProperties) {
    FIELD(thumbnailImage);
    FIELD(frontCamber);
    FIELD(frontOffset);
    FIELD(rearCamber);
    FIELD(rearOffset);
}
DESCRIBE(ChangeModelCustomizationItemProperties) { FIELD(modelSO); }
DESCRIBE(ChangeRimModelCustomizationItemProperties) {
    Property("model", &RimOption::rearLeftModelSO, &RimOption::SetModel);
    FIELD(rearLeftModelSO);
    FIELD(rearRightModelSO);
    FIELD(frontLeftModelSO);
    FIELD(frontRightModelSO);
    FIELD(keepMaterialFinish);
}
DESCRIBE(ColorCustomizationItemProperties) {
    Property("color", &ColorOption::GetColor, &ColorOption::SetColor);
    Property("finish", &ColorOption::MaterialPropertiesSo,
             [](ColorOption& option, const Ref<SimpleMaterialProperties_SO>& finish) {
                 option.colorAndMaterial.materialProperties = finish;
             });
    FIELD(colorAndMaterial);
    FIELD(midColor);
    FIELD(endColor);
}
DESCRIBE(ChangeTextCustomizationItemProperties) {
    FIELD(plateText).Saved("p");
    FIELD(thumbnailImage);
}
DESCRIBE(DecalSlotCustomizationItemProperties) {
    FIELD(thumbnailImage);
    FIELD(carThumbnailImage);
    FIELD(isReadOnly).Saved("r");
    FIELD(hasLostDecals).Saved("lost");
    Property("decalList", &Livery::decalList, &SetKnownDecals).Saved("dl").ReplaceOnRead();
}
DESCRIBE(Camber_SO) {
    FIELD(id);
    FIELD(thumbnailImage);
    FIELD(frontCamber);
    FIELD(frontOffset);
    FIELD(rearCamber);
    FIELD(rearOffset);
}
DESCRIBE(PlateText_SO) {
    FIELD(text);
    FIELD(thumbnailImage);
}

void RimOption::SetModel(const Ref<CustomizationModel_SO>& model) {
    rearLeftModelSO = rearRightModelSO = frontLeftModelSO = frontRightModelSO = model;
}

const std::string& MaterialBaseCustomizationItemProperties::ThumbnailImage() const {
    throw std::logic_error("a colour has no thumbnail");
}

void ColorOption::SetColor(Color color) {
    colorAndMaterial.colorSO = New<Color_SO>();
    colorAndMaterial.colorSO->color = color;
    midColor = CustomPaint::ScaleColorValue(color, CustomPaint::kMidShade);
    endColor = CustomPaint::ScaleColorValue(color, CustomPaint::kEdgeShade);
}

Ref<TextOption> TextOption::CreateInstance(std::string id, std::string word) {
    Ref<TextOption> option = New<TextOption>();
    option->id = std::move(id);
    option->plateText = std::move(word);
    return option;
}

Ref<CustomizationItem> TextOption::CreateEmptySlotOnCar(const CarDatabase_SO& car, std::string word) {
    CustomizationGroup& texts = *car.customizationGroupDict.At(CustomizationType::LicensePlateText);
    return texts.AddUnlocked(CreateInstance(texts.NextFreeId(), std::move(word)));
}

Ref<Livery> Livery::CreateInstance(std::string id) {
    Ref<Livery> livery = New<Livery>();
    livery->id = std::move(id);
    return livery;
}

Ref<CustomizationItem> Livery::CreateEmptySlotOnCar(const CarDatabase_SO& car) {
    CustomizationGroup& liveries = *car.customizationGroupDict.At(CustomizationType::Decal);
    return liveries.AddUnlocked(CreateInstance(liveries.NextFreeId()));
}

Ref<Livery> Livery::GetClone() const {
    Ref<Livery> copy = CreateInstance(id);
    copy->isReadOnly = isReadOnly;
    for (const auto& decal : decalList) copy->decalList.push_back(decal->GetClone());
    return copy;
}
