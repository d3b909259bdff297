#include "vehicle/core/drivetrain_types.h"

#include "engine/members/describe.h"

DESCRIBE_ENUM(DifferentialType, Open, Limited, FullLocked, Direct);
DESCRIBE_ENUM(GearState, Park, InReverseGear, Neutral, InForwardGear);
DESCRIBE_ENUM(TransmissionType, Manual, Automatic, Automatic_DNRP);
DESCRIBE_ENUM(SemiAutomaticDNRPGear, D, N, R, P);
