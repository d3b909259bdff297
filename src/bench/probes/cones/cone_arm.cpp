#include "bench/probes/cones/cone_arm.h"

#include "bench/camera_motion_blur_bench.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/text/words.h"
#include "presentation/impacts/props/prop_impact_manager.h"
#include "presentation/impacts/props/prop_impact_settings.h"
#include "presentation/race_cameras/feel/camera_dynamics.h"

ConeArm::ConeArm(std::string_view text) {
    constexpr std::string_view kShots = "+shots";
    Shots = text.ends_with(kShots);
    if (Shots) text.remove_suffix(kShots.size());
    Name = text;
    modifiers = Split(text, "+");
    PassesThrough = modifiers.front() == "off";
    modifiers.erase(modifiers.begin());
}

void ConeArm::Apply(const Things& things) {
    PropImpactSettings_SO& settings = PropImpactSettings_SO::Instance();
    if (Has("asleep"))
        Change([&] { return settings.disarmMode; }, [&settings](PropDisarmMode mode) { settings.disarmMode = mode; },
               PropDisarmMode::KeepAsleep);
    if (Has("nogf") && things.dynamics) {
        List<RaceCameraDynamics::ModeProfile> calm = things.dynamics->modeProfiles;
        for (RaceCameraDynamics::ModeProfile& profile : calm) profile.GForce = profile.Kicks = 0;
        Change([&] { return things.dynamics->modeProfiles; },
               [dynamics = things.dynamics](const auto& profiles) {
                   if (dynamics) dynamics->modeProfiles = profiles;
               },
               calm);
    }
    if (Has("ts33")) Change(Time::LongestDelta, Time::SetLongestDelta, 1 / 30.f);
    if (Has("fix60")) Change(Time::PhysicsDelta, Time::SetPhysicsDelta, 1 / 60.f);
    if (Has("fix0") || Has("fix1"))
        Change([&] { return settings.ignoreSweepContacts; }, [&settings](bool on) { settings.SetIgnoreSweepContacts(on); },
               Has("fix1"));
    if (Has("ccdmod")) {
        PropImpactManager::RegisterSweepColliders(things.cones);  // so that none gets its mark later
        for (const Ref<Collider>& cone : things.cones)
            if (cone) cone->ignoredBySweeps = true;
        undo.push_back(&PropImpactManager::ApplySweepSetting);
    }
    const std::pair<const char*, CollisionDetection> detections[] = {{"ccddisc", CollisionDetection::Discrete},
                                                                     {"ccdcont", CollisionDetection::Continuous},
                                                                     {"ccdspec", CollisionDetection::ContinuousSpeculative}};
    const auto detection = std::ranges::find_if(detections, [&](const auto& one) { return Has(one.first); });
    if (detection != std::end(detections) && things.car)
        Change([&] { return things.car->GetCollisionDetection(); },
               [car = things.car](CollisionDetection mode) {
                   if (car) car->SetCollisionDetection(mode);
               },
               detection->second);
}

void ConeArm::Undo() {
    for (; !undo.empty(); undo.pop_back()) undo.back()();
}
