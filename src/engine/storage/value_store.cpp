#include "engine/storage/value_store.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <fstream>

#include "engine/app/program.h"
#include "engine/core/log.h"
#include "engine/routines/jobs.h"

namespace fs = std::filesystem;

namespace {

using Values = ValueStore::Values;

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
    std::string Text(int column) {
        const void* text = sqlite3_column_text(statement, column);
        return std::string(static_cast<const char*>(text), static_cast<size_t>(sqlite3_column_bytes(statement, column)));
    }
    ValueStore::Value Value(int column) {
        switch (sqlite3_column_type(statement, column)) {
            case SQLITE_INTEGER: return int64_t(sqlite3_column_int64(statement, column));
            case SQLITE_FLOAT: return sqlite3_column_double(statement, column);
            default: return Text(column);
        }
    }

private:
    sqlite3* file;
    sqlite3_stmt* statement = nullptr;
};

void Run(const File& file, const char* text) {
    if (int code = sqlite3_exec(file.get(), text, nullptr, nullptr, nullptr)) throw StoreProblem(file.get(), code);
}

File OpenFile(const std::string& path, int flags) {
    sqlite3* opened = nullptr;
    const int code = sqlite3_open_v2(path.c_str(), &opened, flags, nullptr);
    File file(opened, sqlite3_close);
    if (code) throw StoreProblem(opened, code);
    return file;
}

enum class Check { Rows, IndexToo };

Values ReadFile(const std::string& path, Check depth = Check::Rows) {
    const File file = OpenFile(path, SQLITE_OPEN_READWRITE);
    sqlite3_busy_timeout(file.get(), 10'000);   // ms, for somebody who looks into it
    Run(file, "PRAGMA journal_mode = DELETE");  // an earlier version has left its last saves in a log beside the file
    Statement check(file, depth == Check::Rows ? "PRAGMA quick_check(1)" : "PRAGMA integrity_check(1)");
    if (check.Step() && check.Text(0) != "ok") throw StoreProblem(nullptr, SQLITE_CORRUPT);
    Values values;
    for (Statement all(file, "SELECT key, value FROM preferences WHERE key IS NOT NULL AND value IS NOT NULL"); all.Step();)
        values.insert_or_assign(all.Text(0), all.Value(1));
    return values;
}

// To replace a file makes some file systems write the new one to the disk at once, and a frame would wait for that. To exchange
// two files does not.
void Replace(const std::string& path, const std::string& next) {
    if (renameat2(AT_FDCWD, next.c_str(), AT_FDCWD, path.c_str(), RENAME_EXCHANGE) != 0) return fs::rename(next, path);
    std::error_code error;
    fs::remove(next, error);
}

enum class Until { IsWritten, IsOnDisk };

// It gets its name when all of it is written: whatever ends or fails before, a file of that name is whole.
void WriteFile(const std::string& path, const Values& values, Until until) {
    const std::string part = path + ".part";
    fs::create_directories(fs::path(path).parent_path());
    fs::remove(part);
    try {
        const File file = OpenFile(part, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
        Run(file, until == Until::IsOnDisk ? "PRAGMA synchronous = FULL" : "PRAGMA synchronous = OFF");
        Run(file, "PRAGMA journal_mode = OFF; BEGIN; CREATE TABLE preferences(key TEXT PRIMARY KEY, value)");
        Statement put(file, "INSERT INTO preferences VALUES(?1, ?2)");
        for (const auto& [key, value] : values) {
            put.Bind(1, key);
            std::visit([&put](const auto& held) { put.Bind(2, held); }, value);
            put.Run();
        }
        Run(file, "COMMIT");
        Replace(path, part);
    } catch (const std::exception&) {
        std::error_code error;
        fs::remove(part, error);
        throw;
    }
}

bool TryToCopy(const std::string& path, const Values& values) {
    try {
        WriteFile(path, values, Until::IsOnDisk);
        return true;
    } catch (const std::exception& problem) {
        LogWarning("There is no new " + path + ": " + problem.what());
        return false;
    }
}

// Among the values of each file.
constexpr const char* kSaves = "saves";
constexpr const char* kRunning = ".running";
int64_t SavesOf(const Values& values) {
    auto found = values.find(kSaves);
    auto saves = found == values.end() ? nullptr : std::get_if<int64_t>(&found->second);
    return saves ? *saves : 0;
}

std::mutex copying;  // by one thread at a time
std::atomic<int> latestSettling = 0;

void SettleFile(const std::string& path, int64_t saves, const Values& copied, int number) {
    std::lock_guard guard(copying);
    if (number != latestSettling) return;  // the later one does all that
    if (const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC); file >= 0) fdatasync(file), close(file);
    std::ofstream(path + kRunning) << saves;
    if (!copied.empty()) TryToCopy(path + ".copy", copied);
}

}  // namespace

ValueStore::ValueStore(std::string given) : path(std::move(given)) {
    try {
        if (fs::is_symlink(path) && !fs::exists(path)) throw std::runtime_error("it is a link to a file that is missing");
        path = fs::weakly_canonical(path);  // a link to the file stays one
        Read();
        Write();  // a store that cannot be written says so now, before anything is earned
        std::ofstream(path + kRunning) << saves;
    } catch (const std::exception& problem) {
        throw StartError("the store " + path + " cannot be used: " + problem.what());
    }
}

ValueStore::~ValueStore() {
    std::error_code error;
    if (!hasChanges || Store()) fs::remove(path + kRunning, error);
}

