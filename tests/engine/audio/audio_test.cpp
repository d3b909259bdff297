/*
 * Plays made-up clips through the real mixing path, has the device write the result to a WAV file
 * and measures what is in it. The fixture points the device at a file; a test starts sources, runs
 * frames and reads the file back as samples. Most checks then ask how strong a known frequency is,
 * others compare single samples or positions. Sound advances with the frames, 800 samples for each
 * at 48000 a second, so positions can be given to the sample. Starting a new file in mid-test
 * leaves earlier sound out of a measurement.
 */
#include <fstream>

#include "engine/app/program.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_source.h"
#include "engine/audio/detail/device.h"
#include "support/engine_test.h"

namespace {

constexpr int kRate = AudioOutput::kSampleRate;

Ref<AudioClip> Tone(float frequency, float seconds, float level = 0.5f, int rate = kRate) {
    std::vector<float> samples(static_cast<size_t>(seconds * static_cast<float>(rate)));
    // The phase is reckoned in double, because a float would grow coarse over the seconds a tone
    // lasts.
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = level * static_cast<float>(std::sin(2 * 3.14159265358979 * frequency * static_cast<double>(i) / rate));
    return AudioClip::Make("Tone", std::move(samples), 1, rate);
}

class AudioTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Volume and pause belong to the listener as a whole, not to one object, so a test that
        // changed them would otherwise affect the next.
        AudioListener::SetVolume(1);
        AudioListener::SetPaused(false);
        path = Program::DataFolder() + "/sound.wav";
        audio::Device::Get().WriteTo(path);
    }
    static Ref<AudioSource> Source(const Ref<AudioClip>& clip) {
        Ref<AudioSource> source = SceneObject::Make("Source")->Add<AudioSource>();
        source->SetClip(clip);
        return source;
    }
    // One channel of what was written since the beginning or the last call.
    std::vector<float> Heard(int channel = 0) {
        // Reading does not start the recording afresh; only another WriteTo does. Values alternate
        // left and right, hence steps of two.
        audio::Samples all = audio::ReadWav(path);
        std::vector<float> heard;
        for (size_t i = static_cast<size_t>(channel); i < all.values.size(); i += 2) heard.push_back(all.values[i]);
        return heard;
    }
    // How strong a frequency is within a second of sound.
    static float Level(const std::vector<float>& heard, float frequency, size_t from = 4800, size_t count = kRate) {
        // The defaults skip the first tenth of a second and measure a whole one, so at least 1.1
        // seconds must have been recorded. That is why many tests run for 1.2.
        EXPECT_GE(heard.size(), from + count);
        double a = 0, b = 0;
        for (size_t i = 0; i < count; ++i) {
            double angle = 2 * 3.14159265358979 * frequency * static_cast<double>(i) / kRate;
            // Comparing with both cosine and sine makes the result independent of where in its
            // wave the tone begins.
            a += heard[from + i] * std::cos(angle);
            b += heard[from + i] * std::sin(angle);
        }
        // Scaled to give the height of the wave, so a tone made with level 0.5 measures 0.5. Over
        // a full second, other whole frequencies cancel out, which lets tones 10 Hz apart be told
        // apart.
        return static_cast<float>(2 * std::sqrt(a * a + b * b) / static_cast<double>(count));
    }
    static size_t FirstSound(const std::vector<float>& heard) {
        // In complete silence this is the number of samples, which a test below relies on.
        return static_cast<size_t>(std::find_if(heard.begin(), heard.end(), [](float value) { return value != 0; }) -
                                   heard.begin());
    }
    std::string path;
};

