/*
 * Runs the real sound manager and its mixer in the engine and checks what would be heard: mixer
 * levels, the clip being played and the active listener. The first fixture builds the manager by
 * hand and drives it through the same events as the game, with GoTo playing a whole change of
 * scene. Volumes, music indices and the race flag are shared by all tests and are therefore set
 * anew before each one. The second fixture tests the fader alone on a constant signal.
 */
#include "app/audio/audio_thread_fader.h"
#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/reference_manager_global.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_source.h"
#include "engine/time/clock.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/events/race_flow.h"
#include "foundation/holders/global_variables_holder.h"
#include "support/engine_test.h"

namespace {

using namespace Quenbrel::Common;
using Manager = GeneralSoundAndMusicManager;

class SoundManagerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Set before the manager starts, so that its first levels already come from these values.
        Set("MasterVolume", 1), Set("SfxVolume", 0.9f), Set("CarSfxVolume", 0.5f), Set("MusicVolume", 0.9f);
        variables->IsRaceScene = false;
        MusicAndAmbiance_SO::garageMusicIndex = MusicAndAmbiance_SO::raceMusicIndex = 0;
        manager = Clone(Assets::Load<SceneObject>("GeneralSoundAndMusicManager"))->Get<Manager>();
        source = manager->musicAudioSource;
        // The registry has to know the manager before AwakeInit, and the manager's own start
        // methods follow in the engine's order: awake, enable, start.
        Ref<ReferenceManager_Global> registry = SceneObject::Make("Managers")->Add<ReferenceManager_Global>();
        registry->generalSoundAndMusicManager = manager;
        registry->AwakeInit();
        manager->InitAwake();
        manager->OnEnableInit();
        manager->StartInit();
        RunSeconds(0.5);
    }
    void TearDown() override {
        manager->OnDisableInit();
        variables->IsRaceScene = false;
        EngineTest::TearDown();
    }
    static void Set(const char* variable, float value) { Assets::Load<FloatVariable>(variable)->SetValue(value); }
    // An unknown parameter has no value, so a misspelt name throws here instead of passing for
    // some level.
    float Level(const char* parameter) const { return manager->audioMixer->GetFloat(parameter).value(); }
    std::string Playing() const { return source->IsPlaying() ? source->Clip()->name : ""; }
    // What the loading of a scene does, from the first notice to the last.
    void GoTo(const char* scene, Music music) {
        EventManager::WillStartLoadingScene(scene);
        // Time for the music to fade out. It has to be silent before the old scene goes.
        RunSeconds(0.5);
        EXPECT_TRUE(manager->IsMusicSilent());
        // Set before the new controller exists, because the race flag affects the music's level.
        variables->IsRaceScene = music == Music::Racing;
        // Removed at once, not at the end of the frame, so that two scenes' controllers never
        // stand side by side.
        if (controller) DestroyNow(controller->object);
        controller = SceneObject::Make("Scene")->Add<MusicAndAmbianceSoundController>();
        controller->music = music;
        EventManager::SceneReadyToPlay();
        RunSeconds(2);
    }

    Ref<GlobalVariablesHolder_SO> variables = GlobalVariablesHolder_SO::Instance();
    Ref<Manager> manager;
    Ref<AudioSource> source;
    Ref<MusicAndAmbianceSoundController> controller;
};

