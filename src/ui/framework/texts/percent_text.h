#pragma once

#include "foundation/helpers/localization_helper.h"

// "25%", or wherever the player's language puts the sign.
inline std::string PercentText(int percent) {
    return LocalizationHelper::GetTranslation("PERCENT_X", {{"X", std::to_string(percent)}});
}
