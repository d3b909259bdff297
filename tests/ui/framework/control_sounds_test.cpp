// What is heard of the kit's controls.
#include "engine/assets/content.h"
#include "engine/ui/focus.h"
#include "engine/ui/interface.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "foundation/sounds/audio_player_ui.h"

namespace {

struct ControlSoundsTest : InterfaceTest {
    void SetUp() override {
        InterfaceTest::SetUp();
        AudioPlayerUI_SO::Instance()->sfxVolumeFloatVariable->Value = 1;
    }
    template <class Control>
    Ref<Control> FromKit(std::string_view name) {
        const Ref<Control> control = Clone(Assets::Load<SceneObject>(name), root.Get())->template Get<Control>();
        RunFrames();
        Focus::Set(control);
        return control;
    }
    static bool Sounds(UiSound sound, const std::function<void()>& deed) {
        UiSoundEntry& entry = *AudioPlayerUI_SO::Instance()->Find(sound);
        entry.lastFrame = -1;
        deed();
        RunSeconds(0.1);
        return entry.lastFrame != -1;
    }
    static void TapTheMiddle() { Tap({640, 360}); }
};

TEST_F(ControlSoundsTest, ASwitchIsHeardForThePlayerAndNotForCode) {
    const Ref<Toggle> toggle = FromKit<Toggle>("SwitchToggle");
    EXPECT_TRUE(Sounds(UiSound::ToggleOn, TapTheMiddle));
    EXPECT_TRUE(Sounds(UiSound::ToggleOff, Submit));
    EXPECT_FALSE(Sounds(UiSound::ToggleOn, [&] { toggle->SetOn(true); }));
}

TEST_F(ControlSoundsTest, ATabIsSilentWhileItIsDead) {
    const Ref<Toggle> tab = FromKit<Toggle>("TabToggle");
    EXPECT_TRUE(Sounds(UiSound::TabSelect, TapTheMiddle));
    EXPECT_TRUE(Sounds(UiSound::TabSelect, Submit));
    tab->SetInteractable(false);
    EXPECT_FALSE(Sounds(UiSound::TabSelect, TapTheMiddle));
    EXPECT_FALSE(Sounds(UiSound::TabSelect, Submit));
}

TEST_F(ControlSoundsTest, ASliderTicksUnderAFingerAndUnderKeys) {
    const Ref<Slider> slider = FromKit<Slider>("ValueSlider");
    EXPECT_TRUE(Sounds(UiSound::SliderSnap, [] {
        for (float x : {560.f, 600.f, 660.f}) Touch({x, 350});
        Touch({660, 350}, false);
    }));
    EXPECT_TRUE(Sounds(UiSound::SliderSnap, [] { Push({-1, 0}); }));
    EXPECT_FALSE(Sounds(UiSound::SliderSnap, [&] { slider->Set(1); }));
}

}  // namespace
