/*
 * Puts a driver figure into a rival's car. Seat checks that the car has a seat and a wheel, picks
 * a character and starts a routine that waits for the prefab; Place then hands the figure to the
 * seat, shifted towards the wheel. A car or character that lacks what is needed is left without a
 * figure.
 */
#include "presentation/driver/ai_driver.h"

#include "career/catalogue/driver.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/driver_characters.h"
#include "foundation/helpers/stable_hash.h"
#include "presentation/car_references.h"
#include "presentation/driver/driver_character_loader.h"
#include "presentation/driver/driver_seat.h"
#include "presentation/driver/player_driver.h"

namespace {

// The arguments are taken by value because the routine can outlive the call that started it.
Routine SitDown(Ref<DriverCharacter_SO> character, Ref<DriverSeat> seat, Vector3 gripCenter, int layer) {
    const Ref<AssetLoad> load = DriverCharacterLoader::LoadAI(character);
    if (!load->IsDone()) co_await *load;
    // During the wait the seat may have gone, or the load may have been released; its result must
    // not be used then.
    if (seat && load->GetStatus() != AssetLoad::Status::Released)
        AIDriver::Place(*character, load->Result<SceneObject>(), *seat, gripCenter, layer);
}

}  // namespace

void AIDriver::Seat(SceneObject& car, const Ref<Driver_SO>& driver) {
    const Ref<CarReferenceHolderOnCarPrefab> holder = car.Get<CarReferenceHolderOnCarPrefab>();
    if (!holder || !holder->driverSeat || holder->driverSeat->noDriver || !holder->steeringWheel) return;
    const Ref<DriverCharacter_SO> character = Resolve(driver);
    if (!DriverCharacterLoader::HasAIPrefab(character)) return;
    StartRoutine(SitDown(character, holder->driverSeat, GripCenter(*holder->driverSeat, *holder->steeringWheel), car.layer));
}

Ref<DriverCharacter_SO> AIDriver::Resolve(const Ref<Driver_SO>& driver) {
    // Returned even if it has no AI prefab, in which case Seat leaves the car empty and takes no
    // substitute.
    if (driver && driver->Character()) return driver->Character();
    const Ref<DriverCharacterCatalog_SO> catalog = Catalog();
    const size_t count = catalog ? catalog->characters.size() : 0, hash = StableHash(driver ? driver->DriverName() : "");
    // The name's hash sets the start, and the search wraps round: a hash of 7 among 5 characters
    // tries 2, 3, 4, 0, 1. Changing the catalogue's order or size can therefore give a driver
    // another face. With a count of 0 the modulo is never reached.
    for (size_t probe = 0; probe < count; ++probe)
        if (const auto& character = catalog->characters[(hash + probe) % count]; DriverCharacterLoader::HasAIPrefab(character))
            return character;
    return {};
}

Ref<DriverCharacterCatalog_SO> AIDriver::Catalog() {
    const Ref<SceneObject>& parts = AllCarsDatabase_SO::Instance()->playerAdditiveCarComponents;
    const Ref<PlayerDriver> driver = parts ? parts->GetInChildren<PlayerDriver>(true) : nullptr;
    return driver ? driver->catalog : nullptr;
}

Vector3 AIDriver::GripCenter(const DriverSeat& seat, const Transform& wheel) {
    // The grips are given in the wheel's space, so their midpoint goes through the wheel's pose in
    // the seat.
    return PoseIn(*seat.transform, wheel) * ((seat.leftHandGrip.position + seat.rightHandGrip.position) / 2);
}

void AIDriver::Place(const DriverCharacter_SO& character, const Ref<SceneObject>& figure, DriverSeat& seat, Vector3 gripCenter,
                     int layer) {
    if (!figure) return LogWarning("AIDriver: " + character.name + " AI prefab'i yuklenemedi.");
    // Only the reach for the wheel is limited: a gap of 0.1 m moves the figure 0.06 m. The pelvis
    // offset is taken off afterwards, in full.
    seat.Receive(figure, ClampLength(gripCenter - character.aiGripCenter, MaxGripShift) - character.pelvisOffset, layer);
}
