// Where the letters of a text stand.
#pragma once

#include "engine/ui/alignment.h"
#include "engine/ui/font.h"
#include "engine/ui/rich_text.h"

struct TextLook {
    Font* font = nullptr;
    float size = 0;
    float letterSpacing = 0;     // ems
    float lineSpacing = 1;
    Alignment alignment = Alignment::UpperLeft;
    bool wraps = false;
    bool cuts = false;           // ends with "…" where the space ends
};

struct TextLayout {
    struct Letter {
        char32_t character;
        Font* font;
        float x, y;              // of the pen, from the upper left corner of the space; y is negative below it
        float size, advance;
        int source;              // which of the text's letters; -1 for the "…"

        // Its picture: from the upper left corner of the space, and in the atlas. Nothing for blanks.
        struct Quad {
            Rect place, uv;
        };
        std::optional<Quad> Picture() const;
    };
    struct Line {
        size_t begin, end;       // letters
        float width = 0, ascent = 0, descent = 0;
        float x = 0, baseline = 0;
    };
    std::vector<Letter> letters;
    std::vector<Line> lines;
    Vector2 size;                // that the text takes
    bool fits = true;            // within the space, and without a word that is split

    // Whatever the space is: lines that are too long stay so, unless the look wraps or cuts them.
    void Arrange(const RichText& text, const TextLook& look, Vector2 space);

private:
    void BreakLines(const RichText& text, const TextLook& look, float width);
    void EndLine(size_t end, const TextLook& look);
    void Cut(const TextLook& look, Vector2 space);
    void Place(const TextLook& look, Vector2 space);
};
