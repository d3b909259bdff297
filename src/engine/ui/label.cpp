/*
 * Takes text to a mesh in three steps, each done only when it is asked for: Read parses it into
 * letters with formats, Arranged places them for the present size of the rectangle, and BuildMesh
 * makes quads of them. ReadAnew makes all three stale, Rearrange only the placing. Questions about
 * letters and links go through Arranged as well, so their answers match what is drawn. Preferred
 * sizes are measured apart from it and leave the label's own layout alone.
 */
#include "engine/ui/label.h"

#include "engine/objects/scene.h"
#include "engine/text/translations.h"
#include "engine/text/utf8.h"
#include "engine/ui/detail/text_layout.h"

DESCRIBE(Label) {
    Property("text", &Label::Text, &Label::SetText);
    Property("font", [](const Label& label) { return label.GetFont(); }, &Label::SetFont).MayBeEmpty();
    Property("size", &Label::Size, &Label::SetSize);
    Property("smallestSize", &Label::SmallestSize, &Label::SetSmallestSize);
    Property("alignment", &Label::GetAlignment, &Label::SetAlignment);
    Property("wraps", &Label::Wraps, &Label::SetWraps);
    Property("cuts", &Label::Cuts, &Label::SetCuts);
    Property("tags", &Label::HasTags, &Label::SetHasTags);
    Property("capitals", &Label::Capitals, &Label::SetCapitals);
    Property("letterSpacing", &Label::LetterSpacing, &Label::SetLetterSpacing);
    Property("lineSpacing", &Label::LineSpacing, &Label::SetLineSpacing);
    Property("outline", &Label::Outline, &Label::SetOutline);
    Property("outlineColor", &Label::OutlineColor, &Label::SetOutlineColor);
    Property("shadowColor", &Label::ShadowColor, &Label::SetShadowColor);
}

namespace {

constexpr float kBold = 0.02f;          // ems by which <b> thickens a stroke
constexpr float kSlant = 0.2f;          // of <i>: to the right, for each em up
constexpr float kShadowSoftness = 0.06f;  // ems
constexpr Vector2 kShadowAway{0.03f, -0.05f};
constexpr float kSmallestStep = 0.25f;  // units between the sizes that are tried

float FieldValue(float ems) { return ems / (2 * Font::kRim); }

}  // namespace

// Pointers pass through text to the control beneath it, unless this is switched on again.
Label::Label() { raycastTarget = false; }
Label::~Label() = default;

const Ref<Font>& Label::GetFont() const { return font ? font : Font::Default(); }
Texture* Label::GetGlyphs() const { return Font::Atlas().Get(); }

void Label::Rearrange() {
    isArranged = false;
    // Another text or style can want another size, so the layout around the label has to hear of
    // it.
    Layout::Changed(Place());
}
void Label::ReadAnew() {
    isRead = false;
    SetDirty();
    Rearrange();
}
void Label::SetText(std::string_view next) {
    if (text == next) return;
    text = next;
    ReadAnew();
}
void Label::SetHasTags(bool on) {
    if (std::exchange(tags, on) != on) ReadAnew();
}
void Label::SetCapitals(bool on) {
    if (std::exchange(capitals, on) != on) ReadAnew();
}
void Label::StylesChanged() {
    for (const Ref<Label>& label : Scenes::FindAll<Label>(true)) label->ReadAnew();
}

// --- letters and their places ---

namespace {
RichText ReadText(std::string_view text, bool tags, bool capitals, RichText room = {}) {
    RichText read = tags ? RichText::Read(text, std::move(room)) : RichText::Plain(text, std::move(room));
    if (!capitals) return read;
    [[clang::no_destroy]] static std::u32string characters;
    characters.clear();
    for (const RichText::Letter& letter : read.letters) characters += letter.character;
    characters = Translations::InCapitals(std::move(characters));
    // Letter i takes character i and keeps its format, so InCapitals has to give back exactly one
    // character for each that it got.
    for (size_t i = 0; i < characters.size(); ++i) read.letters[i].character = characters[i];
    return read;
}
}  // namespace

const RichText& Label::Read() const {
    if (!read) read = std::make_unique<RichText>();
    if (!isRead) *read = ReadText(text, tags, capitals, std::move(*read));
    isRead = true;
    return *read;
}

