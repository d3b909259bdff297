// What a race demands of the player's car.
#pragma once

#include "cars/catalogue/car_identity.h"
#include "engine/assets/asset.h"
#include "foundation/helpers/first_of_kind.h"
#include "foundation/types/cars.h"

class CarDatabase_SO;

enum class RequirementMetState { CurrentCarMeets, AnotherUserCarMeets, NONE };

class Requirement_Base : public DataAsset {
public:
    static constexpr const char* localizationCategory = "REQUIREMENT/";

    virtual bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const = 0;
    virtual std::string LocalizedUITextForRequirement() const = 0;
    virtual bool IfRequirementMetStateIsNoneShowGoToStoreButton() const { return false; }  // buying a car would help

    RequirementMetState IsRequirementMet() const;
    List<Ref<CarDatabase_SO>> ApplyMetFiler(const List<Ref<CarDatabase_SO>>& cars) const;  // those that meet it
};

// One that only another car can meet.
class CarChoiceRequirement : public Requirement_Base {
public:
    bool IfRequirementMetStateIsNoneShowGoToStoreButton() const override { return true; }
};

class CarClassRequirement : public CarChoiceRequirement {
public:
    CarClass carClass = CarClass::D;

    static Ref<CarClassRequirement> CreateInstance(CarClass carClass);
    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

class CarGroupRequirement : public CarChoiceRequirement {
public:
    CarGroup carGroup{};

    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

class CarManufacturerRequirement : public CarChoiceRequirement {
public:
    CarManufacturer manufacturer{};

    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

class CarModelRequirement : public CarChoiceRequirement {
public:
    CarModel model{};

    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

class CarCustomizationRequirement : public Requirement_Base {
public:
    int minCustomizationCount = 0;  // groups in which the car differs from stock

    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

class VPRequirement : public Requirement_Base {
public:
    CarClass carClass = CarClass::D;
    int vP = 0;                         // the least vehicle points
    float requiredCarUpgradeLevel = 0;  // a note for authors: the level at which the chapter's car has them

    bool DoesCarMeetsReq(const Ref<CarDatabase_SO>& car) const override;
    std::string LocalizedUITextForRequirement() const override;
};

// All demands of a race.
struct RequirementAndLogicalOperator {
    List<Ref<Requirement_Base>> requirementList;
    bool orOperator = false;  // one of them is enough

    bool isRequirementMeets(const Ref<CarDatabase_SO>& car) const;
    List<Ref<CarDatabase_SO>> GetAvailableCars() const;  // owned or not
    bool IsAllRequirementsMet() const;                   // by the active car
    bool DoesUserHaveAnotherCarThatMeetsAllRequirements() const;
    ::RequirementMetState RequirementMetState() const;
    bool IfAllRequirementMetStateIsNoneShowGoToStoreButton() const;

    template <class T>
    Ref<T> GetRequirementByType() const {
        return FirstOfKind<T>(requirementList);
    }
};
