/*
 * Scales a badge up and down without end, and restores it when it is hidden. The tween held in
 * pulse doubles as the sign that a badge is pulsing, so repeated calls to show or hide do nothing.
 */
#include "ui/framework/widgets/notification_ui.h"

#include "engine/tween/ease.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/tween.h"

DESCRIBE(NotificationUI) { FIELD(setDefaultPosition); }
DESCRIBE(UpgradeTypeButtonPerformancePartNotificationUI) {}

void NotificationUI::PlayTween(const Ref<SceneObject>& badge) {
    if (!badge || pulse) return;
    if (!_notificationDefaultPosition) _notificationDefaultPosition = badge->transform->LocalPosition();
    pulse = TweenScale(badge->transform, {1.1f, 1.1f, 1}, 0.35f);
    pulse->SetEase(Ease::OutCubic)->SetLoops(Tween::kEndless, Tween::Loop::Yoyo)->SetUnscaled();
}

void NotificationUI::HideNotification(const Ref<SceneObject>& badge) {
    if (!badge || !pulse) return;
    std::exchange(pulse, nullptr)->Kill();
    badge->SetActive(false);
    // The position is set whenever pulse is, as PlayTween stores it first.
    if (setDefaultPosition) badge->transform->SetLocalPosition(*_notificationDefaultPosition);
    // The tween may have been stopped halfway, at a larger scale.
    badge->transform->SetLocalScale(Vector3::One());
}

void UpgradeTypeButtonPerformancePartNotificationUI::ShowNotification() {
    object->SetActive(true);
    PlayTween(object);
}

void UpgradeTypeButtonPerformancePartNotificationUI::HideNotification() { HideNotification(object); }