void ValueStore::Read() {
    const auto readCopy = [this](const char* name) -> Values {
        try {
            if (fs::exists(path + name)) return ReadFile(path + name);
        } catch (const std::exception& problem) {
            LogWarning(path + name + " cannot be read: " + problem.what());
        }
        return {};
    };
    const Values kept = readCopy(".kept");
    if (!kept.empty()) savesOfKept = SavesOf(kept);
    lastCopy = readCopy(".copy");
    std::string problem;
    bool isPartial = false;
    try {
        if (fs::exists(path)) {
            try {
                values = ReadFile(path, Check::IndexToo);  // a damaged name shows only there
            } catch (const StoreProblem& error) {
                if (error.Passes() || !lastCopy.empty()) throw;
                values = ReadFile(path);
                isPartial = true;
            }
            written = fs::last_write_time(path);
            int64_t savesOfKilled = 0;
            std::ifstream(path + kRunning) >> savesOfKilled;
            // Whoever exchanges it after an orderly end may mean to: then the newer one is only kept aside.
            if (isPartial) {
                problem = "is damaged, and has no copy; what can be read is there";
                // The number of its saves may be what is lost, and it is the newest.
                if (!values.empty()) values[kSaves] = std::max({SavesOf(values), savesOfKilled, savesOfKept});
            } else if (SavesOf(values) < savesOfKilled) {
                problem = "was replaced by an older one";
            } else if (SavesOf(values) < SavesOf(lastCopy)) {
                KeepCopy();
            }
        } else if (std::ranges::any_of(std::array{".kept", ".copy", kRunning}, [&](const char* name) { return fs::exists(path + name); })) {
            problem = "is missing";  // where none has ever been, none of those is
        }
    } catch (const StoreProblem& error) {
        if (error.Passes()) throw;
        problem = std::string("cannot be read (") + error.what() + ")";
    }
    if (lastCopy.empty()) lastCopy = kept;
    if (!problem.empty()) {
        if (values.empty() || SavesOf(values) < SavesOf(lastCopy)) {
            values = lastCopy;
            problem += values.empty() ? "; a new one begins" : "; the last copy takes its place";
        } else if (isPartial) {
            values.insert(lastCopy.begin(), lastCopy.end());  // what is lost, as it was before an earlier loss
        }
        LogError("The store " + path + " " + problem + ".");
        written = {};
        values[kLoss] = int64_t(1);
        KeepCopy();
    }
    saves = SavesOf(values);
}

void ValueStore::KeepCopy() const {
    if (!lastCopy.empty() && SavesOf(lastCopy) > savesOfKept) TryToCopy(path + ".kept", lastCopy);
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
    hasChanges = true;
}

void ValueStore::Delete(std::string_view key) {
    auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    hasChanges = true;
}

void ValueStore::DeleteAll() {
    values.clear();
    hasChanges = true;
}

bool ValueStore::IsAsWritten() const {
    std::error_code error;
    return fs::last_write_time(path, error) == written;
}

void ValueStore::Write() {
    if (!IsAsWritten()) {
        if (fs::exists(path)) fs::copy_file(path, path + ".damaged", fs::copy_options::overwrite_existing);
        for (const char* log : {"-wal", "-journal"}) fs::remove(path + log);  // would be taken for the new one's
    }
    values[kSaves] = saves + 1;
    WriteFile(path, values, Until::IsWritten);
    ++saves;
    written = fs::last_write_time(path);
}

bool ValueStore::Store() {
    const bool isAsWritten = IsAsWritten();
    if (!hasChanges && isAsWritten) return true;
    hasChanges = true;
    try {
        Write();
    } catch (const std::exception& problem) {
        if (lastProblem != problem.what())
            LogError("The store " + path + " cannot be written now: " + (lastProblem = problem.what()));
        return false;
    }
    if (!isAsWritten) LogWarning("The store " + path + " was replaced or removed while the program ran. It is written anew.");
    hasChanges = false;
    lastProblem.clear();
    return true;
}

// --- copies ---

void ValueStore::Settle(bool isCopied) const { SettleFile(path, saves, isCopied ? values : Values(), ++latestSettling); }
void ValueStore::SettleInBackground(bool isCopied) const {
    StartBackgroundWork([path = path, saves = saves, copied = isCopied ? values : Values(), number = ++latestSettling] {
        SettleFile(path, saves, copied, number);
    });
}

bool ValueStore::Copy(const std::string& name) const {
    std::lock_guard guard(copying);
    return TryToCopy(path + "." + name, values);
}

void ValueStore::NoteLoss() {
    if (Find(kLoss)) return;
    Copy("damaged");
    if (!lastCopy.empty()) TryToCopy(path + ".whole", lastCopy);
    Set(kLoss, int64_t(1));
}

const ValueStore::Value* ValueStore::FindInCopy(std::string_view key) const {
    auto found = lastCopy.find(key);
    return found == lastCopy.end() ? nullptr : &found->second;
}

void ValueStore::DeleteCopies() {
    ++latestSettling;  // one that waits would bring them back
    std::lock_guard guard(copying);
    lastCopy.clear();
    const fs::path store(path);
    for (const auto& entry : fs::directory_iterator(store.parent_path())) {
        const std::string name = entry.path().filename().string();
        std::error_code error;
        if (name.starts_with(store.filename().string() + ".") && !name.ends_with(kRunning) && !fs::remove(entry, error))
            LogWarning(entry.path().string() + " cannot be deleted: " + error.message());
    }
}
