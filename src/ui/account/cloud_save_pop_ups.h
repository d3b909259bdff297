// Windows for a service that copies the progress to and from a cloud. It drives them through the hub.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class Label;

class CloudSaveProgressData : public Object {
public:
    explicit CloudSaveProgressData(bool isFromLoadOrSave) : isFromLoadOrSave(isFromLoadOrSave) {}
    bool isFromLoadOrSave;  // true: it loads
};

class CloudSaveProgressPopup : public PopUpOf<CloudSaveProgressData> {
public:
    Ref<SceneObject> savingPanel, loadingPanel, progressSavedPanel, progressLoadFailPanel;

    void FirstInit() override;
    void OnDestroyInit() override;

private:
    void ShowOnly(const Ref<SceneObject>& panel);
    void OnSaved(bool success);
    void OnLoadFailed();
    void OnLoaded(std::string save, std::string date);
    Routine HandOver(std::string save, std::string date);

    Subscriptions subscriptions{this};
};

class CloudData : public Object {
public:
    CloudData(std::string cloudData, std::string updateDate)
        : cloudData(std::move(cloudData)), updateDate(std::move(updateDate)) {}
    std::string cloudData;  // a whole save
    std::string updateDate;
};

struct LocalAndCloudTexts {
    Ref<Label> cashText, goldText, lastPlayedText;
};

// Both saves side by side. The game reloads on the one that the player keeps; until then nothing stored is touched.
class CloudSaveConflictPopup : public PopUpOf<CloudData> {
public:
    LocalAndCloudTexts localDataTexts, cloudDataTexts;

    void LoadData(bool isLocal);
    void FirstInit() override;
    void OnDestroyInit() override;

private:
    bool isCloudReadable = false, isCloud = false;
};
