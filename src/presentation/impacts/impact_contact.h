#pragma once

#include "presentation/impacts/impact_fx_settings.h"

class RigidBody;
struct Collision;

// A contact as the effects see it, from one body's side. Speeds are m/s.
struct ImpactContact {
    ImpactSurface surface = ImpactSurface::None;
    Vector3 point = {};
    Vector3 normal = {};   // into the body
    Vector3 carrier = {};  // the mean velocity of the two surfaces, in their plane
    float normalSpeed = 0, deltaV = 0, slideSpeed = 0;
    std::optional<Color> otherPaint = {};

    // Of the collision's first point. None for what shows nothing here: unknown layers, and props, which tell of their own hits.
    static std::optional<ImpactContact> Of(const Collision& collision, const RigidBody& body,
                                           const CarImpactAudioProfile_SO& surfaces);
};

// Of several contacts in one physics step, the one that slides fastest feeds a car's scrape.
class StrongestSlide {
public:
    bool Offer(float slideSpeed);  // whether none of this step was faster

private:
    double stepTime = -INFINITY;
    float fastest = 0;
};
