#include "engine/ui/sprite.h"

#include "engine/render/texture.h"
#include "engine/ui/font.h"

DESCRIBE(Sprite) {
    FIELD(texture).MayBeEmpty();
    FIELD(area);
    FIELD(border);
    FIELD(icon);
}

namespace {
constexpr float kIconSize = 64;
}

const Ref<Sprite>& Sprite::Icon(const std::string& name) {
    static auto& icons = *new std::unordered_map<std::string, Ref<Sprite>>;
    Ref<Sprite>& icon = icons[name];
    if (icon) return icon;
    icon = New<Sprite>();
    icon->name = icon->icon = name;
    return icon;
}

Sprite::Look Sprite::GetLook() const {
    if (!icon.empty()) {
        static auto& font = *new Ref<Font>(Assets::Load<Font>("Icons"));
        const Font::Glyph glyph = font->GlyphOf(font->Named(icon));
        return {{kIconSize, kIconSize},
                glyph.uv,
                {glyph.place.x, glyph.place.y + font->Descent(), glyph.place.width, glyph.place.height}};
    }
    if (!texture) return {};
    const Vector2 whole{static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    if (area.width <= 0) return {whole, {0, 0, 1, 1}};
    return {{area.width, area.height}, {area.x / whole.x, area.y / whole.y, area.width / whole.x, area.height / whole.y}};
}
