#pragma once

#include "engine/assets/asset.h"
#include "engine/math/shapes.h"

class Texture;
struct Image;

// A typeface. Its letters are kept as distance fields, so one picture of each is sharp in every size.
// They are made when they are first shown.
class Font : public DataAsset {
public:
    Font();
    ~Font() override;

    // Font files, within the content or with their whole path. The first one that has a letter draws it.
    List<std::string> files;
    float scale = 1;            // of all letters, to match other fonts in size

    // Lengths are in ems: the size of the text is 1.
    struct Glyph {
        float advance = 0;      // to the next letter
        Rect place;             // from the pen on the baseline; with the rim that outlines and glows need
        Rect uv;                // in the atlas; empty for a blank
        Rect ink;               // the letter itself, without the rim
    };
    Glyph GlyphOf(char32_t character);
    char32_t Named(const std::string& glyphName) const;  // of fonts with icons; 0 for none
    std::vector<char32_t> Characters() const;          // all that its first file has
    Image Picture(char32_t character, int emPixels) const;  // of one letter, white on clear and cut to its ink
    float Ascent() const;       // above the baseline
    float Descent() const;      // below it, positive

    // The distance fields of all fonts. A stroke's edge is at 0.5; kRim ems further out the value reaches 0.
    static const Ref<Texture>& Atlas();
    static constexpr float kRim = 0.125f;
    // Grows when the atlas was full and has begun anew: whatever shows letters asks for them again.
    static int AtlasAge();

    static const Ref<Font>& Default();                 // the content's "Body"

private:
    struct Face;
    Glyph Draw(char32_t character) const;
    const Face* FaceFor(char32_t character) const;
    const std::vector<std::unique_ptr<Face>>& Faces() const;

    mutable std::vector<std::unique_ptr<Face>> faces;
    std::unordered_map<char32_t, Glyph> glyphs;
    mutable std::unordered_map<std::string, char32_t> named;
    int glyphsOf = 0;           // the age of the atlas that they are in
};
