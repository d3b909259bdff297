#include "presentation/snapshots/customization_snapshot_manager.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_database.h"
#include "cars/looks/apply_manager.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/paint/car_decal_manager.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "engine/text/format.h"
#include "engine/ui/sprite.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/snapshot_helper.h"
#include "presentation/snapshots/photo_booth.h"

DESCRIBE(CustomizationSnapshotManager) {}

namespace {

constexpr float kNextScreenSeconds = 0.3f;  // in which that comes in; drawing the card would hold it up

// The preference that a car has while its card is outdated.
std::string RestyledKey(const CarDatabase_SO& car) { return "restyled_" + car.id; }

bool IsBeingDressed(const Transform& car) {
    const auto looks = car.Get<CarCustomizationManager>();
    const auto livery = car.GetInChildren<CarDecalManager>();
    const auto isBusy = [](const auto& manager) { return manager->IsApplyOnProgress; };
    return (looks && std::ranges::any_of(looks->AllCustomizationApplyManagersList(), isBusy)) ||
           (livery && livery->RenderState() != CarDecalManager::DecalRenderState::NotDirty);
}

// Screens that show the old card get the new one with it.
Ref<Sprite> CardToPaintOn(const Ref<Sprite>& old) {
    const bool fits =
        old && old->texture && old->texture->Width() == CarCardCapture::Width && old->texture->Height() == CarCardCapture::Height;
    return fits ? old : New<Sprite>(New<Texture>(CarCardCapture::Width, CarCardCapture::Height));
}

}  // namespace

void CustomizationSnapshotManager::NoteRestyled(const CarDatabase_SO& car) { Preferences::SetInt64(RestyledKey(car), 1); }

void CustomizationSnapshotManager::OnEnable() {
    subscriptions.Add(CarHub::OnAllCarsInGarageAreInstantiated, Bind<&CustomizationSnapshotManager::TakeOutdatedSnapshot>(this));
}

void CustomizationSnapshotManager::TakeOutdatedSnapshot() {
    const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    if (car && Preferences::Has(RestyledKey(*car))) TakeSnapshotOfActiveCar();
}

void CustomizationSnapshotManager::OnDisableInit() {
    GeneralShapshotManager::OnDisableInit();
    TakeSnapshotOfActiveCar();
}

void CustomizationSnapshotManager::TakeSnapshotOfActiveCar() {
    const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    if (!shot.IsRunning() && object->IsActive() && car && car->RuntimeTransform)
        shot = StartRoutine(TakeSnapshot(car->RuntimeTransform, car));
}

Routine CustomizationSnapshotManager::TakeSnapshot(Ref<Transform> place, Ref<CarDatabase_SO> car) {
    co_await RealSeconds(kNextScreenSeconds);
    while (place && IsBeingDressed(*place)) co_await NextFrame();
    if (!place || !CarSnapshotHelper::HasSnapshotRig(*place)) co_return;
    PhotoBoothLoader booth;
    co_await booth.Instantiate();
    if (!place || !booth.ResolveMaterial()) co_return;
    const Ref<Sprite> card = CardToPaintOn(car->CarThumbnail);
    LogInfo(Format("CARCARD car={0} {1}", car->name, booth.Shoot(*place, *card->texture, CarCardCapture::Supersample).ToText()));
    car->CarThumbnail = card;
    try {
        SnapshotHelper::SaveTextureToFile(*card->texture, car->GetImageSavePath());
        Preferences::Delete(RestyledKey(*car));
    } catch (const FileError& error) {
        LogWarning(std::string("The car's card was not written: ") + error.what());
    }
}
