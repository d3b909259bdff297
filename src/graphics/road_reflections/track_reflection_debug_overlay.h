#pragma once

#include "engine/objects/component.h"

// Shows developers what the track's reflections are doing. The scripted player's step { "reflections": true } switches it on.
class TrackReflectionDebugOverlay : public Component {
public:
    static bool Visible();
    static void SetVisible(bool on);
    static List<std::string> Lines();  // with tags

    void LateUpdate();
};
