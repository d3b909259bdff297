/*
 * Draws decal images and icons from outlines, an icon and text. Make first gathers in a Coverage
 * how much of each pixel is inked, shape by shape and then the letters, and only afterwards mixes
 * ink and ground colours by those shares. The result is a sprite, from which TextureOfStencil
 * takes the bare texture.
 */
#include "cars/paint/stencil.h"

#include "engine/objects/life.h"
#include "engine/render/texture.h"
#include "engine/text/utf8.h"
#include "engine/ui/font.h"
#include "engine/ui/sprite.h"
#include "models/outline.h"

DESCRIBE(Stencil::Shape) {
    FIELD(corners);
    FIELD(smoothing);
    FIELD(isHole);
    FIELD(copies);
    FIELD(step);
}
DESCRIBE(Stencil) {
    FIELD(width);
    FIELD(height);
    FIELD(shapes);
    FIELD(icon);
    FIELD(text);
    FIELD(inkHeight);
    FIELD(color);
    FIELD(lowerColor);
    FIELD(background);
}

namespace {

// From the left edge of a letter to that of the next, so that their inks are nowhere closer than a gap. Their boxes would leave
// holes between slanted letters.
int StepBetween(const Image& letter, const Image& next) {
    constexpr float kGap = 0.08f;  // of the height
    int touching = 0;
    for (int y = 0; y < std::min(letter.height, next.height); ++y) {
        // The ends of the ink in this row, where alpha reaches one half.
        int end = letter.width, start = 0;
        while (end > 0 && letter.ColorAt(end - 1, y).a < 0.5f) --end;
        while (start < next.width && next.ColorAt(start, y).a < 0.5f) ++start;
        // The row that needs the most room decides. If the ink ends at 40 and the next letter's
        // begins at 5, the two touch at a step of 35. A row without ink in the first letter asks
        // for nothing.
        touching = std::max(touching, end - start);
    }
    return touching + RoundToInt(kGap * static_cast<float>(letter.height));
}

// How much of each pixel is covered, 0 to 1.
class Coverage {
public:
    Coverage(int width, int height) : width(width), height(height), shares(static_cast<size_t>(width * height)) {}
    float& At(int x, int y) { return shares[static_cast<size_t>(y * width + x)]; }

    // Between every other crossing of a line through the picture; several lines for each row smooth the edges.
    void Fill(const std::vector<Vector2>& corners, Vector2 offset, float amount) {
        constexpr int kLines = 4;
        // Height is the unit for x as well as y, so shapes keep their proportions: in a picture
        // twice as wide as high, x runs from 0 to 2.
        const auto scale = static_cast<float>(height);
        for (int line = 0; line < height * kLines; ++line) {
            const float y = (static_cast<float>(line) + 0.5f) / (scale * kLines) - offset.y;
            std::vector<float> crossings;
            // Each edge joins corner j to corner i, beginning with the one that closes the
            // outline. A corner exactly on the line counts as below it, so crossings come in even
            // numbers, and level edges drop out before Remap could divide by zero.
            for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++)
                if ((corners[i].y > y) != (corners[j].y > y))
                    crossings.push_back((Remap(y, corners[i].y, corners[j].y, corners[i].x, corners[j].x) + offset.x) * scale);
            // Edges come in the order of the outline, but the spans need neighbours from left to
            // right.
            std::sort(crossings.begin(), crossings.end());
            for (size_t i = 0; i + 1 < crossings.size(); i += 2)
                AddSpan(line / kLines, crossings[i], crossings[i + 1], amount / kLines);
        }
    }

