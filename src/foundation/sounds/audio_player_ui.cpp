/*
 * Plays interface sounds by id from a table of entries, on a small fixed set of audio sources.
 * AudioPlayerUI_SO::Play checks the volume, finds the entry and passes it to UiSfxPlayer, which it
 * creates on first use. Ordinary sounds start at once through PlayNow, while clicks wait for
 * LateUpdate so that a frame yields one at most. Handles carry a source index and a token, and
 * work only while that token is still the source's own. Sounds named by views come in through
 * PlayFromFlowSound.
 */
#include "foundation/sounds/audio_player_ui.h"

#include "engine/app/loop.h"
#include "engine/math/random.h"
#include "engine/objects/scene.h"
#include "engine/time/clock.h"
#include "engine/ui/views/interface_sound.h"
#include "foundation/save/saveable.h"

DESCRIBE_ENUM(UiSoundRole, Normal, Click, ReplacesClick);
DESCRIBE(UiSoundEntry) {
    FIELD(id);
    FIELD(clips);
    FIELD(volume);
    FIELD(pitchSemitones);
    FIELD(loop);
    FIELD(role);
    FIELD(holdsSceneLoad);
}
DESCRIBE(PoliceCatchStingerSettings) {
    FIELD(peakTime);
    FIELD(fadeOutTime);
    FIELD(resyncTolerance);
}
DESCRIBE(AudioPlayerUI_SO) {
    FIELD(audioMixerGroupUI).MayBeEmpty();
    FIELD(sfxVolumeFloatVariable);
    FIELD(sounds);
    FIELD(policeCatchStinger);
}
DESCRIBE(UiSfxPlayer) {}

namespace {
const AtStart hookFlowSound(StartMoment::BeforeFirstScene, [] { InterfaceSounds::intercept = &AudioPlayerUI_SO::PlayFromFlowSound; });
}

UiSound UiSoundEntry::FromFlowSoundName(std::string_view name) {
    // The keys are views of string literals, which live as long as the program. Names must match
    // exactly, including case.
    static const std::unordered_map<std::string_view, UiSound> known{
        {"Button Click 01", UiSound::ButtonClick01},
        {"Button Click 02", UiSound::ButtonClick02},
        {"Button Click Close", UiSound::ButtonClose},
        {"Button White", UiSound::ButtonWhite},
        {"Tab Select", UiSound::TabSelect},
        {"Settings Selector", UiSound::SettingsSelector},
        {"Open Popup", UiSound::OpenPopup},
        {"Close Popup", UiSound::ClosePopup},
        {"Open Panel", UiSound::OpenPanel},
        {"Close Panel", UiSound::ClosePanel},
        {"Alert Popup", UiSound::AlertPopup},
        {"Cash Out", UiSound::CashOut},
        {"Money Counter Loop", UiSound::MoneyCounterLoop},
        {"Money Counter Loop End", UiSound::MoneyCounterEnd},
        {"Wrench", UiSound::Wrench},
        {"Performance Part Install", UiSound::InstallPerformancePart},
        {"Star Up", UiSound::StarUp},
        {"Upgrade Category", UiSound::UpgradeCategory},
        {"Upgrade Buy", UiSound::UpgradeBuy},
        {"Paint", UiSound::Paint},
        {"Window", UiSound::Window},
        {"Sticker Remove", UiSound::StickerRemove},
        {"Pack Opening Mixdown", UiSound::PackOpen},
        {"Electricity Hum Pack", UiSound::ElectricPack},
        {"Electric Short", UiSound::ElectricShort},
        {"Pack Rewards Popup", UiSound::PackRewardsPopup},
        {"Notification", UiSound::Notification},
        {"Cosku Ekrani", UiSound::CoskuEkran},
        {"Unlock Race Category", UiSound::UnlockRaceCategory},
        {"Start Race", UiSound::StartRace},
        {"Race Button", UiSound::RaceButton},
        {"My Cars Button", UiSound::MyCarsButton},
        {"Vinyl", UiSound::Vinyl},
        {"Spoiler", UiSound::Spoiler},
        {"Plate", UiSound::Plate},
        {"Plate Background", UiSound::PlateBackground},
        {"Plate Text", UiSound::PlateText},
        {"Tires", UiSound::Tires},
        {"Rims", UiSound::Rims},
        {"Camber", UiSound::Camber},
        {"Race Continue Popup", UiSound::RaceContinuePopup}};
    auto found = known.find(name);
    return found == known.end() ? UiSound::None : found->second;
}

