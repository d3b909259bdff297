/*
 * Checks which UI sounds become audible after a series of play requests. Each test fills a fresh
 * AudioPlayerUI_SO with entries whose clips are named after their sound, plays some, and reads
 * back the sounding sources under one scene object. Sounds with a click role are settled with the
 * next frame, so a test must run frames before it listens for them, while the others can be heard
 * at once.
 */
#include "foundation/sounds/audio_player_ui.h"

#include "engine/math/random.h"
#include "engine/objects/scene.h"
#include "support/engine_test.h"

namespace {

struct UiSoundsTest : EngineTest {
    Ref<AudioPlayerUI_SO> ui = New<AudioPlayerUI_SO>();

    // One second of a constant level at 48000 samples a second, so running 1.1 seconds outlasts a
    // clip that doesn't loop.
    static Ref<AudioClip> Clip(std::string name) {
        return AudioClip::Make(std::move(name), std::vector<float>(48000, 0.1f), 1, 48000);
    }
    // Use the returned reference before the next Add, since growing the list may move its entries.
    UiSoundEntry& Add(UiSound id, int clips = 1) {
        UiSoundEntry entry;
        entry.id = id;
        // The clip's number follows the name of the sound: the first clip of ButtonClick02 is
        // "ButtonClick020".
        for (int i = 0; i < clips; ++i) entry.clips.push_back(Clip(ToText(id) + std::to_string(i)));
        return ui->sounds.emplace_back(std::move(entry));
    }
    static std::string ToText(UiSound id) { return EnumName(id); }
    // The clips that sound, in the order of their sources.
    static std::string Heard() {
        std::string names;
        Ref<SceneObject> player = Scenes::FindObject("[UI Sfx Player]");
        if (!player) return names;
        for (const Ref<AudioSource>& source : player->GetAll<AudioSource>())
            if (source->IsPlaying()) names += source->Clip()->name + " ";
        return names;
    }
    void SetUp() override {
        EngineTest::SetUp();
        ui->sfxVolumeFloatVariable = New<FloatVariable>();
        ui->sfxVolumeFloatVariable->SetValue(1);
    }
};

TEST_F(UiSoundsTest, OneClickIsHeardInAFrame) {
    for (UiSound id : {UiSound::ButtonClick01, UiSound::ButtonClick02}) Add(id).role = UiSoundRole::Click;
    Add(UiSound::OpenPopup).role = UiSoundRole::ReplacesClick;
    // Both clicks fall into one frame, and just the one asked for first is heard.
    ui->Play(UiSound::ButtonClick02);
    ui->Play(UiSound::ButtonClick01);
    EXPECT_EQ(Heard(), "");
    RunFrames(1);
    EXPECT_EQ(Heard(), "ButtonClick020 ");

    ui->Play(UiSound::ButtonClick01);
    // The popup silences the clicks of its frame, whether asked for before or after it.
    // ButtonClick020 is still sounding from the frame before.
    ui->Play(UiSound::OpenPopup);
    ui->Play(UiSound::ButtonClick01);
    RunFrames(2);
    EXPECT_EQ(Heard(), "ButtonClick020 OpenPopup0 ");
}

TEST_F(UiSoundsTest, TheSameSoundStartsOnce) {
    Add(UiSound::Gold);
    Add(UiSound::MoneyCounterLoop).loop = true;
    Add(UiSound::MoneyCounterEnd);
    EXPECT_TRUE(ui->Play(UiSound::Gold).IsPlaying());
    EXPECT_FALSE(ui->Play(UiSound::Gold).IsPlaying());
    ui->PlayMoneyCounterLoop(true);
    EXPECT_EQ(Heard(), "Gold0 MoneyCounterLoop0 ");
    ui->PlayMoneyCounterLoop(false);
    EXPECT_EQ(Heard(), "Gold0 MoneyCounterEnd0 ");
    RunSeconds(1.1);
    // The loop has already ended, so ending it again must not start MoneyCounterEnd a second time.
    ui->PlayMoneyCounterLoop(false);
    EXPECT_EQ(Heard(), "");
}

TEST_F(UiSoundsTest, TheSeventhSoundTakesAnothersPlaceButNoLoops) {
    Add(UiSound::Gold);
    Add(UiSound::MoneyCounterLoop).loop = true;
    Add(UiSound::Wrench).holdsSceneLoad = true;
    std::vector<UiSfxHandle> handles;
    for (int i = 0; i < 6; ++i) {
        handles.push_back(ui->Play(i == 1 ? UiSound::MoneyCounterLoop : UiSound::Gold));
        // A frame between the plays keeps Gold from being refused as a repeat.
        RunFrames(1);
    }
    EXPECT_FALSE(ui->IsHoldingSceneLoad());
    UiSfxHandle seventh = ui->Play(UiSound::Wrench);
    EXPECT_TRUE(ui->IsHoldingSceneLoad());
    // The loop in place 1 is passed over, and the Gold in place 2 is cut off.
    EXPECT_EQ(seventh.index, 2);
    EXPECT_FALSE(handles[2].IsPlaying());
    // The old handle names a place that now belongs to Wrench, so stopping it must leave Wrench
    // alone.
    handles[2].Stop();
    EXPECT_TRUE(seventh.IsPlaying());
    EXPECT_TRUE(handles[1].IsPlaying());
}

TEST_F(UiSoundsTest, NoClipFollowsItself) {
    UiSoundEntry& entry = Add(UiSound::Gold, 3);
    Random::Seed(1);
    std::set<int> seen;
    // last takes the index of the previous play, and starts at -1 so that the first play passes
    // with whichever clip is drawn.
    for (int i = 0, last = -1; i < 40; ++i, last = entry.lastClipIndex) {
        ui->Play(UiSound::Gold);
        EXPECT_NE(entry.lastClipIndex, last);
        seen.insert(entry.lastClipIndex);
        RunFrames(1);
    }
    EXPECT_EQ(seen.size(), 3u);
}

TEST_F(UiSoundsTest, NothingIsHeardAtVolumeNought) {
    Add(UiSound::Gold);
    ui->sfxVolumeFloatVariable->SetValue(0);
    EXPECT_FALSE(ui->Play(UiSound::Gold).player);
    EXPECT_FALSE(ui->Play(UiSound::PoliceCatchStinger).player);
}

TEST_F(UiSoundsTest, NamedSoundsArePlayedWhereTheyAreKnown) {
    EXPECT_EQ(UiSoundEntry::FromFlowSoundName("Cosku Ekrani"), UiSound::CoskuEkran);
    EXPECT_EQ(UiSoundEntry::FromFlowSoundName("cosku ekrani"), UiSound::None);
    EXPECT_FALSE(AudioPlayerUI_SO::PlayFromFlowSound("UI", "no such sound"));
    EXPECT_FALSE(AudioPlayerUI_SO::PlayFromFlowSound("Other", "Cash Out"));
    // The switch is static: left on, it would make later calls report success too.
    AudioPlayerUI_SO::SilenceFlowSound = true;
    EXPECT_TRUE(AudioPlayerUI_SO::PlayFromFlowSound("Other", "Cash Out"));
    AudioPlayerUI_SO::SilenceFlowSound = false;
}

}  // namespace
