// Shows each InGameNotification for a moment, over everything. A new one takes the place of the last.
#pragma once

#include "engine/objects/component.h"
#include "foundation/events/subscriptions.h"

class CanvasGroup;
class InGameNotification;
class Label;
class Picture;

class NotificationToast : public Component {
public:
    Ref<CanvasGroup> plate;
    Ref<Picture> icon;
    Ref<Label> titleText, messageText;
    float seconds = 3;  // with the fades

    void Awake();
    void Update();

private:
    void Show(Ref<InGameNotification> notification);

    float secondsLeft = 0;
    Subscriptions subscriptions{this};
};
