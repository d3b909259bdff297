/*
 * Draws a track for a race and holds on to it, so that menu and race agree on the same one. Track
 * draws when there is none yet or when the menu car may not drive on the one held; otherwise the
 * choice stays. A race that starts is put on a list shared by all such races, and the next load of
 * a scene that is no race scene draws anew for each race on it.
 */
#include "career/catalogue/random_track_race.h"

#include "career/catalogue/race_cars.h"
#include "career/track.h"
#include "cars/catalogue/all_cars_database.h"
#include "engine/math/random.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_constants_holder.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(TrackClasses) {
    FIELD(Track);
    FIELD(Classes);
}
DESCRIBE(RandomTrack_Race_SO) {
    FIELD(trackList);
    FIELD(trackClasses);
}

namespace {
// Filled exactly while RerollStartedOnLeavingRace is subscribed: MarkStarted subscribes when the
// list is empty, and RerollStartedTracks unsubscribes and empties it. Change the two together, or
// the handler is added twice or not at all.
[[clang::no_destroy]] List<Ref<RandomTrack_Race_SO>> startedRaces;
}

Ref<Track_SO> RandomTrack_Race_SO::Track() const {
    const auto carClass = MenuCarClass();
    // In a race scene carClass is empty, so a track once drawn can't change under the player,
    // whatever car he drives.
    if (!currentTrack || (carClass && !IsPlayable(currentTrack, *carClass))) currentTrack = PickTrack(currentTrack, carClass);
    return currentTrack;
}

void RandomTrack_Race_SO::RerollTrack() { currentTrack = PickTrack(currentTrack, MenuCarClass()); }

std::optional<CarClass> RandomTrack_Race_SO::MenuCarClass() const {
    if (GlobalVariablesHolder_SO::Instance()->IsRaceScene) return {};
    const auto car = RacePlayerCarResolver::Resolve(this, AllCarsDatabase_SO::Instance()->ActiveCarDatabase());
    return car ? std::optional(car->CarClass()) : std::nullopt;
}

bool RandomTrack_Race_SO::IsPlayable(const Ref<Track_SO>& track, CarClass carClass) const {
    // The first entry for a track counts. An entry with an empty class list closes the track to
    // every class, unlike a track without an entry.
    const auto entry = std::ranges::find(trackClasses, track, &TrackClasses::Track);
    return entry == trackClasses.end() || entry->Classes.Contains(carClass);
}

List<Ref<Track_SO>> RandomTrack_Race_SO::TracksFor(CarClass carClass) const {
    List<Ref<Track_SO>> open = trackList;
    std::erase_if(open, [&](const auto& track) { return !track || !IsPlayable(track, carClass); });
    return open.empty() ? trackList : open;
}

bool RandomTrack_Race_SO::IsTrackListInvalid() const { return trackList.empty() || trackList.Contains(nullptr); }

Ref<Track_SO> RandomTrack_Race_SO::PickTrack(const Ref<Track_SO>& previous, std::optional<CarClass> carClass) const {
    // Comes first because candidates[0] below needs a list with at least one element.
    if (IsTrackListInvalid()) throw std::logic_error(name + ": pist listesi bos ya da icinde bos eleman var.");
    const List<Ref<Track_SO>> candidates = carClass ? TracksFor(*carClass) : trackList;
    // Testing the first candidate is enough: TracksFor returns either open tracks only or, when
    // none is open, the whole list.
    if (carClass && !IsPlayable(candidates[0], *carClass))
        LogWarning(Format("{0}: no track open to class {1}, using the whole list.", name, *carClass));

    const int last = candidates.IndexOf(previous), count = candidates.Count();
    if (last < 0 || count == 1) return candidates[Random::Range(0, count)];
    // Draws from one fewer and steps over the previous track, so the others stay equally likely.
    // With 4 candidates and last = 1, the draws 0, 1 and 2 become 0, 2 and 3.
    const int drawn = Random::Range(0, count - 1);
    return candidates[drawn >= last ? drawn + 1 : drawn];
}

void RandomTrack_Race_SO::MarkStarted() {
    if (startedRaces.empty()) Quenbrel::Common::EventManager::OnWillStartLoadingScene += &RerollStartedOnLeavingRace;
    if (!startedRaces.Contains(this)) startedRaces.push_back(this);
}

void RandomTrack_Race_SO::RerollStartedOnLeavingRace(std::string sceneName) {
    if (!GlobalConstantsHolder_SO::IsRaceScene(sceneName)) RerollStartedTracks();
}

void RandomTrack_Race_SO::RerollStartedTracks() {
    Quenbrel::Common::EventManager::OnWillStartLoadingScene -= &RerollStartedOnLeavingRace;
    // The list is emptied before the first draw, so the next MarkStarted finds it empty and
    // subscribes again.
    for (const auto& race : std::exchange(startedRaces, {}))
        if (race) race->RerollTrack();
}
