// Pictures of the screen, and what differs between them.
#pragma once

#include "engine/render/image.h"

class Shots {
public:
    static std::string Folder();  // within the data folder

    // At the end of a frame. A name saves it too, as .png or .jpg; one that cannot be saved is only reported.
    static Image Capture(const std::string& file = {});
    static void Save(const Image& image, const std::string& file, const std::string& what);

    // Per cent of the pixels, of all or of those near a point, "na" when there are none or the sizes differ.
    static std::string Diff(const Image& a, const Image& b, Vector2 centre = {}, float box = 0);
};

// Pixels that go to and fro between light and dark although the camera only glides ahead: surfaces that lie in each other.
class FlickerMap {
public:
    static constexpr int Threshold = 16;  // of 256: smaller steps are noise

    void Add(const Image& frame);  // one of another size than the first is left out
    int Frames() const { return frames; }
    int Width() const { return width; }
    int Height() const { return height; }

    struct Counts {
        int flipping = 0, changed = 0;
    };
    Counts In(int fromRow, int toRow) const;
    Image Picture() const;  // red where it flickers, blue where it changed

private:
    struct Pixel {
        uint8_t luma = 0, flips = 0, changes = 0;
        int8_t sign = 0;  // of the last change
        void Follow(uint8_t next);
    };
    static constexpr int kFlickers = 2;  // flips

    int width = 0, height = 0, frames = 0;
    std::vector<Pixel> pixels;
};
