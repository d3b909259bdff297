// The life of a car's sounds, and the short ones. Those that last stand in audio_loops.cpp.
#include "vehicle/damage_fx/sound_fx/audio.h"

#include "engine/physics/collision.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/events.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/core/settings.h"

DESCRIBE(Torvex_Audio::Sound) {
    FIELD(localPosition);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(maxVolume);
    FIELD(minPitch);
    FIELD(maxPitch);
    FIELD(audioClips);
}

DESCRIBE(Torvex_Audio::Sounds) {
    FIELD(engineStart);
    FIELD(gearboxSound);
    FIELD(crashSound);
    FIELD(reverseSound);
    FIELD(windSound);
    FIELD(brakeSound);
    FIELD(nosSound);
    FIELD(turboSound);
    FIELD(exhaustFlameSound);
    FIELD(blowSound);
    FIELD(limiterSound);
    FIELD(wheelDeflateSound);
    FIELD(wheelInflateSound);
    FIELD(wheelFlatSound);
}

DESCRIBE(Torvex_Audio) {
    FIELD(beginsWithDefaults);
    FIELD(audioMixer).MayBeEmpty();
    FIELD(engine);
    FIELD(sounds);
    FIELD(effectVolumeSmoothing);
    FIELD(pitchRandomness);
    FIELD(normalizeCrashByMass);
    FIELD(crashMaxVolumeReference);
    FIELD(crashVolumeExponent);
}

void Torvex_Audio::ResetToDefaults() {
    normalizeCrashByMass = true;
    crashMaxVolumeReference = 14.3f;
    effectVolumeSmoothing = 25;
    pitchRandomness = 0.08f;
    sounds = {.limiterSound = sounds.limiterSound};
    sounds.turboSound.minPitch = 0.9f;
    sounds.turboSound.maxPitch = 1.35f;
    const Torvex_Settings* from = TorvexSettings().Get();
    engine.ApplyDefaultEngineLayers(from);
    engine.ResolveBlendMode();
    if (!from) return;

    audioMixer = from->audioMixer;
    const std::pair<Sound&, List<Ref<AudioClip>>> sources[] = {
        {sounds.engineStart, {from->engineStartClip}},
        {sounds.gearboxSound, from->gearClips},
        {sounds.crashSound, from->crashClips},
        {sounds.reverseSound, {from->reversingClip}},
        {sounds.windSound, {from->windClip}},
        {sounds.brakeSound, {from->brakeClip}},
        {sounds.nosSound, {from->NOSClip}},
        {sounds.exhaustFlameSound, from->exhaustFlameClips},
        {sounds.turboSound, {from->turboClip}},
        {sounds.blowSound, from->blowoutClip},
        {sounds.wheelDeflateSound, {from->wheelDeflateClip}},
        {sounds.wheelInflateSound, {from->wheelInflateClip}},
        {sounds.wheelFlatSound, {from->wheelFlatClip}},
    };
    for (const auto& [sound, clips] : sources) {
        sound.audioClips = clips;
        std::erase(sound.audioClips, nullptr);
    }
}

// --- life ---

bool Torvex_Audio::JoinCar(Torvex_CarController& car) {
    car.Audio() = this;
    return true;
}

void Torvex_Audio::Awake() {
    Torvex_Component::Awake();
    if (beginsWithDefaults) ResetToDefaults();
}

void Torvex_Audio::OnEnable() {
    Torvex_Component::OnEnable();
    Torvex_Events::OnVehicleChangedToVehicle += Bind<&Torvex_Audio::OnVehicleChangedToVehicle>(this);
    OnVehicleChangedToVehicle(TorvexSceneManager()->activePlayerVehicle);
    events.Forget();
    events.Drain();
    for (const Ref<SceneObject>& voice : std::exchange(switchedOff, {}))
        if (voice) voice->SetActive(true);
}

void Torvex_Audio::Start() {
    if (CarController()) events.Seed(*CarController());
    engine.ResolveBlendMode();
    OnVehicleChangedToVehicle(TorvexSceneManager()->activePlayerVehicle);
}

void Torvex_Audio::OnDisable() {
    Torvex_Component::OnDisable();
    Torvex_Events::OnVehicleChangedToVehicle -= Bind<&Torvex_Audio::OnVehicleChangedToVehicle>(this);
    if (!IsObjectActive()) return;  // its voices go with the object
    for (const Ref<AudioSource>& voice : GetAllInChildren<AudioSource>()) {
        switchedOff.push_back(voice->object);
        voice->object->SetActive(false);
    }
}

void Torvex_Audio::FixedUpdate() {
    if (!CarController()) return;
    engine.UpdateEngineLoadSample(*CarController());
    events.Detect(*CarController());
}

void Torvex_Audio::Update() {
    constexpr float kFullWindKmh = 200;
    if (!CarController()) return;
    Torvex_CarController& car = *CarController();
    for (const DrivetrainEventLatch::Latched& latched : events.Drain()) PlayEvent(latched);
    if (car.Engine()) EngineSounds(car);
    if (car.Gearbox()) Reverse(car);
    if (!car.AllWheelColliders().empty()) {
        Brakes(car);
        FlatTyre(car);
    }
    if (car.OtherAddonsManager()) {
        Nitro(car);
        ExhaustFlame(car);
    }
    FadeLoop(sounds.windSound, car.absoluteSpeed() / kFullWindKmh);
}

