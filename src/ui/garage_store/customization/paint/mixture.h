#pragma once

#include "foundation/types/cars.h"

class CustomColorCustomizationItemProperties;
class CustomizationApplyManager_Base;
class CustomizationItem;

// The paint or film that the player is mixing for one part of the car. It is a locked item of its own until it is bought.
class Mixture {
public:
    using Paint = CustomColorCustomizationItemProperties;

    Ref<CustomizationApplyManager_Base> applyManager;  // empty: the car has no such part
    Ref<CustomizationItem> tmpItem;                    // wears tmp
    Ref<Paint> tmp, saved, defaults;

    void Begin(CustomizationType type, const std::string& customItemId);  // with what the active car has saved
    void End();                                                           // it leaves the car, and tells nobody
    explicit operator bool() const { return static_cast<bool>(applyManager); }

    bool IsChanged() const;
    void Offer();      // to car and cart; where it equals what is saved, that in its place
    void Revert();     // to what is saved
    void FollowCar();  // after a preset was chosen or bought, it begins anew from that
    void Keep();       // it was bought

private:
    Ref<Paint> ToCustomColor(const Ref<CustomizationItem>& item) const;
};
