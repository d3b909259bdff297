#include <SDL.h>

#include "engine/input/device.h"
#include "engine/platform/window.h"
#include "support/engine_test.h"

namespace {

void PassOnSystemEvents() {
    SDL_JoystickUpdate();
    for (SDL_Event event; SDL_PollEvent(&event);) Window::OnSystemEvent(event);
}

TEST_F(EngineTest, TheCheapPadIsKnownByItsNameAndReadByItsNumbers) {
    if (SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0) GTEST_SKIP() << SDL_GetError();
    SDL_VirtualJoystickDesc description{.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION, .naxes = 5, .nbuttons = 12, .nhats = 1};
    description.name = "DragonRise Inc.   Generic   USB  Joystick";
    const int index = SDL_JoystickAttachVirtualEx(&description);
    PassOnSystemEvents();
    const Ref<InputDevice> pad = InputDevices::Current("DragonRiseGamepad");
    ASSERT_TRUE(pad);

    SDL_Joystick* stick = SDL_JoystickFromInstanceID(SDL_JoystickGetDeviceInstanceID(index));
    SDL_JoystickSetVirtualAxis(stick, 1, -32768);
    SDL_JoystickSetVirtualAxis(stick, 3, 32767);
    SDL_JoystickSetVirtualHat(stick, 0, SDL_HAT_LEFT);
    for (const int button : {2, 7}) SDL_JoystickSetVirtualButton(stick, button, SDL_PRESSED);
    PassOnSystemEvents();
    RunFrames();
    EXPECT_EQ(pad->Read<Vector2>("leftStick"), (Vector2{0, 1}));
    EXPECT_EQ(pad->Read<Vector2>("rightStick"), (Vector2{1, 0}));
    for (const char* pressed : {"buttonSouth", "rightTrigger", "dpad/left"}) EXPECT_TRUE(pad->Read<bool>(pressed)) << pressed;
    EXPECT_FALSE(pad->Read<bool>("buttonNorth"));

    SDL_JoystickDetachVirtual(index);
    PassOnSystemEvents();
    SDL_QuitSubSystem(SDL_INIT_GAMECONTROLLER);
}

}  // namespace
