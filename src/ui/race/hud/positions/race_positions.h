// The player against the others.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class IDravikProxy;
class IntVariable;
class Label;
class SliderProgressUI;
class UserProfileAvatarUI;

// Two bars: the player's, and that of the other car that was made last.
class CarPositionsUI : public ElementBase {
public:
    List<Ref<SliderProgressUI>> sliders;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    void OnOtherCarSpawned(Ref<IDravikProxy> car);
    Subscriptions subscriptions{this};
};

// One bar, on which the opponent is marked where he is to be beaten or escaped.
class OpponentPositionBarUI : public ElementBase {
public:
    Ref<SliderProgressUI> playerSlider, opponentSlider;
    Ref<SceneObject> root;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnPlayerCarSpawned(Ref<IDravikProxy> car);
    void OnAICarSpawned(Ref<IDravikProxy> car);
    Subscriptions subscriptions{this};
};

// "2/4"
class RacePositionsUI : public ElementBase {
public:
    Ref<IntVariable> myCarPosition;  // empty: that of the player's car
    Ref<Label> racePositionsText, positionLabelText, positionSlashText, totalCarCountText;

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnUpdatePositionTexts();
    void ShowTexts(bool show);

    Subscriptions subscriptions{this};
};

// The picture of the player, or of an opponent.
class DriverUserProfileSetter : public ElementBase {
public:
    bool isOpponent = false;
    int opponentIndex = 0;
    Ref<UserProfileAvatarUI> userProfileAvatarUI;

    void OnEnableInit() override;
    void OnDisableInit() override;
};