TEST_F(AudioTest, AToneThroughALowPassedGroupIsWrittenWithItsPitchLevelAndDamping) {
    Ref<AudioMixerGroup> all = New<AudioMixerGroup>(), muffled = New<AudioMixerGroup>();
    all->volume = -6.0206f;  // half
    muffled->parent = all;
    muffled->lowPassCutoff = 1000;
    for (float frequency : {440.f, 4000.f}) {
        Ref<AudioSource> source = Source(Tone(frequency, 2));
        source->group = muffled;
        source->Play();
    }
    RunSeconds(1.5);
    std::vector<float> heard = Heard();
    EXPECT_EQ(heard.size(), 1.5 * kRate);
    // Half of 0.5 is 0.25. A second-order low pass at 1000 Hz leaves 1 / sqrt(1 + 0.44^4) = 0.982
    // of 440 Hz and about a sixteenth of 4000 Hz.
    EXPECT_NEAR(Level(heard, 440), 0.25f * 0.982f, 0.003f);
    EXPECT_NEAR(Level(heard, 4000), 0.25f * 0.0625f, 0.003f);
    // Nothing beside the tone, so its pitch is right and steady.
    EXPECT_LT(Level(heard, 430), 0.002f);
    EXPECT_LT(Level(heard, 450), 0.002f);
}

TEST_F(AudioTest, PitchAndSampleRateChangeTheTone) {
    Ref<AudioSource> source = Source(Tone(440, 4, 0.5f, 22050));
    source->pitch = 1.5f;
    source->Play();
    RunSeconds(1.2);
    // 440 Hz played at 1.5 times the pitch is 660 Hz; the clip's lower sample rate must not shift
    // it further.
    EXPECT_NEAR(Level(Heard(), 660), 0.5f, 0.01f);
}

TEST_F(AudioTest, PlayingEndsWithTheClipAndAScheduledStartIsExact) {
    Ref<AudioSource> source = Source(AudioClip::Make("Ones", std::vector<float>(4800, 0.5f), 1, kRate));
    double now = AudioOutput::Now();
    // 0.0501 s is 2404.8 samples, so the start falls on sample 2405, in the middle of a frame.
    source->PlayAt(now + 0.0501);
    EXPECT_TRUE(source->IsPlaying());
    RunFrames(6);
    EXPECT_EQ(FirstSound(Heard()), 2405u);
    EXPECT_EQ(source->TimeSamples(), 6 * 800 - 2405);
    RunFrames(4);
    // 2395 samples had been played; 3200 more go past the clip's 4800, so it has ended and the
    // position is back at 0.
    EXPECT_FALSE(source->IsPlaying());
    EXPECT_EQ(source->TimeSamples(), 0);

    audio::Device::Get().WriteTo(path);
    source->PlayAt(AudioOutput::Now() + 0.05);
    RunFrames(1);
    // Stopped after one frame, before the start due in the third, so all six frames stay silent.
    source->Stop();
    RunFrames(5);
    EXPECT_EQ(FirstSound(Heard()), 4800u);
}

TEST_F(AudioTest, ThePositionCanBeSetAndAPauseKeepsIt) {
    Ref<AudioSource> source = Source(Tone(100, 1));
    source->loop = true;
    source->SetTimeSamples(40000);
    source->Play();
    EXPECT_EQ(source->TimeSamples(), 40000);
    RunFrames(11);
    // 40000 + 11 * 800 = 48800, which is 800 past the end of a clip of 48000.
    EXPECT_EQ(source->TimeSamples(), 800);  // round the end
    source->Pause();
    EXPECT_FALSE(source->IsPlaying());
    RunFrames(5);
    int64_t stood = source->TimeSamples();
    EXPECT_NEAR(static_cast<double>(stood), 1000, 250);  // it fades for a moment
    source->Play();
    RunFrames(1);
    // Playing goes on from exactly where the pause left it, one frame further.
    EXPECT_EQ(source->TimeSamples(), stood + 800);
    AudioListener::SetPaused(true);
    // Two frames let the fade finish before the position is expected to stand still.
    RunFrames(2);
    stood = source->TimeSamples();
    RunFrames(2);
    EXPECT_EQ(source->TimeSamples(), stood);
    source->ignoresListenerPause = true;
    RunFrames(1);
    EXPECT_GT(source->TimeSamples(), stood);
}

