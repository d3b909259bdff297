#pragma once

#include "engine/assets/asset.h"

// Wrists and fingers posed by hand, by how far a hand has come along the rim from its home grip. A character has such poses,
// and a car may lay its own over them. Set 0 is the default one; a steering timeline chooses others for its grabs.
class DriverGripPoses : public DataAsset {
public:
    static constexpr std::array<float, 7> DefaultAngles{-30, 0, 30, 60, 90, 120, 150};
    static constexpr float OverrideTolerance = 3;  // degrees within which a car's key replaces the character's

    struct Key {
        float angle = 0;        // degrees, upwards along the rim
        bool authored = false;  // others are not used
        Vector3 wristPosition;  // m from the middle of the rim's tube; as the next in the wheel's space, before the travel
        Quaternion wristRotation;
        List<Quaternion> fingers;  // in the order of DriverFingers; all ten, or they are not used
    };
    struct PoseSet {
        std::string name = "Set";
        List<Key> left, right;
    };
    // The keys around an angle.
    struct Bracket {
        const Key *a = nullptr, *b = nullptr;
        float t = 0;       // from a to b
        float weight = 0;  // of the two together
    };

    List<Key> left = CreateKeys(), right = CreateKeys();
    List<PoseSet> sets;                                    // from set 1 on
    List<Quaternion> shiftLeftFingers, shiftRightFingers;  // on the gear lever

    int SetCount() const { return 1 + sets.Count(); }
    std::string SetName(int set) const { return IsExtraSet(set) ? sets[set - 1].name : "Default"; }
    const List<Key>& Get(bool isLeft, int set) const;  // the default set for one that there is not
    void Put(bool isLeft, int set, List<Key> keys) { Keys(isLeft, set) = std::move(keys); }
    const List<Quaternion>& ShiftFingers(bool isLeft) const { return isLeft ? shiftLeftFingers : shiftRightFingers; }
    void SetShiftFingers(bool isLeft, List<Quaternion> fingers);

    // Either asset may be null. Beyond the last key its weight fades out over so many degrees.
    static std::optional<Bracket> TryBracketLayered(const DriverGripPoses* car, const DriverGripPoses* shared, bool isLeft,
                                                    int set, float angle, float fade);
    static const List<Quaternion>* ShiftFingersLayered(const DriverGripPoses* car, const DriverGripPoses* shared, bool isLeft);

    // For posing
    static List<Key> CreateKeys();
    void EnsureSets(const DriverGripPoses& shared);  // the same sets as that one, by position and name
    int AddSet(std::string setName);                 // answers its number
    void ClearAll();
    int FindOrInsert(bool isLeft, int set, float angle, float tolerance);
    void RemoveAt(bool isLeft, int set, int index);
    bool HasAuthored(bool isLeft, int set) const { return std::ranges::any_of(Get(isLeft, set), &Key::authored); }

private:
    static void Consider(const Key& key, float angle, const Key*& below, const Key*& above);
    static bool Overridden(std::span<const Key> carKeys, float angle);
    bool IsExtraSet(int set) const { return set >= 1 && set < SetCount(); }
    List<Key>& Keys(bool isLeft, int set) { return const_cast<List<Key>&>(Get(isLeft, set)); }
};
