/*
 * Looks up tracks by index, reference or name in one shared asset, and turns the list of game
 * modes into a map for quick access.
 */
#include "race/track/track_lists.h"

#include "career/track.h"
#include "foundation/save/saveable.h"

DESCRIBE(AllTracks_SO) { FIELD(trackSos); }
DESCRIBE(GameModeTrackHolder_SO::TrackClassData) {
    FIELD(track);
    FIELD(playableClasses);
}
DESCRIBE(GameModeTrackHolder_SO::GameModeTrackInfo) {
    FIELD(gameMode);
    FIELD(isGameModePlayable);
    FIELD(tracks);
}
DESCRIBE(GameModeTrackHolder_SO) { FIELD(gameModeTracks); }

const Ref<AllTracks_SO>& AllTracks_SO::Instance() { return OnlyAsset<AllTracks_SO>("AllTracks_SO"); }

Ref<Track_SO> AllTracks_SO::GetAtIndex(int index) const {
    // The range check also takes the -1 of a failed name search, so GetTrackSoByName gives an
    // empty reference for an unknown name.
    return index >= 0 && index < trackSos.Count() ? trackSos[index] : nullptr;
}
int AllTracks_SO::GetIndex(const Ref<Track_SO>& track) const { return trackSos.IndexOf(track); }

int AllTracks_SO::GetTrackIndexByName(std::string_view trackName) const {
    for (int i = 0; i < trackSos.Count(); ++i)
        if (trackSos[i]->name == trackName) return i;
    return -1;
}

const OrderedMap<GameMode, GameModeTrackHolder_SO::GameModeTrackInfo>& GameModeTrackHolder_SO::GameModeTrackSoDict() const {
    // Built on the first call and kept until OnLoaded drops it, so changes made to gameModeTracks
    // in between do not show.
    if (!cachedDict) {
        cachedDict.emplace();
        for (const GameModeTrackInfo& info : gameModeTracks) (*cachedDict)[info.gameMode] = info;
    }
    return *cachedDict;
}
