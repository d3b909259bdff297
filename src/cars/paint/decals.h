// Images that the player places on a car's body.
#pragma once

#include "cars/paint/hsv_color.h"
#include "foundation/save/saveable.h"
#include "foundation/types/cars.h"

class CashCurrency;
class Sprite;
class Stencil;
class Texture;

enum class DecalType { Pattern = 1, Tribal, Flames, Shapes, Numbers, Others };

class Decal_SO : public SaveableDataAsset {
public:
    DecalType decalType = DecalType::Pattern;
    LockStatus lockStatus = LockStatus::Locked;
    bool fullProjection = false;       // it covers the whole body as it is
    std::string thumbnailImage;        // address of a sprite
    std::string decalTextureAssetRef;  // address of a texture
    Ref<Stencil> stencil;              // the catalogue makes both of it, where there is one
    Ref<CashCurrency> price;           // none: it can only be won

    bool IsBuyable() const { return static_cast<bool>(price); }
    bool IsAccessible() const { return IsBuyable() || lockStatus == LockStatus::Unlocked; }
    bool IsDefault() const override { return lockStatus == LockStatus::Locked; }
    void SetToDefaultValues() override { lockStatus = LockStatus::Locked; }
};

struct DecalTypeSpirePair {
    DecalType decalType = DecalType::Pattern;
    Ref<Sprite> decalSprite;
    bool isSeasonal = false;
};

class All_Decals_SO : public SaveableDatabaseRootOnly<Decal_SO> {
public:
    static const Ref<All_Decals_SO>& Instance();

    List<DecalTypeSpirePair> decalCategorySprites;  // in the order in which they are shown
    // The items once more, sorted on loading.
    OrderedMap<DecalType, List<Ref<Decal_SO>>> decalTypeDict;
    OrderedMap<std::string, Ref<Decal_SO>> decalIdDict;

    void OnLoaded() override;
    void SetToDefaultValues() override;
};

// Where another thing refers to a decal, it is saved as the decal's id. An unknown one is an error.
struct Decal_SOJsonConverter {
    using Item = Decal_SO;
    static std::string GetUniqueID(const Decal_SO& decal) { return decal.id; }
    static Ref<Decal_SO> GetItem(const std::string& id);
};

// The projector that throws a decal onto the body, in the frame of the car.
struct DecalCameraData {
    static constexpr float DecalProjectDistance = 3;  // m

    Vector2 Scale;
    Vector3 Position;
    Quaternion Rotation;
    float decalRotation = 0;  // degrees about the direction in which it looks
    float fov = 0;            // degrees

    void SetFov(float degrees) { fov = Clamp(degrees, 5, 150); }
    Vector3 PivotPoint() const { return Position + Rotation * Vector3::Forward() * DecalProjectDistance; }
};

// A decal in its place.
class DecalData : public Object {
public:
    DecalData() = default;
    DecalData(const Ref<Decal_SO>& decal, Vector3 position, Quaternion rotation);  // white, and about a metre wide

    Ref<Decal_SO> decalSo;
    HSVColorData hsvColorData;
    DecalCameraData decalCameraData;
    bool isXSyncActive = false;  // it is mirrored onto the car's other side
    bool isFlippedOnXAxis = false;
    Ref<Texture> RuntimeTexture;  // while it is loaded

    std::string DecalId() const { return decalSo ? decalSo->id : ""; }
    void SetDecalId(const std::string& id);  // an unknown one leaves no decal
    Ref<DecalData> GetClone() const;
};
