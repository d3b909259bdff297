#include "engine/render/lod_group.h"

#include "engine/render/detail/render_view.h"
#include "engine/render/quality.h"
#include "engine/render/renderer.h"

DESCRIBE(LodGroup::Level) {
    FIELD(height);
    FIELD(plainHeight);
    FIELD(renderers);
}
DESCRIBE(LodGroup) {
    Property("levels", &LodGroup::Levels, &LodGroup::SetLevels);
    FIELD(size);
    FIELD(center);
    FIELD(crossFade);
}

namespace {
std::optional<RenderView> lodView;
int lodViewNumber = 0;
}  // namespace

void LodGroup::OnEnable() { Claim(true); }
void LodGroup::OnDisable() { Claim(false); }

void LodGroup::Claim(bool on) {
    chosenFor = 0;
    for (Level& level : levels)
        for (const Ref<Renderer>& renderer : level.renderers)
            if (renderer && (on || renderer->group.Raw() == this)) renderer->lodFade = 1, renderer->group = on ? this : nullptr;
}

void LodGroup::SetLevels(List<Level> next) {
    Claim(false);
    levels = std::move(next);
    if (IsActiveAndEnabled()) Claim(true);
}

void LodGroup::FitSize() {
    std::optional<Bounds> all;
    for (const Level& level : levels)
        for (const Ref<Renderer>& renderer : level.renderers)
            if (renderer) all ? all->Include(renderer->GetBounds()) : void(all = renderer->GetBounds());
    if (!all) return;
    center = transform->ToLocal(all->center);
    const Vector3 scale = transform->Scale(), extent = all->Size();
    size = std::max({extent.x, extent.y, extent.z}) / std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z), 1e-6f});
}

float LodGroup::LeastHeightOf(const Level& level) {
    return level.plainHeight >= 0 && Quality::Current().plainShading ? level.plainHeight : level.height;
}

float LodGroup::HeightIn(const RenderView& view) const {
    const Vector3 scale = transform->Scale();
    const float world = size * std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)});
    return world * view.HeightAt(transform->ToWorld(center)) * Quality::Current().lodBias;
}

int LodGroup::LevelFor(const RenderView& view) const {
    const int count = levels.Count();
    if (forced >= 0) return std::min(forced, std::max(count - 1, 0));
    const float height = HeightIn(view);
    int level = 0;
    while (level < count && height < LeastHeightOf(levels[static_cast<size_t>(level)])) ++level;
    return level < count ? std::max(level, std::min(Quality::Current().maximumLod, count - 1)) : count;
}

void LodGroup::ShowLevelFor(const RenderView& view) {
    const auto chosen = static_cast<size_t>(LevelFor(view));
    for (size_t i = 0; i < levels.size(); ++i)
        for (const Ref<Renderer>& renderer : levels[i].renderers)
            if (i != chosen && renderer) renderer->lodFade = 0;
    if (chosen >= levels.size()) return;
    float fade = 1;
    if (crossFade && forced < 0) {
        // Within the last tenth above its end a level dissolves, and the next one appears in its gaps.
        const float end = LeastHeightOf(levels[chosen]);
        fade = end > 0 ? Clamp((HeightIn(view) / end - 1) * 10, 0.02f, 1) : 1;
        if (fade < 1 && chosen + 1 < levels.size())
            for (const Ref<Renderer>& renderer : levels[chosen + 1].renderers)
                if (renderer) renderer->lodFade = fade - 1;
    }
    for (const Ref<Renderer>& renderer : levels[chosen].renderers)
        if (renderer) renderer->lodFade = fade;
}

void LodGroup::ChooseFor(const RenderView& view) { lodView = view, ++lodViewNumber; }

void LodGroup::Choose() {
    if (std::exchange(chosenFor, lodViewNumber) != lodViewNumber) ShowLevelFor(*lodView);
}
