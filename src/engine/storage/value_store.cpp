#include "engine/storage/value_store.h"

#include <sqlite3.h>

#include <filesystem>

#include "engine/app/program.h"
#include "engine/core/log.h"
#include "engine/routines/jobs.h"

namespace fs = std::filesystem;

namespace {

struct StoreProblem : std::runtime_error {
    StoreProblem(sqlite3* file, int code)
        : std::runtime_error(file ? sqlite3_errmsg(file) : sqlite3_errstr(code)), code(code & 0xff) {}
    int code;
    // Another program is writing, the disk is full and the like: the file itself may be sound.
    bool Passes() const {
        return code == SQLITE_BUSY || code == SQLITE_LOCKED || code == SQLITE_FULL || code == SQLITE_NOMEM ||
               code == SQLITE_IOERR || code == SQLITE_CANTOPEN || code == SQLITE_READONLY || code == SQLITE_PERM ||
               code == SQLITE_PROTOCOL;
    }
};

using File = std::shared_ptr<sqlite3>;

class Statement {
public:
    Statement(const File& file, const char* text) : file(file.get()) {
        if (int code = sqlite3_prepare_v2(file.get(), text, -1, &statement, nullptr)) throw StoreProblem(file.get(), code);
    }
    ~Statement() { sqlite3_finalize(statement); }
    Statement(const Statement&) = delete;

    // Whether there is a row.
    bool Step() {
        int code = sqlite3_step(statement);
        if (code != SQLITE_ROW && code != SQLITE_DONE) throw StoreProblem(file, code);
        return code == SQLITE_ROW;
    }
    void Run() {
        Step();
        sqlite3_reset(statement);
    }
    void Bind(int at, const std::string& text) {
        sqlite3_bind_text64(statement, at, text.data(), text.size(), SQLITE_STATIC, SQLITE_UTF8);
    }
    void Bind(int at, int64_t number) { sqlite3_bind_int64(statement, at, number); }
    void Bind(int at, double number) { sqlite3_bind_double(statement, at, number); }
    void Bind(const ValueStore::Value& value) {
        std::visit([this](const auto& held) { Bind(2, held); }, value);
    }
    std::string Text(int column) {
        const void* text = sqlite3_column_text(statement, column);
        return std::string(static_cast<const char*>(text), static_cast<size_t>(sqlite3_column_bytes(statement, column)));
    }
    std::optional<ValueStore::Value> Value(int column) {
        switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER: return int64_t(sqlite3_column_int64(statement, column));
            case SQLITE_FLOAT: return sqlite3_column_double(statement, column);
            case SQLITE_TEXT: return Text(column);
            default: return std::nullopt;
        }
    }

private:
    sqlite3* file;
    sqlite3_stmt* statement = nullptr;
};

void Run(const File& file, const char* text) {
    if (int code = sqlite3_exec(file.get(), text, nullptr, nullptr, nullptr)) throw StoreProblem(file.get(), code);
}

constexpr int kLongestWait = 10'000;  // ms, for another program to finish while the store is opened
constexpr int kShortestWait = 20;     // ms, in a frame: what could not be written then comes with the next one

File OpenFile(const std::string& path, int flags) {
    sqlite3* opened = nullptr;
    const int code = sqlite3_open_v2(path.c_str(), &opened, flags | SQLITE_OPEN_FULLMUTEX, nullptr);
    File file(opened, sqlite3_close);
    if (code) throw StoreProblem(opened, code);
    sqlite3_busy_timeout(opened, kLongestWait);
    return file;
}

ValueStore::Values ReadAll(const File& file) {
    if (Statement check(file, "PRAGMA quick_check(1)"); check.Step() && check.Text(0) != "ok") throw StoreProblem(nullptr, SQLITE_CORRUPT);
    ValueStore::Values values;
    for (Statement all(file, "SELECT key, value FROM preferences WHERE key IS NOT NULL"); all.Step();)
        if (auto value = all.Value(1)) values.insert_or_assign(all.Text(0), std::move(*value));
    return values;
}

