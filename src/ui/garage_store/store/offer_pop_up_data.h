// What the window of an offer is told.
#pragma once

#include "engine/core/object.h"

class RunningOfferBase;

class OfferPopUpData : public Object {
public:
    OfferPopUpData(Ref<RunningOfferBase> offer, std::string place)
        : RunningOffer(std::move(offer)), PopupOpenPlace(std::move(place)) {}

    const Ref<RunningOfferBase> RunningOffer;
    const std::string PopupOpenPlace;  // for the analytics
};
