#include "app/save/local_progress.h"

#include "app/save/save_manager.h"
#include "engine/core/log.h"
#include "engine/core/type_name.h"
#include "engine/storage/files.h"
#include "engine/storage/preferences.h"
#include "foundation/events/common.h"
#include "foundation/holders/global_variables_holder.h"

namespace Quenbrel::Managers {

bool LocalProgress::loadStarted = false;

namespace {

constexpr const char* kWipePending = "quenbrel.local_progress.wipe_pending.v1";
constexpr const char* kNoticePending = "quenbrel.local_progress.deleted_notice.v1";

// Of the global variables: the answers about consent, and the settings.
constexpr const char* kKeptMembers[] = {"cs", "sts", "ceus", "iwoi"};

// Empty when nothing is left.
std::string KeepOnly(const std::string& text) {
    try {
        const Json document = text.empty() ? Json() : Json::Parse(text);
        Json kept;
        for (const char* member : kKeptMembers)
            if (document.Has(member)) kept.Set(member, document[member]);
        return kept.IsNull() ? "" : kept.Text();
    } catch (const JsonError&) {
        return "";
    }
}

}  // namespace

bool LocalProgress::WipePending() { return Preferences::GetInt(kWipePending) == 1; }
bool LocalProgress::NoticePending() { return Preferences::GetInt(kNoticePending) == 1; }
bool LocalProgress::ReloadRequired() { return loadStarted && WipePending(); }

void LocalProgress::Request(bool notice) {
    Preferences::SetInt(kWipePending, 1);
    if (notice) Preferences::SetInt(kNoticePending, 1);
    Preferences::Flush();
    Delete();
    LogInfo(std::string("[LocalProgress] Local progress deleted") +
            (loadStarted ? "; the game reloads." : " before the save load."));
}

void LocalProgress::BeforeSaveLoad() {
    if (WipePending()) {
        Delete();
        Preferences::Delete(kWipePending);
        Preferences::Flush();
        LogInfo("[LocalProgress] Pending deletion finished before the save load.");
    }
    if (!std::exchange(loadStarted, true)) Common::EventManager::OnSceneReadyToPlay.Register(&Preferences::RenewCopy, kWhenReady);
}

void LocalProgress::ClearNotice() {
    Preferences::Delete(kNoticePending);
    Preferences::Flush();
}

void LocalProgress::Delete() {
    SaveableDatabaseRootOnly_Base::FinishPendingSaves();  // they would bring the progress back
    const auto& manager = SaveManager::Instance();
    const std::string kept = KeepOnly(manager->GlobalVariables()->GetSaveValue());
    manager->ForEachDatabase([](SaveableDatabaseRootOnly_Base& database) {
        database.DeleteKey();
        // An earlier version has kept texts that it could not read among the others.
        for (int number = 1; Preferences::Has(database.SaveKey + ".damaged-" + std::to_string(number)); ++number)
            Preferences::Delete(database.SaveKey + ".damaged-" + std::to_string(number));
    });
    if (!kept.empty()) manager->GlobalVariables()->SaveInstant(kept);
    try {
        Files::Delete(Files::PersistentFolder() + "/CarThumbs");
    } catch (const FileError& error) {
        LogWarning("[LocalProgress] Car thumbnails not deleted: " + TypeName(typeid(error)) + ", " + error.what());
    }
    Preferences::Flush();
    Preferences::DeleteCopies();  // they still hold it
}

}  // namespace Quenbrel::Managers
