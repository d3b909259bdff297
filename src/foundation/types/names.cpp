// The names under which content and texts find the values.
#include "engine/members/describe.h"
#include "foundation/helpers/q_debug.h"
#include "foundation/types/app.h"
#include "foundation/types/cars.h"
#include "foundation/types/economy.h"
#include "foundation/types/races.h"
#include "foundation/types/settings.h"
#include "foundation/types/sounds.h"

// A name's place in this list is not its number: Garage stands sixth here but has the value 8, and
// SplashScreen, the last, has 10000.
DESCRIBE_ENUM(SceneNames, Main_Menu, Map_3D, Store, LasVegas_Day, FirstScene, Garage, Map_3D_Additive, CarShowRoom, Racing_Base,
              CarUnlockScene, StoreCarListScene, EmptyPlaneScene, Dummy, SplashScreen);
DESCRIBE_ENUM(ConsentState, Unknown, Approved, NotApproved);
DESCRIBE_ENUM(ConsentEUState, Unknown, EU, NonEU);
DESCRIBE_ENUM(UnbiasedTimerStatus, NOT_STARTED, IN_PROG, COMPLETED_NOT_SHOWN, USER_HAS_SEEN);
DESCRIBE_ENUM(TimeUnit, Milliseconds, Seconds, Minutes, Hours, Days);
// The week begins with MONDAY as 0 and ends with SUNDAY as 6. The C library's tm_wday has Sunday
// as 0, so a weekday from there needs (day + 6) % 7: Sunday 0 becomes 6, Monday 1 becomes 0.
DESCRIBE_ENUM(WeekDays, MONDAY, TUESDAY, WEDNESDAY, THURSDAY, FRIDAY, SATURDAY, SUNDAY);
DESCRIBE_ENUM(OrvanEventFunction, Disable);
DESCRIBE_ENUM(CarClass, D, C, B, A, S);
DESCRIBE_ENUM(Rarity, Common, Rare, Epic, Legendary);
DESCRIBE_ENUM(CarPlayerType, PLAYER, AI, MULTIPLAYER_CLIENT, GHOST);
// CarUpgradeType and CarStatType have the same four names in the same order, so equal names have
// equal numbers, such as 2 for Handling. They are still separate types and need a cast.
DESCRIBE_ENUM(CarUpgradeType, TopSpeed, Acceleration, Handling, Brakes);
DESCRIBE_ENUM(CarStatType, TopSpeed, Acceleration, Handling, Brakes);
DESCRIBE_ENUM(LockStatus, Locked, Unlocked);
DESCRIBE_ENUM(CustomizationType, BodyColor, Caliper, Window, Decal, RimColor, Rim, Neon, Spoiler, Camber, SmokeColor,
              LicensePlateBackground, LicensePlateText, LicensePlateTextColor);
// The first thirteen names follow CustomizationType in the same order, so a customization and its
// camera state share a number: Spoiler is 7 in both. Changing one enumeration alone would break
// that match. LicensePlateTextEdit (13) and CustomizationMain (14) have no counterpart there.
DESCRIBE_ENUM(CustomizationCamState, BodyColor, Caliper, Window, Decal, RimColor, Rim, Neon, Spoiler, Camber, SmokeColor,
              LicensePlateBackground, LicensePlateText, LicensePlateTextColor, LicensePlateTextEdit, CustomizationMain);
DESCRIBE_ENUM(CustomizationItemShowFilter, All, Static, Dynamic, None);
DESCRIBE_ENUM(ColorMaterialType, METALLIC, GRADIENT, MATTE);
DESCRIBE_ENUM(BodyColorMaterialType, Standard, Metallic, Matte, SemiGlossy, MatteMetallic, Pearl, ColorShift, Iridescent, Candy,
              Chrome);
// Only the first four names agree with BodyColorMaterialType. The number 4 is DualColor here and
// MatteMetallic there, so a cast between the two keeps its meaning only from 0 to 3.
DESCRIBE_ENUM(BodyColorFeature, Standard, Metallic, Matte, SemiGlossy, DualColor, Flake);
DESCRIBE_ENUM(LocalCurrencyType, CASH, GOLD, TICKET, FUEL, FOLLOWER, SUBSCRIBER);
DESCRIBE_ENUM(CurrencyCategory, LocalCurrency, AdCurrency, SelfControlled, RaceCategoryTicket);
DESCRIBE_ENUM(PriceRatio, Undefined, Normal, VeryCheap, Cheap, Expensive, VeryExpensive);
DESCRIBE_ENUM(RewardType, CardReward, PackReward, SeasonPassPremium, NoAds, FuelCapacity, UnlimitedFuel, UpgradeCooldownRemove,
              UltimateRemoveAds, UnlimitedTicket, TimeLimitedUnlimitedFuel, VipUser, ChangeUsername, ChangePlateText,
              ExtraCashBonus, CustomBodyColor, UnlockAllDecalSlots);
