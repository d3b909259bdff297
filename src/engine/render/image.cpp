#include "engine/render/image.h"

#include <fstream>
#include <iterator>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace {

constexpr int kLargestSide = 16384;

// Empty when there is none, or when it cannot be read.
std::vector<uint8_t> ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    try {
        return {std::istreambuf_iterator<char>(file), std::istreambuf_iterator<char>()};
    } catch (const std::ios_base::failure&) {
        return {};
    }
}

void Append(void* to, void* data, int size) {
    auto* bytes = static_cast<uint8_t*>(data);
    static_cast<std::vector<uint8_t>*>(to)->insert(static_cast<std::vector<uint8_t>*>(to)->end(), bytes, bytes + size);
}

uint8_t ToByte(float value) { return static_cast<uint8_t>(RoundToInt(Clamp01(value) * 255)); }

}  // namespace

Color Image::ColorAt(int x, int y) const {
    const uint8_t* p = At(x, y);
    return Color{p[0] / 255.f, p[1] / 255.f, p[2] / 255.f, p[3] / 255.f};
}

void Image::SetColor(int x, int y, Color color) {
    uint8_t* p = At(x, y);
    p[0] = ToByte(color.r), p[1] = ToByte(color.g), p[2] = ToByte(color.b), p[3] = ToByte(color.a);
}

Image Image::Halved() const {
    Image half(std::max(width / 2, 1), std::max(height / 2, 1));
    for (int y = 0; y < half.height; ++y)
        for (int x = 0; x < half.width; ++x) {
            const int right = std::min(2 * x + 1, width - 1), upper = std::min(2 * y + 1, height - 1);
            const uint8_t *a = At(2 * x, 2 * y), *b = At(right, 2 * y), *c = At(2 * x, upper), *d = At(right, upper);
            for (int i = 0; i < 4; ++i) half.At(x, y)[i] = static_cast<uint8_t>((a[i] + b[i] + c[i] + d[i] + 2) / 4);
        }
    return half;
}

std::optional<Image> Image::Decode(std::span<const uint8_t> file) {
    stbi_set_flip_vertically_on_load_thread(1);
    int width = 0, height = 0, channels = 0;
    const int size = static_cast<int>(std::min<size_t>(file.size(), INT_MAX));
    if (!stbi_info_from_memory(file.data(), size, &width, &height, &channels)) return {};
    if (width > kLargestSide || height > kLargestSide) return {};
    stbi_uc* pixels = stbi_load_from_memory(file.data(), size, &width, &height, &channels, 4);
    if (!pixels) return {};
    Image image(width, height);
    std::copy_n(pixels, image.pixels.size(), image.pixels.begin());
    stbi_image_free(pixels);
    return image;
}

std::optional<Image> Image::LoadSize(const std::string& path) {
    const std::vector<uint8_t> file = ReadFile(path);
    Image image;
    int channels = 0;
    if (!stbi_info_from_memory(file.data(), static_cast<int>(file.size()), &image.width, &image.height, &channels)) return {};
    return image;
}

std::optional<Image> Image::Load(const std::string& path) { return Decode(ReadFile(path)); }

std::vector<uint8_t> Image::ToPng() const {
    std::vector<uint8_t> file;
    stbi_flip_vertically_on_write(1);
    stbi_write_png_to_func(Append, &file, width, height, 4, pixels.data(), width * 4);
    return file;
}

std::vector<uint8_t> Image::ToJpeg(int quality) const {
    std::vector<uint8_t> file;
    stbi_flip_vertically_on_write(1);
    stbi_write_jpg_to_func(Append, &file, width, height, 4, pixels.data(), Clamp(quality, 1, 100));
    return file;
}

bool Image::Save(const std::string& path, int jpegQuality) const {
    const bool jpeg = path.ends_with(".jpg") || path.ends_with(".jpeg");
    const std::vector<uint8_t> bytes = jpeg ? ToJpeg(jpegQuality) : ToPng();
    std::ofstream file(path, std::ios::binary);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    file.close();
    return file.good();
}
