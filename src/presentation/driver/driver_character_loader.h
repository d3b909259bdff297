#pragma once

#include "engine/assets/asset.h"

class DriverCharacter_SO;

// The templates of the people in the cars: each is loaded once for a race, however many cars want it.
class DriverCharacterLoader {
public:
    static Ref<DriverCharacter_SO> PlayerSelected();  // of the active avatar; empty when that has none
    static bool HasPrefab(const Ref<DriverCharacter_SO>& character);
    static bool HasAIPrefab(const Ref<DriverCharacter_SO>& character);
    static Ref<AssetLoad> Load(const Ref<DriverCharacter_SO>& character, bool ai = false);
    static Ref<AssetLoad> LoadAI(const Ref<DriverCharacter_SO>& character) { return Load(character, true); }
    static void ReleaseAll();  // what Load has answered is of no use afterwards
};