TEST_F(AudioTest, DistanceSideAndSpeedAreHeard) {
    SceneObject::Make("Ear")->Add<AudioListener>();
    Ref<AudioSource> source = Source(Tone(1000, 9));
    source->spatialBlend = 1;
    source->transform->SetPosition({20, 0, 0});
    source->minDistance = 10;
    source->Play();
    RunSeconds(1.2);
    float left = Level(Heard(0), 1000), right = Level(Heard(1), 1000);
    EXPECT_GT(right, 3 * left);
    // How the sound is shared between the sides is left open; the sum of squares stays the same
    // wherever it comes from.
    EXPECT_NEAR(left * left + right * right, 2 * 0.25f * 0.25f, 0.001f);  // half of it from twice the distance

    audio::Device::Get().WriteTo(path);
    source->maxDistance = 40;
    source->rolloff = AudioRolloff::Custom;
    // The curve runs over the distance as a part of the greatest one: 20 of 40 is 0.5, where it
    // gives 0.6, and 0.6 * 0.5 = 0.3.
    source->rolloffCurve = Curve::Linear({{0, 1}, {1, 0.2f}});
    RunSeconds(1.2);
    left = Level(Heard(0), 1000), right = Level(Heard(1), 1000);
    EXPECT_NEAR(left * left + right * right, 2 * 0.3f * 0.3f, 0.001f);

    audio::Device::Get().WriteTo(path);
    source->rolloff = AudioRolloff::Logarithmic;
    for (int i = 0; i < 80; ++i) {
        source->transform->SetPosition({0, 0, 200 - static_cast<float>(i) * 34.3f / 60});  // a tenth of the speed of sound
        RunFrames(1);
    }
    // Coming nearer at a tenth of the speed of sound raises 1000 Hz to 1000 / 0.9 = 1111 Hz. The
    // first half second is left out, as it holds the jump to 200 metres.
    EXPECT_GT(Level(Heard(), 1111, 24000, 24000), 5 * Level(Heard(), 1000, 24000, 24000));
}

TEST_F(AudioTest, AWideSoundKeepsItsSidesNearTheEarAndBecomesAPointFarAway) {
    SceneObject::Make("Ear")->Add<AudioListener>();
    std::vector<float> onlyLeft(2 * kRate * 3);
    // The index counts values of both sides, so 96 of them are 48 samples of the left: 1000 Hz.
    for (size_t i = 0; i < onlyLeft.size(); i += 2) onlyLeft[i] = 0.5f * std::sin(static_cast<float>(i % 96) / 96 * 2 * kPi);
    const Ref<AudioSource> source = Source(AudioClip::Make("Left", std::move(onlyLeft), 2, kRate));
    source->spatialBlend = 1;
    source->minDistance = 10;
    source->loop = true;
    source->Play();
    for (const auto& [distance, isWide] : {std::pair(5.f, true), {25.f, false}}) {
        source->transform->SetPosition({0, 0, distance});
        // Lets the change of distance settle before the recording starts again.
        RunSeconds(0.2);
        audio::Device::Get().WriteTo(path);
        RunSeconds(1.2);
        const float left = Level(Heard(0), 1000), right = Level(Heard(1), 1000);
        EXPECT_GT(left, 0.05f);
        // Within the minimum distance the right side stays empty. Farther off, the sound is a
        // point straight ahead, equally loud on both sides.
        EXPECT_NEAR(right, isWide ? 0 : left, 0.01f) << distance;
    }
}

TEST_F(AudioTest, TheMostImportantSourcesKeepTheirVoices) {
    Ref<AudioSource> important = Source(Tone(440, 2, 0.1f)), other = Source(Tone(700, 2, 0.1f));
    // A lower number is more important.
    important->priority = 10;
    other->priority = 200;
    for (int i = 0; i < AudioOutput::kVoices; ++i) {
        Ref<AudioSource> one = Source(Tone(1000, 2, 0.001f));
        one->Play();
    }
    important->Play();
    other->Play();
    RunSeconds(1.2);
    EXPECT_NEAR(Level(Heard(), 440), 0.1f, 0.002f);
    EXPECT_LT(Level(Heard(), 700), 0.002f);
    EXPECT_TRUE(other->IsPlaying());
    // A source without a voice is silent, but its position runs on as if it were heard.
    EXPECT_GT(other->TimeSamples(), kRate);
}

