#pragma once

#include "engine/objects/scene_object.h"

// The ear of the scene; on the camera as a rule. One at most should be active: the first of them listens.
// Without any, sources with a place are silent.
class AudioListener : public Component {
public:
    static AudioListener* Active();

    static float Volume();
    static void SetVolume(float volume);  // 0 to 1, of everything that does not ignore it
    static bool IsPaused();
    static void SetPaused(bool paused);  // all sources that do not ignore it stand still

    void OnEnable();
    void OnDisable();
};

// Beside the listener: while it is enabled, everything is heard as through a wall.
class AudioLowPassFilter : public Component {
public:
    float cutoffFrequency = 5000;  // Hz
};
