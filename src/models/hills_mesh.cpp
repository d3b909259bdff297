/*
 * Builds a grid of hills on both sides of a valley's line. OnLoaded sets bounds around the line,
 * and Build later lays its grid over those same bounds, so they decide where hills can be. The
 * distance from the line rules both which cells exist and how high they rise; noise adds shape and
 * colour.
 */
#include "models/hills_mesh.h"

#include "engine/math/noise.h"
#include "engine/render/mesh_builder.h"

DESCRIBE(HillsMesh) {
    FIELD(valley);
    FIELD(width);
    FIELD(depth);
    FIELD(height);
    FIELD(cell);
    FIELD(meadow);
    FIELD(forest);
}

void HillsMesh::OnLoaded() {
    if (valley.empty()) return;
    Bounds all{{valley[0].x, height / 2, valley[0].y}, {}};
    for (Vector2 point : valley) all.Include(Vector3{point.x, 0, point.y});
    all.extents += Vector3{width + depth, height, width + depth};
    MakeWhenNeeded(all, [this] { Build(); });
}

float HillsMesh::AwayFromValley(Vector2 place) const {
    float nearest = std::numeric_limits<float>::max();
    for (size_t i = 0; i + 1 < valley.size(); ++i) {
        const Vector2 along = valley[i + 1] - valley[i];
        // The minimum keeps a doubled point from dividing by zero; the distance to that point is
        // then used.
        const float part = Clamp01(Dot(place - valley[i], along) / std::max(Dot(along, along), 1e-6f));
        nearest = std::min(nearest, (place - valley[i] - along * part).Length());
    }
    return nearest;
}

void HillsMesh::Build() {
    const Vector3 low = GetBounds().Low(), high = GetBounds().High();
    const int columns = RoundToInt((high.x - low.x) / cell), rows = RoundToInt((high.z - low.z) / cell);
    auto heightAt = [&](float x, float z) {
        // 0 at `width` and 1 after 70 % of `depth`: with the defaults, from 400 to 1100 m.
        const float rise = Clamp01((AwayFromValley({x, z}) - width) / (depth * 0.7f));
        const float shape = Noise(x / 420, z / 420) * 0.7f + Noise(x / 170 + 9, z / 170) * 0.3f;
        // The slope is steep first and levels off: a rise of 0.5 already gives 0.75.
        return (rise * (2 - rise)) * height * (0.15f + 1.1f * shape) - 1;  // it begins below the ground
    };
    MeshBuilder builder;
    std::unordered_map<int, uint32_t> known;
    auto corner = [&](int column, int row) {
        // Neighbouring cells share corners. Each is worked out once, since it takes five heights,
        // and each height walks along the whole valley.
        auto [at, isNew] = known.try_emplace(row * (columns + 1) + column);
        if (isNew) {
            const float x = low.x + static_cast<float>(column) * cell, z = low.z + static_cast<float>(row) * cell;
            const float step = cell / 2, up = heightAt(x, z);
            // The heights are taken one cell apart, hence `cell` as y: a climb of 60 m over 60 m
            // tilts the normal by 45 degrees.
            const Vector3 normal{heightAt(x - step, z) - heightAt(x + step, z), cell,
                                 heightAt(x, z - step) - heightAt(x, z + step)};
            const float woods = Clamp01((Noise(x / 130 + 31, z / 130 + 7) - 0.42f) * 6);
            at->second = builder.Add({{x, up, z}, normal.Normalized(), {}, Lerp(meadow, forest, woods)});
        }
        return at->second;
    };
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const Vector2 middle{low.x + (static_cast<float>(column) + 0.5f) * cell,
                                 low.z + (static_cast<float>(row) + 0.5f) * cell};
            const float away = AwayFromValley(middle) - width;
            // Keeps one more cell towards the valley, where the height is -1, so that the edge of
            // the hills stays hidden in the ground.
            if (away < -cell || away > depth) continue;
            builder.AddQuad(corner(column, row), corner(column, row + 1), corner(column + 1, row + 1), corner(column + 1, row));
        }
    builder.Fill(*this);
}
