#include "bench/knobs/model_quality_cap.h"

#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"

namespace {

[[clang::no_destroy]] std::vector<std::pair<Ref<LodGroup>, std::vector<float>>> originalHeights;

}  // namespace

std::string ModelQualityCap::Apply(int cap, const std::function<bool(const LodGroup&)>& exclude) {
    Restore();
    Cap = std::max(cap, 0);
    if (Cap == 0) return LastText = "cap=0";
    int touched = 0, unchanged = 0;
    for (const Ref<LodGroup>& group : Scenes::FindAll<LodGroup>(true)) {
        const int finest = std::min(Cap, LastRealLod(*group));
        if (finest < 1 || (exclude && exclude(*group))) {
            ++unchanged;
            continue;
        }
        List<LodGroup::Level> levels = group->Levels();
        std::vector<float> heights;
        for (const LodGroup::Level& level : levels) heights.push_back(level.height);
        originalHeights.emplace_back(group, std::move(heights));
        // Nothing is as high as the whole screen.
        for (int i = 0; i < finest; ++i) levels[i].height = 1 - 0.0001f * static_cast<float>(i);
        group->SetLevels(std::move(levels));
        ++touched;
    }
    return LastText = Format("cap={0} touched={1} unchanged={2}", Cap, touched, unchanged);
}

void ModelQualityCap::Restore() {
    for (const auto& [group, heights] : std::exchange(originalHeights, {})) {
        if (!group) continue;
        List<LodGroup::Level> levels = group->Levels();
        for (size_t i = 0; i < std::min(levels.size(), heights.size()); ++i) levels[i].height = heights[i];
        group->SetLevels(std::move(levels));
    }
    Cap = 0;
}

int ModelQualityCap::LastRealLod(const LodGroup& group) {
    const List<LodGroup::Level>& levels = group.Levels();
    for (int i = levels.Count() - 1; i > 0; --i)
        if (std::ranges::any_of(levels[i].renderers, [](const Ref<Renderer>& renderer) { return bool(renderer); })) return i;
    return 0;
}
