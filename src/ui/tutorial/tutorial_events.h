// What the tutorial's pop-ups tell its steps.
#pragma once

#include "foundation/events/hub.h"

class TutorialPopupData;

namespace Quenbrel::UI::Tutorial::EventManager {
EVENT(TutorialPopupClosed, Ref<TutorialPopupData>);
EVENT(TutorialYesNoClicked, bool);  // yes
}  // namespace Quenbrel::UI::Tutorial::EventManager
