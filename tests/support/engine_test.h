// What tests of the engine and of the game stand on.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/objects/life.h"

// Collects the log's messages while it exists, and keeps them from the screen. An error that is logged without one fails the test.
class LogCapture {
public:
    LogCapture();
    ~LogCapture();

    std::vector<std::string> messages;
    bool Has(std::string_view part) const;
    void Clear() { messages.clear(); }

private:
    LogListener listener{[this](LogLevel, std::string_view message) { return messages.emplace_back(message), true; }};
};

// A test with a scene of its own and clocks that stand at a frame's length. Nothing of it is left behind.
class EngineTest : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    static void RunFrames(int count = 1);
    static void RunSeconds(double seconds);

    Ref<Scene> scene;
};
