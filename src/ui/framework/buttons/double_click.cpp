#include "ui/framework/buttons/double_click.h"

#include "engine/objects/scene.h"
#include "engine/time/clock.h"

namespace {

[[clang::no_destroy]] Ref<Scene> sceneOfFirstHalf;
double momentOfFirstHalf = 0;

}  // namespace

void DoubleClick::NoteFirstHalf() {
    sceneOfFirstHalf = Scenes::Active();
    momentOfFirstHalf = Time::UnscaledNow();
}

bool DoubleClick::IsSecondHalf() {
    const bool isSameScene = sceneOfFirstHalf && sceneOfFirstHalf == Scenes::Active();
    if (isSameScene && Time::UnscaledNow() < momentOfFirstHalf + kSeconds) return true;
    NoteFirstHalf();
    return false;
}
