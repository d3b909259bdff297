/*
 * Drives the engine synthesiser with steady or changing values and judges the sound by its
 * strongest tone, loudness, brightness and steepest steps. Values are set once per sixtieth of a
 * second and then that much sound is written, with the synthesiser keeping its state from one
 * frame to the next. The faulty model texts need no sound at all, and the limiter is tested
 * through the engine's whole output instead.
 */
#include "engine/audio/synth/engine_synthesiser.h"

#include "support/engine_test.h"
#include "support/listening.h"

namespace {

// In frames of a sixtieth of a second, as the game tells its values.
Recording Drive(EngineSynthesiser& engine, int frames, const std::function<EngineSynthParameters(int)>& at) {
    constexpr size_t kFrame = AudioOutput::kSampleRate / 60;
    Recording heard = {std::vector<float>(static_cast<size_t>(frames) * kFrame)};
    for (int frame = 0; frame < frames; ++frame) {
        engine.Update(at(frame));
        // Exactly one frame's share, so a second Drive on the same engine carries on without a
        // gap.
        engine.Write(std::span(heard.samples).subspan(static_cast<size_t>(frame) * kFrame, kFrame));
    }
    return heard;
}

Recording Steady(const EngineModel& model, EngineSynthParameters parameters) {
    EngineSynthesiser engine(model);
    // The first third of a second is thrown away, so only the settled sound is measured.
    Drive(engine, 20, [&](int) { return parameters; });
    return Drive(engine, 20, [&](int) { return parameters; });
}

TEST(EngineSynthesiser, ItsToneIsTheRateAtWhichTheCylindersFire) {
    const struct {
        const char* firing;
        float revs, pitch, hertz;
    } cases[] = {{"LLLL", 0.25f, 1, 80},
                 {"LLLL", 1, 1, 220},
                 {"LLLL", 1, 0.5f, 110},
                 {"LLLLLL", 0.5f, 1, 190},
                 {"LRLRLRLRLRLR", 1, 1, 660}};
    for (const auto& [firing, revs, pitch, hertz] : cases) {
        const Recording heard =
            Steady({.firing = firing, .idleRpm = 1000, .topRpm = 6600}, {.Throttle = 1, .Rpm = revs, .Pitch = pitch});
        // A cylinder fires every second turn. At 0.25 of the way from 1000 to 6600 the engine
        // makes 2400 turns a minute, 40 a second, and four cylinders give 80 Hz. The search range
        // leaves out half and double the tone.
        EXPECT_NEAR(heard.StrongestTone(hertz * 0.6f, hertz * 1.4f), hertz, hertz * 0.01f) << firing;
    }
}

TEST(EngineSynthesiser, LoadMakesItLouderAndBrighter) {
    const Recording pulling = Steady({}, {.Throttle = 1, .Rpm = 0.7f}), rolling = Steady({}, {.Throttle = 0, .Rpm = 0.7f});
    EXPECT_GT(pulling.Loudness(), 1.6f * rolling.Loudness());
    EXPECT_GT(pulling.Brightness(), 1.3f * rolling.Brightness());
}

TEST(EngineSynthesiser, AnUnevenOrderOfFiringBurblesBelowTheTone) {
    const auto burble = [](const char* firing) {
        const Recording heard = Steady({.firing = firing, .idleRpm = 3600, .roughness = 0}, {.Throttle = 1});
        // In an even order each side fires at regular intervals, which leaves these multiples of
        // 30 Hz nearly empty. An uneven one repeats only once per cycle and fills them.
        return heard.LevelAt(90) + heard.LevelAt(150);  // of a cycle of 30 Hz
    };
    EXPECT_GT(burble("LRLLRLRR"), 5 * burble("LRLRLRLR"));
}

TEST(EngineSynthesiser, AMotorOnlyWhines) {
    const EngineModel motor = {.firing = "", .idleRpm = 0, .topRpm = 12000, .whine = 1, .whineOrder = 8};
    // With no cylinders and no turns there is nothing to hear.
    EXPECT_LT(Steady(motor, {.Throttle = 1}).Peak(), 0.001f);
    // Half of 12000 turns a minute is 100 a second, and an order of 8 makes that 800 Hz.
    EXPECT_NEAR(Steady(motor, {.Throttle = 1, .Rpm = 0.5f}).StrongestTone(500, 1200), 800, 8);
}

TEST(EngineSynthesiser, AChangeOfGearDipsWithoutAClick) {
    EngineSynthesiser engine({});
    const EngineSynthParameters before = {.Throttle = 1, .Rpm = 1, .Gear = 2}, after = {.Throttle = 1, .Rpm = 0.6f, .Gear = 3};
    const Recording pulling = Drive(engine, 200, [&](int frame) {
        EngineSynthParameters rising = before;
        // The climb starts at the revs the next gear will have, so the yardstick for steps covers
        // the whole range.
        rising.Rpm = Remap(static_cast<float>(frame), 0, 190, after.Rpm, before.Rpm);
        return rising;
    });
    // The order matters, since all recordings come from one engine: the first three frames hold
    // the change, the next three the dip.
    const Recording change = Drive(engine, 3, [&](int) { return after; }), dip = Drive(engine, 3, [&](int) { return after; });
    const Recording rest = Drive(engine, 30, [&](int) { return after; });
    EXPECT_LT(dip.Loudness(), 0.7f * rest.Loudness());
    for (const Recording& part : {change, dip, rest}) EXPECT_LT(part.Steps().Peak(), 1.1f * pulling.Steps().Peak());
}

TEST(EngineModel, AFaultyTextIsRefused) {
    // Each text has one fault; the long firing order uses valid letters but has 17 of them.
    for (const char* text :
         {"", "[1]", R"({"firing": "LXR"})", R"({"leftPipe": 90})", R"({"channels": 0})", R"({"sampleRate": 1})",
          R"({"idleRpm": 9000})", R"({"firing": "LRLRLRLRLRLRLRLRL"})", R"({"horns": 2})"})
        EXPECT_THROW(EngineModel::Parse(text), std::runtime_error) << text;
}

class LimiterTest : public EngineTest {};

TEST_F(LimiterTest, ASuddenBangIsTakenBackAndNotCutOff) {
    std::vector<float> bang(AudioOutput::kSampleRate / 4);
    // Three times the full scale, reached within about 31 samples.
    for (size_t i = 0; i < bang.size(); ++i) bang[i] = 3 * std::sin(static_cast<float>(i) * 0.05f);
    const Ref<AudioSource> source = SceneObject::Make("Bang")->Add<AudioSource>();
    source->PlayOneShot(AudioClip::Make("Bang", bang, 1, AudioOutput::kSampleRate));
    const Recording heard = Recording::Of(0.2);
    // Merely cutting off at 1 would leave some 49 samples in a row at the top of each half wave;
    // four already count as flat.
    const auto flat =
        std::ranges::search_n(heard.samples, 4, 0.9999f, [](float value, float top) { return std::abs(value) >= top; });
    // The limiter may not take back more than it must either.
    EXPECT_GT(heard.Peak(), 0.95f);
    EXPECT_TRUE(flat.empty());
}

}  // namespace
