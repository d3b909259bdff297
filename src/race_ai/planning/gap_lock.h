// A rival who leads the player holds his line until he has passed a few cars on it, and then prefers another one. So he can be
// followed, and does not dart through every opening.
#pragma once

#include "engine/core/scratch.h"
#include "race_ai/core/driver_part.h"

namespace RaceAI {

class GapLock : public DriverPart {
public:
    using DriverPart::DriverPart;

    void Tick(float seconds);
    void Follow(float planned);
    void DropWhenBlocked();
    void Shift(float by);

    // For the planner
    std::optional<float> ToKeep() const { return IsUsedUp() ? std::nullopt : locked; }
    std::optional<float> ToAvoid() const { return IsUsedUp() ? locked : avoided; }

private:
    bool IsUsedUp() const { return locked && passed >= tuning.raceGapLockPassCount; }
    bool Applies() const;
    bool IsBlocked() const;
    void Release();
    int CountPassedCars();

    bool active = false;
    std::optional<float> locked, avoided;  // laterals
    int passed = 0;                        // cars, on the locked one
    // Ids of the cars that count when they drop behind.
    std::vector<uint64_t> closeAhead = WithRoom<uint64_t>(32), wereCloseAhead = WithRoom<uint64_t>(32);
};

}  // namespace RaceAI