// --- the player ---

bool UiSfxHandle::IsPlaying() const { return player && player->IsPlaying(index, token); }
void UiSfxHandle::Stop() const {
    if (player) player->Stop(index, token);
}

Ref<UiSfxPlayer> UiSfxPlayer::Create(const Ref<AudioMixerGroup>& group) {
    Ref<SceneObject> object = SceneObject::Make("[UI Sfx Player]");
    Scenes::KeepAcrossScenes(*object);
    Ref<UiSfxPlayer> player = object->Add<UiSfxPlayer>();
    for (Voice& voice : player->voices) {
        voice.source = object->Add<AudioSource>();
        voice.source->ignoresListenerPause = true;
        voice.source->group = group;
    }
    // LateUpdate has work only while a click is pending, so Play enables the component for that
    // and LateUpdate disables it again.
    player->SetEnabled(false);
    return player;
}

UiSfxHandle UiSfxPlayer::Play(UiSoundEntry& entry) {
    if (entry.clips.empty()) return {};
    // A click is only noted here, and its caller gets an empty handle because no source has been
    // chosen yet.
    if (entry.role == UiSoundRole::Click) {
        if (suppressClickFrame == Time::Frame()) return {};
        // The higher id wins and an equal one keeps its place: ids 2, 5 and 3 in one frame leave 5
        // to be played.
        if (!pendingClick || pendingClick->id < entry.id) pendingClick = &entry;
        SetEnabled(true);
        return {};
    }
    // Loops are exempt, so one that is stopped and started again within a frame is heard.
    if (!entry.loop && entry.lastFrame == Time::Frame()) return {};
    // Works in either order within the frame: a click noted earlier is dropped here, and one that
    // comes later is refused by suppressClickFrame.
    if (entry.role == UiSoundRole::ReplacesClick) {
        pendingClick = nullptr;
        suppressClickFrame = Time::Frame();
    }
    return PlayNow(entry);
}

void UiSfxPlayer::LateUpdate() {
    // Emptied as it is read, so the click is not played again in a later frame.
    if (UiSoundEntry* click = std::exchange(pendingClick, nullptr)) PlayNow(*click);
    SetEnabled(false);
}

UiSfxHandle UiSfxPlayer::PlayNow(UiSoundEntry& entry) {
    const Ref<AudioClip> clip = PickClip(entry);
    if (!clip) return {};
    entry.lastFrame = Time::Frame();
    const int index = PickSource();
    Voice& voice = voices[static_cast<size_t>(index)];
    voice.source->Stop();
    voice.source->SetClip(clip);
    voice.source->volume = entry.volume;
    voice.source->pitch = PickPitch(entry.pitchSemitones);
    voice.source->loop = entry.loop;
    voice.source->Play();
    voice.holdsSceneLoad = entry.holdsSceneLoad;
    // A new token for each start makes older handles to this source read as over, though their
    // index still fits.
    voice.token = ++nextToken;
    return {this, index, voice.token};
}

float UiSfxPlayer::PickPitch(Vector2 semitones) {
    // Twelve semitones double the pitch: 12 gives 2, -12 gives 0.5. A range of zero to zero keeps
    // the pitch at 1 without a random draw.
    return semitones == Vector2() ? 1 : std::pow(2.f, Random::Range(semitones.x, semitones.y) / 12);
}

Ref<AudioClip> UiSfxPlayer::PickClip(UiSoundEntry& entry) {
    const int count = entry.clips.Count();
    if (count == 1) return entry.clips[0];
    int index = Random::Range(0, count - 1);
    // Steps over the clip played last. With 3 clips and clip 1 last, a draw of 0 stays 0 and a
    // draw of 1 becomes 2. Before the first play lastClipIndex is -1 and nothing shifts.
    if (entry.lastClipIndex >= 0 && index >= entry.lastClipIndex) ++index;
    return entry.clips[static_cast<size_t>(entry.lastClipIndex = index)];
}

