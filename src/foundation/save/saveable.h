// Progress that outlives the program. A database is a data asset that stands as one JSON text under its own key in the
// preferences; only what differs from its authored state is written, and reading fills the objects that are there.
//
//     class Garage_SO : public SaveableDatabaseRootOnly<CarDatabase_SO> { ... };
//     DESCRIBE(Garage_SO) {
//         Base<SaveableDatabaseRootOnly<CarDatabase_SO>>();
//         Field("activePage", &Garage_SO::activePage).Saved("ap");
//     }
//     garage->activePage = 2;
//     garage->SaveAtEndOfTheFrame();      // after every change; many changes make one write
#pragma once

#include "engine/assets/asset.h"

// An element of a saved list: its id finds the element in memory that it belongs to.
class ISaveable {
public:
    virtual ~ISaveable() = default;
    virtual std::string ID() const = 0;
    virtual bool IsDynamic() const { return false; }  // made at run time: reading adds it where it is missing
};

// What is left out of saves while it holds its authored state.
class IDefaultValueCheckForSave {
public:
    virtual ~IDefaultValueCheckForSave() = default;
    virtual bool IsDefault() const = 0;
};

class ISetToDefaultValues {
public:
    virtual ~ISetToDefaultValues() = default;
    virtual void SetToDefaultValues() = 0;  // back to the authored state
};

// The base of what catalogues hold: cars, decals, parts, race series.
class SaveableDataAsset : public DataAsset, public ISaveable, public IDefaultValueCheckForSave, public ISetToDefaultValues {
public:
    std::string id;  // never empty, and only once in a list
    std::string ID() const override { return id; }
    bool IsDefault() const override { return true; }
    void SetToDefaultValues() override {}
};

class SaveableDatabaseRootOnly_Base : public DataAsset, public ISetToDefaultValues {
public:
    std::string SaveKey;             // of the preferences; each database has its own
    bool setToDefaultOnLoad = true;  // a load begins from the authored state

    std::string SaveDataString() const;
    void SaveInstant() { SaveInstant(SaveDataString()); }
    virtual void SaveInstant(const std::string& json);  // stores the text as it is
    // Writes at the end of a later frame, 20 ms or more from now; before that when the game pauses or ends.
    void SaveAtEndOfTheFrame();
    static void FinishPendingSaves();  // those of all databases, now

    // Throws JsonError when the text cannot be read; what was read before stays.
    virtual void Load();
    virtual void Load(const std::string& json);
    void LoadJsonData(const std::string& json);  // an empty text changes nothing

    std::string GetSaveValue() const;  // the stored text; empty when there is none
    void DeleteKey();
    void SetToDefaultValues() override {}

private:
    bool isSaveInProgress = false;
};

// A database with a catalogue.
template <class T>
class SaveableDatabaseRootOnly : public SaveableDatabaseRootOnly_Base {
public:
    List<Ref<T>> items;
    bool setDefaultValuesList = true;  // a reset also resets every item

    const List<Ref<T>>& Items() const { return items; }
    Ref<T> FindItemById(std::string_view id) const {
        for (const Ref<T>& item : items)
            if (item->id == id) return item;
        return {};
    }
    void SetToDefaultValues() override {
        SaveableDatabaseRootOnly_Base::SetToDefaultValues();
        if (!setDefaultValuesList) return;
        for (const Ref<T>& item : items) item->SetToDefaultValues();
    }
};
template <class T>
struct DescriptionOf<SaveableDatabaseRootOnly<T>> : Description<SaveableDatabaseRootOnly<T>> {
    void Members() override {
        this->Field("items", &SaveableDatabaseRootOnly<T>::items).Saved("it");
        this->Field("setDefaultValuesList", &SaveableDatabaseRootOnly<T>::setDefaultValuesList);
    }
};

// The one asset of that name, loaded on first use. While it is missing, each use tries again:
//
//     const Ref<SaveManager>& SaveManager::Instance() { return OnlyAsset<SaveManager>("SaveManager_SO"); }
template <class T>
const Ref<T>& OnlyAsset(std::string_view name) {
    [[clang::no_destroy]] static Ref<T> kept;
    if (!kept) kept = Assets::Load<T>(name);
    return kept;
}
