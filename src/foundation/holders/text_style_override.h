#pragma once

#include "engine/assets/asset.h"

// Text styles that lose their markup while the icons of touch controls are shown.
class TextStyleOverride_SO : public DataAsset {
public:
    struct StyleData {
        std::string name;
    };
    List<StyleData> overrides;
    void Override() const;
};
