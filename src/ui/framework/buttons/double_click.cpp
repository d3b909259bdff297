/*
 * Remembers scene, time and frame of the last click that counted, in one record shared by the
 * callers.
 */
#include "ui/framework/buttons/double_click.h"

#include "engine/objects/scene.h"
#include "engine/time/clock.h"

namespace {

[[clang::no_destroy]] Ref<Scene> sceneOfFirstHalf;
double momentOfFirstHalf = 0;
int frameOfFirstHalf = 0;

}  // namespace

void DoubleClick::NoteFirstHalf() {
    sceneOfFirstHalf = Scenes::Active();
    momentOfFirstHalf = Time::UnscaledNow();
    frameOfFirstHalf = Time::Frame();
}

bool DoubleClick::IsSecondHalf() {
    const bool isSameScene = sceneOfFirstHalf && sceneOfFirstHalf == Scenes::Active();
    // Either limit is enough: after a click at 10.0 s in frame 100, one at 10.4 s in frame 102 is
    // still a second half.
    const bool isSoon = Time::UnscaledNow() < momentOfFirstHalf + kSeconds || Time::Frame() <= frameOfFirstHalf + kFrames;
    if (isSameScene && isSoon) return true;
    NoteFirstHalf();
    return false;
}
