// What happens when, in a scene that plays by itself. It names its cameras and signals; its TimelinePlayer knows who they are.
//
//     { "kind": "Timeline", "duration": 5,
//       "tracks": [{ "name": "Cameras", "clips": [{ "camera": "Wide", "start": 0, "end": 3 }, { "camera": "Close", "start": 2, "end": 5 }] }],
//       "markers": [{ "kind": "TimelineSignal", "time": 4, "signal": "Go" }] }
#pragma once

#include "engine/assets/asset.h"
#include "engine/tween/ease.h"

// Where it overlaps the clip before, it fades in over it.
struct CameraShotClip {
    std::string camera;
    float start = 0, end = 0;  // s
    Ease ease = Ease::InOutSine;
};

struct TimelineTrack {
    std::string name;
    List<CameraShotClip> clips;  // by their start
};

// A moment that code can look for by its class.
class TimelineMarker : public Object {
public:
    float time = 0;  // s
};

class TimelineSignal : public TimelineMarker {
public:
    std::string signal;
};

class Timeline : public DataAsset {
public:
    float duration = 0;  // s
    List<TimelineTrack> tracks;
    List<Ref<TimelineMarker>> markers;  // by their time

    template <class Marker>
    Ref<Marker> FindMarker() const {
        for (const Ref<TimelineMarker>& marker : markers)
            if (Ref<Marker> found = marker.As<Marker>()) return found;
        return {};
    }
};
