// Boxes, pictures and texts over everything, for developers. They are drawn in the next picture and then forgotten, so
// whoever shows something says it again in each frame:
//
//     void LateUpdate() { Overlay::Write({10, 10, 400, 20}, Format("{0} cars", count)); }
//
// Places are pixels, from the lower left corner of the screen.
#pragma once

#include "engine/math/shapes.h"
#include "engine/ui/alignment.h"

class Texture;

class Overlay {
public:
    static void Fill(Rect place, Color color);
    static void Outline(Rect place, float thickness, Color color);  // inwards
    static void Draw(Rect place, const Ref<Texture>& texture, Color tint = Color::White());
    static void Write(Rect place, std::string_view text, float size = 16, Color color = Color::White(),
                      Alignment alignment = Alignment::MiddleLeft);
    static void WriteRich(Rect place, std::string_view text, float size = 16);  // with the tags for colour, size and bold
};
