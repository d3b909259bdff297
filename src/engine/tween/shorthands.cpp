#include "engine/tween/shorthands.h"

#include "engine/objects/scene_object.h"
#include "engine/tween/running.h"

namespace {

template <class V, class Get, class Set>
Ref<ValueTween<V>> Change(Transform* transform, Get get, Set set, V to, float seconds) {
    auto tween = TweenTo<V>([=] { return std::invoke(get, *transform); }, [=](const V& value) { std::invoke(set, *transform, value); }, to, seconds);
    tween->SetTarget(transform);
    return tween;
}

Ref<ValueTween<float>> ChangeAxis(Transform* transform, int axis, float to, float seconds) {
    return Change<float>(transform, [axis](const Transform& t) { return t.LocalPosition()[axis]; },
                         [axis](Transform& t, float value) {
                             Vector3 place = t.LocalPosition();
                             place[axis] = value;
                             t.SetLocalPosition(place);
                         }, to, seconds);
}

}  // namespace

Ref<ValueTween<Vector3>> TweenPosition(Transform* transform, Vector3 to, float seconds) {
    return Change(transform, &Transform::Position, &Transform::SetPosition, to, seconds);
}
Ref<ValueTween<float>> TweenLocalX(Transform* transform, float to, float seconds) { return ChangeAxis(transform, 0, to, seconds); }
Ref<ValueTween<float>> TweenLocalY(Transform* transform, float to, float seconds) { return ChangeAxis(transform, 1, to, seconds); }
Ref<ValueTween<Vector3>> TweenScale(Transform* transform, Vector3 to, float seconds) {
    return Change(transform, &Transform::LocalScale, &Transform::SetLocalScale, to, seconds);
}
Ref<ValueTween<Vector3>> TweenScale(Transform* transform, float to, float seconds) { return TweenScale(transform, Vector3::One() * to, seconds); }
Ref<ValueTween<Vector3>> TweenLocalAngles(Transform* transform, Vector3 to, float seconds) {
    return Change(transform, &Transform::LocalAngles, &Transform::SetLocalAngles, to, seconds);
}

Ref<Tween> TweenPunchScale(Transform* transform, Vector3 punch, float seconds, Swing swing) {
    return TweenPunch([=] { return transform->LocalScale(); }, [=](const Vector3& v) { transform->SetLocalScale(v); }, punch, seconds, swing)->SetTarget(transform);
}
Ref<Tween> TweenShakePosition(Transform* transform, float strength, float seconds, Swing swing) {
    return TweenShake([=] { return transform->LocalPosition(); }, [=](const Vector3& v) { transform->SetLocalPosition(v); }, {strength, strength, 0}, seconds, swing)
        ->SetTarget(transform);
}

void KillTweens(const Ref<Object>& target, bool complete) {
    for (const Ref<Tween>& tween : Tweens::Of(target)) tween->Kill(complete);
}
void KillTweens(std::string_view id, bool complete) {
    for (const Ref<Tween>& tween : Tweens::Named(id)) tween->Kill(complete);
}
void CompleteTweens(const Ref<Object>& target) {
    for (const Ref<Tween>& tween : Tweens::Of(target)) tween->Complete();
}
