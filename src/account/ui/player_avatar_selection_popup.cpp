#include "account/ui/player_avatar_selection_popup.h"

#include "cars/catalogue/profile_avatars.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"

void PlayerAvatarSelectionPopup::TryEnqueue() {
    const char* name = PopUpNameStrings::AvatarSelectionPopup;
    if (!Assets::Exists(name) || GlobalVariablesHolder_SO::Instance()->PlayedRaceCount < 1) return;
    if (AllUserProfileAvatars_SO::Instance()->IsDefaultActive())
        Quenbrel::UI::EventManager::AddPopUpToQueue(name, {}, false, true, QueuePriority, true);
}
