#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/animation/tween_animation_base.h"

class CarDatabase_SO;
class Sequence;

// The parts of a car's name plate grow in, one after the other, whenever another car is chosen.
class CarInfoAnimations : public TweenAnimationBase {
public:
    struct ItemGroup {
        List<Ref<Component>> items;
    };
    List<ItemGroup> itemGroups;                   // at least four; the first picture of a fifth also fades in
    float animationDurationPerItemGroup1 = 0.4f;  // s before anything grows
    float animationDurationPerItemGroup2 = 0.2f;  // s that an item takes
    float animationDurationPerItemGroup3 = 0.1f;  // s from one item to the next

    void CreateTween(Sequence& sequence) override;

    void OnEnable();
    void OnDisable();

private:
    void OnActiveCarChanged(Ref<CarDatabase_SO>) { Play(); }
    void Play();

    Subscriptions subscriptions{this};
};
