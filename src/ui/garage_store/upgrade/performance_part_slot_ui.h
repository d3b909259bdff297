#pragma once

#include "engine/core.h"

class Graphic;
class Label;
class PerformancePart;
class Picture;

// A performance part as a chip: its line, its class and its rarity. All but the first three parts may be missing.
class PerformancePartSlotUI : public Component {
public:
    Ref<Label> classText;
    Ref<Graphic> classBG;
    Ref<Picture> performancePartIcon;
    Ref<Label> rarityText;
    Ref<Graphic> rarityImage;
    Ref<Picture> manufacturerIcon;  // its parent is hidden for a part that fits all makes ...
    bool showLogoIfGeneric = false;  // ... unless this is set
    Ref<Label> manufacturerText, vpDiffText;
    Ref<SceneObject> appliedVfx;  // flashes when it is fitted

    // Room: the levels that its line can still rise, where a car is known. More than that is no gain.
    virtual void Init(const Ref<PerformancePart>& part, float room = INFINITY);
    void EnableAnimation(bool on);
};

// How many of a part are spare.
class PerformancePartDetailUI : public Component {
public:
    Ref<Label> countText;

    void Init(const Ref<PerformancePart>& part);
};
