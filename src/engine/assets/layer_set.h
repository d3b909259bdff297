#pragma once

#include "engine/standard.h"

// A mask of layers. In content it stands as their names: "Traffic | Torvex_Vehicle".
struct LayerSet {
    uint32_t mask = 0;

    bool Contains(int layer) const { return (mask >> layer & 1) != 0; }
    operator uint32_t() const { return mask; }

    std::string ToText() const;
    static std::optional<LayerSet> FromText(std::string_view text);  // none when a name is unknown
};
