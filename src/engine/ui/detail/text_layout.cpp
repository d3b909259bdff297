#include "engine/ui/detail/text_layout.h"

namespace {

constexpr float kHair = 0.01f;  // units by which rounding may make a text longer than its space

Font& Icons() {
    static auto& font = *new Ref<Font>(Assets::Load<Font>("Icons"));
    return *font;
}

TextLayout::Letter LetterOf(const RichText& text, size_t at, const TextLook& look) {
    const RichText::Letter& letter = text.letters[at];
    const LetterFormat& format = text.formats[letter.format];
    const float size = (format.size > 0 ? format.size : look.size) * format.sizeFactor;
    TextLayout::Letter placed{letter.character, look.font, 0, 0, size, 0, static_cast<int>(at)};
    if (letter.sprite >= 0) {
        const TextSprite& sprite = TextSprites::All().sprites[static_cast<size_t>(letter.sprite)];
        placed.font = &Icons();
        placed.character = placed.font->Named(sprite.icon);
        placed.size *= sprite.size;
    }
    if (letter.character == '\n') return placed;
    const float own = placed.font->GlyphOf(placed.character).advance;
    if (format.monospace > 0 && letter.sprite < 0) {
        placed.advance = format.monospace * placed.size;
        placed.x = (format.monospace - own) / 2 * placed.size;  // in the middle of its width
    } else {
        placed.advance = own * placed.size;
    }
    placed.advance += (look.letterSpacing + format.spacing) * placed.size;
    return placed;
}

// Scripts without spaces may break between any two letters.
bool BreaksAnywhere(char32_t character) {
    return (character >= 0x2e80 && character < 0xa000) || (character >= 0xac00 && character < 0xd7b0) ||
           (character >= 0xff00 && character < 0xffe0);
}
bool BreaksAfter(char32_t character) { return character == ' ' || character == '-' || BreaksAnywhere(character); }

}  // namespace

std::optional<TextLayout::Letter::Quad> TextLayout::Letter::Picture() const {
    if (character == '\n') return {};
    const Font::Glyph glyph = font->GlyphOf(character);
    if (glyph.uv.width <= 0) return {};
    const Rect& place = glyph.place;
    return Quad{{x + place.x * size, y + place.y * size, place.width * size, place.height * size}, glyph.uv};
}

void TextLayout::Arrange(const RichText& text, const TextLook& look, Vector2 space) {
    letters.clear(), lines.clear();
    size = {}, fits = true;
    BreakLines(text, look, look.wraps ? space.x : INFINITY);
    if (look.cuts) Cut(look, space);
    Place(look, space);
}

void TextLayout::BreakLines(const RichText& text, const TextLook& look, float width) {
    letters.reserve(text.letters.size());
    lines.push_back({0, 0});
    float x = 0;
    size_t canBreakAt = 0;  // the first letter that could stand on the next line
    for (size_t i = 0; i < text.letters.size(); ++i) {
        Letter letter = LetterOf(text, i, look);
        if (letter.character == '\n') {
            letter.x = x;
            letters.push_back(letter);
            EndLine(letters.size(), look);
            x = 0, canBreakAt = letters.size();
            continue;
        }
        if (BreaksAnywhere(letter.character)) canBreakAt = letters.size();
        if (x + letter.advance > width + kHair && letter.character != ' ' && letters.size() > lines.back().begin) {
            const bool splitsWord = canBreakAt <= lines.back().begin;
            if (splitsWord) fits = false;
            size_t from = splitsWord ? letters.size() : canBreakAt;
            EndLine(from, look);
            const float back = from < letters.size() ? letters[from].x : x;
            for (size_t moved = from; moved < letters.size(); ++moved) letters[moved].x -= back;
            x -= back;
        }
        letter.x += x;
        x += letter.advance;
        letters.push_back(letter);
        if (BreaksAfter(letter.character)) canBreakAt = letters.size();
    }
    EndLine(letters.size(), look);
    lines.pop_back();
}

// Measures the last line, which ends there, and begins the next one.
void TextLayout::EndLine(size_t end, const TextLook& look) {
    Line& line = lines.back();
    line.end = end;
    line.width = 0;
    line.ascent = line.descent = 0;
    for (size_t i = line.begin; i < end; ++i) {
        const Letter& letter = letters[i];
        if (letter.font == look.font) {
            line.ascent = std::max(line.ascent, look.font->Ascent() * letter.size);
            line.descent = std::max(line.descent, look.font->Descent() * letter.size);
        }
        if (letter.character != ' ' && letter.character != '\n') line.width = letter.x + letter.advance;
    }
    if (line.ascent == 0) line.ascent = look.font->Ascent() * look.size, line.descent = look.font->Descent() * look.size;
    lines.push_back({end, end});
}

void TextLayout::Cut(const TextLook& look, Vector2 space) {
    float height = 0;
    size_t fitting = 0;
    for (const Line& line : lines) {
        height += (line.ascent + line.descent) * (fitting ? look.lineSpacing : 1);
        if (fitting && height > space.y + kHair) break;
        ++fitting;
    }
    const bool tooLong = lines[fitting - 1].width > space.x + kHair;
    if (fitting == lines.size() && !tooLong) return;
    lines.resize(fitting);
    Line& last = lines.back();
    Letter dots{U'…', look.font, 0, 0, last.end > last.begin ? letters[last.begin].size : look.size, 0, -1};
    dots.advance = look.font->GlyphOf(dots.character).advance * dots.size;
    while (last.end > last.begin) {
        const Letter& end = letters[last.end - 1];
        if (end.character != ' ' && end.character != '\n' && end.x + end.advance + dots.advance <= space.x + kHair) break;
        --last.end;
    }
    letters.resize(last.end);
    dots.x = last.end > last.begin ? letters.back().x + letters.back().advance : 0;
    letters.push_back(dots);
    last.end = letters.size();
    last.width = dots.x + dots.advance;
}

void TextLayout::Place(const TextLook& look, Vector2 space) {
    for (size_t i = 0; i < lines.size(); ++i) {
        Line& line = lines[i];
        const float height = line.ascent + line.descent;
        size.y += i ? height * look.lineSpacing : height;
        line.baseline = line.descent - size.y;
        size.x = std::max(size.x, line.width);
    }
    fits = fits && size.x <= space.x + kHair && size.y <= space.y + kHair;
    const float down = (space.y - size.y) * ShareAlong(look.alignment, Axis::Vertical);
    for (Line& line : lines) {
        line.x = (space.x - line.width) * ShareAlong(look.alignment, Axis::Horizontal);
        line.baseline -= down;
        for (size_t i = line.begin; i < line.end; ++i) letters[i].x += line.x, letters[i].y = line.baseline;
    }
}
