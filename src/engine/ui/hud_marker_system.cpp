/*
 * Each LateUpdate takes the first lit marker whose target and viewer exist, writes its smoothed
 * distance, and places one of two signs. The sign above the target is used while its point lies
 * ahead of the camera with room around it; otherwise PlaceOnArc sets the arrow, by the viewer or
 * by the camera. Show switches the signs, and shown remembers whose distance is being smoothed.
 */
#include "engine/ui/hud_marker_system.h"

#include "engine/render/camera.h"
#include "engine/ui/label.h"
#include "engine/ui/rect_transform.h"

DESCRIBE(HudMarkerSystem) {
    Order(32100);  // when all cameras have moved
    FIELD(onScreen);
    FIELD(offScreen);
    FIELD(arrow);
    FIELD(distanceTexts);
    FIELD(dial).MayBeEmpty();
    FIELD(height);
    FIELD(arc);
    FIELD(behindArc);
    FIELD(behindSpread);
    FIELD(distanceSmoothing);
}

void HudMarkerSystem::Initialize() {
    markers.clear();
    Show(nullptr);
    SetEnabled(false);
}

Ref<HudMarker> HudMarkerSystem::AddMarker(const Ref<Transform>& target, const Ref<Transform>& viewer) {
    // Markers stay in the list until Initialize; to drop one, its isLit is cleared.
    const Ref<HudMarker> marker = markers.emplace_back(New<HudMarker>());
    marker->target = target;
    marker->viewer = viewer;
    SetEnabled(true);
    return marker;
}

void HudMarkerSystem::HideIndicator(const Ref<HudMarker>& marker) {
    if (shown == marker) Show(nullptr);
}

void HudMarkerSystem::Show(RectTransform* sign) {
    // With the marker forgotten, the next distance starts at its true value and does not glide
    // there from the old one.
    if (!sign) shown = nullptr;
    for (const Ref<RectTransform>& one : {onScreen, offScreen})
        if (one) one->object->SetActive(one == sign);
}

void HudMarkerSystem::LateUpdate() {
    const auto lit =
        std::ranges::find_if(markers, [](const Ref<HudMarker>& it) { return it->isLit && it->target && it->viewer; });
    const Ref<Camera> camera = lit == markers.end() ? nullptr : Camera::Main();
    if (!camera) return Show(nullptr);
    const HudMarker& marker = **lit;
    const Vector3 way = marker.viewer->DirectionToLocal(marker.target->Position() - marker.viewer->Position());
    ShowDistance(way.Length(), std::exchange(shown, *lit) != *lit);

    const Vector3 pixels = camera->ToScreen(marker.target->Position() + Vector3::Up() * height);
    const Vector2 size = camera->TargetSize();
    // Shares of the screen from its middle: pixel 1440 of 1920 gives 0.25, and the edges are at
    // 0.5 either way.
    const Vector2 fromMiddle{pixels.x / size.x - 0.5f, pixels.y / size.y - 0.5f};
    // The name stands at the right of the sign.
    const bool hasRoom = fromMiddle.x > -0.47f && fromMiddle.x < 0.4f && std::abs(fromMiddle.y) < 0.42f;
    // The depth has to be checked too, because a point behind the camera can also project to
    // within the screen.
    if (pixels.z > camera->near && hasRoom) {
        Show(onScreen.Get());
        onScreen->SetAnchoredPosition(fromMiddle * onScreen->ParentRect()->Size());
    } else if (placesBehindViewer && way.z < 0) {
        // At most 30 degrees from straight down: 6 m to the right with a spread of 12 gives 15
        // degrees.
        const float angle = Clamp(way.x / behindSpread, -1, 1) * 30 * kToRadians;
        PlaceOnArc({std::sin(angle), -std::cos(angle)}, behindArc);
    } else {
        const Vector3 seen = camera->transform->ToLocal(marker.target->Position());
        // Seen from above: what is ahead of the camera points up on the screen, what is behind it
        // points down. Height plays no part.
        PlaceOnArc(Vector2{seen.x, seen.z}.Normalized(), arc);
    }
}

void HudMarkerSystem::PlaceOnArc(Vector2 direction, Vector2 halfAxes) {
    Show(offScreen.Get());
    offScreen->SetAnchoredPosition(OverDial(direction * halfAxes * offScreen->ParentRect()->Size()));
    // Angles grow counterclockwise from up, so a direction to the right turns the arrow by -90.
    arrow->SetLocalAngles({0, 0, std::atan2(-direction.x, direction.y) * kToDegrees});
}

Vector2 HudMarkerSystem::OverDial(Vector2 place) const {
    if (!dial || !dial->object->IsActive()) return place;
    const std::array<Vector3, 4> corners = dial->WorldCorners();
    const Vector2 low = offScreen->ParentRect()->FromScreen({corners[0].x, corners[0].y});
    const Vector2 high = offScreen->ParentRect()->FromScreen({corners[2].x, corners[2].y});
    const Vector2 middle = (low + high) / 2;
    // Half the dial's width and half the sign's: the distance between the middles at which the
    // two, taken as circles, touch.
    const float apart = (high.x - low.x + offScreen->Size().x) / 2, aside = place.x - middle.x;
    if (std::abs(aside) >= apart) return place;
    // Lifts the sign onto the circle of that radius: 60 aside with a radius of 100 puts it at
    // least 80 above the dial's middle. A sign that is higher already stays.
    return {place.x, std::max(place.y, middle.y + std::sqrt(apart * apart - aside * aside))};
}

void HudMarkerSystem::ShowDistance(float metres, bool isNew) {
    // The exponent makes the pace the same at every frame rate: after distanceSmoothing seconds
    // about 63 % of the gap is closed.
    shownDistance = isNew ? metres : Lerp(shownDistance, metres, 1 - std::exp(-Time::Delta() / distanceSmoothing));
    const int whole = RoundToInt(shownDistance);
    // Labels are written only when the whole number changes, which spares them a new layout in
    // most frames.
    if (std::exchange(writtenDistance, whole) == whole) return;
    const std::string text = distanceFormat ? distanceFormat(static_cast<float>(whole)) : Format("{0} m", whole);
    for (const Ref<Label>& label : distanceTexts) label->SetText(text);
}
