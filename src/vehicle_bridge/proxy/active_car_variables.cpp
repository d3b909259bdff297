/*
 * Keeps the holder's variables in three tables of name and member pointer, one each for floats,
 * ints and bools, so that describing the fields for the engine and copying them run over the same
 * list. ForEachVariableField walks the tables and hands each entry to a generic lambda: DESCRIBE
 * registers it under its name, CreateRuntimeCopy carries its value over. A variable added to the
 * class therefore needs a row here as well; without one it is not described, and a copy keeps its
 * own fresh variable instead of the source's value.
 */
#include "vehicle_bridge/proxy/active_car_variables.h"

namespace {

using Holder = ActiveCarDravikVariablesHolder_SO;

template <class Variable>
struct HolderField {
    // The key under which DESCRIBE registers the field. In these tables it is spelled like the
    // member, and renaming it changes the described name.
    const char* name;
    Ref<Variable> Holder::*member;
};

constexpr HolderField<FloatVariable> kFloatFields[] = {
    {"speed", &Holder::speed},
    {"fakeSpeed", &Holder::fakeSpeed},
    {"acceleration", &Holder::acceleration},
    {"rpm", &Holder::rpm},
    {"minEngineRPM", &Holder::minEngineRPM},
    {"finalRatio", &Holder::finalRatio},
    {"steerInput", &Holder::steerInput},
    {"throttleInput", &Holder::throttleInput},
    {"brakeInput", &Holder::brakeInput},
    {"nitroValue", &Holder::nitroValue},
    {"nitroFillAmount", &Holder::nitroFillAmount},
    {"raceFinishTime", &Holder::raceFinishTime},
    {"calculatedRaceFinishTime", &Holder::calculatedRaceFinishTime},
    {"driftAngle", &Holder::driftAngle},
    {"signedDriftAngle", &Holder::signedDriftAngle},
    {"angularVelocityY", &Holder::angularVelocityY},
    {"maxEngineTorque", &Holder::maxEngineTorque},
    {"baseDriftScore", &Holder::baseDriftScore},
    {"finalDriftScore", &Holder::finalDriftScore},
    {"currentExactEarnedDriftScoreVariable", &Holder::currentExactEarnedDriftScoreVariable},
    {"driftScoreMultiplier", &Holder::driftScoreMultiplier},
    {"driftScoreMultiplierTimer", &Holder::driftScoreMultiplierTimer},
    {"totalDriftLength", &Holder::totalDriftLength},
    {"currentDriftLength", &Holder::currentDriftLength},
    {"airTimeMeters", &Holder::airTimeMeters},
    {"carTotalDamage", &Holder::carTotalDamage},
};
constexpr HolderField<IntVariable> kIntFields[] = {
    {"gear", &Holder::gear},
    {"position", &Holder::position},
};
constexpr HolderField<BoolVariable> kBoolFields[] = {
    {"isRaceOverForThisCar", &Holder::isRaceOverForThisCar},
    {"isGoingWrongWay", &Holder::isGoingWrongWay},
    {"isCarResetting", &Holder::isCarResetting},
    {"isInBrakeZone", &Holder::isInBrakeZone},
    {"isDrafting", &Holder::isDrafting},
    {"isDrifting", &Holder::isDrifting},
    {"isInDriftZone", &Holder::isInDriftZone},
    {"isWheelsOnGround", &Holder::isWheelsOnGround},
};

// The entries have three different types, so `use` must be a generic callable. The order is fixed
// as floats, ints, bools, and the list that CreateRuntimeCopy fills follows it.
template <class Use>
void ForEachVariableField(Use use) {
    for (const auto& field : kFloatFields) use(field);
    for (const auto& field : kIntFields) use(field);
    for (const auto& field : kBoolFields) use(field);
}

}  // namespace

DESCRIBE(ActiveCarDravikVariablesHolder_SO) {
    // The player type is no variable and so stands outside the tables. raceTopSpeedKmh is not
    // described at all, which is why CreateRuntimeCopy copies it by hand.
    FIELD(carPlayerType);
    ForEachVariableField([this](const auto& field) { Field(field.name, field.member); });
}

void ActiveCarDravikVariablesHolder_SO::TrackRaceTopSpeed(float speedKmh) {
    // A holder without this variable counts as still racing. With a top of 172, a speed of 180
    // raises it to 180 and a later 150 leaves it there.
    const bool over = isRaceOverForThisCar && isRaceOverForThisCar->Value;
    if (!over && speedKmh > raceTopSpeedKmh) raceTopSpeedKmh = speedKmh;
}

Ref<Holder> ActiveCarDravikVariablesHolder_SO::CreateRuntimeCopy(List<Ref<Object>>& created) const {
    // The new holder already owns a fresh variable in each table field, so values are written into
    // those and no pointer is taken over. Two fields that share one variable in the source become
    // separate in the copy.
    Ref<Holder> copy = New<Holder>();
    copy->name = name;
    copy->carPlayerType = carPlayerType;
    copy->raceTopSpeedKmh = raceTopSpeedKmh;
    created.push_back(copy);
    ForEachVariableField([&](const auto& field) {
        const auto& from = this->*field.member;
        auto& to = (*copy).*field.member;
        // An empty field stays empty in the copy, and nothing is added to `created` for it.
        if (!from) {
            to = nullptr;
            return;
        }
        to->Value = from->Value;
        created.push_back(to);
    });
    return copy;
}