    // Side by side, in the middle.
    void Write(const std::vector<Image>& letters) {
        std::vector<int> steps;
        for (size_t i = 0; i < letters.size(); ++i)
            steps.push_back(i + 1 < letters.size() ? StepBetween(letters[i], letters[i + 1]) : letters[i].width);
        // Negative when the letters are wider than the picture; the loops below then skip the
        // pixels that fall outside.
        int left = (width - std::accumulate(steps.begin(), steps.end(), 0)) / 2;
        for (size_t i = 0; i < letters.size(); ++i) {
            const Image& letter = letters[i];
            const int bottom = (height - letter.height) / 2;
            for (int y = std::max(0, -bottom); y < std::min(letter.height, height - bottom); ++y)
                for (int x = std::max(0, -left); x < std::min(letter.width, width - left); ++x) {
                    // A clear pixel changes nothing, so the overlapping boxes of close letters do
                    // not wipe each other out. On a full share, alpha 0.25 leaves 0.75.
                    float& share = At(left + x, bottom + y);
                    share = std::abs(share - letter.ColorAt(x, y).a);  // on a shape they are cut out of it
                }
            left += steps[i];
        }
    }

private:
    void AddSpan(int row, float from, float to, float amount) {
        for (int x = std::max(0, FloorToInt(from)); x < std::min(width, CeilToInt(to)); ++x) {
            const auto left = static_cast<float>(x);
            // Pixels at the ends count by the part covered: a span from 2.25 to 4.5 adds 0.75, 1
            // and 0.5 of the amount to pixels 2, 3 and 4. The clamp keeps overlapping shapes at 1
            // and holes at 0.
            At(x, row) = Clamp01(At(x, row) + amount * (std::min(to, left + 1) - std::max(from, left)));
        }
    }

    int width, height;
    std::vector<float> shares;
};

std::vector<Image> LettersOf(const Stencil& stencil) {
    // The letters' size in pixels: inkHeight is a share of the picture's height.
    const int em = RoundToInt(stencil.inkHeight * static_cast<float>(stencil.height));
    std::vector<Image> letters;
    if (!stencil.icon.empty()) {
        const Ref<Font> icons = Assets::Load<Font>("Icons");
        if (!icons->Named(stencil.icon)) throw ContentError(stencil.name + ": there is no icon \"" + stencil.icon + "\"");
        letters.push_back(icons->Picture(icons->Named(stencil.icon), em));
    }
    for (char32_t letter : ToCharacters(stencil.text)) letters.push_back(Assets::Load<Font>("Title")->Picture(letter, em));
    return letters;
}

}  // namespace

Ref<Object> Stencil::Make() {
    Coverage coverage(width, height);
    // The order of the list counts: a hole takes away only what earlier shapes have laid down, and
    // a later shape can fill it again.
    for (const Shape& shape : shapes) {
        const Outline outline(shape.corners, shape.smoothing);
        for (int copy = 0; copy < shape.copies; ++copy)
            coverage.Fill(outline.Corners(), shape.step * static_cast<float>(copy), shape.isHole ? -1 : 1);
    }
    coverage.Write(LettersOf(*this));

    Image image(width, height);
    for (int y = 0; y < height; ++y) {
        const float up = static_cast<float>(y) / static_cast<float>(height);
        const Color ink = Lerp(lowerColor.value_or(color), color, up);
        // Without a background the ground is the ink's own colour at alpha 0, so half-covered
        // edges fade out without a dark rim. With one, it darkens to 55 percent at row 0 while its
        // alpha stays the same.
        const Color ground =
            background.a > 0 ? Lerp(background * 0.55f, background, up).WithAlpha(background.a) : ink.WithAlpha(0);
        for (int x = 0; x < width; ++x) image.SetColor(x, y, Lerp(ground, ink, coverage.At(x, y)));
    }
    const Ref<Texture> texture = New<Texture>(std::move(image));
    texture->name = name;
    texture->SetWrap(Wrap::Clamp);
    return New<Sprite>(texture);
}

DESCRIBE(TextureOfStencil) { FIELD(stencil); }

// Relies on Stencil::Make answering a Sprite; another kind of result there would need a change
// here.
Ref<Object> TextureOfStencil::Make() { return stencil->Product().As<Sprite>()->texture; }
