#include "ui/race/hud/modes/delivery_hud.h"

#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/slider.h"
#include "engine/ui/sprite.h"
#include "race/objectives/delivery_objective.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/texts/percent_text.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(DeliveryHudTheme_SO::Entry) {
    FIELD(subType);
    FIELD(conditionStateSprites);
}
DESCRIBE(DeliveryHudTheme_SO) { FIELD(entries); }
DESCRIBE(DeliveryHudController) {
    FIELD(theme).MayBeEmpty();
    FIELD(conditionSlider);
    FIELD(conditionFill).MayBeEmpty();
    FIELD(conditionValueText);
    FIELD(failThresholdValueText).MayBeEmpty();
    FIELD(statePopScale);
    FIELD(statePopUpDuration);
    FIELD(statePopDownDuration);
}

const DeliveryHudTheme_SO::Entry* DeliveryHudTheme_SO::Get(DeliverySubType subType) const {
    const auto found = std::ranges::find(entries, subType, &Entry::subType);
    return found == entries.end() ? nullptr : &*found;
}

void DeliveryHudController::SetUIElements() {
    deliveryObjective = PlayedObjective<DeliveryObjective>();
    if (!deliveryObjective) return object->SetActive(false);
    SetTitle();
    entry = theme ? theme->Get(deliveryObjective->subType) : nullptr;
    const float threshold = deliveryObjective->failThreshold;
    if (failThresholdValueText) failThresholdValueText->SetText(PercentText(RoundToInt(threshold * 100)));
    if (conditionFill) conditionFill->SetSize(Axis::Horizontal, conditionSlider->Place().Size().x * threshold);
    SetCondition(deliveryObjective->currentCondition);
    PreloadStateSprites();
}

void DeliveryHudController::OnDisableInit() {
    StopStatePop();
    HudController_Base::OnDisableInit();
    ReleaseStateSprites();
    shownConditionSpriteIndex = shownConditionPercent = -1;
}

void DeliveryHudController::UpdateInit(float) {
    if (deliveryObjective) SetCondition(deliveryObjective->currentCondition);
}

int DeliveryHudController::StateIndex(float condition, float start, float failThreshold, int states) {
    return std::min(FloorToInt(InverseLerp(start, failThreshold, condition) * static_cast<float>(states)), states - 1);
}

void DeliveryHudController::SetCondition(float condition) {
    conditionSlider->Set(condition);
    const int percent = RoundToInt(condition * 100);
    if (std::exchange(shownConditionPercent, percent) != percent) conditionValueText->SetText(PercentText(percent));

    if (!entry || entry->conditionStateSprites.empty() || !modeIconSetter) return;
    const int index = StateIndex(condition, deliveryObjective->startCondition, deliveryObjective->failThreshold,
                                 entry->conditionStateSprites.Count());
    const int before = std::exchange(shownConditionSpriteIndex, index);
    if (before == -1) ApplyStateSprite(index);
    else if (before != index) PlayStatePop(index);
}

void DeliveryHudController::PreloadStateSprites() {
    ReleaseStateSprites();
    if (!entry) return;
    for (const SpriteProvider& state : entry->conditionStateSprites)
        stateSpriteHandles.push_back(state.address.empty() ? nullptr : Assets::LoadByAddress<Sprite>(state.address));
}

void DeliveryHudController::ReleaseStateSprites() {
    for (const Ref<AssetLoad>& handle : std::exchange(stateSpriteHandles, {}))
        if (handle) handle->Release();
}

void DeliveryHudController::ApplyStateSprite(int spriteIndex) {
    const Ref<AssetLoad> handle = spriteIndex < stateSpriteHandles.Count() ? stateSpriteHandles[spriteIndex] : nullptr;
    if (const Ref<Sprite> loaded = handle ? handle->Result<Sprite>() : nullptr) modeIconSetter->Init(loaded);
    else SetModeIcon(entry->conditionStateSprites[spriteIndex]);
}

void DeliveryHudController::PlayStatePop(int spriteIndex) {
    StopStatePop();
    Transform* icon = modeIconSetter->Image()->transform;
    statePopSequence = NewSequence();
    statePopSequence->Append(TweenScale(icon, statePopScale, statePopUpDuration)->SetEase(Ease::OutQuad));
    statePopSequence->AppendCall([this, spriteIndex] { ApplyStateSprite(spriteIndex); });
    statePopSequence->Append(TweenScale(icon, 1, statePopDownDuration)->SetEase(Ease::OutBack));
    statePopSequence->SetUnscaled()->BindTo(this);
}

void DeliveryHudController::StopStatePop() {
    if (!statePopSequence) return;
    std::exchange(statePopSequence, nullptr)->Kill();
    modeIconSetter->Image()->transform->SetLocalScale(Vector3::One());
}