namespace {
TextLook LookOf(const Label& label, float size, bool wraps, bool cuts) {
    return {label.GetFont().Get(), size, label.LetterSpacing(), label.LineSpacing(), label.GetAlignment(), wraps, cuts};
}

Vector2 SizeOf(const RichText& text, const TextLook& look, float width = 0) {
    // One layout serves all measuring, so only the size is handed out; the next call overwrites
    // the rest.
    [[clang::no_destroy]] static TextLayout layout;
    layout.Arrange(text, look, {width, 0});
    return layout.size;
}
}  // namespace

const TextLayout& Label::Arranged() const {
    const RichText& letters = Read();
    const Vector2 space = Place().Size();
    if (!arranged) arranged = std::make_unique<TextLayout>();
    TextLayout& layout = *arranged;
    // The size is compared here as well, so a rectangle that has changed gets a new layout even if
    // nobody called Rearrange.
    if (isArranged && arrangedFor == space) return layout;
    const auto arrange = [&](float at, bool cut) { layout.Arrange(letters, LookOf(*this, at, wraps, cut), space); };
    arrange(size, false);
    if (!layout.fits && smallestSize > 0 && smallestSize < size) {
        float low = smallestSize, high = size;
        // Halves the range until it is narrow enough: from 10 to 18 that takes five tries. low is
        // the largest size known to fit, or smallestSize if none did.
        while (high - low > kSmallestStep) {
            const float middle = (low + high) / 2;
            arrange(middle, false);
            (layout.fits ? low : high) = middle;
        }
        // The last try may have been one that did not fit, so low is arranged again. smallestSize
        // itself was never tried and may need the cut.
        arrange(low, cuts);
    } else if (!layout.fits && cuts) {
        arrange(size, true);
    }
    isArranged = true, arrangedFor = space;
    return layout;
}

Vector2 Label::PreferredSize(float width) const {
    const bool bound = width < INFINITY;
    // Measures at the full size and uncut, so the wish does not depend on how far the text was
    // shrunk to fit its present space. A width of 0 stands for no limit.
    return SizeOf(Read(), LookOf(*this, size, wraps && bound, false), bound ? width : 0);
}
float Label::PreferredWidth(std::string_view candidate) const {
    return SizeOf(ReadText(candidate, tags, capitals), LookOf(*this, size, false, false)).x;
}

LayoutSize Label::WantedSize(Axis axis) const {
    // Rounded up, since a fraction too little would break the line: 83.2 asks for 84.
    if (axis == Axis::Horizontal) return {0, std::ceil(PreferredSize().x), -1};
    // The height follows from the width that the label has now, so the horizontal axis has to be
    // settled first.
    return {0, std::ceil(PreferredSize(Place().Size().x).y), -1};
}

int Label::LetterCount() const { return static_cast<int>(Read().letters.size()); }

Vector2 Label::PlaceOf(int letter) const {
    const TextLayout& layout = Arranged();
    const Rect rect = GetRect();
    for (const TextLayout::Line& line : layout.lines) {
        const bool last = &line == &layout.lines.back();
        // Halfway between the line's top and bottom: with an ascent of 16 and a descent of 4, 6
        // above the baseline.
        const float middle = rect.Top() + line.baseline + (line.ascent - line.descent) / 2;
        // Takes the first placed letter at or after the wanted one, so an index that has no place
        // of its own gets that of the next.
        for (size_t i = line.begin; i < line.end; ++i)
            if (layout.letters[i].source >= letter) return {rect.x + layout.letters[i].x, middle};
        if (!last) continue;
        const bool empty = line.begin == line.end;
        // Past the last letter: its right edge, or the line's start when the line is empty.
        return {rect.x + (empty ? line.x : layout.letters[line.end - 1].x + layout.letters[line.end - 1].advance), middle};
    }
    return rect.Center();
}

int Label::LetterAt(Vector2 point) const {
    const TextLayout& layout = Arranged();
    const Rect rect = GetRect();
    for (const TextLayout::Line& line : layout.lines) {
        // Lines run downwards, so the first whose bottom is not above the point is taken. Points
        // over the first line count to it, and points under the last to the last.
        if (&line != &layout.lines.back() && point.y - rect.Top() < line.baseline - line.descent) continue;
        // The half decides: with a letter at 100 that is 10 wide, 104 gives this letter and 106
        // moves on to the next.
        for (size_t i = line.begin; i < line.end; ++i)
            if (point.x < rect.x + layout.letters[i].x + layout.letters[i].advance / 2)
                return std::max(0, layout.letters[i].source);
        break;
    }
    return LetterCount();
}

