// The kinds of options. Paints that the player mixes are one more: cars/paint/custom_color.h.
#pragma once

#include "cars/looks/customization_group.h"
#include "cars/paint/finishes.h"

class CarDatabase_SO;
class DecalData;

// Templates by address: the parts of a spoiler or plate, or the levels of detail of a rim.
class CustomizationModel_SO : public DataAsset {
public:
    std::string thumbnailImage;
    List<std::string> modelReferenceList;
};

class CamberCustomizationItemProperties : public CustomizationItemProperties {
public:
    CamberCustomizationItemProperties() { customizationType = CustomizationType::Camber; }

    std::string thumbnailImage;
    float frontCamber = 0, rearCamber = 0;  // degrees by which the tops of the wheels lean inwards
    float frontOffset = 0, rearOffset = 0;  // m; nothing applies them

    const std::string& ThumbnailImage() const override { return thumbnailImage; }
};

// A spoiler or a plate.
class ChangeModelCustomizationItemProperties : public CustomizationItemProperties {
public:
    ChangeModelCustomizationItemProperties() { customizationType = CustomizationType::Spoiler; }

    Ref<CustomizationModel_SO> modelSO;

    const std::string& ThumbnailImage() const override { return modelSO->thumbnailImage; }
};

class ChangeRimModelCustomizationItemProperties : public CustomizationItemProperties {
public:
    ChangeRimModelCustomizationItemProperties() { customizationType = CustomizationType::Rim; }

    Ref<CustomizationModel_SO> rearLeftModelSO, rearRightModelSO, frontLeftModelSO, frontRightModelSO;
    bool keepMaterialFinish = false;  // rim colours change only its colour

    const std::string& ThumbnailImage() const override { return rearLeftModelSO->thumbnailImage; }
    void SetModel(const Ref<CustomizationModel_SO>& model);  // of all four wheels
};

class MaterialBaseCustomizationItemProperties : public CustomizationItemProperties {
public:
    virtual Ref<SimpleMaterialProperties_SO> MaterialPropertiesSo() const = 0;  // the finish; may be none
    const std::string& ThumbnailImage() const override;
};

// A preset colour.
class ColorCustomizationItemProperties : public MaterialBaseCustomizationItemProperties {
public:
    ColorCustomizationItemProperties() { customizationType = CustomizationType::SmokeColor; }

    ColorAndMaterial colorAndMaterial;
    Color midColor, endColor;  // of body paint, as its panels turn away from the eye

    Ref<SimpleMaterialProperties_SO> MaterialPropertiesSo() const override { return colorAndMaterial.materialProperties; }
    Color GetColor() const { return colorAndMaterial.colorSO ? colorAndMaterial.colorSO->color : Color(); }
    void SetColor(Color color);  // with darker shades of it for the middle and the end
};

// The text of the plates.
class ChangeTextCustomizationItemProperties : public CustomizationItemProperties {
public:
    ChangeTextCustomizationItemProperties() { customizationType = CustomizationType::LicensePlateText; }
    static Ref<ChangeTextCustomizationItemProperties> CreateInstance(std::string id, std::string word);
    static Ref<CustomizationItem> CreateEmptySlotOnCar(const CarDatabase_SO& car, std::string word);  // unlocked

    std::string plateText;
    std::string thumbnailImage;

    const std::string& ThumbnailImage() const override { return thumbnailImage; }
};

// A livery.
class DecalSlotCustomizationItemProperties : public CustomizationItemProperties {
public:
    static constexpr int kMostDecals = 100;

    DecalSlotCustomizationItemProperties() { customizationType = CustomizationType::Decal; }
    static Ref<DecalSlotCustomizationItemProperties> CreateInstance(std::string id);
    static Ref<CustomizationItem> CreateEmptySlotOnCar(const CarDatabase_SO& car);  // unlocked

    std::string thumbnailImage, carThumbnailImage;
    bool isReadOnly = false;
    List<Ref<DecalData>> decalList;  // from the lowest layer up
    bool hasLostDecals = false;      // its save named some that the game no longer has; until the player has been told

    const std::string& ThumbnailImage() const override { return thumbnailImage; }
    Ref<DecalSlotCustomizationItemProperties> GetClone() const;  // for the editor to work on
};

// Presets that screens can offer on their own.
class Camber_SO : public DataAsset {
public:
    int id = 0;
    std::string thumbnailImage;
    float frontCamber = 0, frontOffset = 0, rearCamber = 0, rearOffset = 0;
};
class PlateText_SO : public DataAsset {
public:
    std::string text, thumbnailImage;
};
