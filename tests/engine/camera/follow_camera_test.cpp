#include "engine/camera/follow_camera.h"

#include "engine/math/numbers.h"
#include "engine/render/camera.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

namespace {

// A car that goes faster and faster through an S, over humps.
struct Driving : Component {
    double begin = Time::Now();
    void Update() {
        auto t = static_cast<float>(Time::Now() - begin);
        auto at = [](float t) { return Vector3{30 * std::sin(t * 0.7f), 0.3f * std::sin(t * 5), 4 * t * t}; };
        transform->SetPose(at(t), Quaternion::LookRotation(at(t + 0.01f) - at(t - 0.01f)));
    }
};

class FollowCameraTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        car = SceneObject::Make("Car");
        camera = SceneObject::Make("Camera")->Add<FollowCamera>();
        camera->object->Add<Camera>();
        camera->target = car->transform;
    }
    void TearDown() override {
        Clocks::DriveByHand(1.0 / 60);
        EngineTest::TearDown();
    }
    // Where the car stands in the camera's eyes, as slopes to the right and up.
    Vector2 Seen() const {
        Vector3 place = camera->transform->ToLocal(car->transform->Position());
        return {place.x / place.z, place.y / place.z};
    }
    Ref<SceneObject> car;
    Ref<FollowCamera> camera;
};

TEST_F(FollowCameraTest, StandsBehindAndFollowsJumps) {
    RunFrames();
    EXPECT_LT(camera->transform->Position().z, -4);
    EXPECT_GT(camera->transform->Position().y, 1);
    EXPECT_NEAR(Seen().x, 0, 1e-3f);
    car->transform->SetPose({500, 20, 0}, Quaternion::Euler(0, 90, 0));
    RunFrames();
    EXPECT_LT(Distance(camera->transform->Position(), car->transform->Position()), 7);
    EXPECT_NEAR(Seen().x, 0, 1e-3f);
}

TEST_F(FollowCameraTest, ShowsTheSameAtEveryFrameRate) {
    std::vector<Vector3> eyes;
    std::vector<Vector2> seen;
    for (const std::vector<double>& frames : {std::vector{1.0 / 60}, {1.0 / 25}, {1.0 / 144}, {0.004, 0.03, 0.01, 0.016}}) {
        car->transform->SetPose({}, {});
        Clocks::DriveByHand(frames[0]);
        RunFrames();
        camera->Snap();
        auto driving = car->Add<Driving>();
        double end = Time::Now() + 4;
        Vector2 last{}, lastStep{};
        float jerk = 0;
        int count = 0;
        while (Time::Now() < end - 1e-6) {
            double next = std::min(frames[static_cast<size_t>(count) % frames.size()], end - Time::Now());
            Clocks::DriveByHand(next);
            RunFrames();
            Vector2 step = (Seen() - last) * static_cast<float>(1 / next);
            if (++count > 30) jerk = std::max(jerk, (step - lastStep).Length());
            last = Seen(), lastStep = step;
        }
        EXPECT_LT(jerk, 0.045f) << "the car jumps about in the picture";
        EXPECT_NEAR(camera->Get<Camera>()->fieldOfView, 67, 0.5f);
        eyes.push_back(camera->transform->Position());
        seen.push_back(Seen());
        driving->SetEnabled(false);
    }
    for (size_t i = 1; i < eyes.size(); ++i) {
        EXPECT_LT(Distance(eyes[i], eyes[0]), 0.01f) << i;
        EXPECT_LT(Distance(seen[i], seen[0]), 0.0003f) << i;
    }
}

}  // namespace
