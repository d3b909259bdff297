#pragma once

#include "engine/math/vector.h"
#include "foundation/init/mono_init.h"

class InputAction;
class InputActionAsset;
class ScrollView;

// Scrolls the view under the mouse pointer with the stick of a gamepad.
class UniversalScrollInput : public SubManager, public IUpdateInit {
public:
    static constexpr float scrollSpeed = 500;  // units a second

    Ref<InputAction> scrollAction;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void FindViewUnderPointer();

    Ref<InputActionAsset> actions;
    Ref<ScrollView> currentScroll;
    Vector2 lastPointerPos{-1, -1};
};
