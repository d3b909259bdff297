#pragma once

#include "engine/assets/asset.h"

enum class RaceEventType { DareYou_Event = 8 };

// A series of races that is there for some time only.
class RaceEvent : public DataAsset {
public:
    virtual RaceEventType EventType() const = 0;
};
class DareYouRaceEvent : public RaceEvent {
public:
    RaceEventType EventType() const override { return RaceEventType::DareYou_Event; }
};
