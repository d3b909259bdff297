// The music of the game's places, and what a scene wants to hear.
#pragma once

#include "engine/assets/asset.h"
#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

class AudioClip;

namespace Quenbrel::Common {
enum class Music { NONE = 0, MainMenu = 1, Racing = 2 };
enum class Ambiance { NONE = 0, MainMenu = 1, E_Class = 2, D_Class = 3, C_Class = 4, B_Class = 5, A_Class = 6 };
}  // namespace Quenbrel::Common

// The address of a clip: it is loaded when it is wanted.
struct AudioClipAddressedHolder {
    std::string assetReferenceAudioClip;
};

class MusicAndAmbiance_SO : public DataAsset {
public:
    OrderedMap<Quenbrel::Common::Music, List<AudioClipAddressedHolder>> musicDictionary;
    OrderedMap<Quenbrel::Common::Ambiance, AudioClipAddressedHolder> ambianceDictionary;

    // The address of the next clip of the kind, through the whole list in the course of a run; empty when there is none.
    std::string GetNextMusic(Quenbrel::Common::Music kind) const;
    std::string GetRandomMusic(Quenbrel::Common::Music kind) const;

    static inline int raceMusicIndex = 0, garageMusicIndex = 0;

private:
    const List<AudioClipAddressedHolder>* Find(Quenbrel::Common::Music kind) const;
};

// Asks for the scene's music as soon as the scene is ready.
class MusicAndAmbianceSoundController : public Component {
public:
    Quenbrel::Common::Music music = Quenbrel::Common::Music::NONE;
    Quenbrel::Common::Ambiance ambiance = Quenbrel::Common::Ambiance::NONE;

    void OnEnable();
    void OnDisable();

private:
    void OnSceneReady();

    Subscriptions subscriptions{this};
};
