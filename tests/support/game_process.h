// The game itself, without a window, in a process of its own.
#pragma once

#include "engine/standard.h"

struct GameRun {
    int status;
    std::string log;
};

std::string GameCommand(const std::string& options);  // for the shell
GameRun RunInShell(const std::string& command);