TEST_F(AudioTest, ExposedParametersAreSetReadAndCleared) {
    Ref<AudioMixerGroup> group = New<AudioMixerGroup>();
    group->volume = -3;
    Ref<AudioMixer> mixer = New<AudioMixer>();
    mixer->exposed = {{"Cars", group, AudioParameter::Volume}, {"CarReverb", group, AudioParameter::ReverbRoom}};
    EXPECT_EQ(mixer->GetFloat("Cars"), -3);
    EXPECT_TRUE(mixer->SetFloat("Cars", -20));
    // The set value covers the group's own volume without replacing it, so clearing brings back
    // -3.
    EXPECT_EQ(mixer->GetFloat("Cars"), -20);
    EXPECT_TRUE(mixer->ClearFloat("Cars"));
    EXPECT_EQ(mixer->GetFloat("Cars"), -3);
    EXPECT_FALSE(mixer->SetFloat("Boats", 0));
    EXPECT_EQ(mixer->GetFloat("Boats"), std::nullopt);
}

TEST_F(AudioTest, ReverbGoesOnAfterTheSoundAndDiesAway) {
    Ref<AudioMixerGroup> tunnel = New<AudioMixerGroup>();
    tunnel->reverbRoom = 0;
    Ref<AudioSource> source = Source(Tone(440, 0.1f));
    source->group = tunnel;
    source->Play();
    RunSeconds(4);
    std::vector<float> heard = Heard();
    auto loudest = [&](double from) {
        // The loudest value within a tenth of a second from the given time.
        auto at = heard.begin() + static_cast<ptrdiff_t>(from * kRate);
        return *std::max_element(at, at + 4800);
    };
    // The tone ended at 0.1 s, so only reverb can be heard here.
    EXPECT_GT(loudest(0.3), 0.01f);
    EXPECT_LT(loudest(0.3), 0.5f);
    EXPECT_LT(loudest(2.5), loudest(0.3) * 0.01f);
}

TEST_F(AudioTest, OneShotsOverlapAndAFilterWorksOnAllOfThem) {
    struct Half : AudioFilter {
        void Process(float* samples, int frames, int channels) override {
            EXPECT_EQ(frames, AudioOutput::kBlock);
            for (int i = 0; i < frames * channels; ++i) samples[i] *= 0.5f;
        }
    };
    Ref<AudioSource> source = Source(nullptr);
    source->SetFilter(std::make_shared<Half>());
    Ref<AudioClip> shot = AudioClip::Make("Ones", std::vector<float>(4800, 0.25f), 1, kRate);
    source->PlayOneShot(shot);
    source->PlayOneShot(shot, 2);
    RunFrames(2);
    // Both shots together give 0.25 + 2 * 0.25 = 0.75, and the filter halves the sum.
    EXPECT_NEAR(Heard()[1000], 0.375f, 0.001f);
    EXPECT_TRUE(source->IsPlaying());
    source->SetEnabled(false);
    EXPECT_FALSE(source->IsPlaying());
    RunFrames(1);
    // Sample 1600 is the first after switching off. It may differ only a little from the one
    // before, and within one block the sound must have faded to nothing.
    EXPECT_LT(std::abs(Heard()[1600] - Heard()[1599]), 0.01f);
    EXPECT_EQ(Heard()[1600 + AudioOutput::kBlock], 0);
}

