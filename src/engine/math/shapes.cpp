#include "engine/math/shapes.h"

#include "engine/math/matrix.h"

std::optional<Color> Color::FromHex(std::string_view text) {
    if (!text.empty() && text[0] == '#') text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8) return std::nullopt;
    uint32_t value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (text.size() == 6) value = value << 8 | 0xff;
    auto channel = [&](int shift) { return static_cast<float>(value >> shift & 0xff) / 255; };
    return Color{channel(24), channel(16), channel(8), channel(0)};
}

std::string Color::ToHex() const {
    auto byte = [](float value) { return static_cast<unsigned>(RoundToInt(Clamp01(value) * 255)); };
    char text[9];
    std::snprintf(text, sizeof text, "%02X%02X%02X%02X", byte(r), byte(g), byte(b), byte(a));
    return text;
}

Color Lerp(Color a, Color b, float t) {
    t = Clamp01(t);
    return a * (1 - t) + b * t;
}

Color FromHsv(float hue, float saturation, float value) {
    float sector = Repeat(hue, 1) * 6;
    auto channel = [&](float offset) {
        float k = std::fmod(offset + sector, 6.f);
        return value - value * saturation * Clamp01(std::min(k, 4 - k));
    };
    return {channel(5), channel(3), channel(1), 1};
}

void ToHsv(Color color, float& hue, float& saturation, float& value) {
    value = std::max({color.r, color.g, color.b});
    float spread = value - std::min({color.r, color.g, color.b});
    saturation = value > 0 ? spread / value : 0;
    if (spread <= 0) hue = 0;
    else if (value == color.r) hue = Repeat((color.g - color.b) / spread / 6, 1);
    else if (value == color.g) hue = ((color.b - color.r) / spread + 2) / 6;
    else hue = ((color.r - color.g) / spread + 4) / 6;
}

Color ToLinear(Color c) {
    auto light = [](float v) { return v <= 0.04045f ? v / 12.92f : std::pow((v + 0.055f) / 1.055f, 2.4f); };
    return {light(c.r), light(c.g), light(c.b), c.a};
}

Color ToGamma(Color c) {
    auto screen = [](float v) { return v <= 0.0031308f ? v * 12.92f : 1.055f * std::pow(v, 1 / 2.4f) - 0.055f; };
    return {screen(c.r), screen(c.g), screen(c.b), c.a};
}

void Bounds::Include(Vector3 point) { *this = Between(Min(Low(), point), Max(High(), point)); }
void Bounds::Include(const Bounds& other) { *this = Between(Min(Low(), other.Low()), Max(High(), other.High())); }

bool Bounds::Contains(Vector3 p) const {
    Vector3 d = p - center;
    return std::abs(d.x) <= extents.x && std::abs(d.y) <= extents.y && std::abs(d.z) <= extents.z;
}

bool Bounds::Overlaps(const Bounds& o) const {
    Vector3 d = o.center - center, reach = o.extents + extents;
    return std::abs(d.x) <= reach.x && std::abs(d.y) <= reach.y && std::abs(d.z) <= reach.z;
}

Bounds Moved(const Bounds& bounds, const Matrix& by) {
    auto reach = [&](int row) {
        return std::abs(by.m[row]) * bounds.extents.x + std::abs(by.m[4 + row]) * bounds.extents.y +
               std::abs(by.m[8 + row]) * bounds.extents.z;
    };
    return {by.Point(bounds.center), {reach(0), reach(1), reach(2)}};
}

std::array<Plane, 6> FrustumPlanes(const Matrix& clip) {
    std::array<Plane, 6> planes;
    for (int i = 0; i < 6; ++i) {
        int row = i / 2;
        float side = i % 2 ? -1.f : 1.f;
        auto at = [&](int column) { return clip.m[column * 4 + 3] + side * clip.m[column * 4 + row]; };
        Vector3 normal{at(0), at(1), at(2)};
        float length = normal.Length();
        planes[static_cast<size_t>(i)] = {normal / length, at(3) / length};
    }
    return planes;
}

bool Touches(const std::array<Plane, 6>& planes, const Bounds& bounds) {
    for (const Plane& plane : planes) {
        float reach = std::abs(plane.normal.x) * bounds.extents.x + std::abs(plane.normal.y) * bounds.extents.y +
                      std::abs(plane.normal.z) * bounds.extents.z;
        if (plane.DistanceTo(bounds.center) < -reach) return false;
    }
    return true;
}
