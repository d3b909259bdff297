/*
 * Connects a car's driving values to its engine synthesizer. Init reads the car's model, adds the
 * player, loads the engine, starts it and sets its pitch and volume. UpdateInit then passes on
 * throttle, revs, gear and speed each frame, until OnDisableInit releases the engine. Electric
 * cars take their revs from the speed, others from the engine.
 */
#include "presentation/car_sound/engines/engine_sound_feed.h"

#include "cars/catalogue/car_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/spawning/car_database_holder.h"
#include "engine/audio/audio_output.h"
#include "engine/audio/audio_source.h"
#include "foundation/events/hubs.h"
#include "foundation/holders/car_constants_holder.h"
#include "presentation/car_sound/engines/engine_synth_player.h"
#include "vehicle_bridge/proxy/active_car_variables.h"
#include "vehicle_bridge/proxy/proxy_controller.h"

DESCRIBE(CarEngineSynthAudioManager) { FIELD(audioSource); }

const Ref<AudioClip>& CarEngineDummyAudioClip::Get() {
    // The clip lasts an eighth of a second and is made at the first call. The reference on the
    // heap is never deleted, so it stays valid while other statics are destroyed at exit.
    static const Ref<AudioClip>& audioClip = *new Ref<AudioClip>(
        AudioClip::Make("CarEngineEmptyClip", std::vector<float>(AudioOutput::kSampleRate / 8, 1), 1, AudioOutput::kSampleRate));
    return audioClip;
}

void CarEngineSynthAudioManager::Init(const Ref<CarComponentController>& controller, bool isRaceScene) {
    RaceCarComponent::Init(controller, isRaceScene);
    const CarModel_SO& model = *controller->GetCarComponent<CarDatabaseHolder>()->CarDatabaseSO->carModelSO;
    carSoundSo = model.carSoundSo;
    isCarElectric = model.isCarElectric;
    proxy = controller->GetCarComponent<DravikProxyControllerBase>();
    engineSimulator = object->Add<EngineSynthPlayer>();
    try {
        // Without a sound this throws, so the two calls below are skipped; SetEngineValues relies
        // on that, as it reads carSoundSo untested.
        LoadEngine(carSoundSo ? carSoundSo->SoundAsset() : nullptr);
        StartEngine();
        SetEngineValues();
    } catch (const std::exception& fault) {
        LogError(fault.what());  // the car drives all the same
    }
}

void CarEngineSynthAudioManager::OnEnableInit() {
    RaceCarComponent::OnEnableInit();
    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&CarEngineSynthAudioManager::OnRaceStarted>(this));
}

void CarEngineSynthAudioManager::OnDisableInit() {
    RaceCarComponent::OnDisableInit();
    subscriptions.Clear();
    DestroyEngine();
}

void CarEngineSynthAudioManager::OnRaceStarted() {
    // One start is enough: the flag is never reset, so the subscription can go.
    subscriptions.Clear();
    isRaceStarted = true;
}

void CarEngineSynthAudioManager::LoadEngine(const Ref<TextAsset>& model) {
    // The old engine is released before the new one is loaded. This also disables the player,
    // which is why it is enabled again next.
    DestroyEngine();
    engineSimulator->SetEnabled(true);
    if (!model) throw std::runtime_error("Null Asset for EngineSound");
    engineSimulator->LoadModelFileData(model->text);
    audioSource->SetClip(CarEngineDummyAudioClip::Get());
    audioSource->loop = true;
    // The source plays as soon as it is enabled, so clip and loop have to be set before.
    audioSource->SetEnabled(true);
}

void CarEngineSynthAudioManager::StartEngine() { engineSimulator->StartEngine(); }

void CarEngineSynthAudioManager::DestroyEngine() {
    // The source is turned off before its model is released. Both tests let this run when Init has
    // not yet added a player.
    if (audioSource) audioSource->SetEnabled(false);
    if (!engineSimulator) return;
    engineSimulator->ReleaseModel();
    engineSimulator->SetEnabled(false);
}

void CarEngineSynthAudioManager::SetEngineValues() {
    engineSimulator->SetPitch(Pitch);
    engineSimulator->SetVolume(carSoundSo->volume);
}

void CarEngineSynthAudioManager::UpdateInit(float) {
    if (!activeCarDravikVariablesHolder) return;
    const ActiveCarDravikVariablesHolder_SO& car = *activeCarDravikVariablesHolder;
    EngineSynthPlayer& player = *engineSimulator;
    // An electric car gets no throttle before the race starts, while a combustion engine can
    // already be revved.
    player.SetThrottle(isCarElectric && !isRaceStarted ? 0 : car.throttleInput->Value);
    player.SetRpm(GetRpmForAUDIO());
    player.SetGear(isCarElectric ? 1 : car.gear->Value);
    player.SetVelocity(car.speed->Value);
}

// Both kinds of car give a share from 0 to 1, which the car's sound turns into the revs to play.
// Without a sound the bare share is returned.
float CarEngineSynthAudioManager::GetRpmForAUDIO() const {
    const float share = isCarElectric ? GetElectricRpm01() : GetCombustionRpm01();
    return carSoundSo ? carSoundSo->SoundingRevs(share) : share;
}

float CarEngineSynthAudioManager::GetCombustionRpm01() const {
    const float least = activeCarDravikVariablesHolder->minEngineRPM->Value, most = proxy->Dravik_MaxEngineRPM();
    // With limits of 1000 and 7000, 4000 rpm gives 0.5. Limits that are equal or reversed give 0
    // instead of a division by zero.
    return most > least ? InverseLerp(least, most, activeCarDravikVariablesHolder->rpm->Value) : 0;
}

float CarEngineSynthAudioManager::GetElectricRpm01() const {
    const float most = proxy->Dravik_MaxSpeed();
    // Half the top speed gives 0.5 and anything above it 1; both speeds must be in the same unit.
    // A top speed of 0 gives 0.
    return most > 0 ? Clamp01(activeCarDravikVariablesHolder->speed->Value / most) : 0;
}