// It gets its name when all of it is on the disk: whatever ends or fails before, a file of that name is whole.
void WriteFile(const std::string& path, const ValueStore::Values& values) {
    const std::string part = path + ".part";
    fs::remove(part);
    try {
        const auto file = OpenFile(part, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
        Run(file, "PRAGMA journal_mode = OFF; BEGIN; CREATE TABLE preferences(key TEXT PRIMARY KEY, value)");
        Statement put(file, "INSERT INTO preferences VALUES(?1, ?2)");
        for (const auto& [key, value] : values) {
            put.Bind(1, key);
            put.Bind(value);
            put.Run();
        }
        Run(file, "COMMIT");
        fs::rename(part, path);
    } catch (const std::exception&) {
        std::error_code error;
        fs::remove(part, error);
        throw;
    }
}

bool TryToCopy(const std::string& path, const ValueStore::Values& values) {
    try {
        WriteFile(path, values);
        return true;
    } catch (const std::exception& problem) {
        LogWarning("There is no new " + path + ": " + problem.what());
        return false;
    }
}

int64_t DataVersion(const File& file) {
    Statement version(file, "PRAGMA data_version");
    return version.Step() ? std::get<int64_t>(version.Value(0).value_or(int64_t(0))) : 0;
}

std::mutex replacing;             // of whole files, by one thread at a time
std::atomic<int> copyNumber = 0;  // a copy that waits in the background gives way to whatever comes after it

}  // namespace

ValueStore::ValueStore(std::string path) : path(std::move(path)) {
    try {
        OpenOrBeginAnew();
    } catch (const std::exception& problem) {
        throw StartError("the store " + this->path + " cannot be used: " + problem.what());
    }
}

ValueStore::~ValueStore() {
    if (HasChanges()) Store();
}

void ValueStore::OpenOrBeginAnew() {
    if (fs::exists(path + ".new")) TakeNewFile();  // the last program ended just before it could
    std::string problem;
    try {
        if (fs::exists(path)) return Open();
    } catch (const StoreProblem& error) {
        if (error.Passes()) throw;
        problem = std::string("cannot be read (") + error.what() + ")";
    }
    values = LastCopy();
    if (problem.empty() && !values.empty()) problem = "is missing";
    if (!problem.empty()) {
        problem += values.empty() ? "; a new one begins" : "; the last copy takes its place";
        values[kLoss] = int64_t(1);
    }
    WriteAllAnew(problem);
}

void ValueStore::Open() {
    const auto opened = OpenFile(path, SQLITE_OPEN_READWRITE);
    // Changes go to a log beside the file first: writing them waits for no disk, and a program that ends half way harms nothing.
    Run(opened, "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL");
    values = ReadAll(opened);
    Statement raw(opened,
                  "SELECT key, CAST(IFNULL(value, '') AS TEXT) FROM preferences WHERE typeof(value) IN ('blob', 'null')");
    while (raw.Step()) {
        const std::string key = raw.Text(0);
        Set(key, raw.Text(1));
        NoteLoss();
        const Value* copied = FindInCopy(key);
        if (copied) Set(key, *copied);
        LogError("The stored value of " + key + " is neither a number nor a text. " +
                 (copied ? "The last copy's takes its place." : "It goes on as a text."));
    }
    Run(opened, "PRAGMA user_version = 1");  // a store that cannot be written says so now, before anything is earned
    sqlite3_busy_timeout(opened.get(), kShortestWait);
    dataVersion = DataVersion(opened);
    file = opened;
}

void ValueStore::WriteAllAnew(const std::string& reason) {
    {
        std::lock_guard guard(replacing);
        fs::create_directories(fs::path(path).parent_path());
        WriteFile(path + ".new", values);
        file.reset();
        TakeNewFile();
    }
    Open();
    if (!reason.empty()) LogError("The store " + path + " " + reason + ".");
}

// An end half way is made up for at the next start.
void ValueStore::TakeNewFile() {
    if (fs::exists(path)) fs::rename(path, path + ".damaged");
    for (const char* unfinished : {"-wal", "-journal"}) fs::remove(path + unfinished);  // would be taken for the new one's
    fs::rename(path + ".new", path);
}

const ValueStore::Value* ValueStore::Find(std::string_view key) const {
    auto found = values.find(key);
    return found == values.end() ? nullptr : &found->second;
}

void ValueStore::Set(std::string_view key, Value value) {
    auto found = values.find(key);
    if (found == values.end()) found = values.emplace(key, Value()).first;
    else if (found->second == value) return;
    found->second = std::move(value);
    changed.emplace(key);
}

void ValueStore::Delete(std::string_view key) {
    auto found = values.find(key);
    if (found == values.end()) return;
    changed.insert(found->first);
    values.erase(found);
}

void ValueStore::DeleteAll() {
    values.clear();
    changed.clear();
    clear = true;
}

