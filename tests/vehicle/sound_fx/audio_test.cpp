/*
 * Checks which engine recordings sound at a given engine speed, and how a car's other sounds
 * follow its driving. The first tests call the mixing arithmetic of the engine layers directly,
 * without a car. Those in CarAudioTest spawn a car, steer it through the shared driver, let
 * simulated time pass and then read the volume, pitch and playing state of its audio sources. The
 * last ones build single voices and examine what is heard of them and when they are destroyed.
 */
#include "vehicle/damage_fx/sound_fx/audio.h"

#include "../test_car.h"
#include "engine/audio/audio_listener.h"
#include "support/listening.h"
#include "vehicle/core/events.h"
#include "vehicle/drivetrain/nos.h"
#include "vehicle/drivetrain/other_addons.h"
#include "vehicle/effects/exhaust.h"

namespace {

TEST(EngineLayers, OnlyALadderThatClimbsIsBlendedByPairs) {
    EngineLayers ladder;
    ladder.ApplyDefaultEngineLayers(nullptr);
    // The null entry must be skipped: it neither becomes the highest layer nor breaks the ladder,
    // and a list with nothing but null answers -1.
    ladder.engineSounds.push_back(nullptr);
    EXPECT_EQ(EngineLayers::HighestLayerIndex(ladder.engineSounds), 2);
    EXPECT_EQ(EngineLayers::HighestLayerIndex({nullptr}), -1);
    // The ladder climbs with its first reference at 2000. A reference of 0, or one of 4000, breaks
    // the climb and turns the blending by pairs off. The mode is resolved anew after each change.
    for (const auto& [reference, blends] : {std::pair(2000.f, true), {0, false}, {4000, false}}) {
        ladder.engineSounds[0]->referenceRPM = reference;
        ladder.ResolveBlendMode();
        EXPECT_EQ(ladder.UsesProportionalBlend(), blends) << reference;
    }
}

TEST(EngineLayers, PairsChangeLateAndKeepTheirPower) {
    // PickPair keeps its last answer in held, so the order of the cases matters. Around the border
    // at 2000 the pair changes late: 2030 still gives 0 and 2050 gives 1, then 1970 still gives 1
    // and 1950 gives 0. This stops an engine that hovers at the border from flickering between
    // pairs. Speeds beyond either end of the ladder get the outermost pair.
    int held = 0;
    for (const auto& [rpm, pair] : {std::pair(2030.f, 0), {2050, 1}, {1970, 1}, {1950, 0}, {9000, 2}, {100, 0}})
        EXPECT_EQ(EngineLayers::PickPair(rpm, {1008, 2000, 4000, 8731}, held), pair) << rpm;
    // 2000 is the middle between 1000 and 4000 when counted in octaves, one up from the lower and
    // one down from the upper. Both weights are then 0.7071, whose squares add up to 1, so the
    // loudness does not dip halfway.
    const EngineLayers::Weights halfWay = EngineLayers::PairWeights(2000, 1000, 4000);
    EXPECT_NEAR(halfWay.first, 0.7071f, 1e-4);
    EXPECT_NEAR(halfWay.second, 0.7071f, 1e-4);
    // 0.8 is the square root of 1 - 0.36, so these two weights keep their power as well.
    EXPECT_NEAR(EngineLayers::LoadWeights(0.36f).second, 0.8f, 1e-6);
}

TEST(EngineLayers, ALayerIsLoudestInTheMiddleOfItsWindow) {
    const Ref<EngineSound> layer = New<EngineSound>();
    layer->minRPM = 1000;
    layer->maxRPM = 3000;
    // The gain is a parabola over the window: 1500 lies half of the half-width from the middle at
    // 2000, which gives 1 - 0.5 * 0.5 = 0.75. The highest layer has nothing above it to take over,
    // so it stays at 1 past its middle, even beyond the window.
    const std::tuple<float, bool, float> cases[] = {{900, true, 0},   {1500, false, 0.75f}, {2000, false, 1},
                                                    {3000, false, 0}, {2500, true, 1},      {4000, true, 1}};
    for (const auto& [rpm, isHighest, gain] : cases) EXPECT_FLOAT_EQ(layer->EvaluateLayerGain(rpm, isHighest), gain) << rpm;
    // A window without width would mean a division by zero; at its one speed the gain has to be 1.
    layer->maxRPM = 1000;
    EXPECT_EQ(layer->EvaluateLayerGain(1000, false), 1);
}

class CarAudioTest : public DriveTest {
protected:
    void SetUp() override {
        DriveTest::SetUp();
        audio = Spawn("TrackCoupe").Audio();
    }
    // The impulse is multiplied by the mass, so the argument is the change of speed in m/s and the
    // tests do not depend on the car's weight.
    void Crash(float impulsePerKg) { audio->OnCollision({.impulse = {0, 0, impulsePerKg * car->Rigid()->Mass()}}); }

