#include "bench/flight/shots.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/render/screen.h"
#include "engine/storage/files.h"

std::string Shots::Folder() { return Files::PersistentFolder() + "/devedu_shots"; }

void Shots::Save(const Image& image, const std::string& file, const std::string& what) {
    constexpr int kJpegQuality = 90;
    try {
        const std::vector<uint8_t> bytes = file.ends_with(".jpg") ? image.ToJpeg(kJpegQuality) : image.ToPng();
        Files::Write(Folder() + "/" + file, {reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    } catch (const std::exception& error) {
        BenchLog("{0} write failed {1}", what, error.what());
    }
}

Image Shots::Capture(const std::string& file) {
    Image image = Screen::Read();
    if (!file.empty()) Save(image, file, "shot");
    return image;
}

std::string Shots::Diff(const Image& a, const Image& b, Vector2 centre, float box) {
    constexpr int kSame = 2;  // of 256
    if (a.pixels.empty() || a.width != b.width || a.height != b.height) return "na";
    int left = 0, right = a.width, low = 0, high = a.height;
    if (box > 0) {
        left = Clamp(ToInt(centre.x - box), 0, a.width), right = Clamp(ToInt(centre.x + box), 0, a.width);
        low = Clamp(ToInt(centre.y - box), 0, a.height), high = Clamp(ToInt(centre.y + box), 0, a.height);
    }
    const int64_t count = static_cast<int64_t>(right - left) * (high - low);
    if (count <= 0) return "na";
    int64_t changed = 0;
    for (int y = low; y < high; ++y)
        for (int x = left; x < right; ++x) {
            const uint8_t *one = a.At(x, y), *other = b.At(x, y);
            int most = 0;
            for (int channel = 0; channel < 3; ++channel) most = std::max(most, std::abs(one[channel] - other[channel]));
            changed += most > kSame;
        }
    return CameraMotionBlurBench::F(static_cast<double>(changed) * 100 / static_cast<double>(count), "0.000");
}

void FlickerMap::Pixel::Follow(uint8_t next) {
    const int step = next - luma;
    luma = next;
    if (std::abs(step) <= Threshold) return;
    const int8_t direction = step > 0 ? 1 : -1;
    if (sign == -direction) flips = static_cast<uint8_t>(std::min(flips + 1, 255));
    sign = direction;
    changes = static_cast<uint8_t>(std::min(changes + 1, 255));
}

void FlickerMap::Add(const Image& frame) {
    const auto lumaOf = [&](size_t pixel) {
        const uint8_t* const at = &frame.pixels[pixel * 4];
        return static_cast<uint8_t>((77 * at[0] + 150 * at[1] + 29 * at[2]) >> 8);
    };
    if (frames == 0) {
        width = frame.width, height = frame.height;
        pixels.resize(static_cast<size_t>(width) * static_cast<size_t>(height));
        for (size_t i = 0; i < pixels.size(); ++i) pixels[i].luma = lumaOf(i);
    } else {
        if (frame.width != width || frame.height != height) return;
        for (size_t i = 0; i < pixels.size(); ++i) pixels[i].Follow(lumaOf(i));
    }
    ++frames;
}

FlickerMap::Counts FlickerMap::In(int fromRow, int toRow) const {
    Counts counts;
    for (int at = fromRow * width; at < toRow * width; ++at) {
        counts.flipping += pixels[static_cast<size_t>(at)].flips >= kFlickers;
        counts.changed += pixels[static_cast<size_t>(at)].changes > 0;
    }
    return counts;
}

Image FlickerMap::Picture() const {
    Image image(width, height);
    for (size_t i = 0; i < pixels.size(); ++i) {
        const Pixel& pixel = pixels[i];
        const auto grey = static_cast<uint8_t>(pixel.luma / 3);
        std::array<uint8_t, 4> colour = {grey, grey, grey, 255};
        if (pixel.changes > 0) colour = {0, 140, 255, 255};
        if (pixel.flips >= kFlickers) colour = {255, 0, 0, 255};
        std::ranges::copy(colour, &image.pixels[i * 4]);
    }
    return image;
}
