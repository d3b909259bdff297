#include "engine/input/device.h"
#include "engine/render/camera.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "presentation/lights/car_light_controller.h"
#include "presentation/lights/car_light_glow_renderer.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "presentation/reflection/car_realtime_reflection_settings.h"
#include "support/race_test.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

class RaceLightsTest : public RaceTest {
protected:
    static CarLightController& Lights() { return *Player()->Get<CarLightController>(); }
    static DravikProxyControllerBase& Switches() { return *Player()->GetInChildren<DravikProxyControllerBase>(); }
};

TEST_F(RaceLightsTest, ThePlayerBrakesSignalsAndFlashes) {
    Start("SpeedTrap", {.traffic = false});
    RunSeconds(0.5);
    EXPECT_FALSE(Lights().IsBraking());
    InputDevices::Move("<Keyboard>/s", 1);
    RunSeconds(0.5);
    EXPECT_TRUE(Lights().IsBraking());
    InputDevices::Move("<Keyboard>/s", 0);

    using enum TurnSignalButton;
    for (const auto& [button, signal] :
         {std::pair{Left, TurnSignal::Left}, {Hazard, TurnSignal::Hazard}, {Hazard, TurnSignal::Off}}) {
        Switches().TurnSignalPressed(button);
        EXPECT_EQ(Lights().Signal(), signal);
    }

    Switches().HighBeamPressed();
    RunSeconds(0.3);
    Switches().HighBeamPressed();
    EXPECT_TRUE(Lights().IsHighBeamFlashing());
    RunSeconds(0.15);
    EXPECT_FALSE(Lights().IsHighBeamFlashing()) << "the second press began nothing";

    Switches().HighBeamPressed();
    Player()->GetInChildren<RaceCameraDirector>(true)->PushOverride(RaceCameraOverrideMode::LookBack, true);
    EXPECT_FALSE(Lights().IsHighBeamFlashing());
    EXPECT_FALSE(CarLightController::HighBeamFlashAllowed);
    Leave();
    EXPECT_TRUE(CarLightController::HighBeamFlashAllowed);
}

TEST_F(RaceLightsTest, SirensRunInAChaseAndAllGlowsAreOneDraw) {
    Start("EscapeFromPolice");
    RunSeconds(2);
    EXPECT_TRUE(Opponent(0)->Get<CarLightController>()->RoadLight());
    EXPECT_FALSE(Lights().sirenOn);

    const auto picture = New<RenderTarget>(64, 36);
    const auto count = [&] {
        const int64_t draws = DrawCounts::draws, objects = DrawCounts::objects;
        Camera::Main()->Render(*picture);
        return std::pair{DrawCounts::draws - draws, DrawCounts::objects - objects};
    };
    CarRealtimeReflectionSettings::Set(0);
    const auto with = count();
    for (CarLightGlowRenderer* glows : CarLightGlowRenderer::Active()) glows->glowRenderer->forcedOff = true;
    const auto without = count();
    EXPECT_EQ(with.first - without.first, 1);
    EXPECT_GT(with.second - without.second, 4);
}
