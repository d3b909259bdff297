/*
 * Builds short notices with an icon of their own or the one for their type, and sends those about
 * other players to the event manager with translated texts.
 */
#include "foundation/helpers/in_game_notification.h"

#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/holders/ui_elements_constants_holder.h"

// Takes the icon from the shared holder, so that has to be there before a notice is made this way.
InGameNotification::InGameNotification(Type type, std::string title, std::string message)
    : InGameNotification(type, UIElementsConstantsHolder_SO::Instance()->notificationTypeSprites.At(type), std::move(title),
                         std::move(message)) {}

InGameNotification::InGameNotification(Type type, Ref<Sprite> icon, std::string title, std::string message)
    : type(type), IconSprite(std::move(icon)), Title(std::move(title)), Message(std::move(message)) {}

// The parameters fill the message only; the title is translated without them.
void MultiplayerInGameNotification::Show(const List<std::pair<std::string, std::string>>& parameters) const {
    Quenbrel::Common::EventManager::ShowInGameNotification(
        New<InGameNotification>(InGameNotification::Type::Info, iconSprite, LocalizationHelper::GetTranslation(titleLocalizeKey),
                                LocalizationHelper::GetTranslation(descLocalizeKey, parameters)));
}