DESCRIBE_ENUM(SeasonPassPremiumState, None, ElitePass, ElitePlusPass);
DESCRIBE_ENUM(AdType, Rewarded, Interstitial, Banner);
DESCRIBE_ENUM(RewardedType, CHANGE_THIS);
// These enumerators double as the text that is sent, so renaming one changes the analytics data
// and not just the code.
DESCRIBE_ENUM(AnalyticItemType, car_upgrade, customization, race_start, race_end, car_buy, season_pass, ticket, store_item, offer,
              avatar_part, other);
DESCRIBE_ENUM(AnalyticItemSourceCategory, timer, editor, tutorial, race_end, daily_rewards, season_pass, car_store, race_start,
              store_item, offer, ads, daily_goals, direct_buy, social_link, remote_earned_item, other);
DESCRIBE_ENUM(GameMode, StandardStreetRace, Delivery, TimeTrial, EscapeFromPolice, RiskScore, HeadToHead, Ambulance, FreeRide,
              SpeedTrap);
DESCRIBE_ENUM(RaceType, STREET, DRAG);
DESCRIBE_ENUM(Difficulty, EASY, NORMAL, HARD, EXTREME, LOCKED);
// Some names also occur elsewhere with another meaning: RiskScore is 10 here but 4 in GameMode,
// and Difficulty, here a bonus, is also an enumeration of its own.
DESCRIBE_ENUM(InGameBonusType, Drifting, CleanRace, PerfectShift, Drafting, Skarvolt, Airtime, Speed, PerfectLaunch, Position,
              Difficulty, RiskScore, BasePriceBonus, NearMiss, TradingPaint);
DESCRIBE_ENUM(GearShift, UP, DOWN);
DESCRIBE_ENUM(ShiftQuality, PERFECT, GOOD, BAD);
// The number 1 is not in use: STREET stands second but is 2.
DESCRIBE_ENUM(VehicleMode, DRIFT, STREET, STREET_DRIFT, DRIFT_STRAIGHT);
DESCRIBE_ENUM(GroundMaterialType, Undefined, Asphalt, Water, Dust, DustBeach, DustGrass, DustVolcano, Sakura);
DESCRIBE_ENUM(RaceAudioZoneKind, Tunnel, Underpass, Garage, Canyon);
DESCRIBE_ENUM(RaceCameraMode, Unset, ChaseFar, ChaseNear, Bonnet, Cockpit);
// Each flag is 1 shifted by the number of its RaceCameraMode: Bonnet is mode 3, so its flag is 8.
// Bit 0 would belong to Unset and has no name. All is -1, which has every bit set, so it also
// covers modes added later. A combination such as ChaseNear with Cockpit, 20, has no name in this
// list.
DESCRIBE_ENUM(RaceCameraModeFlags, None, ChaseFar, ChaseNear, Bonnet, Cockpit, All);
DESCRIBE_ENUM(RaceCameraOverrideMode, None, Tunnel, DriftOrbit, LookBack);
DESCRIBE_ENUM(GameOverCamType, FINISH_LINE, DOLLY, LAST_CAR_POSITION);
DESCRIBE_ENUM(QualitySettings, VERY_LOW, LOW, MEDIUM, HIGH, ULTRA);
DESCRIBE_ENUM(SteeringWeight, None, Light, Medium, Heavy);
DESCRIBE_ENUM(CarControlSettingType, ONLY_STEERING_BUTTONS, RIGHTY_GAS_BRAKE_STEERING, LEFTY_GAS_BRAKE_STEERING, CUSTOM,
              TILT_STEERING, TILT_STEERING_GAS_BRAKE, STEERING_WHEEL_GAS_BRAKE, KEYBOARD);
DESCRIBE_ENUM(CarControlType, AUTO_GAS, MANUEL);
DESCRIBE_ENUM(CarControlButtonType, Unknown, Gas, Brake, HandBrake, Left, Right, Nos, SteeringWheel);
DESCRIBE_ENUM(RaceCameraTuningParameter, Height, Distance, Pitch, Shake, Fov, Damping);
DESCRIBE_ENUM(RaceCameraTuningApplyMode, Additive, Multiplier);
DESCRIBE_ENUM(DebugColor, red, orange, green, blue);
DESCRIBE_ENUM(UiSound, None, ButtonClick01, ButtonClick02, ButtonClose, ButtonWhite, TabSelect, SettingsSelector, SliderSnap,
              ToggleOn, ToggleOff, OpenPopup, ClosePopup, OpenPanel, ClosePanel, AlertPopup, CashOut, MoneyCounterLoop,
              MoneyCounterEnd, Gold, Wrench, InstallPerformancePart, StarUp, UpgradeCategory, UpgradeBuy, Paint, Window,
              StickerRemove, PackOpen, ElectricPack, ElectricShort, PackRewardsPopup, RewardCardOdd, RewardCardEven, Notification,
              CoskuEkran, UnlockRaceCategory, StartRace, RaceButton, MyCarsButton, Vinyl, Spoiler, Plate, PlateBackground,
              PlateText, Tires, Rims, Camber, RiskScoreFlame, RiskScoreMultiplier, RaceOverWin, SpeedTrapPassed, RaceOverLose,
              PoliceCatchStinger, RaceContinuePopup);
