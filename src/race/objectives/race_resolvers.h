// How the screens present a race: whom it is against, and what its kind is called.
#pragma once

#include "career/constants/race_details.h"
#include "foundation/types/races.h"

class CarDatabase_SO;
class Driver_SO;
class Race_SO_Base;

class RaceOpponentResolver {
public:
    struct Opponent {
        Ref<Driver_SO> driver;
        Ref<CarDatabase_SO> car;
        int index = -1;                                                    // among the race's AI cars
        explicit operator bool() const { return static_cast<bool>(car); }  // a car was found
    };
    static Opponent TryResolve(const Ref<Race_SO_Base>& race);
    static std::string ResolveDriverName(const Ref<Race_SO_Base>& race);  // empty when the rival has none
};

class RaceModeIdentityResolver {
public:
    // A delivery is called after what it carries. Null when the race constants have no entry.
    static const RaceModeIdentity* Resolve(const Ref<Race_SO_Base>& race);
    static const RaceModeIdentity* Resolve(GameMode mode);
};
