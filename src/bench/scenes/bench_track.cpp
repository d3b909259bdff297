#include "career/track.h"
#include "engine/assets/recipe.h"

// A track's template, for scenes that stand alone: the track itself makes it known.
class BenchTrack : public Recipe {
public:
    Ref<Track_SO> track;

protected:
    Ref<Object> Make() override { return Assets::Load<SceneObject>(track->additiveScene); }
};
DESCRIBE(BenchTrack) { FIELD(track); }
