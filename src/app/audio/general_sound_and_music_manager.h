// How loud everything is, and the music in the background: menus, races, and the way between them.
#pragma once

#include "app/audio/music_and_ambiance.h"
#include "engine/objects/scene.h"
#include "engine/routines/routine.h"
#include "foundation/events/subscriptions.h"
#include "foundation/init/hooks.h"

class AudioMixer;
class AudioSource;
class AudioThreadFader;
class SceneObject;
class Tween;

class GeneralSoundAndMusicManager : public Component, public ISubManager {
public:
    static constexpr float musicFadeInDuration = 1, musicFadeInDelay = 0.5f, musicFadeOutFallbackDuration = 0.5f;  // s
    static constexpr const char* uiChannelName = "UI";                                                             // dB
    static constexpr const char* carMasterChannelName = "CarFxMaster";                                             // dB
    static constexpr const char* musicChannelName = "Music";                                                       // dB
    static constexpr const char* carLowpassChannelName = "CarLowpassCutoff";                                       // Hz
    static constexpr const char* carReverbChannelName = "CarReverbRoom";  // hundredths of a dB
    static constexpr float carLowpassOpenHz = 22000, carReverbOffDb = -10000;

    Ref<MusicAndAmbiance_SO> musicAndAmbianceSo;
    Ref<AudioSource> musicAudioSource;
    Ref<AudioMixer> audioMixer;

    // By its owner, in this order; StartInit last of all, when the settings have been loaded.
    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void StartInit();
    void OnDestroy();

    // What the player's sliders say, 0 to 1.
    void SetMasterVolume(float value);
    void SetSFX(float value);
    void SetCarSFX(float value);
    void SetMusic(float value);
    static float SliderToDb(float value, float topDb);
    static float GetCarFXValueBasedOnSFX(float value) { return SliderToDb(value, -3); }
    static float GetMusicFXValueBasedOnScene(float value, bool inRace) { return SliderToDb(value, inRace ? -2 : 0); }

    void PlayMusicAndAmbiance(Quenbrel::Common::Music music, Quenbrel::Common::Ambiance ambiance);
    void MuteMusic(bool muted);  // unmuted: goes on, or loads what the scene wants
    void SetMusicVolumeToInRace(bool inRace);
    void FadeOutMusic(bool fadeOut, bool stopMusic);  // stopMusic: the next wish for the same music begins another piece
    bool IsMusicSilent() const;

    void MuteCarMaster(bool fadeOut, float seconds);
    void SetCarAudioEnvironment(float lowpassHz, float reverbRoom, float seconds);
    void ResetCarAudioEnvironment();

    // While scenes are exchanged, a listener of its own hears; until one comes with a new scene.
    void HoldAudioListener();
    void ReleaseAudioListener();

private:
    void OnWillStartLoadingScene(std::string scene);
    void OnSceneReady();
    void OnRaceEnd();
    void OnSceneLoaded(const Ref<Scene>&, SceneMode);
    void PauseSilentMusic();
    void ForgetClip();
    Routine PlayWhenLoaded(Ref<AssetLoad> load);
    void TweenEnvironment(Ref<Tween>& tween, const char* parameter, float to, float neutral, float seconds);

    Ref<AssetLoad> musicClip;
    Quenbrel::Common::Music currentMusic = Quenbrel::Common::Music::NONE;
    Quenbrel::Common::Ambiance currentAmbiance = Quenbrel::Common::Ambiance::NONE;
    Ref<AudioThreadFader> musicFader;
    Ref<SceneObject> loadingListener;
    Ref<Tween> musicMasterTween, carLowpassTween, carReverbTween, carMasterTween;
    bool isCarMasteMuted = false;             // faded out on request
    bool isCarMasterLockedByRaceEnd = false;  // it stays as it is until the next scene is ready
    Subscriptions subscriptions{this}, sceneLoads{this};
};
