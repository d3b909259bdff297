#include "app/audio/general_sound_and_music_manager.h"

#include "app/audio/audio_thread_fader.h"
#include "engine/audio/audio_listener.h"
#include "engine/audio/audio_mixer.h"
#include "engine/audio/audio_source.h"
#include "engine/tween/value_tween.h"
#include "foundation/events/common.h"
#include "foundation/events/in_game.h"
#include "foundation/events/race_flow.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"
#include "foundation/holders/settings_variables_holder.h"
#include "foundation/scenes/load_policy.h"

using namespace Quenbrel::Common;
namespace InGame = Quenbrel::InGameSystem::EventManager;
namespace RaceFlow = Quenbrel::InGameSystem::Events::EventManager;

DESCRIBE(GeneralSoundAndMusicManager) {
    FIELD(musicAndAmbianceSo);
    FIELD(musicAudioSource);
    FIELD(audioMixer);
}

namespace {

using Manager = GeneralSoundAndMusicManager;

constexpr float kSilence = -80;  // dB

const SettingsVariablesHolder_SO& Settings() { return *GlobalVariablesHolder_SO::Instance()->settingsVariablesHolder_SO; }
float MusicSetting() { return Settings().musicVolume->Value; }
float CarSetting() { return Settings().carSfxVolume->Value; }

void Kill(Ref<Tween>& tween) {
    if (Ref<Tween> running = std::exchange(tween, nullptr)) running->Kill();
}

std::vector<Ref<AudioListener>> ListenersBut(const Ref<SceneObject>& object) {
    std::vector<Ref<AudioListener>> others;
    for (const Ref<AudioListener>& listener : Scenes::FindAll<AudioListener>())
        if (listener->IsEnabled() && listener->object != object.Get()) others.push_back(listener);
    return others;
}

}  // namespace

// --- the life of the manager ---

void Manager::InitAwake() {
    musicFader = musicAudioSource->Get<AudioThreadFader>();
    if (!musicFader) musicFader = musicAudioSource->object->Add<AudioThreadFader>();
    loadingListener = SceneObject::Make("[Loading Audio Listener]");
    loadingListener->SetActive(false);
    loadingListener->Add<AudioListener>();
    Scenes::KeepAcrossScenes(*loadingListener);
}

void Manager::OnEnableInit() {
    subscriptions.Add(EventManager::OnWillStartLoadingScene, Bind<&Manager::OnWillStartLoadingScene>(this));
    subscriptions.Add(EventManager::OnSceneReadyToPlay, Bind<&Manager::OnSceneReady>(this), kMusicWhenReady);
    subscriptions.Add(InGame::OnFadeCarMasterAudio, Bind<&Manager::MuteCarMaster>(this));
    subscriptions.Add(InGame::OnSetCarAudioEnvironment, Bind<&Manager::SetCarAudioEnvironment>(this));
    subscriptions.Add(RaceFlow::OnRaceEnd, Bind<&Manager::OnRaceEnd>(this));
}

void Manager::OnDisableInit() { subscriptions.Clear(); }

void Manager::OnDestroy() {
    sceneLoads.Clear();
    if (loadingListener) Destroy(loadingListener);
}

void Manager::StartInit() {
    SetMasterVolume(Settings().masterVolume->Value);
    SetSFX(Settings().sfxVolume->Value);
    SetCarSFX(CarSetting());
    SetMusic(MusicSetting());
    SetMusicVolumeToInRace(false);
}

void Manager::OnWillStartLoadingScene(std::string scene) {
    const bool toAnotherKind = GlobalConstantsHolder_SO::IsRaceScene(scene) ||
                               GlobalConstantsHolder_SO::Instance()->sceneNames.At(SceneNames::CarUnlockScene).SceneName == scene;
    FadeOutMusic(true, toAnotherKind || GlobalVariablesHolder_SO::Instance()->IsRaceScene);
}

void Manager::OnSceneReady() {
    Kill(carMasterTween);
    isCarMasteMuted = isCarMasterLockedByRaceEnd = false;
    SetCarSFX(CarSetting());
    SetMusicVolumeToInRace(GlobalVariablesHolder_SO::Instance()->IsRaceScene);
    ResetCarAudioEnvironment();
}

void Manager::OnRaceEnd() {
    isCarMasterLockedByRaceEnd = true;
    SetMusicVolumeToInRace(false);
}

// --- levels ---

float Manager::SliderToDb(float value, float topDb) {
    const float part = std::isnan(value) ? 1 : Clamp(value, 0.0001f, 1);
    const float level = std::max(40 * std::log10(part), kSilence);
    return (topDb - kSilence) * (level - kSilence) / -kSilence + kSilence;
}

void Manager::SetMasterVolume(float value) { AudioListener::SetVolume(value * value); }
void Manager::SetSFX(float value) { audioMixer->SetFloat(uiChannelName, SliderToDb(value, 4)); }
void Manager::SetCarSFX(float value) {
    if (!isCarMasteMuted) audioMixer->SetFloat(carMasterChannelName, GetCarFXValueBasedOnSFX(value));
}
void Manager::SetMusic(float value) {
    audioMixer->SetFloat(musicChannelName, GetMusicFXValueBasedOnScene(value, GlobalVariablesHolder_SO::Instance()->IsRaceScene));
}

void Manager::SetMusicVolumeToInRace(bool inRace) {
    const float end = GetMusicFXValueBasedOnScene(MusicSetting(), inRace);
    const float now = audioMixer->GetFloat(musicChannelName).value_or(0);
    if (!inRace && std::abs(now - end) < 0.2f) return;
    Kill(musicMasterTween);
    if (inRace) return void(audioMixer->SetFloat(musicChannelName, end));
    musicMasterTween =
        TweenValue(now, end, 0.4f, [mixer = audioMixer](float value) { mixer->SetFloat(musicChannelName, value); });
    musicMasterTween->SetEase(Ease::OutExpo)->SetUnscaled();
}