// One that is silent, else the next that does not loop.
int UiSfxPlayer::PickSource() {
    for (int i = 0; i < SourceCount; ++i)
        if (!voices[static_cast<size_t>(i)].source->IsPlaying()) return i;
    // The cursor keeps its place between calls, so busy sources are taken in turn. If all of them
    // loop, it goes full circle and the one it stood on is taken after all.
    for (int moves = 0; moves < SourceCount; ++moves) {
        cursor = (cursor + 1) % SourceCount;
        if (!voices[static_cast<size_t>(cursor)].source->loop) break;
    }
    return cursor;
}

bool UiSfxPlayer::IsPlaying(int index, int token) const {
    const Voice& voice = voices.at(static_cast<size_t>(index));
    return voice.token == token && voice.source->IsPlaying();
}

void UiSfxPlayer::Stop(int index, int token) {
    const Voice& voice = voices.at(static_cast<size_t>(index));
    // Keeps an old handle from stopping a sound that has taken over the source since.
    if (voice.token != token) return;
    voice.source->Stop();
    voice.source->loop = false;
}

bool UiSfxPlayer::IsHoldingSceneLoad() const {
    // The flag stays set after the sound has ended, so playing has to be asked as well.
    return std::any_of(voices.begin(), voices.end(),
                       [](const Voice& voice) { return voice.holdsSceneLoad && voice.source->IsPlaying(); });
}

// --- the table ---

const Ref<AudioPlayerUI_SO>& AudioPlayerUI_SO::Instance() { return OnlyAsset<AudioPlayerUI_SO>("Audio Player UI"); }

UiSoundEntry* AudioPlayerUI_SO::Find(UiSound id) {
    const auto place = static_cast<size_t>(id);
    // Built on the first search. The table points into `sounds`, so that list must not change
    // afterwards. Of two entries with one id the later one wins, and ids without an entry stay
    // null.
    if (table.empty()) {
        // Leaves the table filled even when there are no sounds, so it is not built again at each
        // search.
        table.resize(1);
        for (UiSoundEntry& entry : sounds) {
            const auto own = static_cast<size_t>(entry.id);
            if (own >= table.size()) table.resize(own + 1);
            table[own] = &entry;
        }
    }
    return place < table.size() ? table[place] : nullptr;
}

UiSfxHandle AudioPlayerUI_SO::Play(UiSound id) {
    // At volume 0 the entry is not even looked up, so no player is created and no click is noted.
    UiSoundEntry* entry = sfxVolumeFloatVariable->Value > 0 ? Find(id) : nullptr;
    if (!entry) return {};
    if (!player) player = UiSfxPlayer::Create(audioMixerGroupUI);
    return player->Play(*entry);
}

bool AudioPlayerUI_SO::PlayFromFlowSound(std::string_view database, std::string_view name) {
    // Claims the sound as dealt with, so it stays silent here and the caller need not play it.
    if (SilenceFlowSound) return true;
    if (database != "UI") return false;
    const UiSound id = UiSoundEntry::FromFlowSoundName(name);
    // False leaves the sound to the caller. Past this check the answer is true even if Play starts
    // nothing, as at volume 0.
    if (id == UiSound::None || !Instance() || !Instance()->Find(id)) return false;
    Instance()->Play(id);
    return true;
}

void AudioPlayerUI_SO::PlayMoneyCounterLoop(bool isPlay) {
    // Asked before Stop, after which the handle would read as silent. The closing sound thus
    // follows only a loop that was still playing, and a second call with false adds none.
    const bool wasPlaying = moneyCounterLoopHandle.IsPlaying();
    moneyCounterLoopHandle.Stop();
    if (isPlay) {
        moneyCounterLoopHandle = Play(UiSound::MoneyCounterLoop);
    } else if (wasPlaying) {
        moneyCounterLoopHandle = {};
        Play(UiSound::MoneyCounterEnd);
    }
}

void AudioPlayerUI_SO::PlayUnlockRaceCategory() {
    // The empty handle of the first call reads as not playing, so the sound starts; later calls do
    // nothing until it has ended or lost its source.
    if (!unlockRaceCategoryHandle.IsPlaying()) unlockRaceCategoryHandle = Play(UiSound::UnlockRaceCategory);
}
