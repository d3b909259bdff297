// A filter runs on another thread while the game switches its source off and frees what the filter works on.
// To let the thread sanitizer watch:
//     source tools/build.sh; build threads test-engine-audio-threads && build/threads/tests/test-engine-audio-threads
#include "engine/audio/audio_source.h"
#include "engine/audio/detail/device.h"
#include "support/engine_test.h"

namespace {

struct Model {
    std::vector<float> values = std::vector<float>(64, 0.5f);
};

struct Player : AudioFilter {
    std::unique_ptr<Model> model = std::make_unique<Model>();
    std::atomic<int> calls{0};
    void Process(float* samples, int frames, int channels) override {
        for (int i = 0; i < frames * channels; ++i) samples[i] *= model->values[static_cast<size_t>(i) % 64];
        calls.fetch_add(1, std::memory_order_relaxed);
    }
};

TEST_F(EngineTest, ASwitchedOffSourceNoLongerCallsItsFilter) {
    RunFrames(1);
    audio::Device::Get().LeaveMixingToCaller();
    std::atomic<bool> ending{false};
    std::thread mixing([&] {
        std::vector<float> sound(1024 * 2);
        while (!ending) audio::Mixer::Get().Render(sound.data(), 1024);
    });

    Ref<AudioSource> source = SceneObject::Make("Engine")->Add<AudioSource>();
    source->SetClip(AudioClip::Make("Ones", std::vector<float>(4800, 1), 1, 48000));
    source->loop = source->playOnEnable = true;
    auto player = std::make_shared<Player>();
    source->SetFilter(player);
    for (int i = 0; i < 10'000; ++i) {
        source->SetEnabled(false);
        player->model.reset();
        player->model = std::make_unique<Model>();
        source->SetEnabled(true);
        RunFrames(1);
        if (i % 100 == 0)
            for (int before = player->calls; player->calls == before;) std::this_thread::yield();
    }
    DestroyNow(source->object);
    ending = true;
    mixing.join();
    EXPECT_GT(player->calls, 100);
}

}  // namespace
