#include "models/outline.h"

namespace {
constexpr float kTableStep = 0.025f, kTableMargin = 0.2f;  // m
}

Outline::Outline(List<Vector2> given, int smoothing) : corners(std::move(given)) {
    for (int round = 0; round < smoothing; ++round) {
        std::vector<Vector2> next;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector2 a = corners[i], b = corners[(i + 1) % corners.size()];
            next.push_back(a * 0.75f + b * 0.25f);
            next.push_back(a * 0.25f + b * 0.75f);
        }
        corners = std::move(next);
    }
    low = high = corners.at(0);
    for (Vector2 corner : corners) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
}

Outline Outline::Mirrored(const List<Vector2>& half, int smoothing) {
    List<Vector2> all = half;
    for (size_t i = half.size(); i-- > 0;)
        if (half[i].x > 0) all.push_back({-half[i].x, half[i].y});
    return Outline(std::move(all), smoothing);
}

float Outline::DistanceTo(Vector2 p) const {
    float square = std::numeric_limits<float>::max();
    bool inside = false;
    for (size_t i = 0, j = corners.size() - 1; i < corners.size(); j = i++) {
        const Vector2 a = corners[i], along = corners[j] - a, to = p - a;
        const Vector2 away = to - along * Clamp01(Dot(to, along) / std::max(Dot(along, along), 1e-12f));
        square = std::min(square, Dot(away, away));
        if ((corners[i].y > p.y) != (corners[j].y > p.y) && p.x < (corners[j].x - a.x) * (p.y - a.y) / (corners[j].y - a.y) + a.x)
            inside = !inside;
    }
    return inside ? -std::sqrt(square) : std::sqrt(square);
}

void Outline::MakeTable() {
    columns = static_cast<int>((high.x - low.x + 2 * kTableMargin) / kTableStep) + 2;
    rows = static_cast<int>((high.y - low.y + 2 * kTableMargin) / kTableStep) + 2;
    table.resize(static_cast<size_t>(columns) * static_cast<size_t>(rows));
    auto exact = [&](int column, int row) {
        return DistanceTo(low + Vector2{static_cast<float>(column) * kTableStep - kTableMargin,
                                        static_cast<float>(row) * kTableStep - kTableMargin});
    };
    // Far from the line one answer does for a whole block: each place in it may be nearer by its way to the middle.
    constexpr int kBlock = 6;
    for (int top = 0; top < rows; top += kBlock)
        for (int left = 0; left < columns; left += kBlock) {
            const float middle = exact(left + kBlock / 2, top + kBlock / 2);
            const bool far = std::abs(middle) > kTableStep * kBlock * 2;
            for (int row = top; row < std::min(top + kBlock, rows); ++row)
                for (int column = left; column < std::min(left + kBlock, columns); ++column)
                    table[static_cast<size_t>(row * columns + column)] = far ? middle : exact(column, row);
        }
}

float Outline::QuickDistanceTo(Vector2 p) const {
    const float x = (p.x - low.x + kTableMargin) / kTableStep, y = (p.y - low.y + kTableMargin) / kTableStep;
    const float insideX = Clamp(x, 0, static_cast<float>(columns) - 1.001f),
                insideY = Clamp(y, 0, static_cast<float>(rows) - 1.001f);
    const int column = static_cast<int>(insideX), row = static_cast<int>(insideY);
    const float u = insideX - static_cast<float>(column), v = insideY - static_cast<float>(row);
    const float* at = &table[static_cast<size_t>(row * columns + column)];
    const float there = (at[0] * (1 - u) + at[1] * u) * (1 - v) + (at[columns] * (1 - u) + at[columns + 1] * u) * v;
    return there + std::hypot(x - insideX, y - insideY) * kTableStep;
}
