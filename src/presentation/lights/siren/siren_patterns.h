#pragma once

#include "engine/assets/asset.h"
#include "vehicle_bridge/extras/car_light_states.h"

class Texture;

// The rhythms in which light bars flash. Lamps, glows and the road all read them from one small texture, and so agree.
class CarLightPatternLibrary_SO : public DataAsset {
public:
    static constexpr int Steps = 128;  // of a cycle
    static constexpr int MaxPatterns = 8;

    struct Burst {  // of equal flashes
        float startMs = 0;
        int count = 0;
        float onMs = 0, offMs = 0;
    };
    struct Pattern {
        std::string name;
        float cycleMs = 1000;
        List<Burst> left, right, centre, extra;

        const List<Burst>& Channel(SirenGroup group) const;
    };

    List<Pattern> patterns = {
        {"Ambulance Alt Double", 1000, {{0, 2, 70, 60}}, {{500, 2, 70, 60}}, {{0, 2, 70, 60}, {500, 2, 70, 60}}},
        {"Police Alt Quad", 960, {{0, 4, 60, 40}}, {{480, 4, 60, 40}}}};

    int IndexOf(std::string_view pattern) const;  // its row, or -1
    float CycleSeconds(int row) const;            // 0 for a row that there is not
    bool IsLit(int row, SirenGroup group, float cyclePosition) const;
    static bool IsLitAtStep(const Pattern& pattern, SirenGroup group, int step);

    void BuildTexture();  // a row for each pattern, a channel for each group
    void PushGlobals();

private:
    bool HasRow(int row) const { return row >= 0 && row < patterns.Count(); }

    std::array<Vector4, MaxPatterns> cycles{};  // s, in x
    Ref<Texture> texture;
    bool isPushed = false;  // since it was baked
};
