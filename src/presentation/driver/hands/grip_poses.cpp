/*
 * Finds the hand-posed keys around an angle on the rim, and offers the edits with which such keys
 * are made. A lookup lays a car's keys over a character's and answers pointers into both assets,
 * so a bracket must not outlive a change to their lists. Edits go through Keys, which falls back
 * to the default set like Get: a set must exist before its keys are edited, or the default ones
 * change.
 */
#include "presentation/driver/hands/grip_poses.h"

#include "presentation/driver/hands/driver_fingers.h"

DESCRIBE(DriverGripPoses::Key) {
    FIELD(angle);
    FIELD(authored);
    FIELD(wristPosition);
    FIELD(wristRotation);
    FIELD(fingers);
}
DESCRIBE(DriverGripPoses::PoseSet) {
    FIELD(name);
    FIELD(left);
    FIELD(right);
}
DESCRIBE(DriverGripPoses) {
    FIELD(left);
    FIELD(right);
    FIELD(sets);
    FIELD(shiftLeftFingers);
    FIELD(shiftRightFingers);
}

const List<DriverGripPoses::Key>& DriverGripPoses::Get(bool isLeft, int set) const {
    if (IsExtraSet(set)) return isLeft ? sets[set - 1].left : sets[set - 1].right;
    return isLeft ? left : right;
}

void DriverGripPoses::SetShiftFingers(bool isLeft, List<Quaternion> fingers) {
    (isLeft ? shiftLeftFingers : shiftRightFingers) = std::move(fingers);
}

// --- a car's over a character's ---

std::optional<DriverGripPoses::Bracket> DriverGripPoses::TryBracketLayered(const DriverGripPoses* car,
                                                                           const DriverGripPoses* shared, bool isLeft, int set,
                                                                           float angle, float fade) {
    std::span<const Key> carKeys, sharedKeys;
    // A set that the car lacks is skipped here, since Get would answer the car's default keys and
    // these would hide the character's. The character's own lookup does fall back.
    if (car && set < car->SetCount()) carKeys = car->Get(isLeft, set);
    if (shared) sharedKeys = shared->Get(isLeft, set);

    const Key *below = nullptr, *above = nullptr;
    for (const Key& key : carKeys)
        if (key.authored) Consider(key, angle, below, above);
    for (const Key& key : sharedKeys)
        if (key.authored && !Overridden(carKeys, key.angle)) Consider(key, angle, below, above);
    // Between keys at 30 and 60, an angle of 45 gives t = 0.5 at full weight.
    if (below && above) return Bracket{below, above, InverseLerp(below->angle, above->angle, angle), 1};

    const Key* only = below ? below : above;
    if (!only) return std::nullopt;
    // With a last key at 150 and a fade of 40, an angle of 170 gets weight 0.5, and from 190 on
    // there is no bracket. A fade of 0 or less holds the last key at full weight.
    const float weight = fade <= 0 ? 1 : 1 - Clamp01(std::abs(angle - only->angle) / fade);
    return weight > 0 ? std::optional(Bracket{only, only, 0, weight}) : std::nullopt;
}

// Keeps the nearest key on either side; one exactly at the angle counts as below. Of two equal
// angles the first one considered stays, and the car's keys come first.
void DriverGripPoses::Consider(const Key& key, float angle, const Key*& below, const Key*& above) {
    if (angle >= key.angle) {
        if (!below || key.angle > below->angle) below = &key;
    } else if (!above || key.angle < above->angle) {
        above = &key;
    }
}

// An authored car key at 30 replaces the character's keys from 27 to 33, both included.
bool DriverGripPoses::Overridden(std::span<const Key> carKeys, float angle) {
    return std::ranges::any_of(carKeys,
                               [&](const Key& key) { return key.authored && std::abs(key.angle - angle) <= OverrideTolerance; });
}

// A list without exactly ten rotations is passed over, so a car with none falls through to the
// character's.
const List<Quaternion>* DriverGripPoses::ShiftFingersLayered(const DriverGripPoses* car, const DriverGripPoses* shared,
                                                             bool isLeft) {
    for (const DriverGripPoses* poses : {car, shared})
        if (poses && DriverFingers::IsHandArray(poses->ShiftFingers(isLeft))) return &poses->ShiftFingers(isLeft);
    return nullptr;
}

// --- posing ---

List<DriverGripPoses::Key> DriverGripPoses::CreateKeys() {
    List<Key> keys;
    for (const float angle : DefaultAngles) keys.push_back({.angle = angle});
    return keys;
}

void DriverGripPoses::EnsureSets(const DriverGripPoses& shared) {
    for (int set = 1; set < shared.SetCount(); ++set) {
        // Sets that exist are renamed and keep their keys. Those beyond the shared count stay as
        // they are.
        if (IsExtraSet(set)) sets[set - 1].name = shared.SetName(set);
        else AddSet(shared.SetName(set));
    }
}

int DriverGripPoses::AddSet(std::string setName) {
    sets.push_back({.name = std::move(setName)});
    // The count is the new set's number, because sets[0] is set 1.
    return sets.Count();
}

void DriverGripPoses::ClearAll() {
    left.clear();
    right.clear();
    sets.clear();
}

// Answers the first key within the tolerance, or else inserts an unauthored one behind the last
// smaller angle, which keeps a sorted list sorted. Among the default angles, 45 with a tolerance
// of 3 lands at index 3, between 30 and 60.
int DriverGripPoses::FindOrInsert(bool isLeft, int set, float angle, float tolerance) {
    List<Key>& keys = Keys(isLeft, set);
    int after = 0;
    for (int i = 0; i < keys.Count(); ++i) {
        if (std::abs(keys[i].angle - angle) <= tolerance) return i;
        if (keys[i].angle < angle) after = i + 1;
    }
    keys.insert(keys.begin() + after, Key{.angle = angle});
    return after;
}

void DriverGripPoses::RemoveAt(bool isLeft, int set, int index) {
    List<Key>& keys = Keys(isLeft, set);
    if (index >= 0 && index < keys.Count()) keys.erase(keys.begin() + index);
}
