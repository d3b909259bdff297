#pragma once

#include "engine/objects/transform.h"

class AudioClip;
class AudioSource;
class Tween;

// The sound that rises while the police close in, timed so that its peak falls on the arrest. Without a clip it does nothing.
class PoliceCatchStinger {
public:
    explicit PoliceCatchStinger(Transform& parent);

    void EnsureSource();
    void Update(bool breached, float bustedDuration, float captureTime);  // after each step of the chase
    void FadeOut();
    void Stop();
    void SetPaused(bool pause);
    void Dispose();

private:
    double ClipSeconds() const;  // where it is
    void SeekTo(double seconds);
    void KillFade();

    Ref<Transform> parent;
    Ref<AudioClip> clip;
    float volume = 1;
    Ref<AudioSource> stingerSource;
    Ref<Tween> stingerFade;
    bool paused = false;
};
