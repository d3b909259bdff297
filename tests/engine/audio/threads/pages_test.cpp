// The mixing thread plays a long sound while the main thread fetches and forgets its pages.
#include "engine/audio/audio_source.h"
#include "engine/audio/detail/device.h"
#include "support/engine_test.h"

namespace {

TEST_F(EngineTest, ALongSoundIsHeardWhileItsPagesComeAndGo) {
    RunFrames(1);
    audio::Device::Get().LeaveMixingToCaller();
    std::atomic<bool> ending{false};
    std::atomic<float> loudest{0};
    std::thread mixing([&] {
        std::vector<float> sound(800 * 2);
        while (!ending) {
            audio::Mixer::Get().Render(sound.data(), 800);
            loudest = std::max(loudest.load(), *std::ranges::max_element(sound));
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
    });
    const Ref<AudioSource> source = SceneObject::Make("Music")->Add<AudioSource>();
    source->SetClip(Assets::Load<AudioClip>("MusicPursuit"));
    source->loop = true;
    source->Play();
    for (int i = 0; i < 100; ++i) {
        source->SetTimeSamples(source->Clip()->Frames() * (i * 37 % 100) / 100);
        RunFrames(20);
    }
    DestroyNow(source->object);
    ending = true;
    mixing.join();
    EXPECT_GT(loudest, 0.1f);
}

}  // namespace
