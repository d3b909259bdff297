// A lane that a rival could pull into, perhaps after passing a car on the way there. With one he brakes later behind a leader.
#pragma once

#include "race_ai/core/driver_part.h"

namespace RaceAI {

struct EscapeLane {
    float freeTime = 0;       // s for which it stays free once he is in it; 0: there is none
    float delay = 0;          // s for the lanes between
    float clearDistance = 0;  // m to pass the cars on the way
};

// One search.
class EscapeSearch : public DriverPart {
public:
    using DriverPart::DriverPart;
    EscapeLane Improve(EscapeLane byPlainChange) const;

private:
    std::optional<EscapeLane> Through(float lane, float room) const;
};

}  // namespace RaceAI
