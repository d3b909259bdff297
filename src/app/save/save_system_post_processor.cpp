#include "app/save/save_system_post_processor.h"

#include "app/save/save_manager.h"
#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/looks/customization_group.h"
#include "economy/cards/card.h"
#include "economy/store/store_variables.h"
#include "engine/text/format.h"
#include "engine/text/words.h"
#include "foundation/currency/local_currency_manager.h"
#include "foundation/currency/reward.h"
#include "foundation/holders/global_variables_holder.h"

DESCRIBE(SaveSystemPostProcessor) {}

namespace {

const Ref<GlobalVariablesHolder_SO>& Global() { return SaveManager::Instance()->GlobalVariables(); }
const Ref<StoreVariables_SO>& Store() { return SaveManager::Instance()->StoreVariables(); }
const Ref<AllCarsDatabase_SO>& Cars() { return SaveManager::Instance()->AllCarsDatabase(); }

// The stored text of a database; empty when there is none, since an unreadable one was set aside by the load.
Json StoredDocument(const SaveableDatabaseRootOnly_Base& database) {
    const std::string text = database.GetSaveValue();
    return text.empty() ? Json(Json::Object()) : Json::Parse(text);
}

// In this order: some old names end as the same new one.
constexpr std::pair<std::string_view, std::string_view> kShortKeys[] = {{"brightness", "b"},
                                                                        {"hue", "h"},
                                                                        {"saturation", "s"},
                                                                        {"transparency", "t"},
                                                                        {"Scale", "s"},
                                                                        {"Position", "p"},
                                                                        {"Rotation", "r"},
                                                                        {"decalRotation", "dr"},
                                                                        {"fov", "f"},
                                                                        {"isFlippedOnXAxis", "f"},
                                                                        {"isXSyncActive", "sy"},
                                                                        {"decalCameraData", "ca"},
                                                                        {"decalColorData", "cl"},
                                                                        {"decalList", "dl"},
                                                                        {"isReadOnly", "r"},
                                                                        {"decalSo", "s"}};

int64_t Whole(const Json& value) { return value.IsNumber() ? value.AsInteger() : 0; }

void TakeLarger(Json& target, const Json& other, std::string_view key) {
    target.Set(key, std::max(Whole(target[key]), Whole(other[key])));
}

// Each member of the other object joins: alone where the target has none of that name, else as the function says.
template <class Join>
void JoinMembers(Json& target, const Json& other, Join join) {
    if (!other.IsObject()) return;
    for (const Json::Member& member : other.Members()) {
        if (Json* same = target.Find(member.name)) join(*same, member.value);
        else target.Set(member.name, member.value);
    }
}

// Folds one saved element of a car into another.
void Fold(Json& target, const Json& other) {
    for (std::string_view key : {"cc", "cus", "se"}) TakeLarger(target, other, key);

    if (!target["cust"].IsObject()) {
        if (other.Has("cust")) target.Set("cust", other["cust"]);
    } else {
        JoinMembers(*target.Find("cust"), other["cust"], [](Json& group, const Json& added) {
            Json* items = group.Find("l");
            if (!items || !items->IsArray() || !added["l"].IsArray()) return;
            for (const Json& item : added["l"].Items()) items->Add(item);
        });
    }

    if (!target["upg"].IsObject()) {
        if (other.Has("upg")) target.Set("upg", other["upg"]);
    } else {
        Json& upgrades = *target.Find("upg");
        if (!upgrades["v"].IsObject()) upgrades.Set("v", Json::Object());
        JoinMembers(*upgrades.Find("v"), other["upg"]["v"], [](Json& line, const Json& added) {
            const Json &level = line["l"], &otherLevel = added["l"];
            if (otherLevel.IsNumber() && (!level.IsNumber() || otherLevel.AsNumber() > level.AsNumber()))
                line.Set("l", Json(otherLevel));
        });
    }
}

}  // namespace