void ValueStore::Write() {
    Run(file, "BEGIN IMMEDIATE");
    try {
        if (clear) Run(file, "DELETE FROM preferences");
        Statement put(file, "INSERT INTO preferences VALUES(?1, ?2) ON CONFLICT(key) DO UPDATE SET value = ?2");
        Statement remove(file, "DELETE FROM preferences WHERE key = ?1");
        for (const std::string& key : changed) {
            const Value* value = Find(key);
            Statement& change = value ? put : remove;
            change.Bind(1, key);
            if (value) put.Bind(*value);
            change.Run();
        }
        Run(file, "COMMIT");
    } catch (const StoreProblem&) {
        sqlite3_exec(file.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

bool ValueStore::IsMoved() const {
    int moved = 0;
    return !file || (sqlite3_file_control(file.get(), "main", SQLITE_FCNTL_HAS_MOVED, &moved) == SQLITE_OK && moved);
}

// Whether the file holds what is known here, or what another program has put there in order.
bool ValueStore::IsAsKnown() const {
    if (IsMoved()) return false;
    try {
        const auto again = OpenFile(path, SQLITE_OPEN_READWRITE);
        sqlite3_busy_timeout(again.get(), kShortestWait);
        return ReadAll(again) == values || DataVersion(file) != dataVersion;
    } catch (const StoreProblem& problem) {
        return problem.Passes();
    }
}

bool ValueStore::Store() { return !HasChanges() || TryToWrite(false); }
bool ValueStore::StoreAndVerify() { return Store() && (IsAsKnown() || TryToWrite(true)); }

bool ValueStore::TryToWrite(bool isOverwritten) {
    const auto writeAllAnew = [this](const std::string& reason) {
        for (const auto& [key, value] : values) changed.insert(key);  // should it fail, all of it waits for the next time
        clear = true;
        WriteAllAnew(reason);
    };
    try {
        if (isOverwritten || IsMoved()) {
            writeAllAnew("was replaced or removed while the program ran");
        } else {
            try {
                Write();
            } catch (const StoreProblem& problem) {
                if (problem.Passes()) throw;
                writeAllAnew(std::string("cannot be read (") + problem.what() + ")");
            }
        }
    } catch (const std::exception& problem) {
        if (lastProblem != problem.what())
            LogError("The store " + path + " cannot be written now: " + (lastProblem = problem.what()));
        return false;
    }
    changed.clear();
    clear = false;
    lastProblem.clear();
    return true;
}

void ValueStore::Settle(const std::string& path) {
    std::lock_guard guard(replacing);
    sqlite3* file = nullptr;
    if (sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_FULLMUTEX, nullptr) == SQLITE_OK)
        sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    sqlite3_close(file);
}

// --- copies ---

bool ValueStore::Copy(const std::string& name) const {
    ++copyNumber;
    std::lock_guard guard(replacing);
    return TryToCopy(path + "." + name, values);
}

void ValueStore::CopyInBackground() const {
    StartBackgroundWork([path = path + ".copy", values = values, number = ++copyNumber] {
        std::lock_guard guard(replacing);
        if (number == copyNumber) TryToCopy(path, values);
    });
}

const ValueStore::Values& ValueStore::LastCopy() {
    if (lastCopy) return *lastCopy;
    lastCopy.emplace();
    for (const char* name : {".copy", ".kept"}) {
        if (!fs::exists(path + name)) continue;
        try {
            lastCopy = ReadAll(OpenFile(path + name, SQLITE_OPEN_READONLY));
            std::error_code error;
            fs::rename(path + name, path + ".kept", error);
            break;
        } catch (const std::exception& problem) {
            LogWarning(path + name + " cannot be read: " + problem.what());
        }
    }
    return *lastCopy;
}

void ValueStore::NoteLoss() {
    if (Find(kLoss)) return;
    Copy("damaged");
    LastCopy();
    Set(kLoss, int64_t(1));
}

const ValueStore::Value* ValueStore::FindInCopy(std::string_view key) {
    auto found = LastCopy().find(key);
    return found == lastCopy->end() ? nullptr : &found->second;
}

void ValueStore::DeleteCopies() {
    ++copyNumber;
    std::lock_guard guard(replacing);
    lastCopy.reset();
    const fs::path store(path);
    for (const auto& entry : fs::directory_iterator(store.parent_path())) {
        std::error_code error;
        if (entry.path().filename().string().starts_with(store.filename().string() + ".") && !fs::remove(entry, error))
            LogWarning(entry.path().string() + " cannot be deleted: " + error.message());
    }
}
