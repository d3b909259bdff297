/*
 * Starts routines on one shared component, the one whose InitAwake ran last, and stops doing so
 * once the program quits.
 */
#include "foundation/helpers/coroutine_helper.h"

#include "engine/app/loop.h"

DESCRIBE(CoroutineHelper) {}

namespace {
[[clang::no_destroy]] Ref<CoroutineHelper> instance;
bool quitting = false;
void RememberQuitting() { quitting = true; }
}  // namespace

bool CoroutineHelper::CanRun() { return !quitting && instance && instance->IsActiveAndEnabled(); }

RunningRoutine CoroutineHelper::StartCoroutine(Routine routine) {
    return CanRun() ? instance->StartRoutine(std::move(routine)) : RunningRoutine();
}

// Without a component to carry it, the routine is stepped through here, so its work is done before
// this returns.
void CoroutineHelper::StartOrRunNow(Routine routine) {
    if (CanRun()) StartCoroutine(std::move(routine));
    else SteppedRoutine(std::move(routine)).RunThrough();
}

void CoroutineHelper::InitAwake() {
    instance = this;
    quitting = false;
    // Taken off first, so that a second InitAwake leaves one subscription and not two.
    Loop::OnQuit -= &RememberQuitting;
    Loop::OnQuit += &RememberQuitting;
}
