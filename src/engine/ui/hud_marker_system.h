// Points the player to a thing in the scene: a sign above it while the camera sees it, else an arrow on an arc around the middle
// of the screen. Of all markers, the first one that is lit gets the sign.
#pragma once

#include "engine/core.h"

class Label;
class RectTransform;

class HudMarker : public Object {
public:
    Ref<Transform> target;
    Ref<Transform> viewer;  // from which the distance counts
    bool isLit = true;
};

class HudMarkerSystem : public Component {
public:
    Ref<RectTransform> onScreen, offScreen;  // both hang on the middle of one parent, which fills the screen
    Ref<RectTransform> arrow;                // within offScreen; as it stands it points up
    List<Ref<Label>> distanceTexts;
    Ref<RectTransform> dial;             // round; the sign of what is behind rides over it
    float height = 1.9f;                 // m above the target
    Vector2 arc{0.4f, 0.3f};             // half axes, in shares of the screen
    Vector2 behindArc{0.36f, 0.4f};      // the same while it places by the viewer: low enough to clear a cockpit's dials
    float behindSpread = 12;             // m to the side at which a target behind is at the end of that arc
    float distanceSmoothing = 0.2f;      // s

    // What is behind the viewer stands on the lower arc, on the side on which it will pass, wherever the camera looks.
    bool placesBehindViewer = false;
    std::function<std::string(float metres)> distanceFormat;  // none: whole metres

    void Initialize();  // no markers, and switched off
    Ref<HudMarker> AddMarker(const Ref<Transform>& target, const Ref<Transform>& viewer);  // lit; switches the system on
    void HideIndicator(const Ref<HudMarker>& marker);                                      // at once, if it has the sign

    void LateUpdate();
    void OnDisable() { Show(nullptr); }

private:
    void Show(RectTransform* sign);
    void PlaceOnArc(Vector2 direction, Vector2 halfAxes);
    Vector2 OverDial(Vector2 place) const;
    void ShowDistance(float metres, bool isNew);

    List<Ref<HudMarker>> markers;
    Ref<HudMarker> shown;
    float shownDistance = 0;  // m
    int writtenDistance = -1;
};
