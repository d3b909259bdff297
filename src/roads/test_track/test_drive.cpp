/*
 * Hands the car to the follow camera at the start, then keeps the speed, gear and engine speed on
 * the screen up to date. If the car or one of the displays is not set, none of them is updated.
 */
#include "roads/test_track/test_drive.h"

#include "engine/camera/follow_camera.h"
#include "engine/text/format.h"
#include "engine/ui/label.h"
#include "engine/ui/panel.h"
#include "vehicle/core/car_controller.h"

DESCRIBE(TestDrive) {
    FIELD(car);
    FIELD(speed);
    FIELD(gear);
    FIELD(engineSpeed);
    FIELD(revs);
}

void TestDrive::Start() {
    if (const Ref<FollowCamera> camera = Get<FollowCamera>(); camera && car) {
        camera->target = car->transform;
        camera->Snap();
    }
}

void TestDrive::LateUpdate() {
    if (!car || !speed || !gear || !engineSpeed || !revs) return;
    speed->SetText(ToText(RoundToInt(car->absoluteSpeed())));
    // Gears count from 0 here, so 0 is shown as 1.
    gear->SetText(car->reversingNow ? "R" : car->NGearNow && !car->shiftingNow ? "N" : ToText(car->currentGear + 1));
    // In steps of ten: 3456 is shown as 3460.
    engineSpeed->SetText(ToText(RoundToInt(car->engineRPM / 10) * 10));
    revs->Place().SetAnchorMax({car->maxEngineRPM > 0 ? Clamp01(car->engineRPM / car->maxEngineRPM) : 0, 1});
}
