/*
 * Decides whether cars meet the demands of a race, and whether the active car, another unlocked
 * one or none does. Each kind of requirement tests a single car in DoesCarMeetsReq; the base class
 * builds its three-way state and its filter on that test alone. RequirementAndLogicalOperator
 * joins the requirements with "and" or "or", and the two differ in more than the test: with "and"
 * one car has to meet everything, with "or" each requirement is looked at by itself.
 */
#include "career/catalogue/requirements.h"

#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/looks/customization_group.h"
#include "cars/upgrades/upgrade_lines.h"
#include "foundation/helpers/localization_helper.h"

DESCRIBE(Requirement_Base) {}
DESCRIBE(CarClassRequirement) { FIELD(carClass); }
DESCRIBE(CarGroupRequirement) { FIELD(carGroup); }
DESCRIBE(CarManufacturerRequirement) { FIELD(manufacturer); }
DESCRIBE(CarModelRequirement) { FIELD(model); }
DESCRIBE(CarCustomizationRequirement) { FIELD(minCustomizationCount); }
DESCRIBE(VPRequirement) {
    FIELD(carClass);
    FIELD(vP);
    FIELD(requiredCarUpgradeLevel);
}
DESCRIBE(RequirementAndLogicalOperator) {
    FIELD(requirementList);
    FIELD(orOperator);
}

namespace {

std::string RequirementText(std::string_view key, const FormatValue& x) {
    return LocalizationHelper::GetTranslation(Requirement_Base::localizationCategory + std::string(key), {{"X", ToText(x)}});
}

// False when the player has no unlocked car.
bool AnyOwnedCar(const std::function<bool(const Ref<CarDatabase_SO>&)>& fits) {
    return std::ranges::any_of(AllCarsDatabase_SO::Instance()->GetUnlockedCars(), fits);
}

}  // namespace

RequirementMetState Requirement_Base::IsRequirementMet() const {
    const auto active = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    // The active car goes first, so the scan below can only succeed with a different car. Without
    // an active car the unlocked ones are still searched.
    if (active && DoesCarMeetsReq(active)) return RequirementMetState::CurrentCarMeets;
    const bool another = AnyOwnedCar([this](const auto& car) { return DoesCarMeetsReq(car); });
    return another ? RequirementMetState::AnotherUserCarMeets : RequirementMetState::NONE;
}

List<Ref<CarDatabase_SO>> Requirement_Base::ApplyMetFiler(const List<Ref<CarDatabase_SO>>& cars) const {
    // Works on a copy: the caller's list stays whole and the order of the cars is kept.
    List<Ref<CarDatabase_SO>> meeting = cars;
    std::erase_if(meeting, [this](const auto& car) { return !DoesCarMeetsReq(car); });
    return meeting;
}

// --- the kinds ---

Ref<CarClassRequirement> CarClassRequirement::CreateInstance(CarClass carClass) {
    auto requirement = New<CarClassRequirement>();
    requirement->carClass = carClass;
    return requirement;
}
// A null car simply fails here. The other kinds read through the pointer, so code that works with
// any requirement has to check the car first, as IsRequirementMet does.
bool CarClassRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const { return car && car->CarClass() == carClass; }
std::string CarClassRequirement::LocalizedUITextForRequirement() const { return RequirementText("CLASS_REQUIREMENT", carClass); }

bool CarGroupRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const {
    return car->carModelSO->carGroups.Contains(carGroup);
}
std::string CarGroupRequirement::LocalizedUITextForRequirement() const {
    const std::string spoken = LocalizationHelper::GetTranslation("CAR_GROUP/" + EnumName(carGroup));
    // Without a translation the enum's own name is shown instead of a blank.
    return RequirementText("MODEL", spoken.empty() ? EnumName(carGroup) : spoken);
}

bool CarManufacturerRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const {
    return car->Manufacturer() == manufacturer;
}
std::string CarManufacturerRequirement::LocalizedUITextForRequirement() const {
    return RequirementText("BRAND", CarSystemConstantsHolder_SO::Instance()->GetManufacturerName(manufacturer));
}

bool CarModelRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const { return car->CarModel() == model; }
std::string CarModelRequirement::LocalizedUITextForRequirement() const {
    return RequirementText("MODEL", CarSystemConstantsHolder_SO::Instance()->GetModelName(model));
}

