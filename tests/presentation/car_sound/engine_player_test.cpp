/*
 * Plays engine models through a synth on a looping audio source and judges them mostly by
 * recording what comes out: loudness, peak and strongest tone. A model has to be loaded before the
 * engine is started, and an old one released before the next is loaded, because loading twice
 * throws. Refused loads and values out of range are checked through the player's state and
 * parameters. Two plain tests at the end need no sound: which cars move to the front of the list
 * of the nearest, and how traffic cars turn speed into revs and layer weights.
 */
#include "support/engine_test.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "presentation/car_sound/engines/engine_sound_feed.h"
#include "presentation/car_sound/engines/engine_sound_manager.h"
#include "presentation/car_sound/engines/engine_synth_player.h"
#include "support/listening.h"
#include "traffic/car/traffic_engine_sound_profile.h"

namespace {

using State = EngineSynthPlayer::eState;

class EnginePlayerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        source = SceneObject::Make("Engine")->Add<AudioSource>();
        // The player overwrites the block it is handed, so the clip's own content does not matter;
        // it loops to keep the source playing.
        source->SetClip(CarEngineDummyAudioClip::Get());
        source->loop = source->playOnEnable = true;
        player = source->object->Add<EngineSynthPlayer>();
    }
    void Run(std::string_view model) {
        // Loading on an initialised player throws, and some tests call Run several times.
        player->ReleaseModel();
        player->LoadModelFileData(model);
        source->SetEnabled(true);
        source->Play();
        player->SetThrottle(1);
        player->SetRpm(1);
        player->StartEngine();
        // Time for the sound to settle at full throttle and full revs before a test records it.
        RunSeconds(0.3);
    }

    // A member, so it also catches what is logged while a model is loaded inside Run.
    LogCapture log;
    Ref<AudioSource> source;
    Ref<EngineSynthPlayer> player;
};

TEST_F(EnginePlayerTest, ItIsHeardOnlyWhileItRuns) {
    player->LoadModelFileData("{}");
    source->Play();
    // A loaded model alone is silent, though its source plays; only StartEngine makes it heard.
    EXPECT_EQ(player->State(), State::Initialized);
    EXPECT_EQ(Recording::Of(0.1).Peak(), 0);
    player->StartEngine();
    EXPECT_GT(Recording::Of(0.4).Loudness(), 0.03f);
    player->PauseEngine();
    RunFrames(2);
    EXPECT_EQ(Recording::Of(0.1).Peak(), 0);
    // The same call starts a new engine and resumes a paused one.
    player->StartEngine();
    EXPECT_GT(Recording::Of(0.2).Loudness(), 0.03f);
    DestroyNow(player);
    RunFrames(2);
    EXPECT_EQ(Recording::Of(0.1).Peak(), 0);
}

TEST_F(EnginePlayerTest, AFailedLoadChangesNothing) {
    // The message has to name the field that was refused.
    EXPECT_THAT([&] { player->LoadModelFileData(R"({"topRpm": 1})"); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("topRpm")));
    EXPECT_EQ(player->State(), State::UnInitialized);
    // A full run after the refused load shows that it left nothing behind that blocks the next.
    Run("{}");
    EXPECT_THAT([&] { player->LoadModelFileData("{}"); },
                testing::ThrowsMessage<std::runtime_error>("Engine is already initialized."));
    EXPECT_EQ(player->State(), State::Running);
}

TEST_F(EnginePlayerTest, AModelOfAnyFormatHasTheSamePitchOnBothSides) {
    // 6000 revs a minute are 100 turns a second, and the strongest tone lies at two beats a turn,
    // 200 Hz. Samples made at 24000 and played at 48000 without conversion would sound an octave
    // higher.
    for (const char* format : {R"("channels": 2)", R"("sampleRate": 24000)", R"("channels": 2, "sampleRate": 96000)"}) {
        Run(Format(R"({{"topRpm": 6000, {0}}})", format));
        for (const size_t side : {0, 1}) EXPECT_NEAR(Recording::Of(0.3, side).StrongestTone(130, 280), 200, 2) << format;
    }
    EXPECT_TRUE(log.Has("resampled from 24000 to 48000"));
}

