#pragma once

#include "engine/ui/alignment.h"
#include "engine/ui/graphic.h"
#include "engine/ui/layout.h"

class Font;
struct RichText;
struct TextLayout;

// A text on the screen, with the tags of rich_text.h.
class Label : public Graphic, public LayoutSource {
public:
    Label();
    ~Label() override;

    const std::string& Text() const { return text; }
    void SetText(std::string_view next);
    float Size() const { return size; }                  // of the letters, in units
    void SetSize(float next) { Set(size, next); }
    const Ref<Font>& GetFont() const;
    void SetFont(const Ref<Font>& next) { Set(font, next); }
    Alignment GetAlignment() const { return alignment; }
    void SetAlignment(Alignment next) { Set(alignment, next); }
    bool Wraps() const { return wraps; }                 // long lines go on below
    void SetWraps(bool on) { Set(wraps, on); }
    bool Cuts() const { return cuts; }                   // ends with "…" when there is no more room
    void SetCuts(bool on) { Set(cuts, on); }
    // Below its size it shrinks so far to fit its rectangle; 0: never.
    float SmallestSize() const { return smallestSize; }
    void SetSmallestSize(float next) { Set(smallestSize, next); }
    bool HasTags() const { return tags; }                // off: every character stands as it is
    void SetHasTags(bool on);
    bool Capitals() const { return capitals; }           // all letters are shown as capitals
    void SetCapitals(bool on);
    float LetterSpacing() const { return letterSpacing; }  // ems
    void SetLetterSpacing(float next) { Set(letterSpacing, next); }
    float LineSpacing() const { return lineSpacing; }      // of the font's line height
    void SetLineSpacing(float next) { Set(lineSpacing, next); }

    // Around the letters, in ems up to 0.1.
    float Outline() const { return outline; }
    void SetOutline(float width) { Change(outline, width); }
    Color OutlineColor() const { return outlineColor; }
    void SetOutlineColor(Color next) { Change(outlineColor, next); }
    Color ShadowColor() const { return shadowColor; }    // below the letters; clear: none
    void SetShadowColor(Color next) { Change(shadowColor, next); }

    // The size of the whole text, on as many lines as it has itself or as the width leaves it.
    Vector2 PreferredSize(float width = INFINITY) const;
    float PreferredWidth(std::string_view candidate) const;  // if it showed another text
    // The id of the link at a point of the screen; empty for none.
    std::string LinkAt(Vector2 pixels) const;
    int LetterCount() const;                             // without tags
    // The left side of a letter and the middle of its line, in the label's space; behind the last one for its count.
    Vector2 PlaceOf(int letter) const;
    int LetterAt(Vector2 point) const;                   // before which letter a text cursor at this point stands

    void BuildMesh(UiMesh& mesh) override;
    Texture* GetGlyphs() const override;
    LayoutSize WantedSize(Axis axis) const override;

    static void StylesChanged();                         // what <style> stands for is something else now

    void OnEnable() { Layout::Changed(Place()); }
    void OnDisable() { Layout::Changed(Place()); }

private:
    template <class T>
    void Set(T& member, std::type_identity_t<T> value) {
        if (Change(member, std::move(value))) Rearrange();
    }
    void Rearrange();
    void ReadAnew();
    const RichText& Read() const;
    const TextLayout& Arranged() const;

    std::string text;
    Ref<Font> font;
    float size = 24, smallestSize = 0;
    Alignment alignment = Alignment::MiddleLeft;
    bool wraps = false, cuts = false, tags = true, capitals = false;
    float letterSpacing = 0, lineSpacing = 1;
    float outline = 0;
    Color outlineColor = Color::Black();
    Color shadowColor = Color::Clear();

    // A text that changes in every frame keeps their memory.
    mutable std::unique_ptr<RichText> read;
    mutable std::unique_ptr<TextLayout> arranged;
    mutable bool isRead = false, isArranged = false;
    mutable Vector2 arrangedFor;
};
