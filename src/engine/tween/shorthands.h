// Tweens of what is changed most. Each starts at the value that it finds, unless it is told From, and has the object as its target.
#pragma once

#include "engine/tween/sequence.h"
#include "engine/tween/value_tween.h"

class Transform;

Ref<ValueTween<Vector3>> TweenPosition(Transform* transform, Vector3 to, float seconds);
Ref<ValueTween<float>> TweenLocalX(Transform* transform, float to, float seconds);
Ref<ValueTween<float>> TweenLocalY(Transform* transform, float to, float seconds);
Ref<ValueTween<Vector3>> TweenScale(Transform* transform, Vector3 to, float seconds);
Ref<ValueTween<Vector3>> TweenScale(Transform* transform, float to, float seconds);  // the same on all axes
Ref<ValueTween<Vector3>> TweenLocalAngles(Transform* transform, Vector3 to, float seconds);  // also by more than a full turn

// How something swings about the place where it was, and comes to rest there again.
struct Swing {
    int vibrato = 10;         // half swings a second
    float elasticity = 1;     // punch: how far it swings back beyond its place, 0 to 1
    float randomness = 90;    // shake: degrees by which the direction may differ from straight back
    bool fadeOut = true;      // shake: it grows weaker towards its end
};
Ref<Tween> TweenPunch(std::function<Vector3()> get, std::function<void(const Vector3&)> set, Vector3 punch, float seconds, Swing swing = {});
Ref<Tween> TweenShake(std::function<Vector3()> get, std::function<void(const Vector3&)> set, Vector3 strength, float seconds, Swing swing = {});
Ref<Tween> TweenPunchScale(Transform* transform, Vector3 punch, float seconds, Swing swing = {});
Ref<Tween> TweenShakePosition(Transform* transform, float strength, float seconds, Swing swing = {});  // across and up

// Everything that moves this object or component, or that was named so. Tweens within a sequence are left to it.
void KillTweens(const Ref<Object>& target, bool complete = false);
void KillTweens(std::string_view id, bool complete = false);
void CompleteTweens(const Ref<Object>& target);
