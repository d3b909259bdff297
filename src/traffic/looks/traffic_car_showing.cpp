#include "traffic/looks/traffic_car_showing.h"

#include "engine/render/renderer.h"
#include "traffic/car/traffic_car.h"

DESCRIBE(TrafficCarShowing) {
    FIELD(appearsWithin);
    FIELD(meltsWithin);
    FIELD(glows);
}

void TrafficCarShowing::Awake() {
    car = Get<TrafficCar>();
    renderers = GetAllInChildren<Renderer>(true);
    // Its glows have a word of their own.
    std::erase_if(renderers, [&](const Ref<Renderer>& renderer) { return renderer->transform->IsChildOf(glows.Get()); });
}

void TrafficCarShowing::OnEnable() { enabledAt = Time::Now(); }

float TrafficCarShowing::Shown() const {
    if (!car->CurrentLane()) return 1;  // it only stands there to be looked at
    const auto age = static_cast<float>(Time::Now() - enabledAt);
    return Clamp01(std::min(age / appearsWithin, car->DistanceToDespawn() / meltsWithin));
}

void TrafficCarShowing::LateUpdate() {
    // The low byte: how much of it is missing. Above it: the brake lights.
    const float shown = Shown();
    const auto value = static_cast<uint32_t>((1 - shown) * 255) | (car->IsBraking() ? 256u : 0u) | Renderer::kNormalFloat;
    if (std::exchange(told, value) == value) return;
    for (const Ref<Renderer>& renderer : renderers)
        if (renderer) renderer->userValue = value;
    glows->SetLocalScale(Vector3::One() * std::max(shown, 0.01f));  // at night they are all that one sees of it
}