// --- voices ---

void Torvex_Audio::OnVehicleChangedToVehicle(Ref<Torvex_CarController> newVehicle) {
    if (CarController()) SetPlayerPriorityBias(newVehicle == CarController());
}

void Torvex_Audio::SetPlayerPriorityBias(bool isPlayer) {
    const int bias = isPlayer ? -playerPriorityBonus : 0;
    const int change = bias - std::exchange(priorityBias, bias);
    if (change == 0) return;
    for (const Ref<AudioSource>& voice : CarController()->GetAllInChildren<AudioSource>(true))
        voice->priority = Clamp(voice->priority + change, 0, 256);
}

Ref<AudioSource> Torvex_Audio::NewVoice(Vector3 localPosition, Torvex_AudioSource::Wish wish) {
    wish.audioMixer = audioMixer;
    wish.priority = EffectivePriority(wish.priority);
    if (wish.audioName.empty() && wish.audioClip) wish.audioName = wish.audioClip->name;
    const Ref<AudioSource> voice = Torvex_AudioSource::NewAudioSource(*object, wish);
    voice->transform->SetLocalPosition(localPosition);
    return voice;
}

Ref<AudioSource> Torvex_Audio::NewVoice(const Sound& sound, Torvex_AudioSource::Wish wish) {
    wish.minDistance = sound.minDistance;
    wish.maxDistance = sound.maxDistance;
    wish.audioClip = AnyClipOf(sound.audioClips);
    return NewVoice(sound.localPosition, wish);
}

// --- short sounds ---

Ref<AudioSource> Torvex_Audio::PlayOnce(Sound& sound, float volume) {
    if (sound.audioClips.empty()) return {};
    return sound.audioSource = NewVoice(sound, {.volume = volume, .playNow = true, .destroyAfterFinished = true});
}

void Torvex_Audio::OnCollision(const Collision& collision) {
    constexpr size_t kMostVoices = 5;
    constexpr float kMakeRoomSeconds = 0.06f;
    std::erase(crashAudioSources, nullptr);
    if (sounds.crashSound.audioClips.empty()) return;
    const float mass = normalizeCrashByMass ? std::max(CarController()->Rigid()->Mass(), 1.f) : 1;
    const float strength = Clamp01(collision.impulse.Length() / mass / std::max(crashMaxVolumeReference, 0.01f));
    const float volume = std::pow(strength, crashVolumeExponent) * sounds.crashSound.maxVolume;
    if (volume <= AUDIO_DEADZONE) return;
    if (crashAudioSources.size() >= kMostVoices) {
        crashAudioSources[0]->Get<Torvex_AudioSourceAutoDestroy>()->FadeOutAndDestroy(kMakeRoomSeconds);
        crashAudioSources.RemoveAt(0);
    }
    const Ref<AudioSource> voice = PlayOnce(sounds.crashSound, volume);
    if (!collision.contacts.empty()) voice->transform->SetPosition(collision.contacts[0].point);
    voice->pitch = RandomPitch(pitchRandomness);
    crashAudioSources.push_back(voice);
}

void Torvex_Audio::PlayEvent(const DrivetrainEventLatch::Latched& latched) {
    if (latched.event == EngineAudioEvent::LimiterCut) {
        if (CountPoolPlaying(sounds.limiterSound.audioClips) <= 1 && PlayPooledOneShot(sounds.limiterSound))
            ++LimiterOneShotCount;
    } else if (latched.event == EngineAudioEvent::TurboBlowOff) {
        const Sound& blow = sounds.blowSound;
        if (!blow.audioSource || blow.audioSource->IsPlaying()) return;
        blow.audioSource->SetClip(AnyClipOf(blow.audioClips));
        blow.audioSource->volume = blow.maxVolume * Lerp(0.6f, 1, latched.data);
        blow.audioSource->Play();
    } else if (PlayPooledOneShot(sounds.gearboxSound) && std::exchange(nextShiftIsSilent, false)) {
        sounds.gearboxSound.audioSource->Stop();
    }
}

bool Torvex_Audio::PlayPooledOneShot(Sound& sound) {
    const Ref<AudioClip> clip = AnyClipOf(sound.audioClips);
    if (!clip) return false;
    for (int i = oneShotPool.Voices().Count(); i < OneShotPoolSize; ++i)
        oneShotPool.Add(NewVoice(Vector3(), {.audioName = Format("Engine One Shot {0}", i)}));
    sound.audioSource =
        oneShotPool.Play(clip, transform->ToWorld(sound.localPosition), sound.maxVolume, RandomPitch(pitchRandomness));
    if (!sound.audioSource) return false;
    Torvex_AudioSource::SetDistances(*sound.audioSource, sound.minDistance, sound.maxDistance);
    ++PooledOneShotCount;
    return true;
}

int Torvex_Audio::CountPoolPlaying(const List<Ref<AudioClip>>& clips) const {
    const auto plays = [&](const Ref<AudioSource>& voice) {
        return voice && voice->IsPlaying() && clips.Contains(voice->Clip());
    };
    return static_cast<int>(std::ranges::count_if(oneShotPool.Voices(), plays));
}
