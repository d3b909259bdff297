// What is heard in real races.
#include "app/audio/general_sound_and_music_manager.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "engine/physics/rigid_body.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_constants_holder.h"
#include "presentation/car_sound/engines/engine_synth_player.h"
#include "presentation/car_sound/surroundings/audio_zone.h"
#include "presentation/car_sound/surroundings/car_siren_audio.h"
#include "presentation/car_sound/traffic/traffic_crash_audio_manager.h"
#include "presentation/car_sound/traffic/traffic_engine_audio_manager.h"
#include "presentation/car_sound/traffic/traffic_engine_voice.h"
#include "presentation/race_cameras/rig/camera_director.h"
#include "support/listening.h"
#include "support/race_test.h"
#include "traffic/car/traffic_car.h"
#include "vehicle/core/car_controller.h"
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

class RaceSoundTest : public RaceTest {
protected:
    static GeneralSoundAndMusicManager& Levels() { return *Scenes::FindFirst<GeneralSoundAndMusicManager>(); }
    static float Cutoff() { return *Levels().audioMixer->GetFloat("CarLowpassCutoff"); }
    void StartWithoutMusic(std::string_view race, const RaceOptions& options = {.traffic = false}) {
        Start(race, options);
        Levels().SetMusic(0);
        RunSeconds(1);  // the last tone of the countdown
    }
    static float SoundingRevs(float share) {
        return Assets::Load<CarDatabase_SO>("Wick")->carModelSO->carSoundSo->SoundingRevs(share);
    }
    static Ref<TrafficCar> NearestTraffic() {
        return std::ranges::min(TrafficCar::ActiveTrafficCars(), {}, &TrafficCar::PlayerDistanceSqr);
    }
};

TEST_F(RaceSoundTest, ThePlayersEngineIsHeardAtItsRevsThroughTheGears) {
    StartWithoutMusic("SpeedTrap", {.car = "wick", .traffic = false});
    const auto tone = [] {  // four cylinders fire twice in a turn
        return Lerp(900, 7000, SoundingRevs(InverseLerp(900, 7000, PlayerVariables().rpm->Value))) / 30;
    };
    std::set<int> gears;
    for (int i = 0; i < 8; ++i) {
        RunSeconds(0.9);
        const float before = tone();
        const Recording heard = Recording::Of(0.25);
        const float hertz = tone();
        if (std::abs(before - hertz) > 8) continue;  // it has changed gear
        EXPECT_NEAR(heard.StrongestTone(hertz * 0.7f, hertz * 1.3f), hertz, hertz * 0.04f);
        gears.insert(PlayerVariables().gear->Value);
    }
    EXPECT_GE(gears.size(), 2);
}

TEST_F(RaceSoundTest, OfAFullGridOnlyTheThreeNearestEnginesSound) {
    Start("StandardStreetRace", {.traffic = false});
    const auto engines = Scenes::FindAll<EngineSynthPlayer>();
    const auto sounds = [](const Ref<EngineSynthPlayer>& engine) {
        return engine->Get<AudioSource>()->IsPlaying() && !engine->Get<AudioSource>()->mute;
    };
    ASSERT_GE(engines.size(), 4);
    for (int i = 0; i < 5; ++i) {
        RunSeconds(1);
        EXPECT_EQ(std::ranges::count_if(engines, sounds), 3);
        EXPECT_TRUE(sounds(Player()->GetInChildren<EngineSynthPlayer>()));
    }
}

TEST_F(RaceSoundTest, AnElectricCarFollowsItsSpeedAndKnowsNoGears) {
    CarModel_SO& model = *Assets::Load<CarDatabase_SO>("Wick")->carModelSO;
    model.isCarElectric = true;
    Choose("SpeedTrap", {.car = "wick"});
    Load({.traffic = false});
    model.isCarElectric = false;
    const EngineSynthParameters& motor = Player()->GetInChildren<EngineSynthPlayer>()->Parameters();
    RunSeconds(3);
    EXPECT_EQ(motor.Throttle, 0);
    RunIntro();
    RunSeconds(2);
    EXPECT_GT(motor.Throttle, 0.5f);
    EXPECT_EQ(motor.Gear, 1);
    EXPECT_NEAR(motor.Rpm, SoundingRevs(motor.Velocity / Player()->Get<Torvex_CarController>()->maximumSpeed), 0.01f);
}

