// The same run twice is equal to the last bit, however busy the machine is.
#include <unistd.h>

#include "engine/math/random.h"
#include "engine/members/describe.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/routines/jobs.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"

// Bumps about where chance, time and the work of other cores push it.
class Drifter : public Component {
public:
    void Start() { StartRoutine(Wander()); }
    void FixedUpdate() { body->AddRelativeForce({0, 0, push}, ForceMode::Acceleration); }
    void Update() { transform->Rotate({0, 30 * Time::Delta(), 0}); }
    Ref<RigidBody> body;

private:
    Routine Wander() {
        while (true) {
            float steps = Random::Range(1000.f, 20000.f);
            push = 10 * co_await InBackground([steps] {
                       float sum = 0;
                       for (float i = 1; i < steps; ++i) sum += std::sin(i) / i;
                       return sum;
                   });
            if (Random::Chance(0.1f)) body->SetVelocity({0, 5, 0});
            co_await Seconds(Random::Range(0.f, 0.2f));
        }
    }
    float push = 0;
};
DESCRIBE(Drifter) { Field("body", &Drifter::body); }

namespace {

struct RepeatableTest : EngineTest {
    uint64_t hash = 14695981039346656037u;
    void Take(const Transform& at) {
        for (float value : {at.Position().x, at.Position().y, at.Position().z, at.Rotation().x, at.Rotation().y, at.Rotation().z,
                            at.Rotation().w})
            hash = (hash ^ std::bit_cast<uint32_t>(value)) * 1099511628211u;
        for (const Transform* child : at.Children()) Take(*child);
    }
};

TEST_F(RepeatableTest, DISABLED_OneRun) {
    SceneObject::Make("Ground")->Add<BoxCollider>()->SetSize({100, 1, 100});
    for (int i = 0; i < 60; ++i) {
        Ref<SceneObject> object = SceneObject::Make("Drifter", nullptr, false);
        object->transform->SetPosition({static_cast<float>(i % 8) * 1.5f, 2 + static_cast<float>(i / 8) * 1.2f, 0});
        object->Add<BoxCollider>();
        Ref<RigidBody> body = object->Add<RigidBody>();
        object->Add<Drifter>()->body = body;
        object->SetActive(true);
    }
    for (int frame = 0; frame < 300; ++frame) {
        RunFrames(1);
        Scenes::ForEachRoot([&](SceneObject& root) { Take(*root.transform); });
    }
    std::cout << "places " << hash << std::endl;
}

std::string PlacesOfOneRun() {
    std::unique_ptr<FILE, int (*)(FILE*)> run(
        popen(("exec /proc/" + std::to_string(getpid()) + "/exe --gtest_also_run_disabled_tests --gtest_filter=*.DISABLED_OneRun")
                  .c_str(),
              "r"),
        pclose);
    char line[256];
    while (fgets(line, sizeof line, run.get()))
        if (std::string_view(line).starts_with("places")) return line;
    return {};
}

TEST(Repeatable, HoweverBusyTheMachineIs) {
    const std::string quiet = PlacesOfOneRun();
    ASSERT_NE(quiet, "");
    std::atomic<bool> over = false;
    std::vector<std::thread> busy;
    for (unsigned i = 0; i < 2 * std::thread::hardware_concurrency(); ++i)
        busy.emplace_back([&] {
            while (!over) {
            }
        });
    EXPECT_EQ(PlacesOfOneRun(), quiet);
    over = true;
    for (std::thread& thread : busy) thread.join();
}

}  // namespace
