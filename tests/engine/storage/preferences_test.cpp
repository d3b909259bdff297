// What is stored survives restarts, damage, other programs, and ends at any moment.
#include "engine/storage/preferences.h"

#include <dlfcn.h>
#include <signal.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/routines/jobs.h"
#include "engine/storage/files.h"
#include "engine/storage/value_store.h"
#include "support/engine_test.h"

namespace fs = std::filesystem;

namespace {

struct PreferencesTest : EngineTest {
    void TearDown() override {
        Preferences::DeleteAll();
        EngineTest::TearDown();
    }
    std::string path = Program::DataFolder() + "/preferences.sqlite";
};

std::string Query(const std::string& path, const char* text) {
    sqlite3* file = nullptr;
    sqlite3_open(path.c_str(), &file);
    std::string answer;
    auto row = [](void* to, int count, char** values, char**) {
        for (int i = 0; i < count; ++i)
            *static_cast<std::string*>(to) += std::string(values[i] ? values[i] : "null") + (i + 1 < count ? "=" : " ");
        return 0;
    };
    EXPECT_EQ(sqlite3_exec(file, text, row, &answer, nullptr), SQLITE_OK) << sqlite3_errmsg(file);
    sqlite3_close(file);
    return answer;
}

TEST_F(PreferencesTest, KeepEachValueInItsOwnClass) {
    Preferences::SetInt("int", -3);
    Preferences::SetInt64("long", int64_t(1) << 40);
    Preferences::SetFloat("float", 0.5f);
    Preferences::SetText("text", "'; DROP TABLE preferences; --");
    RunFrames(1);
    EXPECT_EQ(Query(path, "SELECT key, typeof(value) FROM preferences ORDER BY key"),
              "float=real int=integer long=integer saves=integer text=text ");

    Preferences::Reopen();
    EXPECT_EQ(Preferences::GetInt("int"), -3);
    EXPECT_EQ(Preferences::GetInt64("long"), int64_t(1) << 40);
    EXPECT_EQ(Preferences::GetInt("long"), 0) << "it does not fit";
    EXPECT_EQ(Preferences::GetFloat("float"), 0.5f);
    EXPECT_EQ(Preferences::GetText("text"), "'; DROP TABLE preferences; --");
    EXPECT_EQ(Preferences::GetInt("text"), 0);
    EXPECT_EQ(Preferences::GetText("absent"), "");
    Preferences::Delete("int");
    EXPECT_FALSE(Preferences::Has("int"));
    Preferences::DeleteAll();
    Preferences::SetInt("after", 1);
    Preferences::Reopen();
    EXPECT_EQ(Query(path, "SELECT key FROM preferences ORDER BY key"), "after saves ");
}

TEST_F(PreferencesTest, ALostStoreGoesOnWithItsLastCopy) {
    const std::string path = Program::DataFolder() + "/copied.sqlite", text(100'000, 'x');
    auto overwrite = [&](int from, size_t bytes) {
        std::fstream(path, std::ios::in | std::ios::out | std::ios::binary)
            .seekp(from)
            .write(std::string(bytes, '\xee').data(), ssize_t(bytes));
    };
    const std::function<void()> losses[]{
        [&] { overwrite(0, 60); },
        [&] { overwrite(8192, 8192); },
        [&] { fs::resize_file(path, 0); },
        [&] { fs::resize_file(path, 5000); },
        [&] { Query(path, "DROP TABLE preferences"); },
        [&] { fs::remove(path); }};
    for (bool isCopied : {true, false})
        for (const auto& lose : losses) {
            {
                ValueStore store(path);
                store.Set("progress", text);
                EXPECT_TRUE(store.Store());
                store.DeleteCopies();
                if (isCopied) store.Settle();
            }
            lose();
            const bool isThere = fs::exists(path);
            LogCapture log;
            ValueStore next(path);
            EXPECT_EQ(next.Find(ValueStore::kLoss) != nullptr, isCopied || isThere) << "only a new player is told nothing";
            EXPECT_EQ(next.Find("progress") && *next.Find("progress") == ValueStore::Value(text), isCopied);
            EXPECT_TRUE(next.Store());
        }
}

TEST_F(PreferencesTest, AStoreThatIsGoneWithoutASoundCopyIsALossToo) {
    const std::string path = Program::DataFolder() + "/gone.sqlite";
    for (const char* trace : {".copy", ".running"}) {
        { ValueStore store(path); }
        fs::remove(path);
        std::ofstream(path + trace) << "3";
        LogCapture log;
        ValueStore next(path);
        EXPECT_TRUE(next.Find(ValueStore::kLoss)) << trace;
        next.DeleteCopies();
    }
}

// Its last saves stand in a log beside the file when it was killed.
TEST_F(PreferencesTest, TheStoreOfAnEarlierVersionIsReadWithItsLog) {
    const std::string path = Program::DataFolder() + "/earlier.sqlite", killed = path + "-killed";
    sqlite3* file = nullptr;
    sqlite3_open(path.c_str(), &file);
    sqlite3_exec(file,
                 "PRAGMA journal_mode = WAL; CREATE TABLE preferences(key TEXT PRIMARY KEY, value);"
                 "INSERT INTO preferences VALUES('progress', 7)",
                 nullptr, nullptr, nullptr);
    for (const char* part : {"", "-wal"}) fs::copy_file(path + part, killed + part);
    sqlite3_close(file);
    LogCapture log;
    for (int start = 0; start < 2; ++start) {
        ValueStore store(killed);
        EXPECT_TRUE(store.Find("progress") && *store.Find("progress") == ValueStore::Value(int64_t(7)));
    }
    EXPECT_THAT(log.messages, testing::IsEmpty());
}

TEST_F(PreferencesTest, TheCopyFollowsTheStoreBesideTheProgram) {
    Preferences::RenewCopy();
    Preferences::SetInt("progress", 1);
    RunSeconds(1.1);
    EXPECT_EQ(Query(path + ".copy", "SELECT value FROM preferences WHERE key = 'progress'"), "1 ");

    const std::string other = Program::DataFolder() + "/followed.sqlite";
    ValueStore store(other);
    for (int64_t number = 0; number < 100; ++number) {
        store.Set("progress", number);
        store.Set("text", std::string(size_t(number) * 100, 'x'));
        EXPECT_TRUE(store.Store());
        store.SettleInBackground(true);
    }
    WaitForBackgroundWork();
    EXPECT_EQ(Query(other + ".copy", "SELECT value FROM preferences WHERE key = 'progress'"), "99 ");
    store.SettleInBackground(true);
    store.DeleteCopies();
    WaitForBackgroundWork();
    EXPECT_FALSE(fs::exists(other + ".copy")) << "it would come back";
}

TEST_F(PreferencesTest, AFileThatIsTakenAwayComesBackWithoutAChange) {
    Preferences::SetInt("progress", 1);
    RunSeconds(0.2);
    LogCapture log;
    fs::remove(path);
    RunSeconds(1.1);
    EXPECT_EQ(Query(path, "SELECT value FROM preferences WHERE key = 'progress'"), "1 ");
}

struct ReplacedStoreTest : PreferencesTest {
    ReplacedStoreTest() {
        fs::create_directories(folder);
        ValueStore old(path);
        old.Set("progress", std::string(100'000, 'e'));
        old.Set("old", int64_t(1));
        EXPECT_TRUE(old.Store());
        fs::copy_file(path, backup);
    }
    ~ReplacedStoreTest() override {
        fs::remove_all(folder);
        fs::remove(backup);
    }

    const std::string folder = Program::DataFolder() + "/shared", path = folder + "/store.sqlite", backup = folder + ".backup";
    const ValueStore::Value late = std::string(100'000, 'l');
    const std::pair<const char*, std::function<void()>> cases[3]{
        {"another file in its place", [&] { fs::copy_file(backup, backup + ".2"), fs::rename(backup + ".2", path); }},
        {"overwritten", [&] { fs::copy_file(backup, path, fs::copy_options::overwrite_existing); }},
        {"removed", [&] { fs::remove(path); }}};
};

TEST_F(ReplacedStoreTest, IsWrittenAnew) {
    for (const auto& [name, replace] : cases)
        for (bool changesLater : {false, true}) {
            SCOPED_TRACE(Format("{0}, {1}", name, changesLater));
            LogCapture log;
            ValueStore store(path);
            store.Delete("old");
            store.Set("progress", late);
            EXPECT_TRUE(store.Store());
            EXPECT_THAT(log.messages, testing::IsEmpty());
            usleep(20'000);  // the times of files go in steps
            replace();
            if (changesLater) store.Set("later", int64_t(2));
            EXPECT_TRUE(store.Store());
            EXPECT_TRUE(log.Has("replaced or removed"));
            ValueStore next(path);
            ASSERT_TRUE(next.Find("progress"));
            EXPECT_TRUE(*next.Find("progress") == late);
            EXPECT_EQ(next.Find("later") != nullptr, changesLater);
            EXPECT_FALSE(next.Find("old") || next.Find(ValueStore::kLoss));
            fs::remove_all(folder);
            EXPECT_TRUE(store.Store()) << "with its folder";
            store.Delete("later");
            EXPECT_TRUE(store.Store());
        }
}

TEST_F(ReplacedStoreTest, GivesWayToTheCopyWhenTheProgramWasKilledBeforeItNoticed) {
    for (const auto& [name, replace] : cases) {
        SCOPED_TRACE(name);
        LogCapture log;
        ValueStore killed(path);
        killed.Delete(ValueStore::kLoss);
        killed.Set("progress", late);
        EXPECT_TRUE(killed.Store());
        killed.Settle();
        replace();
        ValueStore next(path);
        EXPECT_TRUE(next.Find("progress") && *next.Find("progress") == late);
        EXPECT_TRUE(next.Find(ValueStore::kLoss));
    }
}

TEST_F(ReplacedStoreTest, IsWhatThePlayerHasPutThereBetweenTwoRuns) {
    {
        ValueStore last(path);
        last.Set("progress", late);
        last.Store();
        last.Settle();
    }
    cases[0].second();
    LogCapture log;
    ValueStore killed(path), next(path);
    for (const ValueStore* store : {&killed, &next}) {
        EXPECT_TRUE(store->Find("progress") && *store->Find("progress") != late);
        EXPECT_FALSE(store->Find(ValueStore::kLoss));
    }
    EXPECT_THAT(log.messages, testing::IsEmpty());
}

TEST_F(ReplacedStoreTest, TheNewestIsKeptHoweverOftenAnOlderOneIsPutThere) {
    {
        ValueStore last(path);
        last.Set("progress", late);
        last.Store();
        last.Settle();
    }
    for (int64_t round = 0; round < 2; ++round) {
        cases[0].second();
        ValueStore older(path);
        older.Set("round", round);
        older.Store();
        older.Settle();
    }
    ValueStore(path).NoteLoss();
    const ValueStore kept(path + ".kept"), whole(path + ".whole");
    EXPECT_TRUE(kept.Find("progress") && *kept.Find("progress") == late);
    EXPECT_TRUE(whole.Find("round")) << "what he goes on with has a copy of its own";
}

TEST_F(ReplacedStoreTest, ADamagedNameIsALossToo) {
    for (const std::string name : {"progress", "saves"})
        for (const bool hasCopy : {true, false}) {
            SCOPED_TRACE(Format("{0}, {1}", name, hasCopy));
            ValueStore(path).Settle(hasCopy);
            if (!hasCopy) {
                ValueStore(path).DeleteCopies();
                ValueStore longAgo(path + ".kept");  // before another loss
                longAgo.Set("progress", std::string("early"));
            }
            std::string bytes = *Files::Read(path);
            bytes[bytes.find(name)] ^= 1;  // its row; the index has it too
            std::ofstream(path) << bytes;
            LogCapture log;
            ValueStore next(path);
            EXPECT_TRUE(next.Find(ValueStore::kLoss));
            ASSERT_TRUE(next.Find("progress"));
            EXPECT_EQ(*next.Find("progress") == ValueStore::Value("early"), !hasCopy && name == "progress");
            EXPECT_TRUE(next.Find("old")) << "what can be read is there";
            next.Delete(ValueStore::kLoss);
            next.Set("progress", late);
        }
}

TEST_F(ReplacedStoreTest, OneThatHasLostTheNumberOfItsSavesStaysTheNewest) {
    LogCapture log;
    ValueStore(path).Copy("kept");  // before another loss
    ValueStore killed(path);
    killed.Set("progress", late);
    EXPECT_TRUE(killed.Store());
    const std::string running = Files::Read(path + ".running").value();
    std::string bytes = *Files::Read(path);
    bytes[bytes.find("saves")] ^= 1;
    std::ofstream(path) << bytes;
    ValueStore(path).Store();
    std::ofstream(path + ".running") << running;  // killed again, between the store and this file
    const ValueStore next(path);
    EXPECT_TRUE(next.Find("progress") && *next.Find("progress") == late);
}

// Saves for ever; tells each finished save through the pipe.
[[noreturn]] void SaveUntilKilled(const std::string& path, int64_t number, int told) {
    ValueStore store(path);
    while (true) {
        ++number;
        store.Set("number", number);
        store.Set("text", std::string(static_cast<size_t>(number % 7) * 5000, 'a') + std::to_string(number));
        if (!store.Store() || write(told, &number, sizeof number) != sizeof number) _exit(1);
        if (number % 16 == 0) store.Settle();
    }
}

TEST_F(PreferencesTest, AnEndAtAnyMomentLosesNoFinishedSave) {
    const std::string path = Program::DataFolder() + "/killed.sqlite";
    std::minstd_rand random(7);
    int64_t number = 0;
    for (int round = 0; round < 200; ++round) {
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        pid_t child = fork();
        if (child == 0) SaveUntilKilled(path, number, pipes[1]);
        close(pipes[1]);
        int64_t finished = number;
        if (round % 4 != 0)
            ASSERT_EQ(read(pipes[0], &finished, sizeof finished), ssize_t(sizeof finished));  // else it dies while it opens
        usleep(static_cast<useconds_t>(random() % 6000));
        kill(child, SIGKILL);
        int status = 0;
        waitpid(child, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status));
        while (read(pipes[0], &finished, sizeof finished) > 0) {
        }
        close(pipes[0]);

        LogCapture log;
        ValueStore store(path);
        ASSERT_THAT(log.messages, testing::IsEmpty());
        const ValueStore::Value* held = store.Find("number");
        number = held ? std::get<int64_t>(*held) : 0;
        ASSERT_GE(number, finished);
        ASSERT_LE(number, finished + 1);
        if (held) ASSERT_TRUE(std::get<std::string>(*store.Find("text")).ends_with(std::to_string(number)));
    }
    EXPECT_GE(number, 150) << "three rounds in four save before they end";
}

// --- a failure at each operation on a file ---

int untilFault = INT_MAX;
bool failsOn = false;  // nothing reaches the disk any more, as after the program's end

bool Fails() {
    if (untilFault == INT_MAX || --untilFault > 0 || (untilFault < 0 && !failsOn)) return false;
    errno = ENOSPC;
    return true;
}

template <class F>
F* System(F*, const char* name) { return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name)); }

}  // namespace

// In the place of the system's, for SQLite too.
extern "C" {
ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t at) {
    return Fails() ? -1 : System(&pwrite64, "pwrite64")(file, bytes, count, at);
}
int ftruncate64(int file, off64_t size) noexcept { return Fails() ? -1 : System(&ftruncate64, "ftruncate64")(file, size); }
int fdatasync(int) { return Fails() ? -1 : 0; }  // the power stays on, so nobody need wait for the disk
int rename(const char* from, const char* to) noexcept { return Fails() ? -1 : System(&rename, "rename")(from, to); }
int renameat2(int in, const char* from, int into, const char* to, unsigned how) noexcept {
    return Fails() ? -1 : System(&renameat2, "renameat2")(in, from, into, to, how);
}
int remove(const char* path) noexcept { return Fails() ? -1 : System(&remove, "remove")(path); }
int unlink(const char* path) noexcept { return Fails() ? -1 : System(&unlink, "unlink")(path); }
}

namespace {

TEST_F(ReplacedStoreTest, IsNotTakenForStoredUntilItIs) {
    LogCapture log;
    ValueStore store(path);
    fs::remove(path);
    failsOn = true, untilFault = 1;
    for (int i = 0; i < 2; ++i) EXPECT_FALSE(store.Store());
    EXPECT_TRUE(store.HasChanges());
    untilFault = INT_MAX;
    EXPECT_TRUE(store.Store());
    EXPECT_TRUE(fs::exists(path));
    EXPECT_EQ(log.messages.size(), 2u) << "once that it fails, once that it is written anew";
}

TEST_F(PreferencesTest, AFailureAtAnyOperationLosesNothing) {
    const std::string folder = Program::DataFolder() + "/faults", path = folder + "/store.sqlite", other = folder + ".other";
    const auto text = [](char letter) { return std::string(20'000, letter); };
    const auto letter = [&](const ValueStore& store) {
        const ValueStore::Value* value = store.Find("progress");
        if (!value) return '-';
        const char first = std::get<std::string>(*value).front();
        return *value == ValueStore::Value(text(first)) ? first : '?';
    };
    struct Case {
        const char* name;
        std::function<void(ValueStore&)> act;
        // What may stand there afterwards: the copy has an "a", the store a "b". Capitals: and the player is told of a loss.
        std::string good;
        bool isMissing = false, isLost = false;  // before and after
    };
    std::error_code error;
    const Case cases[]{
        {"a write", [&](auto& store) { store.Set("progress", text('c')), store.Store(); }, "bc"},
        {"a removed store is written anew", [&](auto& store) { fs::remove(path, error), store.Store(); }, "Ab"},
        {"a replaced store is written anew", [&](auto& store) { fs::rename(other, path, error), store.Store(); }, "Ab"},
        {"a copy, and the store is lost",
         [&](auto& store) { store.Set("progress", text('c')), store.Store(), store.Settle(); }, "AC", false, true},
        {"progress is deleted", [&](auto& store) { store.Delete("progress"), store.Store(), store.DeleteCopies(); }, "b-"},
        {"a start without the store", [](auto&) {}, "A", true},
    };
    fs::create_directories(folder);
    LogCapture log;
    for (const Case& each : cases)
        for (bool on : {true, false})
            for (int operation = 1, isReached = 1; isReached; ++operation) {
                SCOPED_TRACE(Format("{0}, operation {1} fails{2}", each.name, operation, on ? ", and all that follow" : ""));
                {
                    ValueStore store(path);
                    store.Delete(ValueStore::kLoss);
                    store.Set("progress", text('o'));
                    ASSERT_TRUE(store.Store());
                    fs::copy_file(path, other, fs::copy_options::overwrite_existing);
                    store.Set("progress", text('a'));
                    ASSERT_TRUE(store.Store());
                    store.Settle();
                    store.Set("progress", text('b'));
                    ASSERT_TRUE(store.Store());
                }
                fs::remove(path + ".kept");
                if (each.isMissing) fs::remove(path);
                failsOn = on, untilFault = operation;
                try {
                    ValueStore store(path);
                    each.act(store);
                } catch (const FatalError&) {  // it says that the store cannot be used
                }
                isReached = std::exchange(untilFault, INT_MAX) <= 0;
                if (each.isLost) fs::remove(path);
                ValueStore next(path);
                const char found = next.Find(ValueStore::kLoss) ? char(std::toupper(letter(next))) : letter(next);
                EXPECT_NE(each.good.find(found), std::string::npos) << found;
            }
    EXPECT_LE(std::distance(fs::directory_iterator(folder), {}), 5) << "however often something fails, there is no row of files";
}

}  // namespace
