// Tells the player when his progress cannot be saved: he may want to make room before he wins anything more. And when a part of
// it was lost.
#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/ui_events.h"

namespace {

void Warn(const std::string& key, bool mainMenuOnly, std::function<void()> onClose = {}) {
    Quenbrel::UI::EventManager::ShowWarningInfoPopUp(LocalizationHelper::GetTranslation("ATTENTION"),
                                                     LocalizationHelper::GetTranslation(key), true, std::move(onClose), mainMenuOnly);
}

void WarnOfUnsavedProgress() { Warn("POP_UP/NOT_SAVED", true); }

void WarnOfLostProgress() {
    if (!Preferences::Has(Preferences::LossKey)) return;
    // Before anything else, also where he has lost all and begins with the first race. Whoever ends the game before he has read
    // it is told the next time.
    Warn(Preferences::GetText(Preferences::LossKey, "POP_UP/NOT_READ"), false, [] { Preferences::Delete(Preferences::LossKey); });
}

const AtStart listenToTheStore(StartMoment::BeforeFirstScene, [] {
    Preferences::OnUnwritable += WarnOfUnsavedProgress;
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady += WarnOfLostProgress;
});

}  // namespace
