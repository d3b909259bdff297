#include "ui/loading/consent_view_manager.h"

#include "app/boot/reference_manager_global.h"
#include "app/consent/consent_manager.h"
#include "engine/ui/views/game_event.h"
#include "foundation/helpers/ui_names.h"

DESCRIBE(ConsentViewManager) {}

void ConsentViewManager::Start() {
    ReferenceManager_Global::Instance()->consentManager->BeginBootConsent();
    GameEvents::Send(GameEventNameStrings::ConsentApproved);
}