TEST_F(RaceSoundTest, ThePoliceAreHeardAndRivalsHaveNoSirens) {
    const auto sirens = [] {
        return std::ranges::count_if(Scenes::FindAll<CarSirenAudio>(), [](const Ref<CarSirenAudio>& siren) {
            return siren->CurrentState() != CarSirenAudio::State::Off;
        });
    };
    Start("StandardStreetRace", {.traffic = false});
    EXPECT_EQ(sirens(), 0);
    Start("ch1_career/5", {.traffic = false});
    EXPECT_GT(sirens(), 0);
    EXPECT_TRUE(RunUntil([] { return !Playing(*Opponent(0)->object, "Siren").empty(); }, 5));
}

TEST_F(RaceSoundTest, CarsAreSilentInAPauseAndAfterTheEnd) {
    StartWithoutMusic("SpeedTrap");
    const float racing = Recording::Of(0.3).Loudness();
    EXPECT_GT(racing, 0.03f);
    CommonHub::PauseGame(true);
    RunSeconds(0.5);
    EXPECT_EQ(Recording::Of(0.3).Peak(), 0);
    CommonHub::PauseGame(false);
    RunSeconds(0.5);
    EXPECT_NEAR(Recording::Of(0.3).Loudness(), racing, racing / 2);

    Levels().SetSFX(0);
    CarryToFinish();
    RunSeconds(3);
    Levels().SetMusic(0);
    RunFrames(2);
    EXPECT_EQ(Recording::Of(0.3).Peak(), 0);
}

TEST_F(RaceSoundTest, EachSliderTurnsItsShareAndNothingElseIsHeard) {
    Start("StandardStreetRace");
    RunSeconds(8);
    const auto with = [](float master, float cars, float music) {
        Levels().SetMasterVolume(master);
        Levels().SetCarSFX(cars);
        Levels().SetMusic(music);
        Levels().SetSFX(0);
        RunFrames(3);
        return Recording::Of(2);
    };
    const float music = with(1, 0, 0.9f).Loudness(), cars = with(1, 0.5f, 0).Loudness();
    EXPECT_GT(music, 0.02f);
    EXPECT_GT(cars, 0.8f * music);
    EXPECT_LT(cars, 3 * music);
    EXPECT_GT(with(1, 1, 0).Loudness(), 2.5f * cars);
    EXPECT_LT(with(1, 0.5f, 0.9f).Peak(), 0.8f);
    EXPECT_EQ(with(1, 0, 0).Peak(), 0);
    EXPECT_EQ(with(0, 1, 1).Peak(), 0);
    Levels().SetMasterVolume(1);
}

TEST_F(RaceSoundTest, TunnelAndCockpitMuffleTheCars) {
    Choose("SpeedTrap", {.traffic = false});
    Load({.traffic = false});
    RunIntro();
    EXPECT_EQ(Cutoff(), 22000);
    const Ref<SceneObject> zone = Clone(Assets::Load<SceneObject>("TunnelZone"), Player()->Position(), Player()->Rotation());
    zone->transform->SetLocalScale({100, 20, 200});
    RunSeconds(0.5);
    EXPECT_EQ(Cutoff(), 5000);
    const Ref<RaceCameraDirector> director = Player()->GetInChildren<RaceCameraDirector>();
    director->SetMode(RaceCameraMode::Cockpit, true);
    RunSeconds(0.4);
    EXPECT_EQ(Cutoff(), 2600);
    EXPECT_EQ(Levels().audioMixer->GetFloat("CarReverbRoom"), -200);
    director->SetMode(RaceCameraMode::ChaseFar, true);
    RunSeconds(0.4);
    EXPECT_EQ(Cutoff(), 5000);
    EXPECT_TRUE(RunUntil([] { return Cutoff() == 22000; }, 4)) << "it has driven out";
}