TEST_F(AudioTest, NothingClicksWhereASoundIsCut) {
    // Changes nothing, but sends the sound through a filter, whose ending has to be smooth as
    // well.
    struct Same : AudioFilter {
        void Process(float*, int, int) override {}
    };
    Ref<AudioSource> source = Source(Tone(100, 1));
    source->loop = true;
    // One wave of 100 Hz is 480 samples, so a quarter of it is 120 and three quarters are 360.
    // Jumping between them without a fade would be a step of 1.
    source->SetTimeSamples(120);  // at the top of a wave
    source->Play();
    RunFrames(3);
    source->SetTimeSamples(360);  // the foot of one
    RunFrames(3);
    source->Stop();
    RunFrames(3);
    source->group = New<AudioMixerGroup>();
    source->SetTimeSamples(120);
    source->Play();
    for (const float cutoff : {300.f, 5000.f, AudioMixerGroup::kFilterOpen}) {
        RunFrames(3);
        // Set while the tone sounds, so a sudden change of the filter would show up as a step.
        source->group->Set(AudioParameter::LowPassCutoff, cutoff);
    }
    RunFrames(3);
    source->Stop();
    RunFrames(3);
    source->SetFilter(std::make_shared<Same>());
    source->SetTimeSamples(120);
    source->Play();
    RunFrames(3);
    source->SetEnabled(false);
    RunFrames(3);
    const std::vector<float> heard = Heard();
    float loudest = 0, steepest = 0;
    for (size_t i = 1; i < heard.size(); ++i) {
        loudest = std::max(loudest, std::abs(heard[i]));
        steepest = std::max(steepest, std::abs(heard[i] - heard[i - 1]));
    }
    // Makes sure the tone was really there at full strength, as silence would pass the next check
    // too.
    EXPECT_GT(loudest, 0.49f);
    EXPECT_LT(steepest, 0.015f);  // the tone itself: 0.0065
    EXPECT_EQ(heard.back(), 0);
}

TEST_F(AudioTest, DamagedFilesAreRefused) {
    std::string good;
    {
        // The block ends the writer, and so completes the file, before it is read.
        audio::WavWriter writer(path, 2, kRate);
        float values[64] = {0.5f, -0.5f};
        writer.Add(values, 64);
    }
    std::ifstream file(path, std::ios::binary);
    good.assign(std::istreambuf_iterator<char>(file), {});
    EXPECT_EQ(audio::ReadWav(path).Frames(), 32);
    for (size_t i = 0; i < good.size(); ++i)
        for (int change : {1, 0x80, 0xff}) {
            // Even positions cut the file off there; odd ones keep its length and change that
            // byte. Some changes only alter a sample, so reading may succeed, but a failure must
            // be a runtime_error.
            std::string bad = good.substr(0, i % 2 ? good.size() : i);
            if (i < bad.size()) bad[i] = static_cast<char>(bad[i] ^ change);
            std::ofstream(path, std::ios::binary) << bad;
            try {
                audio::ReadWav(path);
            } catch (const std::runtime_error&) {
            }
        }
    EXPECT_THROW(audio::ReadWav(path + "x"), std::runtime_error);
    // The file is there, but it holds a WAV and not an Ogg.
    EXPECT_THROW(audio::ReadOgg(path), std::runtime_error);
}

TEST_F(AudioTest, ALongPieceSoundsWholeThoughOnlyAPartOfItIsInMemory) {
    const audio::Samples whole = audio::ReadOgg(Program::ContentFolder() + "/sound/music/MusicPursuit.ogg");
    const Ref<AudioClip> music = Assets::Load<AudioClip>("MusicPursuit");
    ASSERT_EQ(music->Frames(), whole.Frames());
    const Ref<AudioSource> source = Source(music);
    source->loop = true;
    source->Play();
    for (const int64_t from : {int64_t{0}, whole.Frames() / 2, whole.Frames() - kRate}) {  // the last one goes round the end
        SCOPED_TRACE(from);
        if (from > 0) source->SetTimeSamples(from);
        RunFrames(5);
        audio::Device::Get().WriteTo(path);
        // The position at which the new recording begins. From here output and file are compared
        // sample by sample, so the piece has to be in stereo at the output's rate.
        const int64_t next = source->TimeSamples();
        RunSeconds(3);
        const std::vector<float> heard = Heard(1);
        int differences = 0;
        for (size_t i = 0; i < heard.size(); ++i) {
            // The remainder carries the comparison round the end, as the loop does with the sound.
            const auto frame = static_cast<size_t>((next + static_cast<int64_t>(i)) % whole.Frames());
            differences += std::abs(heard[i] - whole.values[frame * 2 + 1]) > 1e-4f;
        }
        EXPECT_EQ(differences, 0);
        EXPECT_LT(music->BytesInMemory(), 10 << 20);
    }
}

}  // namespace
