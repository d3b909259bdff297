#include "ui/garage_store/upgrade/performance_parts_ui.h"

#include "app/boot/reference_manager_global.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/upgrades/performance_parts.h"
#include "cars/upgrades/performance_parts_manager.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/picture.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/car_system.h"
#include "foundation/events/common.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/ui_names.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/garage_store/upgrade/performance_part_slot_ui.h"
#include "ui/garage_store/upgrade/upgrade_part_image_swapper.h"

DESCRIBE(PerformancePartUI) {
    FIELD(image);
    FIELD(emptyChipImage);
    FIELD(instantiationPointForChip);
    FIELD(prefabToSpawn);
    FIELD(unlockStageText);
}
DESCRIBE(PerformancePartsManagerUI) {
    FIELD(upgradeTypeNameText).MayBeEmpty();
    FIELD(stageText);
    FIELD(maxedOutColor);
    FIELD(standartColor);
    FIELD(stageLitImages);
    FIELD(upgradeLitColor);
    FIELD(upgradePartUIList);
    FIELD(spriteArrayHolder);
    FIELD(bigUpgradePartImageSwapper).MayBeEmpty();
    FIELD(bigUpgradePartImage).MayBeEmpty();
    FIELD(headerTransform);
    FIELD(upgradeTypeImage);
}
DESCRIBE(SelectPerformancePartPopUp) {
    FIELD(rowTemplate);
    FIELD(spawnTransform);
    FIELD(noPartsText);
}

namespace CarHub = Quenbrel::CarSystem::EventManager;

namespace {

Ref<CarDatabase_SO> WorkshopCar() { return AllCarsDatabase_SO::Instance()->ActiveCarDatabase(); }
const UpgradeVariable& WorkshopLine(CarUpgradeType type) {
    return *WorkshopCar()->carUpgradeVariablesHolder->GetUpgradeVariableByType(type);
}
PerformancePartsManager& PartsStock() { return *ReferenceManager_Global::Instance()->performancePartsManager; }

}  // namespace

// --- a slot ---

void PerformancePartUI::Init(int index, CarUpgradeType type, const SpriteArrayHolder& sprites) {
    slotIndex = index;
    carUpgradeType = type;
    spriteArrayHolder = sprites;
    Clear();
    Draw(false);
}

void PerformancePartUI::OnEnableInit() {
    Button_Base::OnEnableInit();
    const auto installed = [this](const Ref<CarDatabase_SO>& car, CarUpgradeType type, int slot, auto&&) {
        if (car == WorkshopCar() && type == carUpgradeType && slot == slotIndex) Draw(true);
    };
    const auto changed = [this](const Ref<CarDatabase_SO>& car, auto&&...) {
        if (car == WorkshopCar()) Draw(false);
    };
    subscriptions.Add(CarHub::OnPerformancePartInstalled, {this, installed});
    subscriptions.Add(CarHub::OnPerformancePartRemoved, {this, changed});
    subscriptions.Add(CarHub::OnCarUpgraded, {this, changed});
    subscriptions.Add(CarHub::OnCarStarEarned, {this, changed});
}

void PerformancePartUI::OnDisableInit() {
    Button_Base::OnDisableInit();
    subscriptions.Clear();
    Clear();
}

void PerformancePartUI::Clear() {
    if (!instantiatedSlotUI) return;
    instantiatedSlotUI->EnableAnimation(false);
    instantiatedSlotUI->object->SetActive(false);
}

void PerformancePartUI::Draw(bool justInstalled) {
    using State = PerformancePartSlotState;
    const PerformancePartsHolder& slots = *WorkshopLine(carUpgradeType).performancePartsHolder;
    const State state = slots.GetState(slotIndex);
    if (state == State::StageRequired)
        unlockStageText->SetText(
            LocalizationHelper::GetTranslation("STAGE_X", {{"X", std::to_string(slots.GetUnlockStage(slotIndex))}}));
    else if (state != State::StarUpRequired) unlockStageText->SetText("");
    emptyChipImage->object->SetActive(state != State::Full);
    if (state != State::Full) {
        Clear();
        return image->SetSprite(spriteArrayHolder.SpriteArray[state == State::Empty ? 0 : 1]);
    }
    if (!instantiatedSlotUI) instantiatedSlotUI = Clone(prefabToSpawn, instantiationPointForChip.Get());
    instantiatedSlotUI->object->SetActive(true);
    instantiatedSlotUI->Init(slots.GetPerformancePart(slotIndex));
    if (justInstalled) instantiatedSlotUI->EnableAnimation(true);
}

void PerformancePartUI::OnClick() {
    Button_Base::OnClick();
    const Ref<SelectPerformancePartPopUpData> place = New<SelectPerformancePartPopUpData>();
    place->car = WorkshopCar();
    place->line = carUpgradeType;
    place->slot = slotIndex;
    const auto remove = [place] { PartsStock().RemovePerformancePartFromIndex(place->car, place->line, place->slot); };
    switch (WorkshopLine(carUpgradeType).performancePartsHolder->GetState(slotIndex)) {
        case PerformancePartSlotState::Empty:
            Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::SelectPerformancePartPopUp, place);
            break;
        case PerformancePartSlotState::Full:
            Quenbrel::UI::EventManager::ShowYesNoPopUpWithLocalizeKey(remove, "REMOVE_PERFORMANCE_PART");
            break;
        case PerformancePartSlotState::StageRequired: ExplainLock(); break;
        case PerformancePartSlotState::StarUpRequired: break;
    }
}

