#include "engine/storage/preferences.h"

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/storage/value_store.h"
#include "engine/time/clock.h"

namespace {

std::string Path() { return Program::DataFolder() + "/preferences.sqlite"; }

std::unique_ptr<ValueStore> opened;  // ends with the program, which closes the file in order
bool isUnsettled = true;             // not on the disk yet
bool isUnderstood = false;           // by who asked for a copy

ValueStore& Store() {
    if (!opened) opened = std::make_unique<ValueStore>(Path());
    return *opened;
}

template <class T>
T Number(std::string_view key, T otherwise) {
    const ValueStore::Value* value = Store().Find(key);
    if (!value) return otherwise;
    if (auto whole = std::get_if<int64_t>(value))
        return std::in_range<int>(*whole) || sizeof(T) > 4 || std::is_floating_point_v<T> ? static_cast<T>(*whole) : otherwise;
    if constexpr (std::is_floating_point_v<T>)
        if (auto number = std::get_if<double>(value)) return static_cast<T>(*number);
    return otherwise;
}

bool TryToStore() {
    if (!Store().Store()) return false;
    isUnsettled = true;
    return true;
}

constexpr double kBetweenTries = 1;  // s
constexpr int kFailuresToTell = 3, kLongestWait = 8;  // frames, for somebody who saves all the time

bool isRestComing = false;

void AtEndOfFrame() {
    static double nextTry = 0, nextLook = 0, nextSettling = 0;
    static int failures = 0, waited = 0;
    const double now = Time::UnscaledNow();
    const bool waits = std::exchange(isRestComing, false) && opened && opened->HasChanges() && ++waited <= kLongestWait;
    if (!waits) waited = 0;
    bool isGone = false;  // the file, behind the program's back
    if (opened && now >= nextLook) {
        isGone = !opened->IsAsWritten();
        Program::ClaimDataFolder();  // the folder may be another one too
        nextLook = now + kBetweenTries;
    }
    if (opened && (opened->HasChanges() || isGone) && !waits && now >= nextTry) {
        const bool stored = TryToStore();
        failures = stored ? 0 : failures + 1;
        if (failures == kFailuresToTell) Preferences::OnUnwritable();
        nextTry = stored ? 0 : now + kBetweenTries;
    }
    if (opened && isUnsettled && now >= nextSettling) {
        opened->SettleInBackground(isUnderstood);
        isUnsettled = false;
        nextSettling = now + kBetweenTries;
    }
}
const Loop::Part part(Phase::Flush, AtEndOfFrame);

void OnLeaving() {
    if (!opened) return;
    TryToStore();
    opened->SettleInBackground(isUnderstood);
}
// The listeners that joined later may still save something, so the frame's own flush comes after them.
const AtStart listens(StartMoment::ResetStatics, [] {
    Store();  // one that cannot be opened ends the start
    Loop::OnQuit += OnLeaving;
    Loop::OnPause += [](bool paused) {
        if (paused) OnLeaving();
    };
});

}  // namespace

Event<> Preferences::OnUnwritable;
const char* const Preferences::LossKey = ValueStore::kLoss;

int Preferences::GetInt(std::string_view key, int otherwise) { return Number(key, otherwise); }
int64_t Preferences::GetInt64(std::string_view key, int64_t otherwise) { return Number(key, otherwise); }
float Preferences::GetFloat(std::string_view key, float otherwise) { return Number(key, otherwise); }

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    const ValueStore::Value* value = Store().Find(key);
    auto text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? *text : std::string(otherwise);
}

void Preferences::SetInt64(std::string_view key, int64_t value) { Store().Set(key, value); }
void Preferences::SetFloat(std::string_view key, float value) { Store().Set(key, static_cast<double>(value)); }
void Preferences::SetText(std::string_view key, std::string_view value) { Store().Set(key, std::string(value)); }
bool Preferences::Has(std::string_view key) { return Store().Find(key); }
void Preferences::Delete(std::string_view key) { Store().Delete(key); }
void Preferences::DeleteAll() { Store().DeleteAll(); }
void Preferences::Flush() {
    if (opened) TryToStore();
}

void Preferences::WaitForRest() { isRestComing = true; }

void Preferences::RenewCopy() { isUnderstood = isUnsettled = true; }
bool Preferences::End() {
    if (!TryToStore()) return false;
    Store().Settle(isUnderstood);
    return true;
}
bool Preferences::Copy(const std::string& name) { return Store().Copy(name); }
void Preferences::DeleteCopies() { Store().DeleteCopies(); }
void Preferences::NoteLoss() { Store().NoteLoss(); }
std::string Preferences::GetCopiedText(std::string_view key) {
    const ValueStore::Value* value = Store().FindInCopy(key);
    auto text = value ? std::get_if<std::string>(value) : nullptr;
    return text ? *text : "";
}

void Preferences::Reopen() {
    if (opened) End();
    opened.reset();
    isUnderstood = false;
}
