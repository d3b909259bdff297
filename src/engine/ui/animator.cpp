#include "engine/ui/animator.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/graphic.h"

DESCRIBE_ENUM(AnimatorTrack::Moves, Alpha, Scale, X, Y, Angle);
DESCRIBE(AnimatorTrack) {
    FIELD(target).MayBeEmpty();
    FIELD(moves);
    FIELD(curve);
}
DESCRIBE(AnimatorState) {
    FIELD(name);
    FIELD(loops);
    FIELD(tracks);
}
DESCRIBE(Animator) {
    FIELD(states);
    FIELD(unscaled);
    FIELD(onFinished);
}

namespace {

void SetAnimated(RectTransform& place, AnimatorTrack::Moves moves, float value) {
    switch (moves) {
        case AnimatorTrack::Moves::Scale: return place.SetLocalScale({value, value, 1});
        case AnimatorTrack::Moves::X: return place.SetAnchoredPosition({value, place.AnchoredPosition().y});
        case AnimatorTrack::Moves::Y: return place.SetAnchoredPosition({place.AnchoredPosition().x, value});
        case AnimatorTrack::Moves::Angle: return place.SetLocalAngles({0, 0, value});
        case AnimatorTrack::Moves::Alpha:
            if (CanvasGroup* group = place.GetParts().group) group->SetAlpha(value);
            else if (Graphic* graphic = place.GetParts().graphic) graphic->SetTint(graphic->Tint().WithAlpha(value));
    }
}

}  // namespace

float AnimatorState::Seconds() const {
    float seconds = 0;
    for (const AnimatorTrack& track : tracks)
        if (!track.curve.Keys().empty()) seconds = std::max(seconds, track.curve.Keys().back().time);
    return seconds;
}

void Animator::Play(std::string_view state) {
    const auto found = std::ranges::find(states, state, &AnimatorState::name);
    if (found == states.end()) return;
    current = static_cast<int>(found - states.begin());
    time = 0;
    Apply();
}

void Animator::Update() {
    if (states.empty()) return;
    const float seconds = states[current].Seconds();
    if (time >= seconds) return;
    time += unscaled ? Time::UnscaledDelta() : Time::Delta();
    if (states[current].loops) time = Repeat(time, seconds);
    Apply();
    if (time >= seconds) onFinished();
}

void Animator::Apply() {
    if (states.empty()) return;
    for (const AnimatorTrack& track : states[current].tracks)
        SetAnimated(track.target ? *track.target : Place(), track.moves, track.curve.At(time));
}
