#include "foundation/save/saveable.h"

#include "engine/app/loop.h"
#include "engine/core/log.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"

DESCRIBE(ISaveable) {
    Property("IsDynamic", &ISaveable::IsDynamic).Saved("d");
    MatchedBy("id", &ISaveable::ID, "d");
}
DESCRIBE(IDefaultValueCheckForSave) { OmittedWhile(&IDefaultValueCheckForSave::IsDefault); }
DESCRIBE(SaveableDataAsset) { FIELD(id).Saved(); }
DESCRIBE(SaveableDatabaseRootOnly_Base) {
    Contract();
    FIELD(SaveKey);
    FIELD(setToDefaultOnLoad);
}

namespace {

using Database = SaveableDatabaseRootOnly_Base;

struct PendingSave {
    Ref<Database> database;
    std::function<void()> write;
    float waited = -1;  // s; it begins with the end of the frame in which the save was asked for
};
[[clang::no_destroy]] std::vector<PendingSave> pendingSaves;

constexpr float kWait = 0.02f;  // s

void WriteThose(const std::function<bool(PendingSave&)>& due) {
    std::vector<PendingSave> writing;
    std::erase_if(pendingSaves, [&](PendingSave& save) { return due(save) && (writing.push_back(save), true); });
    for (PendingSave& save : writing) save.write();
}

void AtEndOfFrame() {
    WriteThose([](PendingSave& save) {
        save.waited = save.waited < 0 ? 0 : save.waited + Time::UnscaledDelta();
        return save.waited >= kWait;
    });
    if (!pendingSaves.empty()) Preferences::WaitForRest();  // a race is won together with its reward
}
const Loop::Part atEndOfFrame(Phase::EndOfFrame, AtEndOfFrame);
// Before the preferences reach the disk for the last time.
const Loop::Part beforeTheEnd(
    Phase::Flush,
    [] {
        if (Loop::IsQuitting()) Database::FinishPendingSaves();
    },
    -1);
const AtStart listens(StartMoment::ResetStatics, [] {
    Loop::OnPause += [](bool paused) {
        if (!paused) return;
        Database::FinishPendingSaves();  // the system may end a paused program without a word
        Preferences::Flush();
    };
});

}  // namespace

std::string Database::SaveDataString() const { return ToJson(*this, Dialect::Save); }
void Database::SaveInstant(const std::string& json) { Preferences::SetText(SaveKey, json); }

void Database::SaveAtEndOfTheFrame() {
    if (std::exchange(isSaveInProgress, true)) return;  // the text is made when it is written, with this change in it
    pendingSaves.push_back({this, [this] {
                                try {
                                    SaveInstant();
                                } catch (const std::exception& error) {
                                    LogError(DisplayName() + " cannot be saved: " + error.what());
                                }
                                isSaveInProgress = false;
                            }});
}

void Database::FinishPendingSaves() {
    WriteThose([](PendingSave&) { return true; });
}

void Database::Load() { Load(GetSaveValue()); }

void Database::Load(const std::string& json) {
    if (setToDefaultOnLoad) SetToDefaultValues();
    LoadJsonData(json);
}

void Database::LoadJsonData(const std::string& json) {
    if (!json.empty()) FromJson(*this, Json::Parse(json), Dialect::Save);
}

std::string Database::GetSaveValue() const { return Preferences::GetText(SaveKey); }
void Database::DeleteKey() { Preferences::Delete(SaveKey); }
