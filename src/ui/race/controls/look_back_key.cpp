#include "ui/race/controls/look_back_key.h"

#include "foundation/events/hubs.h"
#include "vehicle/driving/input_manager.h"

DESCRIBE(LookBackKey) {}

void LookBackKey::OnEnableInit() {
    ElementBase::OnEnableInit();
    subscriptions.Add(Torvex_InputManager::OnLookBackCamera, Bind<&LookBackKey::SetHeld>(this));
}

void LookBackKey::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    SetHeld(false);
}

void LookBackKey::SetHeld(bool held) {
    if (std::exchange(isHeld, held) != held) RaceHub::LookBackCamera(held);
}
