// How the extras become known to their car.
#include "engine/objects/scene.h"
#include "vehicle/core/addon.h"
#include "vehicle/extras/ai.h"
#include "vehicle/extras/body_tilt.h"
#include "vehicle/extras/mobile_inputs.h"
#include "vehicle/extras/recorder.h"
#include "vehicle/extras/trailer.h"

DESCRIBE_ENUM(Torvex_Recorder::RecorderMode, Neutral, Play, Record);
DESCRIBE(RecordedClip) { Field("recordName", &RecordedClip::recordName); }

// Each JoinCar here hands JoinAddons the member of Torvex_OtherAddons that belongs to its own
// type, which is the only thing that differs between them.
bool Torvex_AI::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::AI, this); }
bool Torvex_BodyTilt::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::BodyTilt, this); }
bool Torvex_Recorder::JoinCar(Torvex_CarController& car) { return JoinAddons(car, &Torvex_OtherAddons::Recorder, this); }
bool Torvex_TrailerAttacher::JoinCar(Torvex_CarController& car) {
    return JoinAddons(car, &Torvex_OtherAddons::TrailAttacher, this);
}

Ref<Torvex_MobileInputs> Torvex_MobileInputs::Instance() {
    // The Ref is made once on the heap and is not deleted, so it has no destructor to run while
    // the program is ending.
    static auto& instance = *new Ref<Torvex_MobileInputs>;
    // An empty result is not final: the scene is searched again at the next call.
    if (!instance) instance = Scenes::FindFirst<Torvex_MobileInputs>();
    return instance;
}
