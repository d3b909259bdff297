/*
 * Proves that the first setup of a scene component and of a plain element runs once, however often
 * they are switched on and off.
 */
#include "foundation/init/mono_init.h"

#include "support/engine_test.h"

namespace {

struct View : MonoInit_Update_Base {
    int begun = 0;
    float passed = 0;
    void FirstInit() override { ++begun; }
    void UpdateInit(float deltaTime) override { passed += deltaTime; }
};
struct Card : ElementClassBase {
    int begun = 0;
    void FirstInit() override { ++begun; }
};

template <class T>
void ExpectOneFirstInit(T& thing) {
    // Switching off before any setup must not start one.
    thing.OnDisableInit();
    EXPECT_FALSE(thing.isInited || thing.Enabled);
    // The first setup can be run ahead of enabling: it sets isInited but leaves Enabled false, and
    // the later OnEnableInit calls do not repeat it.
    thing.DealWithFirstInit();
    EXPECT_TRUE(thing.isInited && !thing.Enabled);
    thing.OnEnableInit();
    thing.OnEnableInit();
    EXPECT_TRUE(thing.Enabled);
    thing.OnDisableInit();
    EXPECT_FALSE(thing.Enabled);
    thing.OnEnableInit();
    EXPECT_EQ(thing.begun, 1);
}

TEST_F(EngineTest, OwnedThingsSetThemselvesUpOnce) {
    Ref<SceneObject> object = SceneObject::Make("View");
    Ref<View> view = object->Add<View>();
    ExpectOneFirstInit(*view);
    ExpectOneFirstInit(*New<Card>());

    for (const Ref<IUpdateInit>& part : object->GetAll<IUpdateInit>()) part->UpdateInit(0.5f);
    EXPECT_EQ(view->passed, 0.5f);
}

}  // namespace
