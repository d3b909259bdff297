#include "ui/framework/buttons/double_click.h"

#include "engine/objects/scene.h"
#include "engine/time/clock.h"

bool DoubleClick::IsSecondHalf() {
    [[clang::no_destroy]] static Ref<Scene> lastScene;
    static double lastMoment = 0;
    if (lastScene && lastScene == Scenes::Active() && Time::UnscaledNow() < lastMoment + kSeconds) return true;
    lastScene = Scenes::Active();
    lastMoment = Time::UnscaledNow();
    return false;
}
