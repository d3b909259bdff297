#pragma once

#include "career/catalogue/race.h"

// The classes that may drive on a track. A track that has no entry is open to all.
struct TrackClasses {
    Ref<Track_SO> Track;
    List<CarClass> Classes;
};

// A race that draws its track, never the same twice in a row. It keeps it for restarts, until the player leaves the races.
class RandomTrack_Race_SO : public Race_SO_Base {
public:
    List<Ref<Track_SO>> trackList;
    List<TrackClasses> trackClasses;

    Ref<Track_SO> Track() const override;
    List<Ref<Track_SO>> PossibleTracks() const override { return trackList; }
    void RerollTrack() override;
    void MarkStarted() override;

    std::optional<CarClass> MenuCarClass() const;  // of the car that the player would drive; none during a race
    bool IsPlayable(const Ref<Track_SO>& track, CarClass carClass) const;
    List<Ref<Track_SO>> TracksFor(CarClass carClass) const;  // all of them when none is open to it
    Ref<Track_SO> PickTrack(const Ref<Track_SO>& previous, std::optional<CarClass> carClass) const;
    bool IsTrackListInvalid() const;

    static void RerollStartedOnLeavingRace(std::string sceneName);
    static void RerollStartedTracks();

private:
    mutable Ref<Track_SO> currentTrack;  // drawn when it is first asked for
};
