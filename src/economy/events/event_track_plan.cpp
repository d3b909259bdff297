#include "career/track.h"
#include "engine/assets/recipe.h"
#include "race/track/track_lists.h"

// The tracks of timed events: all that the game has, the short ones for some classes and the long ones for others.
class EventTrackPlan : public Recipe {
public:
    Ref<AllTracks_SO> tracks;
    List<GameMode> gameModes;
    List<GameMode> shortOnly;  // whatever the class
    List<CarClass> shortClasses, longClasses;

protected:
    Ref<Object> Make() override {
        GameModeTrackHolder_SO::GameModeTrackInfo byClass, onlyShort;
        for (const auto& track : tracks->trackSos) {
            const bool isShort = track->name.find("Short") != std::string::npos;
            byClass.tracks.push_back({track, isShort ? shortClasses : longClasses});
            if (isShort) onlyShort.tracks.push_back({track, {}});
        }
        auto holder = New<GameModeTrackHolder_SO>();
        for (GameMode gameMode : gameModes) holder->gameModeTracks.emplace_back(byClass).gameMode = gameMode;
        for (GameMode gameMode : shortOnly) holder->gameModeTracks.emplace_back(onlyShort).gameMode = gameMode;
        return holder;
    }
};
DESCRIBE(EventTrackPlan) {
    FIELD(tracks);
    FIELD(gameModes);
    FIELD(shortOnly);
    FIELD(shortClasses);
    FIELD(longClasses);
}
