// Finds for each rival of a race a car and an upgrade level with the strength that the series wants. The same race and player
// model always give the same choice.
#pragma once

#include "career/progression/opponent_plan.h"
#include "engine/core/list.h"
#include "foundation/types/cars.h"

class CarModel_SO;
class CarStatTable_SO;
class DynamicDifficulty;
class OpponentDifficultySettings_SO;
class Race_SO_Base;

struct OpponentMatchPlayer {
    Ref<CarModel_SO> Model;
    ::CarClass CarClass = ::CarClass::D;
    float VehiclePoint = 0;
    float AverageLevel = 0;  // 0 to 5

    static OpponentMatchPlayer FromCar(const Ref<CarDatabase_SO>& car);
    static OpponentMatchPlayer AtUniformLevel(const Ref<CarDatabase_SO>& car, float level, const CarStatTable_SO& statTable);
};

struct OpponentSlotRequest {
    Ref<CarDatabase_SO> AuthoredCar;  // may be empty
    float TargetVehiclePoint = 0;
    bool Locked = false;  // the authored car stays in any case
};

class OpponentMatchmaker {
public:
    static bool AppliesTo(const Ref<Race_SO_Base>& race);
    static int GetOpponentIndex(const Ref<Race_SO_Base>& race);  // of the rival whom it is about
    static bool IsLockedSlot(const Ref<Race_SO_Base>& race, int slot, int opponentIndex);

    // A plan for each of its rivals.
    static List<OpponentSlotPlan> PlanRace(const Ref<CarDatabase_SO>& playerCar, const Ref<Race_SO_Base>& race);
    static List<OpponentSlotPlan> PlanRace(const OpponentMatchPlayer& player, const Ref<Race_SO_Base>& race);
    static List<OpponentSlotPlan> PlanRace(const OpponentMatchPlayer& player, const Ref<Race_SO_Base>& race,
                                           const DynamicDifficulty& difficulty, int opponentIndex);
    static List<OpponentSlotPlan> Plan(const OpponentMatchPlayer& player, const List<OpponentSlotRequest>& slots,
                                       const List<Ref<CarDatabase_SO>>& candidatePool, int seed,
                                       const OpponentDifficultySettings_SO& settings, const CarStatTable_SO& statTable);
    static OpponentSlotPlan PlanWithCar(const OpponentMatchPlayer& player, const OpponentSlotRequest& request,
                                        const Ref<CarDatabase_SO>& car, OpponentMatchStatus status,
                                        const OpponentDifficultySettings_SO& settings, const CarStatTable_SO& statTable);
    static bool CanReach(const Ref<CarDatabase_SO>& car, float targetVehiclePoint, const OpponentDifficultySettings_SO& settings,
                         const CarStatTable_SO& statTable);

    static int StableSeed(std::string_view first, std::string_view second);
    static float Random01(int seed);
    static uint32_t TieBreak(int seed, const CarModel_SO& model);

    // For logs
    static std::string Describe(const OpponentSlotPlan& plan);
    static std::string Label(const Ref<CarDatabase_SO>& car);
};
