#pragma once

#include "engine/math/shapes.h"

// A picture in memory: four bytes a pixel (red, green, blue, alpha), rows from the bottom up.
struct Image {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;

    Image() = default;
    Image(int width, int height) : width(width), height(height), pixels(static_cast<size_t>(width) * height * 4) {}

    uint8_t* At(int x, int y) { return pixels.data() + (static_cast<size_t>(y) * width + x) * 4; }
    const uint8_t* At(int x, int y) const { return const_cast<Image*>(this)->At(x, y); }
    Color ColorAt(int x, int y) const;
    void SetColor(int x, int y, Color color);
    Image Halved() const;  // to each side, down to one pixel

    // PNG or JPEG. Nothing when it is neither, or damaged.
    static std::optional<Image> Decode(std::span<const uint8_t> file);
    static std::optional<Image> Load(const std::string& path);
    static std::optional<Image> LoadSize(const std::string& path);  // without pixels
    std::vector<uint8_t> ToPng() const;
    std::vector<uint8_t> ToJpeg(int quality = 75) const;  // 1 to 100
    // By the file's ending. False when it cannot be written.
    bool Save(const std::string& path, int jpegQuality = 75) const;
};
