#pragma once

#include "engine/render/renderer.h"
#include "engine/ui/alignment.h"

class Font;

// A text on a thing in the scene: a licence plate, a sign. It is read looking along the object's z, and lit like paint.
// It knows no tags: players write some of these.
class WorldText : public Renderer {
public:
    WorldText();

    const std::string& Text() const { return text; }
    void SetText(std::string next) { Change(text, std::move(next)); }
    float Size() const { return size; }                // of the letters, in metres
    void SetSize(float next) { Change(size, next); }
    float Widest() const { return widest; }            // metres; a longer text becomes smaller. 0: as long as it is
    void SetWidest(float next) { Change(widest, next); }
    const Ref<Font>& GetFont() const { return font; }  // none: the interface's own
    void SetFont(const Ref<Font>& next) { Change(font, next); }
    Alignment GetAlignment() const { return alignment; }  // of the text about the object's place
    void SetAlignment(Alignment next) { Change(alignment, next); }
    Color GetColor() const { return OwnColor().value_or(Color::White()); }
    void SetColor(Color color) { SetOwnColor(color); }
    float Glow() const { return glow; }  // light of its own, as a multiple of its colour
    void SetGlow(float next);

    Bounds LocalBounds() const override;
    Mesh* DrawnMesh() const override;

private:
    template <class T>
    void Change(T& member, std::type_identity_t<T> value) {
        if (std::exchange(member, value) != value) changed = true;
    }
    void Build() const;

    std::string text;
    Ref<Font> font;
    float size = 0.1f, widest = 0, glow = 0;
    Alignment alignment = Alignment::MiddleCenter;
    mutable Ref<Mesh> mesh;
    mutable bool changed = true;
    mutable int lettersAge = 0;
};
