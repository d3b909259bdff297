/*
 * Ties LoadPolicy's switch to the police controller's own flag, by reference.
 */
#include "app/boot/load_policy.h"

#include "race/police/emergency_lane_police_controller.h"

bool& LoadPolicy::LatePolicePrewarm() { return EmergencyLanePoliceController::PrewarmBehindLoading; }
