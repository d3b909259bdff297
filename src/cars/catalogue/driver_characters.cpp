/*
 * Describes the driver characters' fields and looks characters up in their catalog, by id or as
 * the default.
 */
#include "cars/catalogue/driver_characters.h"

DESCRIBE(DriverCharacter_SO) {
    FIELD(id);
    FIELD(displayName);
    FIELD(playerPrefabRef);
    FIELD(aiPrefabRef);
    FIELD(aiGripCenter);
    FIELD(skeletonVersion);
    FIELD(eyeInHead);
    FIELD(eyeFromSocket);
    FIELD(pelvisOffset);
}
DESCRIBE(DriverCharacterCatalog_SO) {
    FIELD(defaultCharacter).MayBeEmpty();
    FIELD(characters);
}

// Null when there is neither a default nor a list entry.
Ref<DriverCharacter_SO> DriverCharacterCatalog_SO::Default() const {
    return defaultCharacter || characters.empty() ? defaultCharacter : characters[0];
}

// Empty entries are skipped; of characters with the same id the first wins, and an unknown id
// gives null.
Ref<DriverCharacter_SO> DriverCharacterCatalog_SO::Find(std::string_view id) const {
    for (const auto& character : characters)
        if (character && character->id == id) return character;
    return {};
}
