// The condition of what is delivered.
#pragma once

#include "career/catalogue/race_types.h"
#include "foundation/helpers/sprite_provider.h"
#include "ui/race/hud/modes/hud_controller_base.h"

class DeliveryObjective;
class Label;
class RectTransform;
class Sequence;
class Slider;

class DeliveryHudTheme_SO : public DataAsset {
public:
    struct Entry {
        DeliverySubType subType = DeliverySubType::Cargo;
        List<SpriteProvider> conditionStateSprites;  // from the best to the worst
    };
    List<Entry> entries;

    const Entry* Get(DeliverySubType subType) const;  // null when there is none
};

class DeliveryHudController : public HudController_Base {
public:
    Ref<DeliveryHudTheme_SO> theme;
    Ref<Slider> conditionSlider;
    Ref<RectTransform> conditionFill;  // the part of the bar in which the delivery has failed
    Ref<Label> conditionValueText, failThresholdValueText;
    float statePopScale = 1.35f;
    float statePopUpDuration = 0.12f, statePopDownDuration = 0.25f;  // s

    // 0 at the start, the last one at the threshold.
    static int StateIndex(float condition, float start, float failThreshold, int states);

    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

protected:
    void SetUIElements() override;

private:
    void SetCondition(float condition);
    void PreloadStateSprites();
    void ReleaseStateSprites();
    void ApplyStateSprite(int spriteIndex);
    void PlayStatePop(int spriteIndex);
    void StopStatePop();

    Ref<DeliveryObjective> deliveryObjective;
    const DeliveryHudTheme_SO::Entry* entry = nullptr;
    int shownConditionSpriteIndex = -1, shownConditionPercent = -1;
    List<Ref<AssetLoad>> stateSpriteHandles;  // so that a new state shows without a gap
    Ref<Sequence> statePopSequence;
};
