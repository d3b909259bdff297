#include "engine/audio/audio_mixer.h"

#include "engine/audio/detail/mixer.h"
#include "engine/core/log.h"

DESCRIBE_ENUM(AudioParameter, Volume, LowPassCutoff, ReverbRoom, Pitch);

DESCRIBE(AudioMixerGroup) {
    FIELD(parent).MayBeEmpty();
    FIELD(volume);
    FIELD(lowPassCutoff);
    FIELD(lowPassResonance);
    FIELD(reverbRoom);
    FIELD(reverbDecay);
    FIELD(pitch);
    FIELD(mixer);
}
DESCRIBE(AudioExposedParameter) {
    FIELD(name);
    FIELD(group);
    FIELD(value);
}
DESCRIBE(AudioMixer) { FIELD(exposed); }

AudioMixerGroup::~AudioMixerGroup() {
    if (bus > audio::kMaster) audio::Mixer::Get().GiveBusBack(bus);
}

float AudioMixerGroup::Get(AudioParameter parameter) const {
    if (const auto& now = set[static_cast<size_t>(parameter)]) return *now;
    return std::array{volume, lowPassCutoff, reverbRoom, pitch}[static_cast<size_t>(parameter)];
}

Ref<AudioMixer> AudioMixerGroup::Mixer() const {
    if (!mixer.empty()) return Assets::Load<AudioMixer>(mixer);
    return parent ? parent->Mixer() : nullptr;
}

float AudioMixerGroup::PitchWithParents() const {
    constexpr int kDeepest = 16;  // a group may be its own ancestor
    float factor = 1;
    const AudioMixerGroup* group = this;
    for (int depth = 0; group && depth < kDeepest; ++depth, group = group->parent.Get())
        factor *= group->Get(AudioParameter::Pitch);
    return factor;
}

void AudioMixerGroup::Set(AudioParameter parameter, float value) {
    set[static_cast<size_t>(parameter)] = value;
    Apply();
}

void AudioMixerGroup::Clear(AudioParameter parameter) {
    set[static_cast<size_t>(parameter)].reset();
    Apply();
}

int AudioMixerGroup::Bus() {
    if (bus >= 0) return bus;
    bus = audio::kMaster;  // also the answer to a group that is its own ancestor
    int into = parent ? parent->Bus() : audio::kMaster;
    int taken = audio::Mixer::Get().TakeBus(into);
    if (taken < 0) LogError("There are too many mixer groups: " + DisplayName() + " has no level of its own");
    bus = std::max(taken, audio::kMaster);
    Apply();
    return bus;
}

void AudioMixerGroup::Apply() {
    if (bus <= audio::kMaster) return;
    audio::Bus& to = audio::Mixer::Get().BusAt(bus);
    float decibels = Get(AudioParameter::Volume), cutoff = Get(AudioParameter::LowPassCutoff),
          room = Get(AudioParameter::ReverbRoom);
    to.gain.store(decibels > kSilent ? std::pow(10.f, decibels / 20) : 0);
    to.cutoff.store(cutoff < kFilterOpen ? cutoff : 0);
    to.resonance.store(lowPassResonance);
    to.reverbDecay.store(reverbDecay);
    if (room > kReverbOff && !to.reverb.load()) to.reverb.store(new audio::Reverb, std::memory_order_release);
    to.reverbGain.store(room > kReverbOff ? std::pow(10.f, room / 2000) : 0);
}

const AudioExposedParameter* AudioMixer::Find(std::string_view name) const {
    for (const AudioExposedParameter& parameter : exposed)
        if (parameter.name == name && parameter.group) return &parameter;
    return nullptr;
}

bool AudioMixer::SetFloat(std::string_view name, float value) {
    const AudioExposedParameter* parameter = Find(name);
    if (parameter) parameter->group->Set(parameter->value, value);
    return parameter;
}

std::optional<float> AudioMixer::GetFloat(std::string_view name) const {
    const AudioExposedParameter* parameter = Find(name);
    return parameter ? std::optional(parameter->group->Get(parameter->value)) : std::nullopt;
}

bool AudioMixer::ClearFloat(std::string_view name) {
    const AudioExposedParameter* parameter = Find(name);
    if (parameter) parameter->group->Clear(parameter->value);
    return parameter;
}
