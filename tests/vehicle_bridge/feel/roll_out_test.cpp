// Behind the finish nobody drives any more, and the last shot shows where the car rolls.
#include "career/catalogue/race.h"
#include "engine/input/device.h"
#include "engine/physics/collision.h"
#include "foundation/events/hubs.h"
#include "race/core/reference_manager_racing_system.h"
#include "roads/course/stretch.h"
#include "support/race_test.h"

namespace {

struct WallWitness : Component {
    int touches = 0;
    void OnCollisionEnter(const Collision& with) { touches += with.collider->object->layer == LayerNamed("Barrier"); }
};

struct RollOutTest : RaceTest {};

TEST_F(RollOutTest, BehindTheFinishTheCarTakesEveryBendByItself) {
    for (auto [name, bend] : {std::pair("ch3_career/1", 1060.f), {"ch4_career/1", 980.f}, {"ch5_career/3", 4580.f}}) {
        SCOPED_TRACE(name);
        const Ref<Stretch> stretch = Start(name, {.car = "tessen", .traffic = false}).As<Race_SO>()->Track().As<Stretch>();
        CommonHub::LaneAssistChanged(false);
        InputDevices::Move("<Keyboard>/d", 1.f);
        const Vector3 there = stretch->OnLane(bend);
        Place(Player(), there, Quaternion::LookRotation(stretch->OnLane(bend + 5) - there), 300);
        const WallWitness& wall = *Player()->object->Add<WallWitness>();
        Registry().EndRaceForPlayer();
        RunSeconds(5);
        InputDevices::Move("<Keyboard>/d", 0.f);
        EXPECT_EQ(wall.touches, 0);
        EXPECT_GT(Distance(Player()->Position(), there), 200);
    }
}

}  // namespace