void SaveSystemPostProcessor::PreProcess() {
    const auto& global = Global();
    if (global->SessionCount == 0) {
        if (!Cars()->ActiveCarDatabase())
            if (const auto unlocked = Cars()->GetUnlockedCars(); !unlocked.empty()) Cars()->SetActiveCar(unlocked[0]);
        global->PreSaveVersion = kPreSaveVersion;
        global->PostSaveVersion = kPostSaveVersion;
        global->SaveInstant();
        return;
    }

    const int version = global->PreSaveVersion;  // what the progress was at the start decides every step
    const auto& store = Store();
    const auto& cars = Cars();
    const auto& currencies = global->currencyManager;
    const bool isVip = store->isVipUserBought->Value;

    if (version < 6) {
        List<std::string> versions;
        for (const std::string& played : global->PlayedVersions)
            if (!versions.Contains(played)) versions.push_back(played);
        global->PlayedVersions = versions;
    }
    if (version < 11) ShortenCarKeys();  // first, since the other steps write the cars and would lose what has a long key
    if (version < 7) MergeCars();
    if (version < 8) CompleteMissingCardsForRequiredCardCountUpdate();
    if (version < 9) {
        const Json bought = StoredDocument(*store)["fcap"]["v"];
        if (bought.IsBool() && bought.AsBool()) {
            currencies->ExtraFuelCapacity += 2;
            global->SaveInstant();
        }
    }
    if (version < 10 && store->isAnyInAppItemBought) {
        ++store->inAppItemBoughtCount;
        store->SaveInstant();
    }
    if (version < 12) {
        const bool isUpdated = cars->IsCarsUpdated;
        cars->Load();
        cars->IsCarsUpdated = isUpdated;
        cars->SaveInstant();
    }
    if (version < 13) {
        currencies->ExtraFuelCapacityCount = currencies->ExtraFuelCapacity / 2;
        global->SaveInstant();
    }
    if (version < 15) {
        if (isVip) store->isExtraCashBonusBought->Value = true;
        store->SaveInstant();
    }
    if (version < 16) cars->SaveInstant();
    if (version < 17) {
        if (isVip) store->isCustomBodyColorBought->Value = true;
        store->SaveInstant();
    }
    if (version < 18) {
        for (const auto& car : cars->Items())
            if (auto* paint = car->customizationGroupDict.Find(CustomizationType::BodyColor)) (*paint)->savedItemId = "-1";
        cars->SaveInstant();
    }
    if (version < 19) {
        if (isVip) store->isUnlockAllDecalSlotsBought->Value = true;
        store->SaveInstant();
    }
    if (version < 20) global->SaveInstant();
    if (version < 23 && store->isUltimateNoAdsBought->Value) {
        currencies->SetIsUnlimitedFuelBought(true);
        currencies->isUnlimitedTicketBought->Value = true;
        global->isUpgradeCooldownRemoveBought->Value = true;
    }
    MakeSureAllRewardsClaimed();
    if (version < kPreSaveVersion) {
        global->PreSaveVersion = kPreSaveVersion;
        global->SaveInstant();
    }
}

void SaveSystemPostProcessor::PostProcess() {
    if (Global()->PostSaveVersion >= kPostSaveVersion) return;
    Global()->PostSaveVersion = kPostSaveVersion;
    Global()->SaveInstant();
}

// Cars used to be saved with the long names of some members.
void SaveSystemPostProcessor::ShortenCarKeys() {
    std::string text = Cars()->GetSaveValue();
    if (text.empty()) return;
    for (const auto& [old, key] : kShortKeys) text = Replace(text, Format("\"{0}\"", old), Format("\"{0}\"", key));
    Cars()->SaveInstant(text);
    Cars()->Load();
}

// The ids of a car's looks differed after the last hyphen.
void SaveSystemPostProcessor::MergeCars() {
    Json document = StoredDocument(*Cars());
    Json merged = Json::Array();
    std::map<std::string, size_t> places;
    if (document["it"].IsArray())
        for (Json element : document["it"].Items()) {
            if (!element["id"].IsText()) continue;
            const std::string id = element["id"].AsText(), car = id.substr(0, id.rfind('-'));
            auto [place, isFirst] = places.emplace(car, merged.Items().size());
            if (isFirst) {
                element.Set("id", car);
                merged.Add(std::move(element));
            } else {
                Fold(merged.Items()[place->second], element);
            }
        }
    const bool any = !merged.Items().empty();
    document.Set("it", std::move(merged));

    const auto& cars = Cars();
    cars->SetToDefaultValues();
    cars->Load(document.Text());
    const auto unlocked = cars->GetUnlockedCars();
    cars->activeCarID = unlocked.empty() ? "" : unlocked[0]->id;
    if (any) cars->IsCarsUpdated = true;
    CompleteMissingCardsForRequiredCardCountUpdate();
    SaveManager::Instance()->GarageSO()->SetToDefaultValues();
    SaveManager::Instance()->SaveGarageVariables();
}

void SaveSystemPostProcessor::CompleteMissingCardsForRequiredCardCountUpdate() { Cars()->SaveInstant(); }

// Avatars and frames that a won career race gives for certain, and that an earlier version may have kept back.
void SaveSystemPostProcessor::MakeSureAllRewardsClaimed() {
    for (const auto& series : SaveManager::Instance()->AllRaceListHoldersSO()->Items()) {
        if (series->raceCategory != RaceCategory::Career) continue;
        const int won = std::min(series->GetProgressCursorIndex(), series->RaceCount());
        for (int i = 0; i < won; ++i)
            for (const auto& potential : series->raceSOList[static_cast<size_t>(i)]->rewards) {
                if (potential->Probability < 100) continue;
                for (const Ref<Object>& reward : potential->Reward()->GetGuaranteedRewards()) {
                    if (auto avatar = reward.As<AvatarCard>()) avatar->CardObject()->LockStatus = LockStatus::Unlocked;
                    if (auto frame = reward.As<AvatarFrameCard>()) frame->CardObject()->LockStatus = LockStatus::Unlocked;
                }
            }
    }
}
