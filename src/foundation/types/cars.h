// What cars are told apart by. The numbers stand in saves and content.
#pragma once

enum class CarClass { D, C, B, A, S };
enum class Rarity { Common, Rare, Epic, Legendary };
enum class CarPlayerType { PLAYER, AI, MULTIPLAYER_CLIENT, GHOST };  // who drives
enum class CarUpgradeType { TopSpeed, Acceleration, Handling, Brakes };
enum class CarStatType { TopSpeed, Acceleration, Handling, Brakes };
enum class LockStatus { Locked, Unlocked };

enum class CustomizationType {
    BodyColor,
    Caliper,
    Window,
    Decal,
    RimColor,
    Rim,
    Neon,
    Spoiler,
    Camber,
    SmokeColor,
    LicensePlateBackground,
    LicensePlateText,
    LicensePlateTextColor
};
// Where the garage camera looks: at each customization, and at two screens more.
enum class CustomizationCamState {
    BodyColor,
    Caliper,
    Window,
    Decal,
    RimColor,
    Rim,
    Neon,
    Spoiler,
    Camber,
    SmokeColor,
    LicensePlateBackground,
    LicensePlateText,
    LicensePlateTextColor,
    LicensePlateTextEdit,
    CustomizationMain
};
enum class CustomizationItemShowFilter { All, Static, Dynamic, None };

enum class ColorMaterialType { METALLIC, GRADIENT, MATTE };
enum class BodyColorMaterialType {
    Standard,
    Metallic,
    Matte,
    SemiGlossy,
    MatteMetallic,
    Pearl,
    ColorShift,
    Iridescent,
    Candy,
    Chrome
};
enum class BodyColorFeature { Standard, Metallic, Matte, SemiGlossy, DualColor, Flake };