bool CarCustomizationRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const {
    int changed = 0;
    // Each comparison adds 1 or 0. With three groups, two of them changed, a minimum of 2 is met
    // and 3 is not; a minimum of 0 is met by every car.
    for (const auto& [type, group] : car->customizationGroupDict) changed += group->SavedItemId() != group->DefaultItemId();
    return changed >= minCustomizationCount;
}
std::string CarCustomizationRequirement::LocalizedUITextForRequirement() const {
    return RequirementText("MIN_CUSTOMIZATION_COUNT", minCustomizationCount);
}

bool VPRequirement::DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const {
    // Both must hold: a car of another class fails however many points it has. Exactly vP points
    // are enough. requiredCarUpgradeLevel has no part in the test.
    return car->CarClass() == carClass && car->carUpgradeVariablesHolder->GetVehiclePoint() >= static_cast<float>(vP);
}
std::string VPRequirement::LocalizedUITextForRequirement() const { return RequirementText("VP", vP); }

// --- all of a race ---

bool RequirementAndLogicalOperator::isRequirementMeets(const Ref<CarDatabase_SO>& car) const {
    const auto met = [&](const auto& requirement) { return requirement->DoesCarMeetsReq(car); };
    // An empty list is met by every car with "and", but by none with "or".
    return orOperator ? std::ranges::any_of(requirementList, met) : std::ranges::all_of(requirementList, met);
}

// With "or" this is the union, ordered by requirement first and by car second; the Contains check
// keeps a car that meets two requirements from being listed twice. With "and" each requirement
// narrows what the one before left, so an empty list returns all cars.
List<Ref<CarDatabase_SO>> RequirementAndLogicalOperator::GetAvailableCars() const {
    const auto& all = AllCarsDatabase_SO::Instance()->InGameItems();
    List<Ref<CarDatabase_SO>> cars;
    if (orOperator) {
        for (const auto& requirement : requirementList)
            for (const auto& car : requirement->ApplyMetFiler(all))
                if (!cars.Contains(car)) cars.push_back(car);
    } else {
        cars = all;
        for (const auto& requirement : requirementList) cars = requirement->ApplyMetFiler(cars);
    }
    return cars;
}

bool RequirementAndLogicalOperator::IsAllRequirementsMet() const {
    const auto active = AllCarsDatabase_SO::Instance()->ActiveCarDatabase();
    // With no active car nothing can be tested, so only an empty "and" list counts as met. This
    // also keeps null away from the requirements that read through the car.
    return active ? isRequirementMeets(active) : !orOperator && requirementList.empty();
}

bool RequirementAndLogicalOperator::DoesUserHaveAnotherCarThatMeetsAllRequirements() const {
    // With "and", one unlocked car must meet the whole list; two cars that each meet half of it
    // don't count.
    if (!orOperator) return AnyOwnedCar([this](const auto& car) { return isRequirementMeets(car); });
    return std::ranges::any_of(requirementList, [](const auto& requirement) {
        // The leading :: is needed because the member function RequirementMetState hides the enum
        // of the same name inside this struct.
        return requirement->IsRequirementMet() == ::RequirementMetState::AnotherUserCarMeets;
    });
}

RequirementMetState RequirementAndLogicalOperator::RequirementMetState() const {
    using enum ::RequirementMetState;
    // The active car has to be asked first: the second question doesn't leave it out of its search
    // with "and", so its answer means another car only after this one has failed.
    if (IsAllRequirementsMet()) return CurrentCarMeets;
    return DoesUserHaveAnotherCarThatMeetsAllRequirements() ? AnotherUserCarMeets : NONE;
}

bool RequirementAndLogicalOperator::IfAllRequirementMetStateIsNoneShowGoToStoreButton() const {
    // With "or", a purchase is suggested only if each requirement is one of car choice and no
    // unlocked car meets any of them.
    if (orOperator)
        return std::ranges::all_of(requirementList, [](const auto& requirement) {
            return requirement->IfRequirementMetStateIsNoneShowGoToStoreButton() &&
                   requirement->IsRequirementMet() == ::RequirementMetState::NONE;
        });
    // With "and", some unlocked car must already meet every requirement that isn't about the
    // choice of car. For a model plus 2 customizations, a car of another model with 2 changed
    // groups gives true. Without unlocked cars the answer is false, and whether the state is NONE
    // is left to the caller.
    return AnyOwnedCar([this](const auto& car) {
        return std::ranges::all_of(requirementList, [&](const auto& requirement) {
            return requirement->IfRequirementMetStateIsNoneShowGoToStoreButton() || requirement->DoesCarMeetsReq(car);
        });
    });
}
