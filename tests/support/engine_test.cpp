/*
 * Prepares the engine once for all tests and gives each a scene of its own. An error in the log
 * fails the running test unless a LogCapture exists, which is tracked by a shared counter.
 */
#include "support/engine_test.h"

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/text/culture.h"
#include "engine/time/clock.h"

namespace {

// Says what a fatal error was that ended a test.
class FatalErrors : public testing::EmptyTestEventListener {
    void OnTestPartResult(const testing::TestPartResult&) override {
        try {
            // googletest reports an escaped exception while still handling it, so it can be looked
            // at here. For a plain failed check there is none.
            if (auto error = std::current_exception()) std::rethrow_exception(error);
        } catch (const FatalError& error) {
            std::cerr << error.what() << std::endl;
        } catch (...) {
        }
    }
};

// A count and not a flag, so that the end of one capture does not end another.
std::atomic<int> captures = 0;

bool FailOnError(LogLevel level, std::string_view message) {
    if (level == LogLevel::Error && captures == 0) ADD_FAILURE() << "An error was logged that no LogCapture expects: " << message;
    return false;
}

class Preparation : public testing::Environment {
    void SetUp() override {
        testing::UnitTest::GetInstance()->listeners().Append(new FatalErrors);
        Program::PrepareTests();
        Culture::SetDevice("");  // whatever language the machine speaks
        AtStart::Run(StartMoment::ResetStatics);
        AtStart::Run(StartMoment::BeforeFirstScene);
        AtStart::Run(StartMoment::AfterFirstScene);
    }
    void TearDown() override { Loop::End(); }

    LogListener errors{FailOnError};
};
// Registers the environment before main runs. googletest owns and deletes it.
[[maybe_unused]] const auto* preparation = testing::AddGlobalTestEnvironment(new Preparation);

}  // namespace

LogCapture::LogCapture() { ++captures; }
LogCapture::~LogCapture() { --captures; }

bool LogCapture::Has(std::string_view part) const {
    return std::any_of(messages.begin(), messages.end(), [&](const std::string& message) { return message.find(part) != message.npos; });
}

void EngineTest::SetUp() {
    Time::SetScale(1);
    scene = Scenes::Create("Test");
    Scenes::SetActive(scene);
}

void EngineTest::TearDown() {
    Routines::StopEverything();
    Scenes::EndAll();
    scene = nullptr;
    RunFrames(1);
}

void EngineTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i) Loop::RunFrame();
}

// Sixty frames make a second, so 1.5 seconds are 90 frames.
void EngineTest::RunSeconds(double seconds) { RunFrames(static_cast<int>(std::lround(seconds * 60))); }
