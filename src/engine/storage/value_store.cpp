#include "engine/storage/value_store.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>

#include "engine/app/program.h"
#include "engine/core/log.h"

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

class Statement {
public:
    Statement(sqlite3* file, const char* text) : file(file) {
        if (int code = sqlite3_prepare_v2(file, text, -1, &statement, nullptr)) throw StoreProblem(file, code);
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

void Run(sqlite3* file, const char* text) {
    if (int code = sqlite3_exec(file, text, nullptr, nullptr, nullptr)) throw StoreProblem(file, code);
}

// Only one program at a time opens the store, so that two never set the same damaged file aside.
class OpeningLock {
public:
    explicit OpeningLock(const std::string& path) : handle(open((path + ".lock").c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600)) {
        if (handle >= 0) flock(handle, LOCK_EX);
    }
    ~OpeningLock() {
        if (handle >= 0) close(handle);
    }
    OpeningLock(const OpeningLock&) = delete;

private:
    int handle;
};

int64_t DataVersion(sqlite3* file) {
    Statement version(file, "PRAGMA data_version");
    return version.Step() ? std::get<int64_t>(version.Value(0).value_or(int64_t(0))) : 0;
}

std::string CopyOf(const std::string& path) { return path + ".copy"; }

constexpr int kLongestWait = 10'000;  // ms, for another program to finish while the store is opened
constexpr int kShortestWait = 20;     // ms, in a frame: what could not be written then comes with the next one

}  // namespace

ValueStore::ValueStore(std::string path) : path(std::move(path)) {
    OpeningLock lock(this->path);
    try {
        OpenOrBeginAnew();
    } catch (const StoreProblem& problem) {
        throw StartError("the store " + this->path + " cannot be used: " + problem.what());
    }
}

ValueStore::~ValueStore() {
    if (HasChanges()) Store();
    sqlite3_close(file);
}

void ValueStore::OpenOrBeginAnew() {
    try {
        std::error_code error;
        const bool isEmptied = std::filesystem::file_size(path, error) == 0 && std::filesystem::exists(CopyOf(path));
        if (isEmptied) throw StoreProblem(nullptr, SQLITE_NOTADB);
        Open();
    } catch (const StoreProblem& problem) {
        if (problem.Passes()) throw;
        wasDamaged = true;
        SetAside(std::string("cannot be read (") + problem.what() + ")");
        if (!TakeCopy()) Open();
    }
}

// The copy itself stays, until the next one replaces it.
bool ValueStore::TakeCopy() {
    std::error_code error;
    if (!std::filesystem::copy_file(CopyOf(path), path, error)) return false;
    try {
        Open();
        LogWarning("It is " + CopyOf(path) + ", from when the program last ended.");
        return true;
    } catch (const StoreProblem& problem) {
        if (problem.Passes()) throw;
        sqlite3_close(std::exchange(file, nullptr));
        std::filesystem::remove(path);
        return false;
    }
}

bool ValueStore::Copy(const std::string& name) {
    const std::string copy = path + "." + name, next = copy + ".new";
    try {
        std::filesystem::remove(next);
        Statement all(file, "VACUUM INTO ?1");
        all.Bind(1, next);
        all.Run();
        std::filesystem::rename(next, copy);
        return true;
    } catch (const std::exception& problem) {
        std::error_code error;
        std::filesystem::remove(next, error);
        LogWarning("There is no new copy of the store " + path + ": " + problem.what());
        return false;
    }
}

void ValueStore::Open() {
    values.clear();
    int code = sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, nullptr);
    if (code) throw StoreProblem(file, code);
    sqlite3_busy_timeout(file, kLongestWait);
    // Changes go to a log beside the file first: writing them waits for no disk, and a program that ends half way harms nothing.
    Run(file,
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
        "CREATE TABLE IF NOT EXISTS preferences(key TEXT PRIMARY KEY, value)");
    if (Statement check(file, "PRAGMA quick_check(1)"); check.Step() && check.Text(0) != "ok") throw StoreProblem(nullptr, SQLITE_CORRUPT);
    Statement all(file, "SELECT key, value FROM preferences WHERE key IS NOT NULL");
    std::vector<std::string> strange;
    while (all.Step()) {
        if (auto value = all.Value(1)) values.insert_or_assign(all.Text(0), std::move(*value));
        else strange.push_back(all.Text(0));
    }
    for (const std::string& key : strange) SetValueAside(key);
    Run(file, "PRAGMA user_version = 1");  // a store that cannot be written says so now, before anything is earned
    sqlite3_busy_timeout(file, kShortestWait);
    dataVersion = DataVersion(file);
}

