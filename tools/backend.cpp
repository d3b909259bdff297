// Serves the scripted backend on this machine, until it is stopped. Lines that are typed change how it answers.
#include <iostream>

#include "support/local_server.h"
#include "support/scripted_backend.h"

namespace {

constexpr const char* kHelp = R"(maintenance 0|1      version 0|1|2 (2: must update)      life SECONDS (of new tokens)
ban ID      delete ID      refuse PATH STATUS CODE (once)      delay PATH SECONDS (once))";

void Obey(ScriptedBackend& backend, const std::string& line) {
    std::istringstream words(line);
    std::string command, path, code;
    int number = 0;
    words >> command;
    if (command == "refuse" || command == "delay") words >> path;
    words >> number >> code;
    if (command == "maintenance") backend.maintenance = number != 0;
    else if (command == "version") backend.versionStatus = number;
    else if (command == "life") backend.tokenLife = number;
    else if (command == "ban") backend.accounts[number].banned = true;
    else if (command == "delete") backend.accounts.erase(number);
    else if (command == "refuse") backend.next[path].push_back(ScriptedBackend::Refusal(number, code));
    else if (command == "delay") backend.next[path].push_back({.status = 504, .after = static_cast<double>(number)});
    else std::cout << kHelp << std::endl;
}

}  // namespace

int main(int count, char** arguments) {
    ScriptedBackend backend;
    std::mutex lock;
    const auto answer = [&](const std::string& request) {
        const std::lock_guard guard(lock);
        const std::string text = backend.AnswerHttp(request);
        std::cout << backend.TakePaths().back() << ": " << text.substr(9, 3) << std::endl;
        return text;
    };
    const LocalWebServer server(answer, static_cast<uint16_t>(count > 1 ? std::atoi(arguments[1]) : 5100));
    std::cout << "At " << server.Address("/") << "\n" << kHelp << std::endl;
    for (std::string line; std::getline(std::cin, line);) {
        const std::lock_guard guard(lock);
        Obey(backend, line);
    }
    for (;;) std::this_thread::sleep_for(std::chrono::hours(1));
}
