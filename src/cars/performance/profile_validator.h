#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class AllCarsDatabase_SO;
class CarPerformanceProfile_SO;

enum class CarPerformanceIssueSeverity { Error, Warning };

struct CarPerformanceIssue {
    CarPerformanceIssueSeverity Severity = CarPerformanceIssueSeverity::Error;
    std::string Message;
    std::string ToText() const;
};

// Tells what is wrong with a profile, and never throws. No car is made of one with errors.
class CarPerformanceProfileValidator {
public:
    static constexpr float PowerTorqueTolerance = 1.05f;
    static constexpr float TorqueToPowerConstant = 9549;  // Nm times rpm in a kW
    static constexpr float GearingMarginForLimiterAndSlip = 1.04f;
    static constexpr float MinTypicalFrontShare = 0.3f, MaxTypicalFrontShare = 0.7f;

    static List<CarPerformanceIssue> Validate(const Ref<CarPerformanceProfile_SO>& profile);
    static List<CarPerformanceIssue> ValidateDatabase(const Ref<AllCarsDatabase_SO>& cars);  // whether every car has one
};
