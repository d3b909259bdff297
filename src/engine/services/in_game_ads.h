// Who paints adverts on surfaces in the scene.
#pragma once

#include "engine/events/event.h"
#include "engine/objects/scene_object.h"
#include "engine/services/service.h"

// Stands beside the renderer on which the service paints.
class AdSurface : public Component {
public:
    std::string channelName;   // surfaces of one channel show the same
    bool renders = true;       // off: it keeps its channel open, and is not painted
    bool isClickable = false;  // what it shows now leads somewhere
    Event<> OnPlaybackStarted;

    void Interact(int mouseButton);  // opens where it leads
    void OnEnable();
};

class InGameAds : public Service<InGameAds> {
public:
    struct Settings {
        std::string appKey, appId;
        std::string logLevel;
    };
    virtual void Initialise(const Settings& settings) = 0;
    virtual void Uninitialise() = 0;

    // Surfaces do this.
    virtual void Offer(Ref<AdSurface> surface) = 0;
    virtual void Interact(const AdSurface& surface, int mouseButton) = 0;
};
