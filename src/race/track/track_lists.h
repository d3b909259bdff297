#pragma once

#include "engine/assets/asset.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

class Track_SO;

class AllTracks_SO : public DataAsset {
public:
    static const Ref<AllTracks_SO>& Instance();

    List<Ref<Track_SO>> trackSos;

    Ref<Track_SO> GetAtIndex(int index) const;       // empty outside the list
    int GetIndex(const Ref<Track_SO>& track) const;  // -1 when it is not listed
    int GetTrackIndexByName(std::string_view trackName) const;
    Ref<Track_SO> GetTrackSoByName(std::string_view trackName) const { return GetAtIndex(GetTrackIndexByName(trackName)); }
};

// The tracks from which the races of timed events are drawn.
class GameModeTrackHolder_SO : public DataAsset {
public:
    struct TrackClassData {
        Ref<Track_SO> track;
        List<CarClass> playableClasses;  // none: all

        bool IsClassPlayable(CarClass carClass) const { return playableClasses.empty() || playableClasses.Contains(carClass); }
    };
    struct GameModeTrackInfo {
        GameMode gameMode = GameMode::StandardStreetRace;
        bool isGameModePlayable = true;
        List<TrackClassData> tracks;
    };

    List<GameModeTrackInfo> gameModeTracks;

    const OrderedMap<GameMode, GameModeTrackInfo>& GameModeTrackSoDict() const;  // of two for one mode, the later
    void OnLoaded() override { cachedDict.reset(); }

private:
    mutable std::optional<OrderedMap<GameMode, GameModeTrackInfo>> cachedDict;
};
