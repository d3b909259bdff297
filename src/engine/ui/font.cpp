/*
 * Turns font files into letters that can be drawn, one at a time and on demand. GlyphOf answers
 * from its cache; on a miss, Draw has FaceFor choose an open file, renders the letter with
 * FreeType and puts it into the atlas that all fonts share. Cached glyphs point into that atlas,
 * so they hold only for the age in glyphsOf. Draw takes for granted that faces stand at kEm
 * pixels, so whatever sets another size has to set it back.
 */
#include "engine/ui/font.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/ui/detail/glyph_atlas.h"

DESCRIBE(Font) {
    FIELD(files);
    FIELD(scale);
}

// Owns one FreeType face. The library behind it is made with the first Face and shared by all
// later ones.
struct Font::Face {
    explicit Face(const std::string& path) {
        static FT_Library library = [] {
            FT_Library made = nullptr;
            FT_Init_FreeType(&made);
            return made;
        }();
        if (FT_New_Face(library, path.c_str(), 0, &face)) throw ContentError("the font file " + path + " cannot be read");
        FT_Set_Pixel_Sizes(face, 0, GlyphAtlas::kEm);
    }
    ~Face() { FT_Done_Face(face); }
    // Font units to ems: 1536 units in a font with 2048 to the em are 0.75.
    float Ems(long units) const { return static_cast<float>(units) / static_cast<float>(face->units_per_EM); }

    FT_Face face = nullptr;
};

Font::Font() = default;
Font::~Font() = default;

const Ref<Texture>& Font::Atlas() { return GlyphAtlas::Instance().texture; }
int Font::AtlasAge() { return GlyphAtlas::Instance().age; }

const Ref<Font>& Font::Default() {
    // The reference is never deleted, so it still stands while other statics are destroyed at
    // exit.
    static auto& font = *new Ref<Font>(Assets::Load<Font>("Body"));
    if (!font) throw ContentError("the content has no font \"Body\"");
    return font;
}

const std::vector<std::unique_ptr<Font::Face>>& Font::Faces() const {
    // Starts behind the faces that are already open, so names added to the list later are opened
    // at the next call.
    for (size_t i = faces.size(); i < files.size(); ++i) {
        const std::string& file = files[i];
        const size_t ending = file.rfind('.');
        // The ending goes in on its own: "Fonts/Body.ttf" becomes "Fonts/Body" and ".ttf".
        const std::string path = file.starts_with("/") ? file : Assets::FileOf(file.substr(0, ending), file.substr(ending));
        faces.push_back(std::make_unique<Face>(path));
    }
    if (faces.empty()) throw ContentError("the font " + name + " has no files");
    return faces;
}

const Font::Face* Font::FaceFor(char32_t character) const {
    for (const auto& face : Faces())
        if (FT_Get_Char_Index(face->face, character)) return face.get();
    return nullptr;
}

char32_t Font::Named(const std::string& glyphName) const {
    // The 0 is entered before the search, so a name that is not found is searched and warned about
    // only once.
    auto [at, isNew] = named.try_emplace(glyphName, 0);
    if (!isNew) return at->second;
    const FT_Face face = Faces()[0]->face;
    const unsigned wanted = FT_Get_Name_Index(face, glyphName.c_str());
    // Goes backwards from the glyph's index to a character that maps to it. Index 0 means that the
    // font does not know the name.
    for (char32_t character : Characters())
        if (wanted && FT_Get_Char_Index(face, character) == wanted) return at->second = character;
    LogWarning("The font " + name + " has no \"" + glyphName + '"');
    return 0;
}

std::vector<char32_t> Font::Characters() const {
    std::vector<char32_t> all;
    const FT_Face face = Faces()[0]->face;
    unsigned glyph = 0;
    for (unsigned long character = FT_Get_First_Char(face, &glyph); glyph; character = FT_Get_Next_Char(face, character, &glyph))
        all.push_back(static_cast<char32_t>(character));
    return all;
}

float Font::Ascent() const { return Faces()[0]->Ems(Faces()[0]->face->ascender) * scale; }
// FreeType counts the descender upwards, so it is negative below the baseline.
float Font::Descent() const { return -Faces()[0]->Ems(Faces()[0]->face->descender) * scale; }

Font::Glyph Font::GlyphOf(char32_t character) {
    auto forgetOld = [&] {
        if (std::exchange(glyphsOf, AtlasAge()) != AtlasAge()) glyphs.clear();
    };
    forgetOld();
    if (auto at = glyphs.find(character); at != glyphs.end()) return at->second;
    const Glyph made = Draw(character);
    // Draw can fill the atlas and so raise its age. The older glyphs then have to go before the
    // new one is kept.
    forgetOld();
    return glyphs[character] = made;
}

Image Font::Picture(char32_t character, int emPixels) const {
    const Face* face = FaceFor(character);
    if (!face) return {};
    FT_Set_Pixel_Sizes(face->face, 0, static_cast<FT_UInt>(emPixels));
    Image image;
    if (!FT_Load_Char(face->face, character, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) {
        const FT_Bitmap& bitmap = face->face->glyph->bitmap;
        image = Image(static_cast<int>(bitmap.width), static_cast<int>(bitmap.rows));
        // All white; the loop then replaces only the alpha with the letter's coverage. Rows are
        // turned over: of 10 rows, bitmap row 0 lands in image row 9.
        std::fill(image.pixels.begin(), image.pixels.end(), 255);
        for (int y = 0; y < image.height; ++y)
            for (int x = 0; x < image.width; ++x) image.At(x, image.height - 1 - y)[3] = bitmap.buffer[y * bitmap.pitch + x];
    }
    FT_Set_Pixel_Sizes(face->face, 0, GlyphAtlas::kEm);
    return image;
}

Font::Glyph Font::Draw(char32_t character) const {
    const Face* face = FaceFor(character);
    if (!face) face = Faces()[0].get();  // it draws its sign for what it lacks
    Glyph glyph;
    if (FT_Load_Char(face->face, character, FT_LOAD_NO_HINTING | FT_LOAD_RENDER)) return glyph;
    const FT_GlyphSlot slot = face->face->glyph;
    const float em = scale / GlyphAtlas::kEm;
    // The linear advance is 16.16 fixed point, so 65536 is one pixel, and it is not rounded to
    // whole pixels.
    glyph.advance = static_cast<float>(slot->linearHoriAdvance) / 65536 * em;
    const auto width = static_cast<int>(slot->bitmap.width), height = static_cast<int>(slot->bitmap.rows);
    if (width == 0 || height == 0) return glyph;

    constexpr float kSide = GlyphAtlas::kSize, kRimPixels = GlyphAtlas::kRim;
    const Rect pixels = GlyphAtlas::Instance().Add(slot->bitmap.buffer, width, height, slot->bitmap.pitch);
    glyph.uv = {pixels.x / kSide, pixels.y / kSide, pixels.width / kSide, pixels.height / kSide};
    // bitmap_top counts from the baseline up to the top row. With a top of 5 and a height of 8,
    // the bottom is at -3.
    const auto left = static_cast<float>(slot->bitmap_left), bottom = static_cast<float>(slot->bitmap_top - height);
    glyph.ink = {left * em, bottom * em, static_cast<float>(width) * em, static_cast<float>(height) * em};
    glyph.place = {(left - kRimPixels) * em, (bottom - kRimPixels) * em, pixels.width * em, pixels.height * em};
    return glyph;
}
