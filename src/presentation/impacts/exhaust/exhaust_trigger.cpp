#include "presentation/impacts/exhaust/exhaust_trigger.h"

#include "presentation/impacts/impact_fx_math.h"

ExhaustPopKind ExhaustTrigger::Step(const ImpactFxSettings_SO& settings, double now, const Driving& driving, float chanceRoll,
                                    float cooldownRoll) {
    const bool upshift = driving.gear > std::exchange(lastGear, driving.gear) && driving.gear >= settings.minUpshiftGear;
    if (!std::exchange(started, true)) return ExhaustPopKind::None;
    if (!LiftsOff(settings, driving) && !upshift) return ExhaustPopKind::None;
    const float chance = upshift ? settings.upshiftChance : settings.liftChance;
    if (now < nextTime || driving.speedKmh < settings.exhaustMinSpeedKmh || chanceRoll >= chance) return ExhaustPopKind::None;
    nextTime = now + Within(settings.exhaustCooldown, cooldownRoll);
    return upshift ? ExhaustPopKind::Upshift : ExhaustPopKind::Lift;
}

bool ExhaustTrigger::LiftsOff(const ImpactFxSettings_SO& settings, const Driving& driving) {
    if (driving.throttle >= settings.liftArmThrottle && driving.rpm01 >= settings.liftMinRpm01) armed = true;
    else if (armed && driving.throttle <= settings.liftReleaseThrottle) return std::exchange(armed, false);
    else if (driving.rpm01 < 0.9f * settings.liftMinRpm01) armed = false;
    return false;
}
