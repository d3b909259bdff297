// Tells the player when his progress cannot be saved: he may want to make room before he wins anything more.
#include "engine/app/loop.h"
#include "engine/storage/preferences.h"
#include "foundation/helpers/localization_helper.h"
#include "ui/framework/core/ui_events.h"

namespace {

void WarnOfUnsavedProgress() {
    Quenbrel::UI::EventManager::ShowWarningInfoPopUp(LocalizationHelper::GetTranslation("ATTENTION"),
                                                     LocalizationHelper::GetTranslation("POP_UP/NOT_SAVED"), true, {}, true);
}

const AtStart listenToTheStore(StartMoment::BeforeFirstScene, [] { Preferences::OnUnwritable += WarnOfUnsavedProgress; });

}  // namespace
