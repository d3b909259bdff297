// What the player reads at the moment in which his race ends.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class Animator;
class Graphic;
class Label;
class SpriteUIAddressedAtlasAddressedSetter;

class WinLoseHeader : public ElementBase {
public:
    List<Ref<Label>> winLoseTexts;
    Ref<Animator> animator;
    List<Color> bgColors;  // of a win, of a loss
    Ref<Graphic> bgImage;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnRaceResultSet();
    void SetWinLoseText(bool won);
    std::optional<bool> shownResult;
    Subscriptions subscriptions{this};
};

class BustedGameOverUI : public Component {
public:
    Ref<SceneObject> root;
    Ref<SpriteUIAddressedAtlasAddressedSetter> policeBadge;

    void Update();
    void OnDisable() { Show(false); }

private:
    void Show(bool busted);
};
