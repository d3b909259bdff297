// Content says nothing that the game ignores.
#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <sstream>

#include "engine/app/program.h"

namespace {

namespace fs = std::filesystem;

bool IsWord(char letter) { return std::isalnum(static_cast<unsigned char>(letter)) || letter == '_'; }

// Calls use(text) for each file below the folder.
template <class Use>
void ForEachFile(const fs::path& folder, std::initializer_list<const char*> endings, Use use) {
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (std::ranges::find(endings, entry.path().extension()) != endings.end())
            use(entry.path(), (std::stringstream() << std::ifstream(entry.path()).rdbuf()).str());
}

// The words of code, without comments and texts.
std::vector<std::string> WordsOf(const std::string& code) {
    std::vector<std::string> words;
    for (size_t i = 0; i < code.size(); ++i) {
        if (code.compare(i, 2, "//") == 0) i = std::min(code.find('\n', i), code.size());
        else if (code[i] == '"')
            for (++i; i < code.size() && code[i] != '"' && code[i] != '\n'; ++i) i += code[i] == '\\';
        else if (IsWord(code[i])) {
            size_t end = i;
            while (end < code.size() && IsWord(code[end])) ++end;
            words.push_back(code.substr(i, end - i));
            i = end - 1;
        }
    }
    return words;
}

// Finds names that code has only where a member is declared and described: not those that another member shares.
TEST(Content, SetsOnlyWhatSomeCodeReads) {
    const std::set<std::string> allowed = {
        // What a race and a car hold for whoever will ask.
        "raceSceneWarmUpManager", "sceneCommonObjectReferences", "carDatabaseHolder", "frontRightCameraPosition"};
    const fs::path content = Program::ContentFolder();
    std::map<std::string, int> uses;
    std::set<std::string> described;
    ForEachFile(content.parent_path() / "src", {".h", ".cpp"}, [&](const fs::path&, const std::string& code) {
        const std::vector<std::string> words = WordsOf(code);
        for (size_t i = 0; i < words.size(); ++i) {
            ++uses[words[i]];
            const size_t field = words[i] == "FIELD" ? i + 1 : words[i] == "Field" ? i + 2 : words.size();
            if (field >= words.size()) continue;
            --uses[words[field]];
            described.insert(words[field]);
        }
    });
    std::map<std::string, std::string> unread;
    ForEachFile(content, {".json", ".scene", ".blueprint"}, [&](const fs::path& path, const std::string& text) {
        for (size_t end = text.find("\":"); end != text.npos; end = text.find("\":", end + 1)) {
            const size_t begin = text.rfind('"', end - 1) + 1;
            const std::string name = text.substr(begin, end - begin);
            if (described.contains(name) && uses[name] <= 1) unread.emplace(name, path.filename());
        }
    });
    EXPECT_GT(described.size(), 1000u);
    for (const auto& [name, file] : unread) EXPECT_TRUE(allowed.contains(name)) << file << ": nothing reads \"" << name << '"';
    for (const std::string& name : allowed) EXPECT_TRUE(unread.contains(name)) << name << ": strike it off the list";
}

}  // namespace
