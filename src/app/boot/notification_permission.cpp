// Once the game has started, the player is asked, once, whether it may send messages.
#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/members/describe.h"
#include "engine/services/notifications.h"
#include "foundation/events/common.h"

namespace {

// Asks once because the system keeps the answer: after the first request the permission is no
// longer NotRequested, and later starts return here.
Routine RequestPermission() {
    Notifications& notifications = Notifications::Get();
    if (notifications.Permission() != NotificationPermission::NotRequested) co_return;
    notifications.RequestPermission();
    co_await Until([&] { return notifications.Permission() != NotificationPermission::Pending; });
    LogInfo("[Notifications] Permission: " + EnumName(notifications.Permission()));
}

void OnAllGameSystemsAreReady() {
    // Takes itself off the event, which is raised again when the game is reloaded within the same
    // run.
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady -= &OnAllGameSystemsAreReady;
    StartRoutine(RequestPermission());
}

// Registered before the first scene, so the handler is in place when the start raises the event.
const AtStart bootstrap(StartMoment::BeforeFirstScene,
                        [] { Quenbrel::Common::EventManager::OnAllGameSystemsAreReady += &OnAllGameSystemsAreReady; });

}  // namespace
