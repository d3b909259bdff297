// Serves the scripted backend on this machine, until it is stopped. Lines that are typed change how it answers.
#include <iostream>

#include "engine/time/clock.h"
#include "support/local_server.h"
#include "support/scripted_backend.h"

namespace {

// Printed at the start and again after any command that is not known.
constexpr const char* kHelp =
    R"(maintenance 0|1 [MINUTES]     version 0|1|2 (2: must update)     life SECONDS (of new tokens)
ban ID [DAYS]     pardon ID     delete ID     name ID TEXT (as it is)
refuse PATH STATUS CODE     delay PATH SECONDS     nonsense PATH     cut PATH (what was asked is done all the same)
    the next answer to "v1/me", say; or, with "all" as PATH, every answer until "fine")";

using Answer = ScriptedBackend::Answer;

// Reads one typed line word by word; the command decides which words are expected. A missing
// number stays 0, so "ban 7" passes 0 for the days. "refuse v1/me 403 banned" gives the path, then
// 403, then the code.
void Obey(ScriptedBackend& backend, const std::string& line) {
    std::istringstream words(line);
    std::string command, path, code;
    double number = 0, more = 0;
    // With "all" a new answer replaces the standing one; with a path it joins that path's queue,
    // so two lines for one path leave two answers waiting.
    const auto give = [&](Answer answer) {
        if (path == "all") backend.always = answer;
        else backend.next[path].push_back(answer);
    };
    words >> command;
    // The path has to be taken before the number: reading a number from its text would fail, and
    // the stream would then yield nothing more.
    if (command == "refuse" || command == "delay" || command == "nonsense" || command == "cut") words >> path;
    words >> number;
    if (command == "refuse") words >> code;
    else if (command == "ban" || command == "maintenance") words >> more;
    // IDs and statuses are whole, but a delay uses the number itself, so half a second stays 0.5.
    const int whole = static_cast<int>(number);
    if (command == "maintenance") {
        backend.maintenance = whole != 0;
        // Minutes from now become a moment in milliseconds: 2.5 adds 150,000. Without minutes the
        // end is 0.
        backend.maintenanceEnds = more > 0 ? DateTime::UtcNow().UnixMilliseconds() + static_cast<int64_t>(more * 60'000) : 0;
    } else if (command == "version") backend.versionStatus = whole;
    else if (command == "life") backend.tokenLife = whole;
    else if (command == "ban") backend.Ban(whole, more);
    else if (command == "pardon") backend.accounts[whole].banned = false;
    else if (command == "delete") backend.accounts.erase(whole);
    else if (command == "name") std::getline(words >> std::ws, backend.accounts[whole].username);
    else if (command == "refuse") give(ScriptedBackend::Refusal(whole, code));
    else if (command == "delay") give({.status = 0, .after = number});
    else if (command == "nonsense") give({.body = Json("<html>Welcome to the hotel's wireless network</html>")});
    else if (command == "cut") give({.status = 0, .cut = true});
    else if (command == "fine") backend.always.reset();
    else std::cout << kHelp << std::endl;
}

}  // namespace

// Requests and typed lines both reach the one backend, so each side holds the lock while it uses
// it. The port is the first argument, or 5100.
int main(int count, char** arguments) {
    ScriptedBackend backend;
    std::mutex lock;
    const auto answer = [&](const std::string& request) {
        // Held over the answer and the printing, so that the last path taken is the one of this
        // request.
        const std::lock_guard guard(lock);
        const std::string text = backend.AnswerHttp(request);
        // In "HTTP/1.1 200 OK" the three characters from position 9 are the status, 200. An empty
        // text has none and is printed as cut.
        std::cout << backend.TakePaths().back() << ": " << (text.empty() ? "cut" : text.substr(9, 3)) << std::endl;
        return text;
    };
    const LocalWebServer server(answer, static_cast<uint16_t>(count > 1 ? std::atoi(arguments[1]) : 5100));
    std::cout << "At " << server.Address("/") << "\n" << kHelp << std::endl;
    for (std::string line; std::getline(std::cin, line);) {
        // Locked only once a line is there, so waiting for the keyboard holds up no answers.
        const std::lock_guard guard(lock);
        Obey(backend, line);
    }
    // The end of the input does not end the program: the server lives in main, so main must not
    // return.
    for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
}
