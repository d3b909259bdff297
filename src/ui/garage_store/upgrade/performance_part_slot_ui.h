#pragma once

#include "engine/core.h"

class Graphic;
class Label;
class PerformancePart;
class Picture;

// A performance part as a chip: its line, its class and its rarity.
class PerformancePartSlotUI : public Component {
public:
    Ref<Label> classText, rarityText;
    Ref<Graphic> classBG;
    Ref<Picture> performancePartIcon;

    virtual void Init(const Ref<PerformancePart>& part);
};
