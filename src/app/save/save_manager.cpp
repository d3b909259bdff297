#include "app/save/save_manager.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/race.h"
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/garage.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/paint/decals.h"
#include "cars/upgrades/performance_parts.h"
#include "challenges/achievements/game_services_progress.h"
#include "economy/store/store_variables.h"
#include "engine/core/log.h"
#include "engine/members/skipped_members.h"
#include "engine/storage/preferences.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/analytics/analytics_variables.h"
#include "ui/tutorial/tutorial_save_database.h"

DESCRIBE(SaveManager) {
    Base<SaveableDatabaseRootOnly<SaveableDataAsset>>();
    FIELD(storeVariables).Saved("sv");
    FIELD(globalVariables).Saved("gb");
    FIELD(allCarsDatabase).Saved("acd");
    FIELD(garageSO).Saved("grg");
    FIELD(allPerformancePartsSO).Saved("app");
    FIELD(allRaceListHoldersSO).Saved("arlh");
    FIELD(tutorialSaveData).Saved("tsd");
    FIELD(analyticsVariables).Saved("av");
    FIELD(allProfileAvatarFrames).Saved("paf");
    FIELD(allProfileAvatars).Saved("pa");
    FIELD(allDecalsSO).Saved("ad");
    FIELD(gameServicesProgress).Saved("gs");
}

namespace {

using Database = SaveableDatabaseRootOnly_Base;

bool TryToLoad(Database& database) {
    try {
        SkippedMembers skipped;
        database.Load();
        if (skipped.problems.empty()) return true;
        Preferences::NoteLoss();
        LogError("A part of the saved text of " + database.DisplayName() + " cannot be read (" + skipped.problems.front() +
                 "). The text is kept, and the rest of it holds.");
        return true;
    } catch (const std::exception& error) {
        Preferences::NoteLoss();
        LogError("The saved text of " + database.DisplayName() + " cannot be read (" + error.what() +
                 "). It is kept, and that of the last copy takes its place.");
        return false;
    }
}

// First the saved text, then that of the last copy, then none.
void LoadOrRecover(Database& database) {
    if (TryToLoad(database)) return;
    database.SaveInstant(Preferences::GetCopiedText(database.SaveKey));
    if (TryToLoad(database)) return;
    database.DeleteKey();
    database.SetToDefaultValues();
}

// The members that stand for databases, by their keys in the whole-save document.
template <class Use>
void ForEachMember(const SaveManager& manager, Use use) {
    for (const Member& member : ClassTable::Of<SaveManager>().Members()) {
        if (member.key.empty() || !member.type->IsReference()) continue;
        member.Look(Whole(&manager), [&](const void* value) {
            if (auto database = dynamic_cast<Database*>(static_cast<const RefBase*>(value)->Any())) use(member.key, *database);
        });
    }
}

}  // namespace

const Ref<SaveManager>& SaveManager::Instance() { return OnlyAsset<SaveManager>("SaveManager_SO"); }

std::vector<SaveManager::Database> SaveManager::InLoadOrder() const {
    return {storeVariables,        globalVariables,        allCarsDatabase,  garageSO,
            allPerformancePartsSO, allRaceListHoldersSO,   tutorialSaveData, analyticsVariables,
            allProfileAvatars,     allProfileAvatarFrames, allDecalsSO,      gameServicesProgress};
}
std::vector<SaveManager::Database> SaveManager::InSaveOrder() const {
    std::vector<Database> databases = InLoadOrder();
    std::swap(databases[0], databases[1]);
    return databases;
}

