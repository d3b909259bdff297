// Tells the player when his progress cannot be saved: he may want to make room before he wins anything more. And when a part of
// it could not be read.
#include "app/save/save_manager.h"
#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/ui_events.h"

namespace {

void Warn(const char* key) {
    Quenbrel::UI::EventManager::ShowWarningInfoPopUp(LocalizationHelper::GetTranslation("ATTENTION"),
                                                     LocalizationHelper::GetTranslation(key), true, {}, true);
}

void WarnOfUnsavedProgress() { Warn("POP_UP/NOT_SAVED"); }

void WarnOfUnreadProgress() {
    static bool told = false;
    if (std::exchange(SaveManager::LostAPart, false) || (!told && Preferences::WereDamaged())) told = true, Warn("POP_UP/NOT_READ");
}

const AtStart listenToTheStore(StartMoment::BeforeFirstScene, [] {
    Preferences::OnUnwritable += WarnOfUnsavedProgress;
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady += WarnOfUnreadProgress;
});

}  // namespace
