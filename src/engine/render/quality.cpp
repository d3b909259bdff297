#include "engine/render/quality.h"

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/assets/content.h"

DESCRIBE(QualitySettings) {
    Field("name", &QualitySettings::name);
    Field("renderScale", &QualitySettings::renderScale);
    Field("hdr", &QualitySettings::hdr);
    Field("samples", &QualitySettings::samples);
    Field("smoothEdges", &QualitySettings::smoothEdges);
    Field("shadowDistance", &QualitySettings::shadowDistance);
    Field("shadowSize", &QualitySettings::shadowSize);
    Field("shadowCascades", &QualitySettings::shadowCascades);
    Field("softShadows", &QualitySettings::softShadows);
    Field("lights", &QualitySettings::lights);
    Field("bloom", &QualitySettings::bloom);
    Field("grading", &QualitySettings::grading);
    Field("lodBias", &QualitySettings::lodBias);
    Field("maximumLod", &QualitySettings::maximumLod);
    Field("anisotropy", &QualitySettings::anisotropy);
}

// The content's list of levels, from the plainest to the finest, and the one to begin with.
class QualityTable : public DataAsset {
public:
    List<QualitySettings> levels;
    int first = 0;
};
DESCRIBE(QualityTable) {
    Field("levels", &QualityTable::levels);
    Field("first", &QualityTable::first);
}

Event<int> Quality::OnChanged;

namespace {
struct State {
    std::vector<QualitySettings> levels;
    int level = 0;
};
State& Now() {
    static State& state = *[] {
        auto* made = new State;
        if (Ref<QualityTable> table = Assets::Load<QualityTable>("quality")) {
            made->levels.assign(table->levels.begin(), table->levels.end());
            made->level = table->first;
        }
        if (made->levels.empty()) made->levels.emplace_back();
        made->level = Clamp(made->level, 0, static_cast<int>(made->levels.size()) - 1);
        return made;
    }();
    return state;
}
}  // namespace

std::vector<QualitySettings>& Quality::Levels() { return Now().levels; }
int Quality::Level() { return Now().level; }
QualitySettings& Quality::Current() { return Now().levels[static_cast<size_t>(Now().level)]; }

void Quality::SetLevel(int level) {
    const int next = Clamp(level, 0, static_cast<int>(Levels().size()) - 1);
    if (std::exchange(Now().level, next) != next) OnChanged(next);
}
bool Quality::SetLevel(std::string_view name) {
    for (size_t i = 0; i < Levels().size(); ++i)
        if (Levels()[i].name == name) return SetLevel(static_cast<int>(i)), true;
    return false;
}
