#include "engine/camera/parts/input_axis.h"

#include "engine/camera/virtual_camera.h"
#include "engine/input/device.h"
#include "engine/time/clock.h"

DESCRIBE(InputAxis) {
    FIELD(value);
    FIELD(center);
    FIELD(range);
    FIELD(wrap);
}

DESCRIBE(InputAxisController::Input) {
    FIELD(name);
    FIELD(control);
    FIELD(scale);
    FIELD(gain);
    FIELD(perSecond);
}

DESCRIBE(InputAxisController) { FIELD(inputs); }

void InputAxisController::Update() {
    if (!Get<VirtualCameraBase>()->IsLive()) return;
    for (const Input& input : inputs) {
        float moved = 0;
        for (const Control* control : InputDevices::Find(input.control)) moved += control->Read<float>();
        moved *= input.scale * input.gain * (input.perSecond ? Time::UnscaledDelta() : 1);
        if (moved == 0) continue;
        for (const Ref<IInputAxisOwner>& owner : GetAll<IInputAxisOwner>())
            if (InputAxis* axis = owner->FindAxis(input.name)) axis->Set(axis->value + moved);
    }
}
