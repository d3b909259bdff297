/*
 * Decides which axles are driven by switching each differential's object and its axle's power flag
 * together. The type has to be chosen before Awake, which checks the wiring and then applies the
 * choice once. The axles are reached through the differentials, so both must be connected by then.
 */
#include "vehicle_bridge/physics/drivetrain.h"

#include "engine/core/log.h"
#include "vehicle/drivetrain/axle.h"
#include "vehicle/drivetrain/differential.h"
#include "vehicle/drivetrain/gearbox.h"

DESCRIBE_ENUM(DrivetrainType, FWD, RWD, AWD);

DESCRIBE(TorvexDrivetrain) {
    Order(-11);  // before the simulation counts its differentials
    FIELD(drivetrain);
    FIELD(gearbox);
    FIELD(frontDifferential);
    FIELD(rearDifferential);
}

const Ref<Torvex_Axle>& TorvexDrivetrain::FrontAxle() const { return frontDifferential->connectedAxle; }
const Ref<Torvex_Axle>& TorvexDrivetrain::RearAxle() const { return rearDifferential->connectedAxle; }

void TorvexDrivetrain::SetDrivetrainBeforeAwake(DrivetrainType type) {
    if (hasAwoken)
        throw std::logic_error("[TorvexDrivetrain] " + object->name + ": Awake çalıştıktan sonra çekiş değiştirilemez.");
    drivetrain = type;
}

void TorvexDrivetrain::Awake() {
    hasAwoken = true;
    // Wiring mistakes are only logged; the drivetrain is applied all the same.
    Validate();
    Apply();
}

void TorvexDrivetrain::Validate() const {
    const std::string who = "[TorvexDrivetrain] " + object->name;
    if (FrontAxle() == RearAxle()) LogError(who + ": on ve arka differential ayni aksa bagli.");
    if (!IsListening(frontDifferential) || !IsListening(rearDifferential))
        LogError(who +
                 ": gearbox outputEvent iki differential'a birden bagli degil. Torvex'nin 'Add Output To Differential' "
                 "butonu sadece ilk differential'i baglar.");
}

// A listener counts only if both its target and its operation match, so an event bound to another
// method of the same differential does not pass.
bool TorvexDrivetrain::IsListening(const Ref<Torvex_Differential>& differential) const {
    return std::ranges::any_of(gearbox->outputEvent.stored, [&](const StoredListener& listener) {
        return listener.target.Id() == differential.Id() && listener.operation == "ReceiveOutput";
    });
}

void TorvexDrivetrain::Apply() {
    const auto drive = [](Torvex_Differential& differential, bool driven) {
        differential.object->SetActive(driven);
        differential.connectedAxle->isPower = driven;
    };
    // Each differential is left out by just one type: RWD turns off the front, FWD the rear, and
    // AWD matches neither test, so both stay driven.
    drive(*frontDifferential, drivetrain != DrivetrainType::RWD);
    drive(*rearDifferential, drivetrain != DrivetrainType::FWD);
}
