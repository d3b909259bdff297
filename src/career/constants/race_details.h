// What the menus tell of categories and game modes: keys of texts, and pictures. A picture that is a text is an address.
#pragma once

#include "engine/math/vector.h"
#include "foundation/helpers/sprite_provider.h"

struct CategoryDetail {
    std::string categoryNameKey, categoryInfoKey, categoryObjectiveDetailKey;
    SpriteProvider categoryIconProvider, categoryCornerIconProvider;
};
struct WeeklyCategoryDetail : CategoryDetail {
    std::string weekCoverImage;
};

struct RaceModeIdentity {
    std::string nameKey, infoKey, inGameCustomHeaderKey;
    SpriteProvider inGameHealthBarIcon, inGameHealthBarBG;
    SpriteProvider iconProvider, iconBigProvider, iconRaceCardProvider;
};
struct GameModeDetail : RaceModeIdentity {
    std::string coolImage, coolImageBig, coolImageNight, coolImageBigNight;
};
struct DeliveryIdentityDetail : RaceModeIdentity {
    Color raceCardBgColor;
};

struct RaceTypeDetails {
    Ref<Sprite> icon;
    std::string localizationKey;
};

struct CarEventDetails {
    std::string weeklyCarEventThumbnail;
};
