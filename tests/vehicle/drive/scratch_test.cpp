#include "test_car.h"
namespace {
struct Scratch : DriveTest {
    void Print(const char* label) {
        auto& c = *car;
        WheelHit h[4]; float f[4]{}, sx[4]{}, sy[4]{};
        for (int i = 0; i < 4; ++i) { auto& w = *c.AllWheelColliders()[i]; w.WheelCollider()->GetGroundHit(h[i]); f[i]=h[i].force, sx[i]=h[i].forwardSlip, sy[i]=h[i].sidewaysSlip; }
        Vector3 p = c.transform->Position(), a = c.transform->Rotation().EulerAngles();
        printf("%s t=%.2f v=%.1f rpm=%.0f gear=%d ratio=%.2f T=%.0f clutch=%.2f y=%.3f x=%.2f z=%.1f yaw=%.1f pitch=%.2f roll=%.2f F=%.0f/%.0f/%.0f/%.0f sx=%.3f/%.3f sy=%.3f/%.3f mot=%.0f\n", label, Time::Now(), c.speed, c.engineRPM, c.currentGear, c.currentGearRatio,
            c.producedEngineTorque, c.clutchInput_V, p.y, p.x, p.z, a.y, a.x, a.z, f[0], f[1], f[2], f[3], sx[0], sx[2], sy[0], sy[2], c.AllWheelColliders()[2]->WheelCollider()->motorTorque);
    }
};
TEST_F(Scratch, Run) {
    Spawn("TrackCoupe");
    for (int i = 0; i < 1; ++i) { RunSeconds(2); Print("rest"); }
    Hold(1);
    for (int i = 0; i < 40; ++i) { RunSeconds(0.25); Print("go"); }
    Until([&] { return car->speed > 245; }); Print("top");
    for (int i = 0; i < 5; ++i) { RunSeconds(4); Print("top"); }
    Hold(0, 1);
    for (int i = 0; i < 25; ++i) { RunSeconds(0.4); Print("stop"); }
}
}
