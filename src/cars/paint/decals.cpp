/*
 * Describes how decals and their placements are saved, and builds the catalogue that finds them by
 * type and by id. OnLoaded fills both indexes, and the lookups by id as well as the reset to
 * defaults depend on it having run. A decal drawn from a stencil gets its asset addresses there
 * too. Placed decals refer to the catalogue by id only.
 */
#include "cars/paint/decals.h"

#include "cars/paint/stencil.h"
#include "engine/render/texture.h"
#include "engine/ui/sprite.h"
#include "foundation/currency/currency.h"

DESCRIBE_ENUM(DecalType, Pattern, Tribal, Flames, Shapes, Numbers, Others);
DESCRIBE(Decal_SO) {
    FIELD(lockStatus).Saved("ls");
    FIELD(decalType);
    FIELD(fullProjection);
    FIELD(thumbnailImage);
    FIELD(decalTextureAssetRef);
    FIELD(stencil).MayBeEmpty();
    FIELD(price).MayBeEmpty();
}
DESCRIBE(DecalTypeSpirePair) {
    FIELD(decalType);
    FIELD(decalSprite);
    FIELD(isSeasonal);
}
DESCRIBE(All_Decals_SO) {
    Base<SaveableDatabaseRootOnly<Decal_SO>>();
    FIELD(decalCategorySprites);
}
DESCRIBE(DecalCameraData) {
    FIELD(Scale).Saved("s");
    FIELD(Position).Saved("p");
    FIELD(Rotation).Saved("r");
    FIELD(decalRotation).Saved("dr");
    FIELD(fov).Saved("f");
}
DESCRIBE(DecalData) {
    // Goes through the accessors, so that the id is saved and the decal itself is looked up again
    // on loading.
    Property("decalId", &DecalData::DecalId, &DecalData::SetDecalId).Saved("s");
    FIELD(hsvColorData).Saved("cl");
    FIELD(decalCameraData).Saved("ca");
    FIELD(isFlippedOnXAxis).Saved("f");
    FIELD(isXSyncActive).Saved("sy");
}

namespace {

void GiveAddresses(Decal_SO& decal) {
    // Both addresses derive from the id, so a decal with a stencil loses whatever addresses it was
    // given in its data.
    decal.thumbnailImage = "Decal " + decal.id + " Thumbnail";
    decal.decalTextureAssetRef = "Decal " + decal.id;
    Assets::Keep(decal.stencil, decal.thumbnailImage);
    // The stencil itself makes a sprite, so the texture address needs an object of its own that
    // answers the texture.
    Assets::Keep(New<TextureOfStencil>(decal.stencil), decal.decalTextureAssetRef);
}

}  // namespace

const Ref<All_Decals_SO>& All_Decals_SO::Instance() { return OnlyAsset<All_Decals_SO>("All_Decals_SO"); }

void All_Decals_SO::OnLoaded() {
    for (const auto& decal : items) {
        if (decal->name.empty()) decal->name = decal->id;
        if (decal->stencil) GiveAddresses(*decal);
        decalTypeDict[decal->decalType].push_back(decal);
        // If two decals share an id, the later one is found here, while the lists by type hold
        // both.
        decalIdDict[decal->id] = decal;
    }
}

void All_Decals_SO::SetToDefaultValues() {
    SaveableDatabaseRootOnly::SetToDefaultValues();
    for (const auto& [id, decal] : decalIdDict) decal->lockStatus = LockStatus::Locked;
}

Ref<Decal_SO> Decal_SOJsonConverter::GetItem(const std::string& id) {
    const Ref<Decal_SO>* decal = All_Decals_SO::Instance()->decalIdDict.Find(id);
    if (!decal) throw JsonError("there is no decal \"" + id + "\"", 0);
    return *decal;
}

// Saturation 0 with brightness 1 is white. A field of 17 degrees spans 2 * 3 * tan(8.5°), about
// 0.9 m, at the projecting distance of 3 m.
DecalData::DecalData(const Ref<Decal_SO>& decal, Vector3 position, Quaternion rotation)
    : decalSo(decal),
      hsvColorData{0, 0, 1, 1},
      decalCameraData{.Scale = {1, 1}, .Position = position, .Rotation = rotation, .fov = 17} {}

void DecalData::SetDecalId(const std::string& id) {
    // Unlike GetItem, which throws for an unknown id, this leaves the placement without a decal,
    // so one missing decal does not stop the loading of a car.
    const Ref<Decal_SO>* decal = All_Decals_SO::Instance()->decalIdDict.Find(id);
    decalSo = decal ? *decal : nullptr;
}

// The copy shares the decal asset but has no RuntimeTexture, which has to be loaded for it
// separately. A new saved field must be added here as well.
Ref<DecalData> DecalData::GetClone() const {
    Ref<DecalData> copy = New<DecalData>();
    copy->decalSo = decalSo;
    copy->hsvColorData = hsvColorData;
    copy->decalCameraData = decalCameraData;
    copy->isXSyncActive = isXSyncActive;
    copy->isFlippedOnXAxis = isFlippedOnXAxis;
    return copy;
}
