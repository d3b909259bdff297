/*
 * Gives the follow camera its car at the start; lacking either, it does nothing.
 */
#include "track/test_drive.h"

#include "engine/camera/follow_camera.h"

DESCRIBE(TestDrive) { Field("car", &TestDrive::car); }

void TestDrive::Start() {
    if (const Ref<FollowCamera> camera = Get<FollowCamera>(); camera && car) {
        camera->target = car->transform;
        camera->Snap();
    }
}
