/*
 * Settles which name and figure a driver shows, and builds the translation keys of a boss's lines.
 * A plain driver takes the figure of his avatar only when he has none of his own, while a boss
 * with an avatar takes name and figure from it first. IdentityFromAvatar switches between the two,
 * and the patrol driver turns it off.
 */
#include "career/catalogue/driver.h"

#include "account/skarvolt_account.h"
#include "career/catalogue/ai_car_holder.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/driver_characters.h"
#include "cars/catalogue/profile_avatars.h"
#include "engine/text/translations.h"
#include "engine/ui/rich_text.h"
#include "foundation/helpers/localization_helper.h"

// The police keep their paint as a boss does, but their picture makes none of them.
class Patrol_Driver_SO : public Boss_Driver_SO {
public:
    std::string DriverName() const override { return Translations::OfName("DRIVER NAME", driverName); }
    bool IdentityFromAvatar() const override { return false; }
};

DESCRIBE(Driver_SO) {
    FIELD(driverName);
    FIELD(userProfileAvatar).MayBeEmpty();
    FIELD(userProfileAvatarFrame).MayBeEmpty();
    FIELD(character).MayBeEmpty();
}
DESCRIBE(Boss_Driver_SO) { FIELD(driverNameForTranslationKey); }
DESCRIBE(Patrol_Driver_SO) {}
DESCRIBE(AICarHolder) {
    FIELD(driver).MayBeEmpty();
    FIELD(carDatabase).MayBeEmpty();
    FIELD(CarPlayerType);
    FIELD(SpawnIndex);
    FIELD(GhostData);
}

Ref<DriverCharacter_SO> Driver_SO::Character() const {
    return character || !userProfileAvatar ? character : userProfileAvatar->driverCharacter;
}

void Driver_SO::SetData(std::string newName, Ref<UserProfileAvatar> avatar, Ref<UserProfileAvatarFrame> frame) {
    driverName = std::move(newName);
    userProfileAvatar = std::move(avatar);
    userProfileAvatarFrame = std::move(frame);
}

std::string Boss_Driver_SO::DriverName() const { return IdentityFromAvatar() ? userProfileAvatar->itemName : driverName; }

Ref<DriverCharacter_SO> Boss_Driver_SO::Character() const {
    // A patrol driver falls through to the base method, where his avatar's figure still serves if
    // he has no character.
    return IdentityFromAvatar() ? userProfileAvatar->driverCharacter : Driver_SO::Character();
}

std::string Boss_Driver_SO::GetDriverName() const {
    // A fixed key keeps the lines of a boss found even when his shown name comes from an avatar.
    return driverNameForTranslationKey.empty() ? DriverName() : driverNameForTranslationKey;
}

std::string Boss_Driver_SO::GetMessage(std::string_view suffix) const {
    const std::string player = RichText::Literally(Quenbrel::Backend::SkarvoltAccount::DisplayName());
    // For a boss keyed RAY and the suffix FIND_ME the key is BOSS_DIALOGUES/RAY__FIND_ME.
    return LocalizationHelper::GetTranslation(Format("BOSS_DIALOGUES/{0}__{1}", GetDriverName(), suffix), {{"username", player}});
}
