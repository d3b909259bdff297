// What is stored survives restarts, damage, other programs, and ends at any moment.
#include "engine/storage/preferences.h"

#include <signal.h>
#include <sqlite3.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/storage/files.h"
#include "engine/storage/value_store.h"
#include "support/engine_test.h"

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
              "float=real int=integer long=integer text=text ");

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
    EXPECT_EQ(Query(path, "SELECT key FROM preferences"), "after ");
}

TEST_F(PreferencesTest, SetADamagedStoreAsideAndBeginAnew) {
    Preferences::SetText("progress", std::string(100'000, 'x'));
    Preferences::Reopen();
    LogCapture log;
    for (auto [from, bytes] : {std::pair{0, 60}, std::pair{8192, 8192}}) {
        Preferences::SetText("progress", std::string(100'000, 'x'));
        Preferences::Reopen();
        Preferences::Reopen();  // closed without having been read again
        std::fstream(path, std::ios::in | std::ios::out | std::ios::binary)
            .seekp(from)
            .write(std::string(static_cast<size_t>(bytes), '\xee').data(), bytes);
        log.Clear();
        EXPECT_FALSE(Preferences::Has("progress"));
        EXPECT_TRUE(log.Has("cannot be read"));
        Preferences::SetInt("new", 1);
        Preferences::Reopen();
        EXPECT_EQ(Preferences::GetInt("new"), 1);
    }
    EXPECT_TRUE(std::filesystem::exists(path + ".damaged-2"));
}

TEST_F(PreferencesTest, ADamagedStoreGoesOnWithItsLastCopy) {
    namespace fs = std::filesystem;
    const std::string path = Program::DataFolder() + "/copied.sqlite";
    auto cut = [&](uintmax_t size) { return [&path, size] { fs::resize_file(path, size); }; };
    for (const auto& damage : std::vector<std::function<void()>>{cut(0), cut(5000), [&] { Files::Write(path, "no store"); }}) {
        {
            ValueStore store(path);
            store.Set("progress", std::string(100'000, 'x'));
            EXPECT_TRUE(store.Store() && store.Copy("copy"));
        }
        damage();
        LogCapture log;
        ValueStore next(path);
        EXPECT_TRUE(log.Has("cannot be read"));
        ASSERT_TRUE(next.Find("progress"));
        next.Set("progress", int64_t(1));
        EXPECT_TRUE(next.StoreAndVerify());
    }
    fs::remove(path);
    EXPECT_FALSE(ValueStore(path).Find("progress")) << "whoever deletes his progress means it";
}

TEST_F(PreferencesTest, AStoreThatIsReplacedOrRemovedMeanwhileIsWrittenAnew) {
    namespace fs = std::filesystem;
    const std::string folder = Program::DataFolder() + "/shared", path = folder + "/store.sqlite", backup = folder + ".backup";
    fs::create_directories(folder);
    const std::string late(100'000, 'l');
    {
        ValueStore old(path);
        old.Set("progress", std::string(100'000, 'e'));
        old.Set("old", int64_t(1));
        EXPECT_TRUE(old.Store());
    }
    fs::copy_file(path, backup);
    const std::pair<const char*, std::function<void()>> cases[]{
        {"another file in its place", [&] { fs::copy_file(backup, backup + ".2"), fs::rename(backup + ".2", path); }},
        {"overwritten", [&] { fs::copy_file(backup, path, fs::copy_options::overwrite_existing); }},
        {"removed", [&] { fs::remove(path); }},
        {"removed with its folder", [&] { fs::remove_all(folder); }}};
    for (const auto& [name, replace] : cases)
        for (bool changesLater : {false, true}) {
            SCOPED_TRACE(Format("{0}, {1}", name, changesLater));
            LogCapture log;
            ValueStore store(path);
            store.Delete("old");
            store.Set("progress", late);
            EXPECT_TRUE(store.StoreAndVerify());
            store.Settle();
            EXPECT_THAT(log.messages, testing::IsEmpty());
            replace();
            if (changesLater) store.Set("later", int64_t(2));
            EXPECT_TRUE(store.StoreAndVerify());
            EXPECT_TRUE(log.Has("replaced or removed"));
            ValueStore next(path);
            ASSERT_TRUE(next.Find("progress"));
            EXPECT_TRUE(*next.Find("progress") == ValueStore::Value(late));
            EXPECT_EQ(next.Find("later") != nullptr, changesLater);
            EXPECT_FALSE(next.Find("old"));
            store.Delete("later");
            EXPECT_TRUE(store.Store());
        }
}

TEST_F(PreferencesTest, TwoProgramsAtOnceKeepEachOthersValues) {
    ValueStore first(path), second(path);
    first.Set("first", int64_t(1));
    second.Set("second", int64_t(2));
    EXPECT_TRUE(first.Store());
    EXPECT_TRUE(second.Store());
    EXPECT_EQ(Query(path, "SELECT key, value FROM preferences ORDER BY key"), "first=1 second=2 ");

    // While another program writes, the change waits.
    sqlite3* other = nullptr;
    sqlite3_open(path.c_str(), &other);
    sqlite3_exec(other, "BEGIN IMMEDIATE", nullptr, nullptr, nullptr);
    LogCapture log;
    first.Set("first", int64_t(3));
    EXPECT_FALSE(first.Store());
    EXPECT_TRUE(first.HasChanges());
    sqlite3_close(other);
    EXPECT_TRUE(first.Store());
    EXPECT_EQ(Query(path, "SELECT value FROM preferences WHERE key = 'first'"), "3 ");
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
    EXPECT_GT(number, 200);
}

}  // namespace
