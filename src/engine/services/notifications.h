// Messages that the device shows while the game is closed.
#pragma once

#include "engine/services/service.h"

enum class NotificationPermission { NotRequested, Pending, Allowed, Denied, DeniedDontAskAgain, BlockedForApp };

class Notifications : public Service<Notifications> {
public:
    virtual NotificationPermission Permission() const = 0;
    virtual void RequestPermission() = 0;  // the player is asked; the permission is Pending until the answer
};
