#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/app.h"

class Track_SO : public DataAsset {
public:
    SceneNames sceneName = SceneNames::LasVegas_Day;  // in which it lies
};