TEST_F(SoundManagerTest, SlidersBecomeLevels) {
    struct Case {
        float slider, top, level;
    };
    // The level runs from -80 to top by the share 1 + log10(slider) / 2. A slider of 0.1 gives
    // 0.5, halfway between -80 and 4, which is -38; 0.5 gives 0.849 and, with top 0, -12.04. At
    // 0.01 the share is 0, and below that it stays there. Values above 1 count as 1, and NaN ends
    // at top.
    for (auto [slider, top, level] :
         {Case{1, -3, -3}, {0.01f, 4, -80}, {0, 4, -80}, {0.5f, 0, -12.04f}, {0.1f, 4, -38}, {7, -2, -2}, {NAN, 0, 0}})
        EXPECT_NEAR(Manager::SliderToDb(slider, top), level, 0.01f) << slider;
    // With SfxVolume 0.9 the share is 0.977, and 84 * 0.977 - 80 gives 2.08, so the top is 4. In
    // the same way the cars come out at a top of -3 and the music at 0.
    EXPECT_NEAR(Level("UI"), 2.08f, 0.01f);
    EXPECT_NEAR(Level("CarFxMaster"), -14.59f, 0.01f);
    EXPECT_NEAR(Level("Music"), -1.83f, 0.01f);
    GoTo("Racing", Music::Racing);
    // The same slider as before, but in a race the top is -2 instead of 0.
    EXPECT_NEAR(Level("Music"), -3.78f, 0.01f);
    manager->SetMasterVolume(0.5f);
    // The master volume is squared on its way to the listener: 0.5 * 0.5.
    EXPECT_EQ(AudioListener::Volume(), 0.25f);
    // The listener's volume is global and would make later tests quieter.
    AudioListener::SetVolume(1);
}

TEST_F(SoundManagerTest, EachSceneHasItsMusic) {
    GoTo("MainMenu", Music::MainMenu);
    EXPECT_EQ(Playing(), "MusicGarage");
    const int64_t before = source->TimeSamples();
    GoTo("Garage", Music::MainMenu);  // the same piece goes on where it was
    EXPECT_EQ(Playing(), "MusicGarage");
    // A piece started afresh would most likely be behind this position.
    EXPECT_GT(source->TimeSamples(), before);
    GoTo("Racing", Music::Racing);
    EXPECT_EQ(Playing(), "MusicNightDrive");
    GoTo("MainMenu", Music::MainMenu);  // after a race the next piece
    EXPECT_EQ(Playing(), "MusicShowroom");
}

TEST_F(SoundManagerTest, WithoutVolumeNoMusicIsLoaded) {
    Set("MusicVolume", 0);
    GoTo("MainMenu", Music::MainMenu);
    EXPECT_EQ(Playing(), "");
    Set("MusicVolume", 0.4f);
    // The new volume takes effect with this call. The second that follows lets the piece load,
    // whereas the later unmuting is heard without a single frame in between.
    manager->MuteMusic(false);
    RunSeconds(1);
    EXPECT_EQ(Playing(), "MusicGarage");
    manager->MuteMusic(true);
    EXPECT_EQ(Playing(), "");
    manager->MuteMusic(false);
    EXPECT_EQ(Playing(), "MusicGarage");
}

TEST_F(SoundManagerTest, CarsStaySilentAfterTheEndOfARaceUntilTheNextScene) {
    using Quenbrel::InGameSystem::EventManager::FadeCarMasterAudio;
    const float loud = Level("CarFxMaster");
    // The game stands still, so the fade has to run on unscaled time to get anywhere.
    Time::SetScale(0);
    FadeCarMasterAudio(true, 0.4f);
    RunSeconds(0.5);
    EXPECT_EQ(Level("CarFxMaster"), -80);
    // Moving the slider must not make faded cars audible. The fade back then ends at the earlier
    // level, not at the -3 dB of a full slider.
    manager->SetCarSFX(1);
    EXPECT_EQ(Level("CarFxMaster"), -80);
    FadeCarMasterAudio(false, 0.4f);
    RunSeconds(0.5);
    EXPECT_NEAR(Level("CarFxMaster"), loud, 0.01f);
    FadeCarMasterAudio(true, 0);
    Quenbrel::InGameSystem::Events::EventManager::RaceEnd();
    // Ignored, because the race has ended. Only the next scene's notice lifts the silence, and it
    // does so at once.
    FadeCarMasterAudio(false, 0);
    RunSeconds(0.5);
    EXPECT_EQ(Level("CarFxMaster"), -80);
    EventManager::SceneReadyToPlay();
    EXPECT_NEAR(Level("CarFxMaster"), loud, 0.01f);
}

