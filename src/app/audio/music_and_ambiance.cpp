#include "app/audio/music_and_ambiance.h"

#include "app/audio/general_sound_and_music_manager.h"
#include "app/boot/reference_manager_global.h"
#include "engine/math/random.h"
#include "foundation/events/common.h"

using namespace Quenbrel::Common;

DESCRIBE_ENUM(Music, NONE, MainMenu, Racing);
DESCRIBE_ENUM(Ambiance, NONE, MainMenu, E_Class, D_Class, C_Class, B_Class, A_Class);
DESCRIBE(AudioClipAddressedHolder) { FIELD(assetReferenceAudioClip); }
DESCRIBE(MusicAndAmbiance_SO) {
    FIELD(musicDictionary);
    FIELD(ambianceDictionary);
}
DESCRIBE(MusicAndAmbianceSoundController) {
    FIELD(music);
    FIELD(ambiance);
}

const List<AudioClipAddressedHolder>* MusicAndAmbiance_SO::Find(Music kind) const {
    const List<AudioClipAddressedHolder>* clips = musicDictionary.Find(kind);
    return clips && !clips->empty() ? clips : nullptr;
}

std::string MusicAndAmbiance_SO::GetNextMusic(Music kind) const {
    const List<AudioClipAddressedHolder>* clips = Find(kind);
    if (!clips) return {};
    if (kind != Music::MainMenu && kind != Music::Racing) return clips->front().assetReferenceAudioClip;
    int& index = kind == Music::MainMenu ? garageMusicIndex : raceMusicIndex;
    const int now = index % clips->Count();  // another asset may have had a longer list
    index = (now + 1) % clips->Count();
    return (*clips)[static_cast<size_t>(now)].assetReferenceAudioClip;
}

std::string MusicAndAmbiance_SO::GetRandomMusic(Music kind) const {
    const List<AudioClipAddressedHolder>* clips = Find(kind);
    return clips ? (*clips)[static_cast<size_t>(Random::Range(0, clips->Count()))].assetReferenceAudioClip : "";
}

void MusicAndAmbianceSoundController::OnEnable() {
    subscriptions.Add(EventManager::OnSceneReadyToPlay, Bind<&MusicAndAmbianceSoundController::OnSceneReady>(this), kWhenReady);
}

void MusicAndAmbianceSoundController::OnDisable() { subscriptions.Clear(); }

void MusicAndAmbianceSoundController::OnSceneReady() {
    const auto registry = ReferenceManager_Global::Instance();
    if (registry && registry->generalSoundAndMusicManager)
        registry->generalSoundAndMusicManager->PlayMusicAndAmbiance(music, ambiance);
}