void PerformancePartUI::ExplainLock() const {
    const bool isElectric = WorkshopCar()->carModelSO->isCarElectric;
    const std::string line =
        UpgradeUIElementsConstantsHolder_SO::Instance()->GetUpgradeTypeInfo(carUpgradeType, isElectric, 0).first;
    const std::string stage = std::to_string(WorkshopLine(carUpgradeType).performancePartsHolder->GetUnlockStage(slotIndex));
    Quenbrel::Common::EventManager::TriggerManualTutorial(
        "PerfPartStageInfo", Quenbrel::Common::EventManager::TutorialData{{"type", Json(line)}, {"stage", Json(stage)}});
}

// --- the line ---

void PerformancePartsManagerUI::FirstInit() {
    constexpr float kSeconds = 0.5f;
    ElementBase::FirstInit();
    openingTweens = {TweenAnchoredPosition(headerTransform, headerTransform->AnchoredPosition(), kSeconds)->FromOffset({60, 0}),
                     TweenScale(upgradeTypeImage.Get(), upgradeTypeImage->LocalScale(), kSeconds)->FromOffset({0.5f, 0.5f, 0})};
    if (upgradeTypeNameText) openingTweens.push_back(TweenFade(Ref<Graphic>(upgradeTypeNameText), 1, kSeconds)->From(0));
    for (const Ref<Tween>& tween : openingTweens) tween->SetReusable();
}

void PerformancePartsManagerUI::Init(CarUpgradeType type) {
    carUpgradeType = type;
    DrawNameAndPicture(false);
    DrawStage();
    for (int slot = 0; slot < upgradePartUIList.Count(); ++slot) upgradePartUIList[slot]->Init(slot, type, spriteArrayHolder);
    for (const Ref<Tween>& tween : openingTweens) tween->Restart();
}

void PerformancePartsManagerUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    const auto upgraded = [this](auto&&, CarUpgradeType type) {
        if (type != carUpgradeType) return;
        DrawStage();
        DrawNameAndPicture(true);
    };
    subscriptions.Add(CarHub::OnCarUpgraded, {this, upgraded});
    subscriptions.Add(CarHub::OnCarStarEarned, [this](auto&&) { DrawStage(); });
    if (bigUpgradePartImageSwapper) bigUpgradePartImageSwapper->OnEnableInit();
    for (const auto& slot : upgradePartUIList) slot->OnEnableInit();
}

void PerformancePartsManagerUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    if (bigUpgradePartImageSwapper) {
        bigUpgradePartImageSwapper->OnDisableInit();
        bigUpgradePartImageSwapper->Release();
    } else {
        bigUpgradePartImage->ReleaseAddressed();
    }
    for (const auto& slot : upgradePartUIList) slot->OnDisableInit();
}

void PerformancePartsManagerUI::DrawNameAndPicture(bool animate) {
    const int level = ToInt(WorkshopLine(carUpgradeType).level);
    const auto [name, picture] =
        UpgradeUIElementsConstantsHolder_SO::Instance()->GetUpgradeTypeInfo(carUpgradeType, false, level);
    if (upgradeTypeNameText) upgradeTypeNameText->SetText(name);
    if (bigUpgradePartImageSwapper) bigUpgradePartImageSwapper->Show(picture, animate);
    else bigUpgradePartImage->Init(picture);
}

void PerformancePartsManagerUI::DrawStage() {
    const UpgradeVariable& line = WorkshopLine(carUpgradeType);
    const int lit = ToInt(line.StarUpIncludedLevel());
    const bool maxed = line.GetCarUpgradeState() == CarUpgradeState::MaxOut;
    LocalizedText& stage = *stageText->Get<LocalizedText>();
    stage.SetValue("X", std::to_string(lit));
    stage.SetTerm(maxed ? MaxedTerm : LevelIndexTerm);
    stageText->SetColor(maxed ? maxedOutColor : standartColor);
    for (int i = 0; i < stageLitImages.Count(); ++i) stageLitImages[i]->SetColor(i < lit ? upgradeLitColor : standartColor);
}

// --- the choice of a part ---

void SelectPerformancePartPopUp::FirstInit() {
    PopUpBase::FirstInit();
    const float room = CarUpgradeLevels::MaxLevel - Data()->car->carUpgradeVariablesHolder->FinalUpgradeLevels()[Data()->line];
    List<Ref<PerformancePart>> parts;
    if (room > 0) parts = PartsStock().GetAvailablePerformanceParts(*Data()->car, Data()->line);
    else noPartsText->Get<LocalizedText>()->SetTerm("UPGRADE/NO_PARTS_NEEDED");
    noPartsText->SetActive(parts.empty());
    std::ranges::stable_sort(parts, std::greater(), [](const Ref<PerformancePart>& part) { return part->BoostLevel(); });
    for (const Ref<PerformancePart>& part : parts) {
        const Ref<PerformancePartSlotUI> row = Clone(rowTemplate, spawnTransform.Get());
        row->Init(part, room);
        row->Get<PerformancePartDetailUI>()->Init(part);
        const auto fit = [this, part] {
            if (!Enabled) return;
            PartsStock().UsePerformancePartAtIndex(Data()->car, part, Data()->line, Data()->slot);
            HideWithEvent();
        };
        row->Get<Button>()->OnClick += Handler<>(this, fit);
    }
}
