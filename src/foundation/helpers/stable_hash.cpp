#include "foundation/helpers/stable_hash.h"

#include "engine/text/utf8.h"

uint32_t StableHash(std::string_view text) {
    uint32_t hash = 2166136261u;
    const auto add = [&](uint32_t unit) { hash = (hash ^ unit) * 16777619u; };
    for (const char32_t character : ToCharacters(text)) {
        if (character < 0x10000) {
            add(character);
        } else {
            add(0xD800 + ((character - 0x10000) >> 10));
            add(0xDC00 + (character & 0x3FF));
        }
    }
    return hash;
}
