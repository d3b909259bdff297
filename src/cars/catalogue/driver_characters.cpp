#include "cars/catalogue/driver_characters.h"

DESCRIBE(DriverCharacter_SO) {
    Field("id", &DriverCharacter_SO::id);
    Field("displayName", &DriverCharacter_SO::displayName);
    Field("playerPrefabRef", &DriverCharacter_SO::playerPrefabRef);
    Field("aiPrefabRef", &DriverCharacter_SO::aiPrefabRef);
    Field("aiGripCenter", &DriverCharacter_SO::aiGripCenter);
    Field("skeletonVersion", &DriverCharacter_SO::skeletonVersion);
    Field("eyeInHead", &DriverCharacter_SO::eyeInHead);
    Field("eyeFromSocket", &DriverCharacter_SO::eyeFromSocket);
    Field("pelvisOffset", &DriverCharacter_SO::pelvisOffset);
}
DESCRIBE(DriverCharacterCatalog_SO) {
    Field("defaultCharacter", &DriverCharacterCatalog_SO::defaultCharacter).MayBeEmpty();
    Field("characters", &DriverCharacterCatalog_SO::characters);
}

Ref<DriverCharacter_SO> DriverCharacterCatalog_SO::Default() const {
    return defaultCharacter || characters.empty() ? defaultCharacter : characters[0];
}

Ref<DriverCharacter_SO> DriverCharacterCatalog_SO::Find(std::string_view id) const {
    for (const auto& character : characters)
        if (character && character->id == id) return character;
    return {};
}
