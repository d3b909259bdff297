#pragma once

#include "engine/events/stored_event.h"
#include "engine/objects/scene_object.h"
#include "engine/timeline/timeline.h"

class CameraBrain;
class VirtualCameraBase;

// Plays a timeline in the game's time: shows its shots through a brain, and answers its signals.
class TimelinePlayer : public Component {
public:
    struct Reaction {
        std::string signal;
        StoredEvent<> calls;
    };

    Ref<Timeline> timeline;
    OrderedMap<std::string, Ref<VirtualCameraBase>>
        cameras;  // by their names in the clips; otherwise the object of that name below
    List<Reaction> reactions;
    Event<> OnStopped;  // at its end, or by Stop

    void BindTrack(const std::string& trackName, const Ref<CameraBrain>& brain) { brains[trackName] = brain; }
    void Play();  // from the beginning, unless it is playing
    void Stop();
    bool IsPlaying() const { return playing; }
    float Position() const { return position; }  // s
    void JumpTo(float seconds);                  // the signals on the way are left out

    void Update();
    void OnDisable();

private:
    void SendSignalsUpTo(float seconds);
    void ShowShots() const;
    void ReleaseBrains() const;
    Ref<VirtualCameraBase> CameraNamed(const std::string& name) const;

    OrderedMap<std::string, Ref<CameraBrain>> brains;  // by the names of tracks
    bool playing = false;
    float position = 0;
    size_t nextMarker = 0;
};
