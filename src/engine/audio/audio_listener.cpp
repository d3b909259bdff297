#include "engine/audio/audio_listener.h"

DESCRIBE(AudioListener) {}
DESCRIBE(AudioLowPassFilter) { FIELD(cutoffFrequency); }

namespace {
std::vector<AudioListener*> active;
float volume = 1;
bool paused = false;
}  // namespace

AudioListener* AudioListener::Active() { return active.empty() ? nullptr : active.front(); }
float AudioListener::Volume() { return volume; }
void AudioListener::SetVolume(float next) { volume = Clamp01(next); }
bool AudioListener::IsPaused() { return paused; }
void AudioListener::SetPaused(bool next) { paused = next; }

void AudioListener::OnEnable() { active.push_back(this); }
void AudioListener::OnDisable() { std::erase(active, this); }
