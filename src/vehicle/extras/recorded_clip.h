// A drive that was recorded, with one sample of each kind for every physics step, and its file.
#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"
#include "engine/math/vector.h"
#include "vehicle/core/drivetrain_types.h"

struct VehicleInput {
    float throttleInput = 0, brakeInput = 0, steerInput = 0, handbrakeInput = 0, clutchInput = 0, nosInput = 0;
    int direction = 1;
    int currentGear = 0;
    float gearInput = 1;
    GearState gearState = GearState::InForwardGear;
    bool NGear = false;
    bool lowBeamHeadLightsOn = false, highBeamHeadLightsOn = false;
    bool indicatorsLeft = false, indicatorsRight = false, indicatorsAll = false;
};
struct VehicleTransform {
    Vector3 position;
    Quaternion rotation;
};
struct VehicleVelocity {
    Vector3 velocity, angularVelocity;
};

class RecordedClip : public Object {
public:
    std::string recordName = "New Record";
    List<VehicleInput> inputs;
    List<VehicleTransform> transforms;
    List<VehicleVelocity> rigids;

    bool IsPlayable() const;  // as many of each, and nothing that a car cannot do
};

class Torvex_RecordIO {
public:
    static std::string Dir();  // it exists from the first clip on
    static std::string MakeSafeFileName(std::string name);
    static std::string FileOf(const std::string& recordName);
    static void Save(const Ref<RecordedClip>& clip);  // a failure is logged
    static List<Ref<RecordedClip>> LoadAll();         // damaged ones are passed over
};
