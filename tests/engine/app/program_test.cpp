/*
 * Starts the program's main function with faulty command lines, each in a child process, and
 * compares everything it prints to the error stream with a single expected line.
 */
#include "engine/app/program.h"

#include "support/engine_test.h"

namespace {

TEST(Options, WrongOnesEndWithOneLineAndStatusOne) {
    struct Case {
        std::vector<std::string> given;
        const char* problem;
    };
    // An option's name is not taken as the value of the one before it, and a well-formed size
    // beyond the limit has its own message.
    for (const auto& [given, problem] : std::vector<Case>{
             {{"--for"}, "--for needs a value"},
             {{"--data", "--headless"}, "--data needs a value"},
             {{"--for", "soon"}, "--for needs a number above 0, not \"soon\""},
             {{"--size", "1280"}, "--size needs a size like 1280x720, not \"1280\""},
             {{"--size", "99999x99999"}, "--size goes up to 16384x16384"},
             {{"--fly"}, "there is no option \"--fly\"; --help lists them"},
             {{"--data", "/dev/null"}, "the data folder /dev/null cannot be written"},
             {{"--scene", "Empty", "--preview", "Box"}, "--scene and --preview exclude each other"},
         }) {
        std::vector<std::string> all = given;
        // Must come before the pointers are gathered, as inserting moves the strings they point
        // into.
        all.insert(all.begin(), "skarvolt");
        std::vector<char*> arguments;
        for (std::string& argument : all) arguments.push_back(argument.data());
        // Main has to end the process itself; returning from it would fail the test.
        EXPECT_EXIT(Program::Main(static_cast<int>(arguments.size()), arguments.data()), testing::ExitedWithCode(1),
                    testing::StrEq("skarvolt: " + std::string(problem) + "\n"));
    }
}

}  // namespace
