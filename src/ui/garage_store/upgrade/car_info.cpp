#include "ui/garage_store/upgrade/car_info.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/performance/performance_profile.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "foundation/events/car_system.h"
#include "foundation/holders/ui_elements_constants_holder.h"
#include "ui/framework/displays/car_class_ui.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/framework/widgets/text_number_animator.h"

DESCRIBE(CarInfoBaseUI) {
    FIELD(carNameText).MayBeEmpty();
    FIELD(carBrandText).MayBeEmpty();
    FIELD(carClassUI).MayBeEmpty();
    FIELD(carImage).MayBeEmpty();
    FIELD(useLargeCarImage);
    FIELD(useCurrentPictureIfAvailable);
    FIELD(carLogoImage).MayBeEmpty();
    FIELD(useBigLogo);
    FIELD(carVPText).MayBeEmpty();
    FIELD(rarityColorBGImage).MayBeEmpty();
    FIELD(rarityText).MayBeEmpty();
}
DESCRIBE(DrivetrainUI) {
    FIELD(drivetrainImage).MayBeEmpty();
    FIELD(drivetrainText).MayBeEmpty();
    FIELD(fwdSprite).MayBeEmpty();
    FIELD(rwdSprite).MayBeEmpty();
    FIELD(awdSprite).MayBeEmpty();
}
DESCRIBE(CarUI_ElementBase) {}
DESCRIBE(CarCardUIBase) { FIELD(carInfoBaseUI); }
DESCRIBE(CarInfoUI) {
    FIELD(carInfoBaseUI);
    FIELD(currentVPTextNumberAnimator).MayBeEmpty();
}
DESCRIBE(ActiveCarInfoUI) {
    FIELD(carInfoUI);
    FIELD(carSpecStatsUI).MayBeEmpty();
}

void CarInfoBaseUI::Init(const Ref<CarModel_SO>& model) const {
    if (!model) return;
    if (carNameText) carNameText->SetText(carBrandText ? model->CarModelString() : model->FullCarName());
    if (carBrandText) carBrandText->SetText(model->FullCarName() == model->CarModelString() ? "" : model->CarBrandString());
    SetCarClass(model->carClass);
    if (carLogoImage) carLogoImage->SetSprite(useBigLogo ? model->CarBrandBigLogo() : model->CarBrandSmallLogo());
    if (carImage)
        carImage->Init(useLargeCarImage && !model->carLargeImage.empty() ? model->carLargeImage : model->carDefaultThumbnail);
}

void CarInfoBaseUI::Init(const Ref<CarDatabase_SO>& car) const {
    if (!car) return;
    Init(car->carModelSO);
    if (carVPText) SetCarVPText(car->carUpgradeVariablesHolder->GetVehiclePoint());
    const UIElementConstantsForRarity& rarity = UIElementsConstantsHolder_SO::Instance()->rarityDict.At(car->carModelSO->rarity);
    if (rarityColorBGImage) rarityColorBGImage->SetColor(rarity.color);
    if (rarityText) {
        rarityText->SetText(rarity.LocalizedString());
        rarityText->SetColor(rarity.textColor);
    }
    const bool showsLarge = useLargeCarImage && !car->CarLargeImage().empty();
    if (useCurrentPictureIfAvailable && !showsLarge) SetCarImageOverride(car->CarThumbnail);
}

void CarInfoBaseUI::SetCarImageOverride(const Ref<Sprite>& sprite) const {
    if (carImage && sprite) carImage->Init(sprite);
}

void CarInfoBaseUI::SetCarClass(CarClass carClass) const {
    if (carClassUI) carClassUI->SetCarClass(carClass);
}

void CarInfoBaseUI::SetCarVPText(float vehiclePoint) const {
    if (carVPText) carVPText->SetText(std::to_string(ToInt(vehiclePoint)));
}

void CarInfoBaseUI::OnDisableInitInternal() const {
    if (carImage) carImage->ReleaseAddressed();
}

void DrivetrainUI::Init(const CarDatabase_SO& car) const {
    const CarDrivetrain driven = car.carModelSO->performanceProfile->drivetrain;
    if (drivetrainText) drivetrainText->SetText(EnumName(driven));
    if (!drivetrainImage) return;
    drivetrainImage->SetSprite(driven == CarDrivetrain::RWD ? rwdSprite : driven == CarDrivetrain::FWD ? fwdSprite : awdSprite);
}

void CarUI_ElementBase::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
}

void CarUI_ElementBase::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (activeCar) SetActiveCarValues();
}

void CarUI_ElementBase::SetActiveCar(Ref<CarDatabase_SO> car, bool updateView) {
    activeCar = std::move(car);
    if (updateView) SetActiveCarValues();
}

void CarCardUIBase::OnEnableInit() {
    CarUI_ElementBase::OnEnableInit();
    carInfoBaseUI.Init(activeCar);
}

void CarCardUIBase::OnDisableInit() {
    CarUI_ElementBase::OnDisableInit();
    carInfoBaseUI.OnDisableInitInternal();
}

void CarInfoUI::FirstInit() {
    CarUI_ElementBase::FirstInit();
    carInfoBaseUI.Init(activeCar);
}

void CarInfoUI::OnEnableInit() {
    namespace Cars = Quenbrel::CarSystem::EventManager;
    CarUI_ElementBase::OnEnableInit();
    RedrawOn(Cars::OnCarUpgraded);
    const auto count = [this](const Ref<CarDatabase_SO>& car, auto&&...) { CountVehiclePoints(car); };
    subscriptions.Add(Cars::OnCarUpgraded, {this, count});
    subscriptions.Add(Cars::OnPerformancePartInstalled, {this, count});
    subscriptions.Add(Cars::OnPerformancePartRemoved, {this, count});
    subscriptions.Add(Cars::OnCarStarEarned, [this](auto&&) { SetActiveCarValues(); });
}

void CarInfoUI::OnDisableInit() {
    CarUI_ElementBase::OnDisableInit();
    carInfoBaseUI.OnDisableInitInternal();
}

void CarInfoUI::CountVehiclePoints(const Ref<CarDatabase_SO>& car) {
    if (car != activeCar) return;
    const float points = car->carUpgradeVariablesHolder->GetVehiclePoint();
    carInfoBaseUI.SetCarVPText(points);
    if (currentVPTextNumberAnimator) currentVPTextNumberAnimator->Play(ToInt(points));
}

void ActiveCarInfoUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    const Ref<CarDatabase_SO> car = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    for (const Ref<CarUI_ElementBase>& part : {Ref<CarUI_ElementBase>(carInfoUI), carSpecStatsUI}) {
        if (!part) continue;
        part->SetActiveCar(car, false);
        part->OnEnableInit();
    }
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChanged, Bind<&ActiveCarInfoUI::OnActiveCarChanged>(this));
}

void ActiveCarInfoUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    carInfoUI->OnDisableInit();
    if (carSpecStatsUI) carSpecStatsUI->OnDisableInit();
    subscriptions.Clear();
}

void ActiveCarInfoUI::OnActiveCarChanged(Ref<CarDatabase_SO> car) {
    carInfoUI->SetActiveCar(car, true);
    if (carSpecStatsUI) carSpecStatsUI->SetActiveCar(car, true);
}
