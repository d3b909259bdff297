// The elements that show cards: one class for each kind. A text or picture that a template lacks is left out.
#pragma once

#include "economy/cards/card.h"
#include "ui/garage_store/upgrade/car_info.h"
#include "ui/race/rewards/reward_base_ui.h"

class CustomizationItemUIBase;
class Graphic;
class Label;
class PerformancePartSlotUI;
class Picture;
class Slider;
class SpriteUIAddressedAtlas;

// A card's frame and tag in the colour of its rarity.
struct RarityUISetterForCards {
    Ref<Graphic> singeCardBG, stackCardBG, textBG;
    Ref<Label> rarityText;

    void SetRarity(Rarity rarity, bool stacked) const;
};

class RewardCardBaseUIBase : public RewardBaseUI {
public:
    Ref<Label> cardTypeText, cardNameText, cardSubNameText, cardCountText;
    Ref<Graphic> cardCountBG;
    Ref<SpriteUIAddressedAtlas> spriteUIAddressed;
    RarityUISetterForCards rarityUISetterForCards;

    virtual void Init(const Ref<Card>& shown);
    void EnableClaimedUI() override;
    void OnDisableInit() override;

protected:
    void ShowPicture(const std::string& address);
};

template <class T>
class RewardCardBaseUI : public RewardCardBaseUIBase {
public:
    // Throws std::bad_cast for a card of another kind.
    void Init(const Ref<Card>& shown) final {
        card = &dynamic_cast<T&>(*shown.Any());
        RewardCardBaseUIBase::Init(shown);
        InitInternal();
    }

protected:
    virtual void InitInternal() {}
    Ref<T> card;
};

// Where cards of a car would be counted towards its next star. Cars need none, so it shows nothing.
class CardCountProgressorUI : public CarUI_ElementBase {
public:
    Ref<Slider> slider;
    Ref<Label> cardCountText;
};

class RewardCarCardUI : public RewardCardBaseUI<CarCard> {
public:
    Ref<CardCountProgressorUI> cardCountProgressorUI;
    Ref<Label> carClassText;
    Ref<Graphic> carClassBG;
    Ref<Picture> carModelLogo, carModelBigLogo;
    Ref<SceneObject> state_starUpReadyButton, state_cardCountProgress, state_newCarUnlocked;

    CarCardCountType GetCarCountType() const { return card->carCardCountType; }
    void SetCarStateForNextStep();  // by what the card announces, and from then on no more by the car

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void InitInternal() override;
    void SetCarStateStatus();
    bool isUnlockStateSet = false;
};

class RewardPerformancePartCardUI : public RewardCardBaseUI<PerformancePartCard> {
public:
    Ref<PerformancePartSlotUI> performancePartSlotUI;

private:
    void InitInternal() override;
};

class RewardCustomizationItemCardUI : public RewardCardBaseUI<CustomizationItemCard> {
public:
    Ref<CustomizationItemUIBase> customizationItemUIBase;
    Ref<Picture> icon, manufacturerIcon;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void InitInternal() override;
};

class RewardDecalCardUI : public RewardCardBaseUI<DecalCard> {
public:
    void OnEnableInit() override;
};

class RewardLocalCurrencyCardUI : public RewardCardBaseUI<LocalCurrencyCard> {
public:
    OrderedMap<LocalCurrencyType, Color> currencyColors;  // of its picture and its frame

    void OnEnableInit() override;
};

class RewardAvatarCardUI : public RewardCardBaseUI<AvatarCard> {
public:
    void OnEnableInit() override;
};

class RewardAvatarFrameCardUI : public RewardCardBaseUI<AvatarFrameCard> {
public:
    void OnEnableInit() override;
};

// The parts of a card that its template's own animation moves.
class RewardCardAnimationController : public Component {
public:
    Ref<SceneObject> cardBackVFX, cardFront, cardFrontStrokeReflection, cardFrontStroteShine;
};
