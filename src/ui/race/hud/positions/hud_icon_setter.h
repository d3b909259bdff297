// Which car is marked on the screen, and with whose picture.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/scenes/reference_manager_base.h"
#include "ui/framework/core/element_base.h"

class Canvas;
class Driver_SO;
class HudMarker;
class HudMarkerSystem;
class IDravikProxy;
class IPoliceChaseAgent;
class Label;
class Race_SO_Base;
class SpriteUIAddressedAtlas;
class UserProfileAvatar;

class UIReferenceManager_RacingSystem : public ReferenceManagerOf<UIReferenceManager_RacingSystem> {
public:
    Ref<SpriteUIAddressedAtlas> HudOffScreenIcon, HudOnScreenIcon;
    Ref<Label> HudNameText;
    Ref<Canvas> HudMarkerCanvas;

    void Awake() { BecomeInstance("UIReferenceManager_RacingSystem"); }
};

// One marker is lit at a time: the nearest police car that chases from behind; else the rival, or the leading one of several.
class HUDIconSetter : public ElementBase {
public:
    float policeSwitchHysteresis = 8;  // m by which another police car must be nearer to take the marker
    Ref<UserProfileAvatar> policeAvatar;

    // `distances` has none for a car that does not count. -1: no car.
    static int ChoosePolice(const List<std::optional<float>>& distances, int lit, float hysteresis);

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    struct Police {
        Ref<IPoliceChaseAgent> agent;
        Ref<HudMarker> marker;
    };
    struct Rival {
        Ref<Driver_SO> driver;
        Ref<HudMarker> marker;
    };
    bool UsesMarkers() const { return opponentAICarHolderIndex >= 0 || isFinishFirstObjective || isPoliceChase || hasLatePolice; }
    static Ref<UserProfileAvatar> FindRaceDriverAvatar(const Race_SO_Base& race);

    void CheckForHudSystemTarget();
    Ref<HudMarker> AddHud(const Ref<Transform>& target);  // unlit
    void TryAddPoliceHud(const Ref<Transform>& target);
    void OnLatePoliceCarSpawned(Ref<IDravikProxy> car);
    Routine WaitForModeChange();
    void UpdateNearestPolice();
    void LightRival();
    void SetDriver(const Ref<Driver_SO>& driver);
    void SetPoliceIcon();
    void SetIcon(const Ref<UserProfileAvatar>& avatar, const std::string& name);

    Ref<HudMarkerSystem> hudMarkerSystem;
    int opponentAICarHolderIndex = -1;  // of the one rival whom the race names
    bool isFinishFirstObjective = false, isPoliceChase = false;
    bool hasLatePolice = false;  // they may come for driving on the hard shoulder
    Ref<UserProfileAvatar> policeChaseAvatar, shownIconAvatar;
    List<Rival> rivals;
    List<Police> police;
    int activePoliceIndex = -1;
    Subscriptions subscriptions{this};
};
