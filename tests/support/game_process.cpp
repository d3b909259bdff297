/*
 * Runs the game as a separate process and returns its exit status with all its output.
 */
#include "support/game_process.h"

#include <filesystem>

#include "engine/storage/files.h"

std::string GameCommand(const std::string& options) {
    // The game lies one folder above the test program's own: build/tests/some_test finds
    // build/skarvolt.
    const auto game = std::filesystem::read_symlink("/proc/self/exe").parent_path().parent_path() / "skarvolt";
    return "'" + game.string() + "' --headless " + options;
}

GameRun RunInShell(const std::string& command) {
    const std::string folder = Files::TemporaryFolder();
    Files::Write(folder + "/run.sh", command);
    const int status = std::system(("bash " + folder + "/run.sh >" + folder + "/run.log 2>&1").c_str());
    return {WEXITSTATUS(status), *Files::Read(folder + "/run.log")};
}