std::string Label::LinkAt(Vector2 pixels) const {
    const TextLayout& layout = Arranged();
    const RichText& letters = Read();
    const Vector2 point = Place().FromScreen(pixels);
    const Rect rect = GetRect();
    for (const TextLayout::Line& line : layout.lines)
        for (size_t i = line.begin; i < line.end; ++i) {
            const TextLayout::Letter& letter = layout.letters[i];
            // Without a source it stands for no letter of the text, and so has no format to look
            // up.
            if (letter.source < 0) continue;
            const int link = letters.formats[letters.letters[static_cast<size_t>(letter.source)].format].link;
            // As high as the line and as wide as the advance, so the gaps within and between
            // letters can be hit too.
            const Rect place{rect.x + letter.x, rect.Top() + line.baseline - line.descent, letter.advance,
                             line.ascent + line.descent};
            if (link >= 0 && place.Contains(point)) return letters.links[static_cast<size_t>(link)];
        }
    return {};
}

// --- the mesh ---

void Label::BuildMesh(UiMesh& mesh) {
    const TextLayout& layout = Arranged();
    const RichText& letters = Read();
    const Rect rect = GetRect();
    static const LetterFormat plain;

    struct Look {
        Color own, rim;
        float edge, rimEdge, softness;
    };
    auto add = [&](const TextLayout::Letter& letter, Vector2 away, const Look& look, bool slanted) {
        auto picture = letter.Picture();
        if (!picture) return;
        // The baseline moves along with the shadow, so a slanted letter and its shadow lean alike.
        const float baseline = rect.Top() + letter.y + away.y * letter.size;
        picture->place.x += rect.x + away.x * letter.size;
        picture->place.y += rect.Top() + away.y * letter.size;
        for (UiVertex& corner : mesh.AddQuad(picture->place, picture->uv, look.own)) {
            corner.extra = {look.edge, look.rimEdge, look.softness, UiDrawing::kGlyph};
            corner.second = ToBytes(look.rim);
            // Leans about the baseline: a corner 10 above it moves 2 to the right, one below it
            // moves left.
            if (slanted) corner.position.x += (corner.position.y - baseline) * kSlant;
        }
    };

    // The shadows of all letters come first, so none falls over a neighbouring letter.
    for (bool shadow : {true, false}) {
        if (shadow && shadowColor.a <= 0) continue;
        for (const TextLayout::Letter& letter : layout.letters) {
            const RichText::Letter* source = letter.source < 0 ? nullptr : &letters.letters[static_cast<size_t>(letter.source)];
            const LetterFormat& format = source ? letters.formats[source->format] : plain;
            // A format's color takes over the label's alpha, so colored letters fade together with
            // the rest.
            Color own = format.color ? format.color->WithAlpha(GetColor().a) : GetColor();
            if (source && source->sprite >= 0 && !source->tinted)
                own = TextSprites::All().sprites[static_cast<size_t>(source->sprite)].color.WithAlpha(GetColor().a);
            own.a *= format.alpha;
            // A lower value lies further out: bold moves the edge from 0.5 to 0.42, and an outline
            // of 0.05 ems moves the rim on to 0.22. The field ends at 0, so both together have
            // kRim ems to spend.
            const float edge = 0.5f - FieldValue(format.bold ? kBold : 0);
            const float rimEdge = edge - FieldValue(outline);
            if (shadow) {
                const Color dark = shadowColor.WithAlpha(shadowColor.a * own.a);
                // Both edges are the rim's, so the shadow is as wide as the letter with its
                // outline.
                add(letter, kShadowAway, {dark, dark, rimEdge, rimEdge, FieldValue(kShadowSoftness)}, format.slanted);
                continue;
            }
            const Color rim = outline > 0 ? outlineColor.WithAlpha(outlineColor.a * own.a) : own;
            add(letter, {}, {own, rim, edge, rimEdge, 0}, format.slanted);
            if (format.underlined) {
                // At size 20 the line is 1.2 thick and its lower side is 3 below the baseline. It
                // spans the advance and is drawn for blanks too, so it runs on between words.
                const float thickness = letter.size * 0.06f;
                mesh.AddQuad({rect.x + letter.x, rect.Top() + letter.y - thickness * 2.5f, letter.advance, thickness}, {}, own);
            }
        }
    }
}