TEST_F(RaceSoundTest, TheNearestTrafficHasVoices) {
    Start("SpeedTrap");
    const auto manager = Scenes::FindFirst<TrafficEngineAudioManager>();
    ASSERT_TRUE(
        RunUntil([] { return !TrafficCar::ActiveTrafficCars().empty() && NearestTraffic()->PlayerDistanceSqr() < 40 * 40; }));
    const Ref<TrafficCar> car = NearestTraffic();
    const auto voice = std::ranges::find(manager->Voices(), car, [](const auto& one) { return one->Car(); });
    ASSERT_NE(voice, manager->Voices().end());
    EXPECT_FALSE(Playing(*(*voice)->object).empty());
    EXPECT_LT(((*voice)->transform->Position() - car->transform->Position()).Length(), 2);

    manager->maxDistance = 0;
    RunSeconds(0.12);
    EXPECT_TRUE((*voice)->IsReleasing());
    RunSeconds(0.2);
    EXPECT_TRUE(Playing(*manager->object, "Traffic Engine").empty());
}

TEST_F(RaceSoundTest, ATrafficCarKeepsItsVoiceAgainstNearerOnesAsFarAsTheBiasSays) {
    Start("SpeedTrap");
    const auto manager = Scenes::FindFirst<TrafficEngineAudioManager>();
    manager->maxDistance = 2000;
    manager->keepBias = 1e-6f;
    ASSERT_TRUE(RunUntil([] { return TrafficCar::ActiveTrafficCars().size() > 4; }));
    RunSeconds(0.5);
    const auto hasVoice = [&](const Ref<TrafficCar>& car) {
        return std::ranges::any_of(manager->Voices(), [&](const auto& voice) { return voice->Car() == car; });
    };
    const Ref<TrafficCar> next = std::ranges::min(TrafficCar::ActiveTrafficCars(), {}, [&](const Ref<TrafficCar>& car) {
        return hasVoice(car) ? INFINITY : car->PlayerDistanceSqr();
    });
    Place(Player(), next->transform->ToWorld({0, 0.1f, -20}), next->transform->Rotation(), next->CurrentSpeed() * 3.6f);
    RunSeconds(0.4);
    EXPECT_FALSE(hasVoice(next));
    manager->keepBias = 0.7f;
    RunSeconds(0.4);
    EXPECT_TRUE(hasVoice(next));
}

TEST_F(RaceSoundTest, ACarWithoutAnEngineModelDrivesInSilence) {
    CarModel_SO& model = *Assets::Load<CarDatabase_SO>("Wick")->carModelSO;
    const auto sound = std::exchange(model.carSoundSo, nullptr);
    const LogCapture log;
    Start("SpeedTrap", {.car = "wick", .traffic = false});
    model.carSoundSo = sound;
    RunSeconds(1);
    EXPECT_TRUE(log.Has("Null Asset for EngineSound"));
    EXPECT_FALSE(Player()->GetInChildren<EngineSynthPlayer>()->Get<AudioSource>()->IsPlaying());
    EXPECT_GT(PlayerVariables().speed->Value, 100);
}

TEST_F(RaceSoundTest, ARammedCarBangsSkidsAndHonks) {
    Start("SpeedTrap");
    const auto wrecks = Scenes::FindFirst<TrafficCrashAudioManager>();
    wrecks->hornProbability = 1;
    const Ref<TrafficCar> car = NearestTraffic();
    Place(Player(), car->transform->ToWorld({0, 0.1f, -car->HalfLength - 5}), car->transform->Rotation(),
          car->CurrentSpeed() * 3.6f + 40);
    EXPECT_TRUE(RunUntil([] { return !Playing(*Player()->object, "Impact Voice").empty(); }, 2));
    const auto plays = [&](bool loop) {
        return std::ranges::any_of(Playing(*wrecks->object, "Traffic Crash"), [&](const auto& one) { return one->loop == loop; });
    };
    EXPECT_TRUE(RunUntil([&] { return plays(false); }, 6)) << "the horn";
    car->ApplyPlowKnock(car->transform->Right() * 9 + car->Body()->Velocity(), 0);
    EXPECT_TRUE(RunUntil([&] { return plays(true); }, 1)) << "the tyres";
    car->object->SetActive(false);
    RunFrames();
    EXPECT_FALSE(plays(true));
}

}  // namespace
