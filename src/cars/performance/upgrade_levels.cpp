/*
 * Converts the stages that screens count into levels, and reaches the four levels by upgrade type
 * so that a loop over the types can fill them.
 */
#include "cars/performance/upgrade_levels.h"

#include "cars/upgrades/upgrade_lines.h"
#include "engine/text/format.h"

CarUpgradeLevels CarUpgradeLevels::From(const Ref<CarUpgradeVariablesHolder>& holder) {
    if (!holder) throw std::invalid_argument("holder");
    return holder->FinalUpgradeLevels();
}

CarUpgradeLevels CarUpgradeLevels::FromFinalUpgradeLevels(const std::function<float(CarUpgradeType)>& stageOf) {
    CarUpgradeLevels levels;
    // Stages start at 1 and levels at 0: stage 1 gives 0, 3.5 gives 2.5, and 7 is held at 5, which
    // keeps the result within the range GetUpgradeFraction accepts.
    for (CarUpgradeType type : kCarUpgradeTypes) levels[type] = Clamp(stageOf(type) - 1, 0, MaxLevel);
    return levels;
}

float& CarUpgradeLevels::operator[](CarUpgradeType type) {
    switch (type) {
        case CarUpgradeType::TopSpeed: return TopSpeed;
        case CarUpgradeType::Acceleration: return Acceleration;
        case CarUpgradeType::Handling: return Handling;
        case CarUpgradeType::Brakes: return Brakes;
    }
    throw std::out_of_range("carUpgradeType");
}

std::string CarUpgradeLevels::ToText() const {
    return Format("TS{0:0.#} AC{1:0.#} HA{2:0.#} BR{3:0.#}", TopSpeed, Acceleration, Handling, Brakes);
}
