/*
 * Implements a car that can be owned: identity and names come from its model, while progress is
 * kept in the car itself. Loading ties the upgrade holder to the car and builds the customization
 * groups from the catalogue. Cards lead from Locked to LockedButUnlockable, and a separate call to
 * Unlock completes the step. Clone and CloneForRace make copies that go their own way from the
 * original.
 */
#include "cars/catalogue/car_database.h"

#include "cars/catalogue/car_model.h"
#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/looks/customization_group.h"
#include "cars/upgrades/upgrade_lines.h"
#include "engine/objects/transform.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "engine/ui/sprite.h"
#include "foundation/currency/currency.h"

DESCRIBE_ENUM(CarUnlockStatus, Locked, LockedButUnlockable, Unlocked);
DESCRIBE_ENUM(StarUpStatus, STARUP_READY, STARUP_NOT_READY, MAX_OUT);

DESCRIBE(CarDatabase_SO) {
    FIELD(carModelSO);
    FIELD(currency).MayBeEmpty();
    FIELD(initiallyUnlocked);
    FIELD(requiredCardsToUnlock);
    FIELD(unlockConditionDescription);
    FIELD(noSpoilerCatalogue);
    FIELD(customizationCatalogue).MayBeEmpty();
    FIELD(stockOptions);
    FIELD(unlockStatus).Saved("cus");
    FIELD(carUpgradeVariablesHolder).Saved("upg");
    FIELD(customizationGroupDict).Saved("cust");
    FIELD(unlockedDecals).Saved("ud").ReplaceOnRead();
    FIELD(cardCount);
    FIELD(starsEarned);
    FIELD(RuntimeTransform).MayBeEmpty();
    FIELD(CarThumbnail).MayBeEmpty();
}

// The holder exists from the start, because IsDefault and SetToDefaultValues use it without a null
// test.
CarDatabase_SO::CarDatabase_SO() : carUpgradeVariablesHolder(New<CarUpgradeVariablesHolder>()) {
    carUpgradeVariablesHolder->Init(this);
}

void CarDatabase_SO::OnLoaded() {
    if (carModelSO && carModelSO->name.empty()) carModelSO->name = name + " Model SO";  // the choice of rivals goes by it
    carUpgradeVariablesHolder->Init(this);
    // Has to run before the spoiler lookup below, which searches the groups made here. Without a
    // catalogue the groups stay as they are.
    if (customizationCatalogue) customizationGroupDict = customizationCatalogue->MakeGroups(stockOptions);
    if (const auto* spoilers = customizationGroupDict.Find(CustomizationType::Spoiler); spoilers && noSpoilerCatalogue)
        (*spoilers)->useDefaultValueOnAi = true;
}

// The leading :: is needed, since inside the class CarClass names this method and hides the enum.
CarClass CarDatabase_SO::CarClass() const { return carModelSO ? carModelSO->carClass : ::CarClass::D; }
CarManufacturer CarDatabase_SO::Manufacturer() const {
    return carModelSO ? carModelSO->carManufacturer : CarManufacturer::GENERIC;
}
CarModel CarDatabase_SO::CarModel() const { return carModelSO ? carModelSO->carModel : ::CarModel::GenericClassicMuscleCar; }
bool CarDatabase_SO::InGame() const { return carModelSO && carModelSO->InGame(); }
// Returns a reference into the model and has no fallback, so unlike the getters above it may only
// be called on a car with a model.
const std::string& CarDatabase_SO::CarDefaultThumbnail() const { return carModelSO->carDefaultThumbnail; }
const std::string& CarDatabase_SO::CarLargeImage() const { return carModelSO->carLargeImage; }
std::string CarDatabase_SO::GetImageSavePath() const { return Files::PersistentFolder() + "/CarThumbs/" + name + ".png"; }

std::string CarDatabase_SO::CarManufacturerName() const {
    return CarSystemConstantsHolder_SO::Instance()->GetManufacturerName(Manufacturer());
}

// The model's full name comes first, then the asset's name without its ending: "Starter Database"
// has 16 characters, 9 are cut, and "Starter" remains. A blank name gives "Car".
std::string CarDatabase_SO::GetDisplayName() const {
    constexpr std::string_view kEnding = " Database";
    if (carModelSO) return carModelSO->FullCarName();
    if (Trim(name).empty()) return "Car";
    return name.ends_with(kEnding) ? name.substr(0, name.size() - kEnding.size()) : name;
}

bool CarDatabase_SO::HasSpoilerCatalogue() const {
    const auto* spoilers = customizationGroupDict.Find(CustomizationType::Spoiler);
    // A single item leaves nothing to choose, so at least two are required.
    return !noSpoilerCatalogue && spoilers && (*spoilers)->itemList.Count() > 1;
}

// A negative amount takes cards away, but never below zero: 3 cards and -5 give 0. With 10
// required, 8 cards and 3 more make 11, and the car becomes LockedButUnlockable. Losing cards
// later does not take that status back.
void CarDatabase_SO::AddCards(int amount) {
    cardCount = std::max(0, cardCount + amount);
    if (!IsUnlocked() && cardCount >= requiredCardsToUnlock) unlockStatus = CarUnlockStatus::LockedButUnlockable;
}

bool CarDatabase_SO::Unlock() {
    // Passes for a car that is already unlocked too, so a second call also returns true.
    if (!IsUnlockable()) return false;
    UnlockDirect();
    return true;
}

Ref<CarDatabase_SO> CarDatabase_SO::Clone(bool resetToDefaults) const {
    const Ref<CarDatabase_SO> copy = CloneObject(*this).As<CarDatabase_SO>();
    // The name is carried over because the thumbnail's path is built from it, as is the display
    // name of a car without a model.
    copy->name = name;
    copy->carUpgradeVariablesHolder = copy->carUpgradeVariablesHolder->Clone();
    if (resetToDefaults) copy->SetToDefaultValues();
    return copy;
}

Ref<CarDatabase_SO> CarDatabase_SO::CloneForRace() const {
    const Ref<CarDatabase_SO> copy = CloneObject(*this).As<CarDatabase_SO>();
    copy->name = name;
    copy->starsEarned = 0;
    // Ties the upgrades to the copy; otherwise they would go on referring to another car as their
    // owner.
    copy->carUpgradeVariablesHolder->Init(copy);
    return copy;
}

// A car with initiallyUnlocked set is never default, since UnlockStatus() reports it as Unlocked.
bool CarDatabase_SO::IsDefault() const {
    return UnlockStatus() == CarUnlockStatus::Locked && cardCount == 0 && starsEarned == 0 &&
           carUpgradeVariablesHolder->IsDefault();
}

void CarDatabase_SO::SetToDefaultValues() {
    cardCount = starsEarned = 0;
    unlockedDecals.clear();
    unlockStatus = initiallyUnlocked ? CarUnlockStatus::Unlocked : CarUnlockStatus::Locked;
    for (auto& [type, group] : customizationGroupDict) group->SetToDefaultValues();
    // Resets the holder in place instead of replacing it, so it remains tied to this car.
    carUpgradeVariablesHolder->SetToDefaultValues();
}
