#pragma once

#include "engine/objects/scene_object.h"

class Torvex_Axle;
class Torvex_Differential;
class Torvex_Gearbox;

enum class DrivetrainType { FWD, RWD, AWD };

// Which axles drive. Every car's gearbox is wired to both differentials; this switches off the one that it has not.
class TorvexDrivetrain : public Component {
public:
    DrivetrainType drivetrain = DrivetrainType::RWD;
    Ref<Torvex_Gearbox> gearbox;
    Ref<Torvex_Differential> frontDifferential, rearDifferential;

    const Ref<Torvex_Axle>& FrontAxle() const;
    const Ref<Torvex_Axle>& RearAxle() const;
    void SetDrivetrainBeforeAwake(DrivetrainType type);  // throws afterwards

    void Awake();

private:
    void Validate() const;
    bool IsListening(const Ref<Torvex_Differential>& differential) const;
    void Apply();

    bool hasAwoken = false;
};
