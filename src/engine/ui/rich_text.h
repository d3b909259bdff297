// Texts with tags:
//
//     <sprite=4>  <sprite=8 tint=1>  <sprite name="up">     a small picture: TextSprites; tinted like the letters
//     <size=12>  <size=70%>  <color=red>  <color=#FFD24A>  <alpha=#80>  <b>  <i>  <u>
//     <mspace=0.6em>  <cspace=0.1em>                        all letters equally wide; more room between them
//     <link="terms">  <style="Key">  <br>                   a place to click; markup by name: TextStyles
//     <noparse>                                             from here on tags are read as letters
//
// Each ends with its "</...>", or with the text. Whatever is no tag stands as it is.
#pragma once

#include "engine/assets/asset.h"
#include "engine/math/shapes.h"

struct LetterFormat {
    float size = 0;              // in units; 0: the label's own
    float sizeFactor = 1;
    std::optional<Color> color;  // without its alpha
    float alpha = 1;
    bool bold = false, slanted = false, underlined = false;
    float monospace = 0;         // the width of every letter in ems; 0: its own
    float spacing = 0;           // ems
    int link = -1;
    bool operator==(const LetterFormat&) const = default;
};

struct RichText {
    struct Letter {
        char32_t character;
        uint16_t format;
        int16_t sprite = -1;     // in its place
        bool tinted = false;     // the sprite has the letters' colour
    };
    std::vector<Letter> letters;
    std::vector<LetterFormat> formats;
    std::vector<std::string> links;

    // They can get the memory of one that is no longer needed.
    static RichText Read(std::string_view text, RichText room = {});
    static RichText Plain(std::string_view text, RichText room = {});
    // For words from outside, within a text with tags: they are shown as they stand, and nothing in them ends that.
    static std::string Literally(std::string_view words);
};

// The pictures that texts can hold, by their place in the list or by name: the content's "TextSprites".
struct TextSprite {
    std::string name;
    std::string icon;            // a glyph of the font "Icons"
    Color color;
    float size = 1.1f;           // in ems
};
class TextSprites : public DataAsset {
public:
    List<TextSprite> sprites;
    int IndexOf(std::string_view name) const;  // -1 for none
    static const TextSprites& All();
};

// Markup with names, for <style="...">: the content's "TextStyles", and what is set while the game runs.
struct TextStyle {
    std::string name;
    std::string opening, closing;
};
class TextStyles : public DataAsset {
public:
    List<TextStyle> styles;
    static const TextStyle* Find(std::string_view name);
    // Replaces the ones with these names, or adds them. Every text on the screen follows.
    static void Set(const List<TextStyle>& next);
};
