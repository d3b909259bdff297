/*
 * Builds a large piece of scenery once, lets it be instantiated by its address, and runs frames
 * until it has arrived, keeping the longest. The two measures differ only in the way of spawning
 * they pass, so their figures can be set side by side. Both share the kept asset.
 */
#include "engine/app/loop.h"
#include "engine/objects/life.h"
#include "engine/time/clock.h"
#include "foundation/helpers/addressed_load.h"
#include "foundation/helpers/coroutine_helper.h"
#include "measure.h"

namespace {

// The longest frame while a piece of scenery with 20,000 objects appears.
Figure LongestFrame(AddressedInstantiateHelper::Spawn spawn) {
    // A static initializer runs on the first call only, so the second measure reuses the city: 200
    // streets of 100 boxes.
    static const bool made = [] {
        const Ref<SceneObject> box = Assets::Load<SceneObject>("Box");
        SceneObject* city = Life::Begin("City", nullptr, nullptr);
        for (int street = 0; street < 200; ++street) {
            SceneObject* place = Life::Begin("Street", city->transform, nullptr);
            for (int i = 0; i < 100; ++i) {
                Copies by;
                Life::Copy(*box, place->transform, nullptr, by);
            }
        }
        Assets::Keep(city, "City");
        return true;
    }();
    (void)made;
    if (!Scenes::Active()) Scenes::Create("Measure");
    Clocks::DriveByHand(0);  // slices go by real time
    bool arrived = false;
    auto helper = AddressedInstantiateHelper::Begin(
        "City", nullptr, [&](const Ref<SceneObject>&) { arrived = true; }, spawn, 4);
    double longest = 0;
    while (!arrived) {
        const auto began = std::chrono::steady_clock::now();
        Loop::RunFrame();
        const double ms = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - began).count();
        // Frames of 12, 40 and 9 ms give 40: the hitch counts, not the sum.
        longest = std::max(longest, ms);
    }
    Clocks::DriveByHand(1 / 60.0);
    // Released after the loop, so neither this nor the two frames that follow enter the figure.
    helper->ReleaseInstance();
    Loop::RunFrame();
    Loop::RunFrame();
    return {longest, "ms"};
}
MEASURE("scenery-sliced") { return LongestFrame(AddressedInstantiateHelper::Spawn::Sliced); }
MEASURE("scenery-at-once") { return LongestFrame(AddressedInstantiateHelper::Spawn::AssetSystem); }

}  // namespace
