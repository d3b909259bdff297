/*
 * Keeps the player's answer about notifications and asks for it when there is none. The permission
 * goes from NotRequested to Pending and on to the answer, which is remembered for later starts.
 */
#include "engine/services/notifications.h"

#include "engine/core/log.h"
#include "engine/members/describe.h"
#include "engine/services/stand_in.h"

DESCRIBE_ENUM(NotificationPermission, NotRequested, Pending, Allowed, Denied, DeniedDontAskAgain, BlockedForApp);

namespace {

// "notifications": { "answer": "Denied" } tells what the player answers.
class LocalNotifications : public Notifications, StandIn {
public:
    LocalNotifications() : StandIn("notifications", Reached::OnTheDevice) {
        Json known = Remembered("permission");
        // A remembered name that matches no permission leaves NotRequested in place, so the player
        // can be asked again.
        if (known.IsText()) permission = EnumValue<NotificationPermission>(known.AsText()).value_or(permission);
    }
    NotificationPermission Permission() const override { return permission; }
    void RequestPermission() override {
        // Also turns away a second request while the first is Pending, which is why that state is
        // set before Ask begins.
        if (permission != NotificationPermission::NotRequested) return;
        permission = NotificationPermission::Pending;
        Ask();
    }

private:
    Task<> Ask() {
        try {
            co_await Answer("RequestPermission");
            permission = Fact("answer", NotificationPermission::Allowed);
            Remember("permission", EnumName(permission));
        } catch (const ServiceError& error) {
            LogWarning(std::string("Nobody could be asked about notifications: ") + error.what());
            // Nothing is remembered after a failure, and going back from Pending lets a later
            // request try again.
            permission = NotificationPermission::NotRequested;
        }
    }

    NotificationPermission permission = NotificationPermission::NotRequested;
};
const Notifications::Default<LocalNotifications> localNotifications;

}  // namespace