// Raw bytes, which no Set has put there. They go on as a text under another key.
void ValueStore::SetValueAside(const std::string& key) {
    std::string aside;
    for (int number = 1; aside.empty() || Find(aside); ++number) aside = key + ".damaged-" + std::to_string(number);
    Statement move(file, "UPDATE OR REPLACE preferences SET key = ?2, value = CAST(IFNULL(value, '') AS TEXT) WHERE key = ?1 RETURNING value");
    move.Bind(1, key);
    move.Bind(2, aside);
    while (move.Step()) values.insert_or_assign(aside, move.Text(0));
    LogError("The stored value of " + key + " is neither a number nor a text. It is kept as " + aside + ".");
}

void ValueStore::SetAside(const std::string& reason) {
    namespace fs = std::filesystem;
    sqlite3_close(std::exchange(file, nullptr));
    std::string aside;
    for (int number = 1; aside.empty() || fs::exists(aside); ++number) aside = path + ".damaged-" + std::to_string(number);
    const bool isThere = fs::exists(path);
    for (const char* part : {"", "-wal", "-shm"})
        if (fs::exists(path + part)) fs::rename(path + part, aside + part);
    LogError("The store " + path + " " + reason + ". " + (isThere ? "What is there is kept as " + aside + ", and a" : "A") +
             "nother takes its place.");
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
            if (value) std::visit([&](const auto& held) { put.Bind(2, held); }, *value);
            change.Run();
        }
        Run(file, "COMMIT");
    } catch (const StoreProblem&) {
        sqlite3_exec(file, "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

// The program still knows every value.
void ValueStore::WriteAllAnew(const std::string& reason) {
    for (const auto& [key, value] : values) changed.insert(key);
    clear = true;
    const auto known = values;
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
    OpeningLock lock(path);
    if (file) SetAside(reason);
    try {
        OpenOrBeginAnew();
    } catch (const std::exception&) {
        sqlite3_close(std::exchange(file, nullptr));
        values = known;
        throw;
    }
    values = known;
    Write();
}

bool ValueStore::IsMoved() const {
    int moved = 0;
    return !file || (sqlite3_file_control(file, "main", SQLITE_FCNTL_HAS_MOVED, &moved) == SQLITE_OK && moved);
}

// Whether the file holds what is known here, or what another program has put there in order.
bool ValueStore::IsAsKnown() const {
    if (IsMoved()) return false;
    sqlite3* again = nullptr;
    bool isAsKnown = true;
    try {
        if (int code = sqlite3_open_v2(path.c_str(), &again, SQLITE_OPEN_READWRITE | SQLITE_OPEN_FULLMUTEX, nullptr))
            throw StoreProblem(again, code);
        sqlite3_busy_timeout(again, kShortestWait);
        size_t known = 0, others = 0;
        for (Statement all(again, "SELECT key, value FROM preferences"); all.Step();) {
            const Value* value = Find(all.Text(0));
            ++(value && all.Value(1) == *value ? known : others);
        }
        isAsKnown = (known == values.size() && others == 0) || DataVersion(file) != dataVersion;
    } catch (const StoreProblem& problem) {
        isAsKnown = problem.Passes();
    }
    sqlite3_close(again);
    return isAsKnown;
}

bool ValueStore::Store() { return !HasChanges() || TryToWrite(false); }
bool ValueStore::StoreAndVerify() { return Store() && (IsAsKnown() || TryToWrite(true)); }

bool ValueStore::TryToWrite(bool isOverwritten) {
    try {
        if (isOverwritten || IsMoved()) {
            WriteAllAnew("was replaced or removed while the program ran");
        } else {
            try {
                Write();
            } catch (const StoreProblem& problem) {
                if (problem.Passes()) throw;
                WriteAllAnew(std::string("cannot be read (") + problem.what() + ")");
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

void ValueStore::Settle() {
    if (file) sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
}

void ValueStore::SettleFile(const std::string& path) {
    sqlite3* file = nullptr;
    if (sqlite3_open_v2(path.c_str(), &file, SQLITE_OPEN_READWRITE | SQLITE_OPEN_FULLMUTEX, nullptr) == SQLITE_OK)
        sqlite3_wal_checkpoint_v2(file, nullptr, SQLITE_CHECKPOINT_PASSIVE, nullptr, nullptr);
    sqlite3_close(file);
}
