/*
 * Keeps one shared answer about bloom; Set stores it before Changed fires, so listeners read the
 * new value, and repeating a value fires nothing.
 */
#include "cars/paint/post_fx_runtime_state.h"

#include "engine/app/loop.h"

static const AtStart forgetsPostEffects(StartMoment::ResetStatics, &PostFXRuntimeState::ResetStatics);

void PostFXRuntimeState::ResetStatics() {
    bloom.reset();
    Changed.Clear();
}

void PostFXRuntimeState::Set(std::optional<bool> next) {
    if (std::exchange(bloom, next) != next) Changed();
}
