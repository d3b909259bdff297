#pragma once

#include "engine/routines/routine.h"
#include "foundation/init/mono_init.h"

// The base of what saves drawing while screens cover the world: the first one that opens hides it at the end of that frame, and
// the last one that closes brings it back.
class CoveringViewsController : public SubManager {
public:
    int viewCount = 0;  // that are open

    void InitAwake() override;

protected:
    void OnViewEnabled(bool enabled);
    void ReduceAtEndOfFrame();
    virtual void Disable3DWorld() = 0;
    virtual void Enable3DWorld() = 0;

    RunningRoutine pendingReduction;
    uint32_t uIOnlyLayer = 0;

private:
    Routine Reduce();
};
