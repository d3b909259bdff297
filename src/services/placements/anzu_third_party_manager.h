// Adverts on boards in the scene: who starts their service, and stops it for those who have bought adverts away.
#pragma once

#include "foundation/events/subscriptions.h"
#include "services/startup/third_party_manager.h"

class AnzuPlacementsController;

// Keeps an unseen copy of one placement of each channel, so that the channel outlasts the scenes.
class AnzuInstanceHolder : public Component {
public:
    bool HasClone(const std::string& channelName) const { return channelNames.contains(channelName); }
    void AddInstanceAsChild(const AnzuPlacementsController& placement, const std::string& channelName);

private:
    std::set<std::string> channelNames;
};

class AnzuThirdPartyManager : public ThirdPartyManager {
public:
    Ref<::AnzuInstanceHolder> AnzuInstanceHolder;
    bool isInitialized = false;  // the service runs

    static Ref<AnzuThirdPartyManager> Instance();  // empty before the start of the game
    static bool IsRunning() { return Instance() && Instance()->isInitialized; }
    void UnInitialize();

    void InitAwake() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnFirstConsent(bool, bool, std::string);  // whatever the answer; a later one changes nothing
    void OnNoAdsBought(bool bought);

    Subscriptions subscriptions{this};
};

// For what only makes sense with adverts: without them its object is switched off.
class AnzuObjectToggleOnInit : public Component {
public:
    void Awake();
};
