#include "engine/assets/layer_set.h"

#include <sstream>

#include "engine/assets/content.h"

std::string LayerSet::ToText() const {
    std::string text;
    for (int layer = 0; layer < 32; ++layer)
        if (Contains(layer)) text += (text.empty() ? "" : " | ") + LayerName(layer);
    return text;
}

std::optional<LayerSet> LayerSet::FromText(std::string_view text) {
    LayerSet layers;
    std::istringstream names{std::string(text)};
    for (std::string name; std::getline(names >> std::ws, name, '|');) {
        name.erase(name.find_last_not_of(' ') + 1);
        const uint32_t bit = LayerMask({name});
        if (bit == 0) return {};
        layers.mask |= bit;
    }
    return layers;
}
