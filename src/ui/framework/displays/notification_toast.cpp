/*
 * Shows a plate for a few seconds when a notification event arrives. Show fills the plate and
 * starts a countdown, and Update runs it down, fades the plate by it and hides it at the end.
 */
#include "ui/framework/displays/notification_toast.h"

#include "engine/time/clock.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/events/common.h"
#include "foundation/helpers/in_game_notification.h"
#include "foundation/sounds/audio_player_ui.h"

DESCRIBE(NotificationToast) {
    FIELD(plate);
    FIELD(icon);
    FIELD(titleText);
    FIELD(messageText);
    FIELD(seconds);
}

void NotificationToast::Awake() {
    subscriptions.Add(Quenbrel::Common::EventManager::OnInGameNotification, Bind<&NotificationToast::Show>(this));
}

void NotificationToast::Show(Ref<InGameNotification> notification) {
    icon->SetSprite(notification->IconSprite);
    titleText->SetText(notification->Title);
    messageText->SetText(notification->Message);
    // Starts clear, so that the plate doesn't flash up before the first Update sets its fade.
    plate->SetAlpha(0);
    plate->object->SetActive(true);
    secondsLeft = seconds;
    AudioPlayerUI_SO::Instance()->PlayNotification();
}

void NotificationToast::Update() {
    constexpr float kFadeSeconds = 0.2f;
    if (secondsLeft <= 0) return;
    secondsLeft -= Time::UnscaledDelta();
    // The nearer end of the countdown sets the fade. With 3 seconds in all, 2.9 left gives 0.1 /
    // 0.2 = 0.5, and so does 0.1 left; in between it is clamped to 1.
    plate->SetAlpha(std::clamp(std::min(secondsLeft, seconds - secondsLeft) / kFadeSeconds, 0.f, 1.f));
    plate->object->SetActive(secondsLeft > 0);
}
