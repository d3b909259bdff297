// All progress of the player: twelve databases, loaded, written, reset, exported and imported together.
//
//     SaveManager::Instance()->GlobalVariables()->SaveAtEndOfTheFrame();
//     std::string whole = SaveManager::Instance()->SaveDataString();     // one document with the documents of all databases
//     SaveManager::Instance()->SaveInstant(whole);                       // puts it in the place of what is stored
//     SaveManager::Instance()->LoadAll();                                // and only now into memory
#pragma once

#include "engine/routines/routine.h"
#include "foundation/save/saveable.h"

class AllCarsDatabase_SO;
class AllPerformanceParts_SO;
class AllRaceListHolders_SO;
class AllUserProfileAvatarFrames_SO;
class AllUserProfileAvatars_SO;
class All_Decals_SO;
class AnalyticsVariables_SO;
class GameServicesProgress_SO;
class Garage_SO;
class GlobalVariablesHolder_SO;
class StoreVariables_SO;
class TutorialSaveDatabase_SO;

class SaveManager : public SaveableDatabaseRootOnly<SaveableDataAsset> {
public:
    static const Ref<SaveManager>& Instance();

    Ref<StoreVariables_SO> storeVariables;
    Ref<GlobalVariablesHolder_SO> globalVariables;
    Ref<AllCarsDatabase_SO> allCarsDatabase;
    Ref<Garage_SO> garageSO;
    Ref<AllPerformanceParts_SO> allPerformancePartsSO;
    Ref<AllRaceListHolders_SO> allRaceListHoldersSO;
    Ref<TutorialSaveDatabase_SO> tutorialSaveData;
    Ref<AnalyticsVariables_SO> analyticsVariables;
    Ref<AllUserProfileAvatarFrames_SO> allProfileAvatarFrames;
    Ref<AllUserProfileAvatars_SO> allProfileAvatars;
    Ref<All_Decals_SO> allDecalsSO;
    Ref<GameServicesProgress_SO> gameServicesProgress;

    const Ref<StoreVariables_SO>& StoreVariables() const { return storeVariables; }
    const Ref<GlobalVariablesHolder_SO>& GlobalVariables() const { return globalVariables; }
    const Ref<AllCarsDatabase_SO>& AllCarsDatabase() const { return allCarsDatabase; }
    const Ref<Garage_SO>& GarageSO() const { return garageSO; }
    const Ref<AllPerformanceParts_SO>& AllPerformancePartsSO() const { return allPerformancePartsSO; }
    const Ref<AllRaceListHolders_SO>& AllRaceListHoldersSO() const { return allRaceListHoldersSO; }
    const Ref<TutorialSaveDatabase_SO>& TutorialSaveData() const { return tutorialSaveData; }
    const Ref<AnalyticsVariables_SO>& AnalyticsVariables() const { return analyticsVariables; }
    const Ref<AllUserProfileAvatarFrames_SO>& AllProfileAvatarFrames() const { return allProfileAvatarFrames; }
    const Ref<AllUserProfileAvatars_SO>& AllProfileAvatars() const { return allProfileAvatars; }
    const Ref<All_Decals_SO>& AllDecalsSO() const { return allDecalsSO; }
    const Ref<GameServicesProgress_SO>& GameServicesProgress() const { return gameServicesProgress; }

    // Each database in turn; the routines take one a frame. In the place of a text that cannot be read comes that of the last
    // copy, or a new one.
    void LoadAll();
    Routine LoadAllAsync();
    void SaveAll();
    Routine SaveAllAsync();
    void LoadDefaultsAll();  // the authored state of all but the analytics variables
    void ForEachDatabase(const std::function<void(SaveableDatabaseRootOnly_Base&)>& use) const;

    // One of them.
    void LoadStoreVariables();
    void LoadGlobalVariables();
    void LoadAllCarsDatabase();
    void LoadGarageVariables();
    void LoadPerformanceParts();
    void LoadAllRaceListHolders();
    void LoadTutorialSaveData();
    void LoadAnalyticsVariables();
    void LoadAllProfileAvatars();
    void LoadAllProfileAvatarFrames();
    void LoadAllDecalsSO();
    void LoadGameServicesProgress();
    void SaveStoreVariables();
    void SaveGlobalVariables();
    void SaveAllCarsDatabase();
    void SaveGarageVariables();
    void SavePerformanceParts();
    void SaveAllRaceListHolders();
    void SaveTutorialSaveData();
    void SaveAnalyticsVariables();
    void SaveAllProfileAvatars();
    void SaveAllProfileAvatarFrames();
    void SaveAllDecalsSO();
    void SaveGameServicesProgress();

    // Puts the whole-save document in the place of what is stored. A text that cannot be read changes nothing: JsonError.
    using SaveableDatabaseRootOnly::SaveInstant;
    void SaveInstant(const std::string& json) override;
    Json ReadWholeSave(const std::string& json) const;  // only reads it, with the same errors

    bool SerializationDisabledForConditional = false;  // leaves out what only the player's own device needs

private:
    using Database = Ref<SaveableDatabaseRootOnly_Base>;
    std::vector<Database> InLoadOrder() const;
    std::vector<Database> InSaveOrder() const;
};
