/*
 * Drives one car round the test track for 5400 frames and prints what it does, without expecting
 * anything. In each frame LoopDriver turns the car's place on the road into inputs, the car takes
 * them over, and only then does the frame run. Environment variables choose the car, the sideways
 * acceleration in g and how many frames lie between two printed rows. The last row gives the
 * distance and the worst values.
 */
#include "loop_driver.h"
#include "vehicle/driving/stability.h"
namespace {
struct Scratch : DriveTest {
    void Print(const char* label) {
        auto& c = *car;
        WheelHit h[4]; float f[4]{}, sx[4]{}, sy[4]{};
        for (int i = 0; i < 4; ++i) { auto& w = *c.AllWheelColliders()[i]; w.WheelCollider()->GetGroundHit(h[i]); f[i]=h[i].force, sx[i]=h[i].forwardSlip, sy[i]=h[i].sidewaysSlip; }
        Vector3 p = c.transform->Position(), a = c.transform->Rotation().EulerAngles();
        auto& s = *c.Stability();
        printf("%s t=%.2f v=%.1f rpm=%.0f gear=%d thr=%.2f brk=%.2f st=%.2f ang=%.1f y=%.3f x=%.2f z=%.1f pitch=%.2f roll=%.2f F=%.0f/%.0f/%.0f/%.0f sx=%.3f/%.3f sy=%.3f/%.3f mot=%.0f %s%s%s yaw=%.1f/%.1f beta=%.1f\n", label, Time::Now(), c.speed, c.engineRPM, c.currentGear, c.throttleInput_P, c.brakeInput_P, c.steerInput_P, c.steerAngle,
             p.y, p.x, p.z, DeltaAngle(0, a.x), DeltaAngle(0, a.z), f[0], f[1], f[2], f[3], sx[0], sx[2], sy[0], sy[2], c.AllWheelColliders()[2]->WheelCollider()->motorTorque, s.ABSEngaged?"ABS ":"", s.ESPEngaged?"ESP ":"", s.TCSEngaged?"TCS":"", s.debugYawActualDegS, s.debugYawRefDegS, s.debugSideslipAngleDeg);
    }
};
TEST_F(Scratch, Loop) {
    scene = Scenes::LoadNow("TestTrack");
    RunFrames(3);
    Ref<TestRoad> road = Scenes::FindFirst<TestRoad>();
    printf("length %.1f\n", road->Length());
    const char* name = getenv("CAR") ? getenv("CAR") : "TrackCoupe";
    Spawn(name, {0, 0.05, 30});
    LoopDriver loop(*car, *road);
    if (getenv("G")) loop.sideways = atof(getenv("G")) * 9.81f;
    float worst = 0; float most = 0;
    int every = getenv("EVERY") ? atoi(getenv("EVERY")) : 60;
    for (int i = 0; i < 60 * 90; ++i) {
        loop.Drive(*driver);
        car->Inputs()->OverrideInputs(driver);
        RunFrames(1);
        worst = std::max(worst, std::abs(loop.offLine));
        // Yaw rate times speed is the sideways acceleration: 0.5 rad/s at 72 km/h makes 10 m/s²,
        // or 1.02 g.
        most = std::max(most, std::abs(car->Rigid()->AngularVelocity().y * car->speed / 3.6f / 9.81f));
        if (i % every == 0) { printf("%4.0f off=%.2f ", loop.driven, loop.offLine); Print(""); }
    }
    printf("driven %.0f worst %.2f g=%.2f\n", loop.driven, worst, most);
}
}
