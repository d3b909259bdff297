// The sounds of the interface, by what they stand for:
//
//     AudioPlayerUI_SO::Instance()->Play(UiSound::ButtonClick01);
//
// Within a frame only one click is heard, the highest, and the same sound does not start twice.
#pragma once

#include "engine/audio/audio_source.h"
#include "foundation/save/variables.h"
#include "foundation/types/sounds.h"

enum class UiSoundRole { Normal, Click, ReplacesClick };

struct UiSoundEntry {
    UiSound id = UiSound::None;
    List<Ref<AudioClip>> clips;  // one of them by chance, never the same twice in a row
    float volume = 1;
    Vector2 pitchSemitones;  // by chance between these two
    bool loop = false;
    UiSoundRole role = UiSoundRole::Normal;
    bool holdsSceneLoad = false;  // a loading screen waits for its end

    int lastFrame = -1, lastClipIndex = -1;

    // The sounds that views and buttons name in their own words; None for any other.
    static UiSound FromFlowSoundName(std::string_view name);
};

class UiSfxPlayer;

// A sound that was started. Once another one has taken its source, it is over.
struct UiSfxHandle {
    Ref<UiSfxPlayer> player;
    int index = 0, token = 0;
    bool IsPlaying() const;
    void Stop() const;
};

// The sources of the interface's sounds. It outlives every scene.
class UiSfxPlayer : public Component {
public:
    static constexpr int SourceCount = 6;
    static Ref<UiSfxPlayer> Create(const Ref<AudioMixerGroup>& group);

    UiSfxHandle Play(UiSoundEntry& entry);
    UiSfxHandle PlayNow(UiSoundEntry& entry);
    bool IsPlaying(int index, int token) const;
    void Stop(int index, int token);
    bool IsHoldingSceneLoad() const;

    void LateUpdate();  // plays the click of the frame

private:
    static Ref<AudioClip> PickClip(UiSoundEntry& entry);
    static float PickPitch(Vector2 semitones);
    int PickSource();

    struct Voice {
        Ref<AudioSource> source;
        int token = 0;
        bool holdsSceneLoad = false;
    };
    std::array<Voice, SourceCount> voices;
    int nextToken = 0, cursor = 0;
    UiSoundEntry* pendingClick = nullptr;
    int suppressClickFrame = -1;
};

// How the sound of an arrest goes with the arrest; times in seconds.
struct PoliceCatchStingerSettings {
    float peakTime = 8.229f;       // from the clip's start to the arrest
    float fadeOutTime = 0.3f;      // when the player gets away
    float resyncTolerance = 0.1f;  // it is set right when it is further off than this
};

class AudioPlayerUI_SO : public DataAsset {
public:
    static const Ref<AudioPlayerUI_SO>& Instance();

    Ref<AudioMixerGroup> audioMixerGroupUI;
    Ref<FloatVariable> sfxVolumeFloatVariable;  // at 0 nothing is heard
    List<UiSoundEntry> sounds;
    PoliceCatchStingerSettings policeCatchStinger;

    UiSoundEntry* Find(UiSound id);  // null when there is none
    UiSfxHandle Play(UiSound id);
    bool IsHoldingSceneLoad() const { return player && player->IsHoldingSceneLoad(); }

    // For the sounds that views and buttons name: true when it was dealt with here.
    static bool PlayFromFlowSound(std::string_view database, std::string_view name);
    static inline bool SilenceFlowSound = false;  // while code presses a button

    void PlayMoneyCounterLoop(bool isPlay);  // false: ends it with a last sound
    void PlayUnlockRaceCategory();           // not over itself
    void PlayRewardCard(int cardNumber) { Play(cardNumber % 2 == 1 ? UiSound::RewardCardOdd : UiSound::RewardCardEven); }
    UiSfxHandle PlayElectricPack() { return Play(UiSound::ElectricPack); }
    void PlayButtonClick01() { Play(UiSound::ButtonClick01); }
    void PlayButtonClick02() { Play(UiSound::ButtonClick02); }
    void PlayBuyCashOut() { Play(UiSound::CashOut); }
    void PlayWrench() { Play(UiSound::Wrench); }
    void PlayUpgradeBuy() { Play(UiSound::UpgradeBuy); }
    void PlayInstallPerformancePart() { Play(UiSound::InstallPerformancePart); }
    void PlayStarUp() { Play(UiSound::StarUp); }
    void PlayElectricShort() { Play(UiSound::ElectricShort); }
    void PlayNotification() { Play(UiSound::Notification); }
    void PlayPackOpen() { Play(UiSound::PackOpen); }
    void PlayCoskuEkran() { Play(UiSound::CoskuEkran); }

private:
    Ref<UiSfxPlayer> player;
    std::vector<UiSoundEntry*> table;  // by id
    UiSfxHandle moneyCounterLoopHandle, unlockRaceCategoryHandle;
};