TEST_F(SoundManagerTest, ATunnelIsHeardAndLeft) {
    Quenbrel::InGameSystem::EventManager::SetCarAudioEnvironment(2500, -800, 0.5f);
    // Half of the 0.5 s, so the cutoff has to lie strictly between the open 22000 and the tunnel's
    // 2500.
    RunSeconds(0.25);
    EXPECT_LT(Level("CarLowpassCutoff"), 22000);
    EXPECT_GT(Level("CarLowpassCutoff"), 2500);
    RunSeconds(0.4);
    EXPECT_EQ(Level("CarLowpassCutoff"), 2500);
    EXPECT_EQ(Level("CarReverbRoom"), -800);
    manager->ResetCarAudioEnvironment();
    // Leaving has no fade: both values are back without a frame in between.
    EXPECT_EQ(Level("CarLowpassCutoff"), 22000);
    EXPECT_EQ(Level("CarReverbRoom"), -10000);
}

TEST_F(SoundManagerTest, OneListenerHearsWhileScenesAreExchanged) {
    Ref<AudioListener> old = SceneObject::Make("Old camera")->Add<AudioListener>();
    manager->HoldAudioListener();
    EXPECT_FALSE(old->IsEnabled());
    // Asserted, since the next line would otherwise go through a null listener.
    ASSERT_TRUE(AudioListener::Active());
    EXPECT_EQ(AudioListener::Active()->object->name, "[Loading Audio Listener]");
    Scenes::LoadNow("Empty", SceneMode::Additive);
    EXPECT_EQ(AudioListener::Active()->object->name, "[Loading Audio Listener]");
    Ref<AudioListener> next = SceneObject::Make("New camera")->Add<AudioListener>();
    Scenes::LoadNow("Empty", SceneMode::Additive);
    EXPECT_EQ(AudioListener::Active(), next.Get());
}

class FaderTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        source = SceneObject::Make("Music")->Add<AudioSource>();
        // 480,000 samples at 48,000 a second are 10 s of sound, longer than any test here runs.
        source->SetClip(AudioClip::Make("Ones", std::vector<float>(480'000, 1), 1, 48'000));
        source->Play();
        fader = source->object->Add<AudioThreadFader>();
        RunFrames(1);
    }
    Ref<AudioSource> source;
    Ref<AudioThreadFader> fader;
    int calls = 0;
    Handler<> count = [this] { ++calls; };
};

TEST_F(FaderTest, AtFullVolumeItCostsNothing) {
    EXPECT_FALSE(fader->IsEnabled());
    // The volume is 1 already, so the handler is called at once instead of after 3 s, and the
    // fader stays disabled.
    fader->FadeTo(1, 3, 0, count);
    EXPECT_EQ(calls, 1);
    EXPECT_FALSE(fader->IsEnabled());
}

TEST_F(FaderTest, ItTellsWhenItHasArrived) {
    // The two half seconds add up: at 0.95 s the sound is not yet silent, at 1.05 s it is.
    fader->FadeTo(0, 0.5f, 0.5f, count);
    RunSeconds(0.95);
    EXPECT_FALSE(fader->IsSilent());
    RunSeconds(0.1);
    EXPECT_TRUE(fader->IsSilent());
    EXPECT_EQ(calls, 1);
    fader->FadeTo(0.5f, 0, 0, count);
    // Two more fades bring only one more call, since a fade that is replaced does not report an
    // arrival as well.
    fader->FadeTo(1, 0.1f, 0, count);  // in place of the one before
    RunSeconds(0.3);
    EXPECT_EQ(calls, 2);
    // Back at full volume, the fader switches itself off again.
    EXPECT_FALSE(fader->IsEnabled());
}

}  // namespace
