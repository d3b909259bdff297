// A reward as a small card on a screen.
#pragma once

#include "ui/framework/core/element_base.h"

class CardPack;
class Label;
struct RewardDisplay;
class Reward_Base;
class SpriteUIAddressedAtlas;

class RewardBaseUI : public ElementBase {
public:
    virtual void EnableClaimedUI();  // lays the badge over it
};

class RewardOneTimeUI : public RewardBaseUI {
public:
    Ref<Label> headerText;
    Ref<SpriteUIAddressedAtlas> spriteUIAddressedAtlas;

    void Init(const Reward_Base& reward);
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    std::string headerLocalizeKey, spriteRef;
};

// Its template has all that there is to show.
class RewardSeasonPassPremiumUI : public RewardBaseUI {};

class RewardPackUI : public RewardBaseUI {
public:
    Ref<SpriteUIAddressedAtlas> packSprite;
    Ref<Label> cardCountText;
    std::string defaultPackSprite;  // address

    void Init(const Ref<CardPack>& pack);
    void SetCount(int count);
    void OnDestroyInit() override;
};

class RewardDisplaySetHelper {
public:
    static void Set(SpriteUIAddressedAtlas& image, const RewardDisplay& display);
};
