/*
 * One state, built on first use from the content's table, holds the levels, the number of the
 * current one and the fog. All the accessors hand out parts of it by way of QualityNow, mostly as
 * references, so edits to a level stay in the list when another is chosen and do not raise
 * OnChanged.
 */
#include "engine/render/quality.h"

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/assets/content.h"

DESCRIBE(QualityLevel) {
    FIELD(name);
    FIELD(renderScale);
    FIELD(sharpUpscaling);
    FIELD(hdr);
    FIELD(samples);
    FIELD(smoothEdges);
    FIELD(shadowDistance);
    FIELD(shadowSize);
    FIELD(shadowCascades);
    FIELD(softShadows);
    FIELD(lights);
    FIELD(plainShading);
    FIELD(bloom);
    FIELD(grading);
    FIELD(lodBias);
    FIELD(maximumLod);
}

// The content's list of levels, from the plainest to the finest, and the one to begin with.
class QualityTable : public DataAsset {
public:
    List<QualityLevel> levels;
    int first = 0;
};
DESCRIBE(QualityTable) {
    FIELD(levels);
    FIELD(first);
}

Event<int> Quality::OnChanged;

namespace {
struct State {
    std::vector<QualityLevel> levels;
    int level = 0;
    LeastFog fog;
};
State& QualityNow() {
    static State& state = *[] {
        auto* made = new State;
        if (Ref<QualityTable> table = Assets::Load<QualityTable>("quality")) {
            made->levels.assign(table->levels.begin(), table->levels.end());
            made->level = table->first;
        }
        // A missing or empty table still yields one default level, so the clamp below has a valid
        // range, 0 to 0, and Current finds an entry.
        if (made->levels.empty()) made->levels.emplace_back();
        made->level = Clamp(made->level, 0, static_cast<int>(made->levels.size()) - 1);
        return made;
    }();
    return state;
}
}  // namespace

std::vector<QualityLevel>& Quality::Levels() { return QualityNow().levels; }
LeastFog& Quality::Fog() { return QualityNow().fog; }
int Quality::Level() { return QualityNow().level; }
QualityLevel& Quality::Current() { return QualityNow().levels[static_cast<size_t>(QualityNow().level)]; }

void Quality::SetLevel(int level) {
    const int next = Clamp(level, 0, static_cast<int>(Levels().size()) - 1);
    // The number is stored before the event, so listeners that ask Level() get the new one. With
    // three levels, SetLevel(7) stores 2, and is silent if 2 already held.
    if (std::exchange(QualityNow().level, next) != next) OnChanged(next);
}
bool Quality::SetLevel(std::string_view name) {
    for (size_t i = 0; i < Levels().size(); ++i)
        if (Levels()[i].name == name) return SetLevel(static_cast<int>(i)), true;
    return false;
}
