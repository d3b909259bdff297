// The people who sit in the cars.
#pragma once

#include "engine/assets/asset.h"

class DriverCharacter_SO : public DataAsset {
public:
    std::string id, displayName;
    std::string playerPrefabRef;  // address of the driver whose hands follow the wheel
    std::string aiPrefabRef;      // address of one that keeps its pose; empty: rivals' cars have no driver
    Vector3 aiGripCenter;         // m; between its hands, in the frame of the seat
    int skeletonVersion = 1;      // 1: 33 bones; 2: 41, with ring and little fingers
    Vector3 eyeInHead;            // in the frame of the head bone
    bool eyeFromSocket = false;   // the skeleton's own eye socket is taken instead, if it has one
    Vector3 pelvisOffset;         // m that its hips sit off the reference character's
};

class DriverCharacterCatalog_SO : public DataAsset {
public:
    Ref<DriverCharacter_SO> defaultCharacter;
    List<Ref<DriverCharacter_SO>> characters;

    Ref<DriverCharacter_SO> Default() const;  // without an authored one, the first
    Ref<DriverCharacter_SO> Resolve(const Ref<DriverCharacter_SO>& character) const { return character ? character : Default(); }
    Ref<DriverCharacter_SO> Find(std::string_view id) const;
};
