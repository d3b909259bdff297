#pragma once

#include "engine/objects/component.h"
#include "foundation/init/hooks.h"

// Runs routines for what is no component. Once the program begins to end, it starts none any more.
class CoroutineHelper : public Component, public ISubManager {
public:
    static bool CanRun();
    static RunningRoutine StartCoroutine(Routine routine);  // nothing runs when it cannot
    static void StartOrRunNow(Routine routine);             // when it cannot: to the end at once, past all waits
    static void StopCoroutine(RunningRoutine routine) { routine.Stop(); }

    void InitAwake() override;  // from now on this one runs them
    void OnEnableInit() override {}
    void OnDisableInit() override {}
};
