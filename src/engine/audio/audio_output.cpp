#include "engine/audio/audio_output.h"

#include "engine/audio/detail/mixer.h"

double AudioOutput::Now() { return static_cast<double>(audio::Mixer::Get().FramesMixed()) / kSampleRate; }