void SaveManager::LoadAll() {
    for (const Database& database : InLoadOrder()) LoadOrRecover(*database);
}
Routine SaveManager::LoadAllAsync() {
    for (const Database& database : InLoadOrder()) {
        LoadOrRecover(*database);
        co_await NextFrame();
    }
}
void SaveManager::SaveAll() {
    for (const Database& database : InSaveOrder()) database->SaveInstant();
}
Routine SaveManager::SaveAllAsync() {
    for (const Database& database : InSaveOrder()) {
        database->SaveInstant();
        co_await NextFrame();
    }
}
void SaveManager::LoadDefaultsAll() {
    for (const Database& database : InSaveOrder())
        if (database != Database(analyticsVariables)) database->SetToDefaultValues();
}
void SaveManager::ForEachDatabase(const std::function<void(SaveableDatabaseRootOnly_Base&)>& use) const {
    ForEachMember(*this, [&](const std::string&, SaveableDatabaseRootOnly_Base& database) { use(database); });
}

Json SaveManager::ReadWholeSave(const std::string& json) const {
    const Json document = json.empty() ? Json(Json::Object()) : Json::Parse(json);
    if (!document.IsObject()) throw JsonError("a whole save is an object", document.Line());
    ForEachMember(*this, [&](const std::string& key, SaveableDatabaseRootOnly_Base&) {
        const Json& part = document[key];
        if (!part.IsNull() && !part.IsObject()) throw JsonError('"' + key + "\": an object was expected", part.Line());
    });
    return document;
}

void SaveManager::SaveInstant(const std::string& json) {
    const Json document = ReadWholeSave(json);
    ForEachMember(*this, [](const std::string&, SaveableDatabaseRootOnly_Base& database) { database.DeleteKey(); });
    ForEachMember(*this, [&](const std::string& key, SaveableDatabaseRootOnly_Base& database) {
        if (!document[key].IsNull()) database.SaveInstant(document[key].Text());
    });
}

void SaveManager::LoadStoreVariables() { LoadOrRecover(*storeVariables); }
void SaveManager::LoadGlobalVariables() { LoadOrRecover(*globalVariables); }
void SaveManager::LoadAllCarsDatabase() { LoadOrRecover(*allCarsDatabase); }
void SaveManager::LoadGarageVariables() { LoadOrRecover(*garageSO); }
void SaveManager::LoadPerformanceParts() { LoadOrRecover(*allPerformancePartsSO); }
void SaveManager::LoadAllRaceListHolders() { LoadOrRecover(*allRaceListHoldersSO); }
void SaveManager::LoadTutorialSaveData() { LoadOrRecover(*tutorialSaveData); }
void SaveManager::LoadAnalyticsVariables() { LoadOrRecover(*analyticsVariables); }
void SaveManager::LoadAllProfileAvatars() { LoadOrRecover(*allProfileAvatars); }
void SaveManager::LoadAllProfileAvatarFrames() { LoadOrRecover(*allProfileAvatarFrames); }
void SaveManager::LoadAllDecalsSO() { LoadOrRecover(*allDecalsSO); }
void SaveManager::LoadGameServicesProgress() { LoadOrRecover(*gameServicesProgress); }
void SaveManager::SaveStoreVariables() { storeVariables->SaveInstant(); }
void SaveManager::SaveGlobalVariables() { globalVariables->SaveInstant(); }
void SaveManager::SaveAllCarsDatabase() { allCarsDatabase->SaveInstant(); }
void SaveManager::SaveGarageVariables() { garageSO->SaveInstant(); }
void SaveManager::SavePerformanceParts() { allPerformancePartsSO->SaveInstant(); }
void SaveManager::SaveAllRaceListHolders() { allRaceListHoldersSO->SaveInstant(); }
void SaveManager::SaveTutorialSaveData() { tutorialSaveData->SaveInstant(); }
void SaveManager::SaveAnalyticsVariables() { analyticsVariables->SaveInstant(); }
void SaveManager::SaveAllProfileAvatars() { allProfileAvatars->SaveInstant(); }
void SaveManager::SaveAllProfileAvatarFrames() { allProfileAvatarFrames->SaveInstant(); }
void SaveManager::SaveAllDecalsSO() { allDecalsSO->SaveInstant(); }
void SaveManager::SaveGameServicesProgress() { gameServicesProgress->SaveInstant(); }
