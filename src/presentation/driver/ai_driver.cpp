#include "presentation/driver/ai_driver.h"

#include "content/catalogue/driver.h"
#include "presentation/driver/driver_character_loader.h"
#include "presentation/driver/driver_seat.h"

namespace {

Routine SitDown(Ref<DriverSeat> seat, Ref<AssetLoad> figure) {
    co_await *figure;
    if (seat && figure->Result<SceneObject>()) Clone(figure->Result<SceneObject>(), seat->transform);
}

}  // namespace

void AIDriver::Seat(SceneObject& car, const Ref<Driver_SO>& driver) {
    const Ref<DriverSeat> seat = car.GetInChildren<DriverSeat>(true);
    if (seat && driver && DriverCharacterLoader::HasAIPrefab(driver->Character()))
        StartRoutine(SitDown(seat, DriverCharacterLoader::Load(driver->Character(), true)));
}