TEST_F(EnginePlayerTest, ALongBlockOfManyChannelsIsFilledToItsEnd) {
    Run("{}");
    // 1500 frames of 6 channels, filled with 1 as a mark: a 1 that is left over is a sample that
    // was not written.
    std::vector<float> block(6 * 1500, 1);
    player->Filter().Process(block.data(), 1500, 6);
    EXPECT_EQ(std::ranges::count(block, 1.f), 0);
    // The last and the first channel of the last frame, which must carry the same signal.
    EXPECT_EQ(block.back(), block[block.size() - 6]);
}

TEST_F(EnginePlayerTest, ValuesAreKeptInTheirRanges) {
    // Gears are held between 1 and 6, so 0 and -1 become 1 and 9 becomes 6, while 4 stays.
    for (const auto& [given, kept] : {std::pair(0, 1), {-1, 1}, {4, 4}, {9, 6}}) {
        player->SetGear(given);
        EXPECT_EQ(player->Parameters().Gear, kept);
    }
    player->SetPitch(3);
    player->SetThrottle(1.5f);
    player->SetVelocity(-20);
    const EngineSynthParameters& now = player->Parameters();
    EXPECT_EQ(std::tuple(now.Pitch, now.Throttle, now.Velocity), std::tuple(2, 1, 0));
}

TEST_F(EnginePlayerTest, EachCarHasAnEngineOfItsOwnAndAllAreAboutAsLoud) {
    std::set<std::string> models;
    for (const char* car : {"Wick", "Plodder", "Zibi", "Fennet", "Brina", "Tessen", "Haulden", "Nimbar", "Grudge", "Faldra",
                            "Yoake", "Skarn", "Orrery", "Stellara", "Umbrel", "PatrolD", "Ambulance"}) {
        const std::string& model = Assets::Load<CarDatabase_SO>(car)->carModelSO->carSoundSo->SoundAsset()->text;
        // Compares the whole text of the models, so two cars with the same model fail here.
        EXPECT_TRUE(models.insert(model).second) << car;
        Run(model);
        const Recording heard = Recording::Of(0.3);
        EXPECT_NEAR(heard.Loudness(), 0.27f, 0.04f) << car;
        EXPECT_LT(heard.Peak(), 0.9f) << car;
    }
}

TEST(EngineSoundManager, OfEquallyNearCarsThoseInFrontOfTheListKeepTheirPlaces) {
    // The car at 4 changes places with the first, which gives 3, 1, 2, 0, 4. Cars 1 and 2 stay
    // where they are, because an equal distance does not displace anyone; a full sort that keeps
    // ties in order would give 3, 0, 1.
    std::vector<DistanceWithIndex> cars = {{9, 0}, {9, 1}, {9, 2}, {4, 3}, {9, 4}};
    EngineSoundManager::MoveNearestToFront(cars);
    EXPECT_EQ(std::tuple(cars[0].index, cars[1].index, cars[2].index), std::tuple(3, 1, 2));
}

TEST(TrafficEngineSoundProfile, RevsClimbThroughEachGearAndLayersShareThem) {
    TrafficEngineSoundProfile_SO profile;
    // Gears end at 20 and 40 km/h. Just past 20 the revs have dropped to 0.45 and climb again:
    // 0.45 + 0.55 × 1/20 = 0.4775 at 21.
    for (const auto& [kmh, revs] : {std::pair(0.f, 0.1f), {20, 1}, {21, 0.4775f}, {40, 1}, {120, 1}})
        EXPECT_NEAR(profile.ComputeTargetRpm01(kmh), revs, 1e-4) << kmh;
    profile.layers = {{{}, 0.2f, 1, 2}, {{}, 0.4f, 1, 2}, {{}, 0.8f, 1, 2}};
    // Halfway between the layers at 0.4 and 0.8 both weigh 0.707, whose squares add up to 1. Below
    // the first layer and above the last, the nearest one plays alone.
    const std::pair<float, std::array<float, 3>> cases[] = {
        {0, {1, 0, 0}}, {0.4f, {0, 1, 0}}, {0.6f, {0, 0.707f, 0.707f}}, {1, {0, 0, 1}}};
    for (const auto& [revs, weights] : cases)
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(profile.LayerWeight(i, 3, revs), weights[static_cast<size_t>(i)], 1e-3) << revs;
    // Half the revs lie halfway between the layer's pitches of 1 and 2.
    EXPECT_FLOAT_EQ(profile.LayerPitch(1, 3, 0.5f), 1.5f);
}

}  // namespace