    Ref<Torvex_Audio> audio;
};

TEST_F(CarAudioTest, TwoLayersAtMostPlayAtTheEnginesSpeedAndGearsAreHeard) {
    Hold(1);
    for (int i = 0; i < 20; ++i) {
        RunSeconds(0.5);
        int heard = 0;
        for (const Ref<EngineSound>& layer : audio->engine.engineSounds) {
            // Quieter layers count as unheard, or the tail of a crossfade would be taken for a
            // third voice.
            if (layer->audioSourceOn->volume < 0.2f) continue;
            // Pitch times reference is the engine speed that the ear gets: a recording made at
            // 2000 has to play at 1.5 when the engine turns at 3000.
            EXPECT_NEAR(layer->audioSourceOn->pitch * layer->referenceRPM, car->engineRPM, 0.06f * car->engineRPM);
            ++heard;
        }
        EXPECT_LE(heard, 2);
    }
    EXPECT_FALSE(audio->engine.engineSounds[3]->audioSourceOn->IsPlaying()) << "idle";
    EXPECT_GE(car->currentGear, 2);
    // Gears count from 0, so the gear number is also the number of upshifts, and each was heard
    // once.
    EXPECT_EQ(audio->PooledOneShotCount, car->currentGear);
    EXPECT_NEAR(audio->sounds.windSound.audioSource->volume, 0.1f * car->speed / 200, 0.005f);
    EXPECT_EQ(audio->sounds.reverseSound.audioSource->volume, 0);

    EXPECT_EQ(audio->EngineOverrun01(), 0);
    // Off the throttle but still rolling in gear, the wheels turn the engine, which is what the
    // overrun measures.
    Hold(0, 0.5f);
    RunSeconds(0.5);
    EXPECT_GT(audio->EngineOverrun01(), 0.1f);
    EXPECT_GT(audio->sounds.brakeSound.audioSource->volume, 0.04f);
}

TEST_F(CarAudioTest, TheOlderMixPlaysEveryLayerUntilTheEngineIsSilencedForGood) {
    audio->engine.engineBlendMode = EngineBlendMode::Legacy;
    // The car is already running with its first mix, so the new mode has to be put in force.
    audio->ReloadBlendMode();
    RunSeconds(1);
    const Ref<EngineSound> low = audio->engine.engineSounds[0], idle = audio->engine.engineSounds[3];
    EXPECT_TRUE(low->audioSourceOn->IsPlaying());
    // Volumes are not negative, so a sum of zero shows that both are silent.
    EXPECT_EQ(low->audioSourceOff->volume + idle->audioSourceOn->volume, 0);
    EXPECT_NEAR(idle->audioSourceOff->volume, idle->EvaluateLayerGain(car->engineRPM, false), 0.03f);
    EXPECT_NEAR(idle->audioSourceOff->pitch, idle->EvaluateLayerPitch(car->engineRPM), 0.03f);
    // A second handle to the same source: the check below needs the source itself destroyed as
    // well as the layer's own reference empty. The two frames in between let the destruction take
    // effect.
    const Ref<AudioSource> voice = idle->audioSourceOff;
    audio->DisableEngineSounds();
    RunFrames(2);
    EXPECT_FALSE(voice || idle->audioSourceOff);
}

TEST_F(CarAudioTest, TheStarterTurnsAndTheTurboWhistlesAndBlowsOff) {
    const Torvex_Audio::Sounds& sounds = audio->sounds;
    car->Engine()->turboCharged = true;
    car->Engine()->StopEngine();
    RunFrames(2);
    EXPECT_FALSE(sounds.engineStart.audioSource->IsPlaying());
    car->Engine()->StartEngine();
    RunFrames(2);
    EXPECT_TRUE(sounds.engineStart.audioSource->IsPlaying());

    // Nobody shifts a manual gearbox here, so the boost builds up without a gear change that could
    // release it early.
    car->Gearbox()->transmissionType = TransmissionType::Manual;
    RunSeconds(2);
    Hold(1);
    // Until answers infinity when the whistle never comes, which fails here and stops the test
    // before the pitch is compared.
    ASSERT_LT(Until([&] { return sounds.turboSound.audioSource->volume > 0.13f; }), 10);
    EXPECT_NEAR(sounds.turboSound.audioSource->pitch, Lerp(0.9f, 1.35f, BoostShare(*car->Engine())), 0.02f);
    EXPECT_FALSE(sounds.blowSound.audioSource->IsPlaying());
    Hold(0);
    EXPECT_LT(Until([&] { return sounds.blowSound.audioSource->IsPlaying(); }), 1);
}

TEST_F(CarAudioTest, AFlatTyreRumblesUntilItIsInflated) {
    const Torvex_Audio::Sounds& sounds = audio->sounds;
    Hold(0.5f);
    RunSeconds(3);
    // The rumble gets its source only once a tyre is flat. After inflating, the source stays but
    // is stopped, hence the different checks.
    EXPECT_FALSE(sounds.wheelFlatSound.audioSource);
    car->AllWheelColliders()[0]->Deflate();
    RunSeconds(0.3);
    EXPECT_TRUE(sounds.wheelDeflateSound.audioSource);
    EXPECT_TRUE(sounds.wheelFlatSound.audioSource->IsPlaying());
    EXPECT_GT(sounds.wheelFlatSound.audioSource->volume, 0.1f);
    car->AllWheelColliders()[0]->Inflate();
    RunFrames(2);
    EXPECT_TRUE(sounds.wheelInflateSound.audioSource);
    EXPECT_FALSE(sounds.wheelFlatSound.audioSource->IsPlaying());
}

TEST_F(CarAudioTest, NitroHissesAndItsFlamesPopUnlessAPipeHasItsOwnSound) {
    // The parent is made inactive so that the pipe has its setting before it wakes.
    const Ref<SceneObject> pipes = SceneObject::Make("Pipes", car->OtherAddonsManager()->transform, false);
    pipes->Add<Torvex_Exhausts>();
    const auto pipe = Clone(Assets::Load<SceneObject>("Tailpipe"), pipes->transform)->Get<Torvex_Exhaust>();
    pipe->playBackfireSound = false;
    pipes->SetActive(true);
    Hold(1);
    RunSeconds(1);
    const Ref<AudioSource> hiss = audio->sounds.nosSound.audioSource, flames = audio->sounds.exhaustFlameSound.audioSource;
    EXPECT_EQ(hiss->volume, 0);
    EXPECT_FALSE(flames->IsPlaying());
    // Hold gave the car this same driver object, so the change arrives without another call.
    driver->nosInput = 1;
    RunSeconds(0.6);
    EXPECT_GT(hiss->volume, 0.9f);
    EXPECT_TRUE(flames->IsPlaying());
    pipe->playBackfireSound = true;
    RunFrames(2);
    EXPECT_FALSE(flames->IsPlaying());
}

TEST_F(CarAudioTest, ReverseIsOneClunkAndAWhine) {
    // Braking at a standstill goes on into reverse, which is the one gear change counted below.
    Hold(0, 1);
    RunSeconds(4);
    EXPECT_LT(car->speed, -10);
    EXPECT_EQ(audio->PooledOneShotCount, 1);
    EXPECT_GT(audio->sounds.reverseSound.audioSource->volume, 0.15f);
}

TEST_F(CarAudioTest, TheLimiterNeverTakesMoreThanTwoVoices) {
    // The clip lasts longer than the eight seconds driven, so no voice comes free and the count
    // shows the cap itself.
    audio->sounds.limiterSound.audioClips = {SilentClip("cut", 10)};
    car->Gearbox()->transmissionType = TransmissionType::Manual;
    Hold(1);
    RunSeconds(8);
    EXPECT_EQ(audio->LimiterOneShotCount, 2);
}

TEST_F(CarAudioTest, CrashesSoundByTheirImpulseAndFiveAtMost) {
    audio->sounds.crashSound.audioClips = {SilentClip("Crash")};
    Crash(0.02f);
    EXPECT_TRUE(Playing(*audio->object, "Crash").empty());
    // No frame passes between these six, so they all compete for voices at once.
    for (int i = 0; i < 6; ++i) Crash(14.3f / 4);
    EXPECT_NEAR(audio->sounds.crashSound.audioSource->volume, 0.5f, 1e-4);
    RunSeconds(0.1);
    EXPECT_EQ(Playing(*audio->object, "Crash").size(), 5);
    RunSeconds(1.2);
    // Finished crash voices must be gone, and the car keeps one child that holds all its sources,
    // with no strays beside it.
    EXPECT_FALSE(audio->transform->Find("All Audio Sources/Crash"));
    EXPECT_EQ(audio->transform->ChildCount(), 1);
}

TEST_F(CarAudioTest, ThePlayersCarComesFirstAndADisabledOneIsSilent) {
    const Ref<AudioSource> wind = audio->sounds.windSound.audioSource;
    Torvex_Events::OnVehicleChangedToVehicle(nullptr);
    // The lower number ranks higher: 128 for the player's own car, 160 for another.
    EXPECT_EQ(wind->priority, 160);
    Torvex_Events::OnVehicleChangedToVehicle(car);
    EXPECT_EQ(wind->priority, 128);
    audio->SetEnabled(false);
    EXPECT_TRUE(Playing(*audio->object).empty());
    audio->SetEnabled(true);
    EXPECT_TRUE(wind->IsPlaying());
}

class VoiceFactoryTest : public EngineTest {};

TEST_F(VoiceFactoryTest, FiltersLeaveTheBandBetweenThem) {
    // One second of three equal tones. Each has an amplitude of 0.2, so their sum stays below 1
    // and does not clip.
    std::vector<float> tones(48000);
    for (size_t i = 0; i < tones.size(); ++i)
        for (const double hertz : {100, 1000, 10000})
            tones[i] += 0.2f * static_cast<float>(std::sin(2 * M_PI * hertz * static_cast<double>(i) / 48000));
    const Ref<AudioSource> voice =
        Torvex_AudioSource::NewAudioSource(*SceneObject::Make("Car"), {.minDistance = 0,
                                                                       .maxDistance = 0,
                                                                       .volume = 1,
                                                                       .audioClip = AudioClip::Make("Tones", tones, 1, 48000),
                                                                       .playNow = true});
    Torvex_AudioSource::NewHighPassFilter(voice, 500, 1);
    Torvex_AudioSource::NewLowPassFilter(voice, 2000);
    const Recording heard = Recording::Of(0.5);
    // The tone between the two cutoffs keeps at least nine tenths of its 0.2, while the outer two
    // together fall under a tenth of it.
    EXPECT_GT(heard.LevelAt(1000), 0.18f);
    EXPECT_LT(heard.LevelAt(100) + heard.LevelAt(10000), 0.02f);
}

TEST_F(VoiceFactoryTest, AVoiceThatNeverBeginsEndsAfterItsClipButNotInAPause) {
    const Ref<SceneObject> car = SceneObject::Make("Car");
    // Neither voice is told to play, so the end of playback cannot trigger the cleanup. The one
    // without a clip has nothing to wait for and goes first.
    const auto idle = Torvex_AudioSource::NewAudioSource(*car, {.audioClip = SilentClip("Bang"), .destroyAfterFinished = true});
    const auto empty = Torvex_AudioSource::NewAudioSource(*car, {.destroyAfterFinished = true});
    RunSeconds(0.9);
    EXPECT_FALSE(empty);
    AudioListener::SetPaused(true);
    RunSeconds(0.3);
    // Silence in a pause must not be taken for the end: the voice lives through it and goes within
    // two frames after.
    EXPECT_TRUE(idle);
    AudioListener::SetPaused(false);
    RunFrames(2);
    EXPECT_FALSE(idle);
}

}  // namespace