void Manager::MuteCarMaster(bool fadeOut, float seconds) {
    if (!fadeOut && isCarMasterLockedByRaceEnd) return;
    isCarMasteMuted = fadeOut;
    const float loud = GetCarFXValueBasedOnSFX(CarSetting());
    const float start = audioMixer->GetFloat(carMasterChannelName).value_or(fadeOut ? loud : kSilence);
    Kill(carMasterTween);
    carMasterTween = TweenValue(start, fadeOut ? kSilence : loud, seconds,
                                [mixer = audioMixer](float value) { mixer->SetFloat(carMasterChannelName, value); });
    carMasterTween->SetEase(fadeOut ? Ease::InExpo : Ease::OutExpo)->SetUnscaled();
}

void Manager::SetCarAudioEnvironment(float lowpassHz, float reverbRoom, float seconds) {
    TweenEnvironment(carLowpassTween, carLowpassChannelName, lowpassHz, carLowpassOpenHz, seconds);
    TweenEnvironment(carReverbTween, carReverbChannelName, reverbRoom, carReverbOffDb, seconds);
}

void Manager::TweenEnvironment(Ref<Tween>& tween, const char* parameter, float to, float neutral, float seconds) {
    Kill(tween);
    if (seconds <= 0) return void(audioMixer->SetFloat(parameter, to));
    tween = TweenValue(audioMixer->GetFloat(parameter).value_or(neutral), to, seconds,
                       [mixer = audioMixer, parameter](float value) { mixer->SetFloat(parameter, value); });
    tween->SetEase(Ease::OutQuad)->SetUnscaled();
}

void Manager::ResetCarAudioEnvironment() { SetCarAudioEnvironment(carLowpassOpenHz, carReverbOffDb, 0); }

// --- music ---

void Manager::PlayMusicAndAmbiance(Music music, Ambiance ambiance) {
    if (music != currentMusic) {
        ForgetClip();
        if (MusicSetting() > 0)
            if (const std::string address = musicAndAmbianceSo->GetNextMusic(music); !address.empty()) {
                musicClip = Assets::LoadByAddress<AudioClip>(address);
                StartRoutine(PlayWhenLoaded(musicClip));
            }
    } else if (music != Music::NONE) {
        FadeOutMusic(false, false);
    }
    currentMusic = music;
    currentAmbiance = ambiance;
}

Routine Manager::PlayWhenLoaded(Ref<AssetLoad> load) {
    co_await *load;
    if (musicClip != load || load->GetStatus() != AssetLoad::Status::Succeeded) co_return;
    musicAudioSource->Stop();
    musicAudioSource->SetClip(load->Result<AudioClip>());
    musicAudioSource->Clip()->LoadData();
    co_await Seconds(0.5);
    if (musicClip != load) co_return;  // another one is wanted by now
    musicAudioSource->volume = 1;
    musicFader->SetGain(1);
    musicAudioSource->Play();
}

void Manager::ForgetClip() {
    const Ref<AssetLoad> load = std::exchange(musicClip, nullptr);
    if (!load) return;
    musicAudioSource->Stop();
    musicAudioSource->volume = 1;
    musicAudioSource->SetClip(nullptr);
    if (Ref<AudioClip> clip = load->Result<AudioClip>()) clip->UnloadData();
    load->Release();
}

void Manager::MuteMusic(bool muted) {
    if (muted) return musicAudioSource->Stop();
    if (!musicAudioSource->Clip()) {
        const Music music = std::exchange(currentMusic, Music::NONE);
        PlayMusicAndAmbiance(music, std::exchange(currentAmbiance, Ambiance::NONE));
    } else if (!musicAudioSource->IsPlaying()) {
        musicFader->SetGain(1);
        musicAudioSource->Play();
    }
}

void Manager::FadeOutMusic(bool fadeOut, bool stopMusic) {
    if (fadeOut) {
        const float seconds = LoadPolicy::LoadShowFadeMs >= 1 ? static_cast<float>(LoadPolicy::LoadShowFadeMs) / 1000
                                                              : musicFadeOutFallbackDuration;
        musicFader->FadeTo(0, seconds, 0, Bind<&Manager::PauseSilentMusic>(this));
    } else {
        musicFader->FadeTo(1, musicFadeInDuration, musicFadeInDelay);
        musicAudioSource->UnPause();
    }
    if (stopMusic) currentMusic = Music::NONE;
}

void Manager::PauseSilentMusic() {
    if (musicFader->IsSilent()) musicAudioSource->Pause();
}

bool Manager::IsMusicSilent() const { return !musicAudioSource->IsPlaying() || musicFader->IsSilent(); }

// --- one listener while scenes are exchanged ---

void Manager::HoldAudioListener() {
    if (loadingListener->IsActive()) return;
    for (const Ref<AudioListener>& listener : ListenersBut(loadingListener)) listener->SetEnabled(false);
    loadingListener->SetActive(true);
    sceneLoads.Add(Scenes::OnLoaded, Bind<&Manager::OnSceneLoaded>(this));
}

void Manager::OnSceneLoaded(const Ref<Scene>&, SceneMode) {
    if (!ListenersBut(loadingListener).empty()) ReleaseAudioListener();
}

void Manager::ReleaseAudioListener() {
    sceneLoads.Clear();
    if (loadingListener) loadingListener->SetActive(false);
}
