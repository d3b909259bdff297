#include "engine/app/program.h"

#include <fcntl.h>
#include <malloc.h>
#include <poll.h>
#include <sys/file.h>
#include <unistd.h>

#include <csignal>
#include <filesystem>
#include <iostream>

#include "engine/app/loop.h"
#include "engine/assets/asset.h"
#include "engine/objects/life.h"
#include "engine/storage/preferences.h"
#include "engine/text/date_time.h"
#include "engine/time/clock.h"

namespace fs = std::filesystem;

namespace {

Options options;
std::string contentFolder;

// Asked to end by the system, the game leaves in order after this frame; asked again, at once.
volatile std::sig_atomic_t askedToEnd = 0;
void AskToEnd(int signal) {
    askedToEnd = 1;
    std::signal(signal, SIG_DFL);
}
// A connection may break too: only when nobody reads the game's own output any more is it an end.
volatile std::sig_atomic_t pipeBroke = 0;
bool HasLostItsReader() {
    if (!std::exchange(pipeBroke, 0)) return false;
    pollfd outputs[] = {{STDOUT_FILENO}, {STDERR_FILENO}};
    return poll(outputs, 2, 0) > 0 && ((outputs[0].revents | outputs[1].revents) & POLLERR);
}
const Loop::Part end(Phase::Input, [] {
    if (askedToEnd || HasLostItsReader()) Loop::Quit();
});

void ListenToSignals() {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, AskToEnd);
    std::signal(SIGPIPE, [](int) { pipeBroke = 1; });
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is a write that fails
}

// Drawing without a graphics card takes and returns large blocks in every frame; the system would clear them each time.
void KeepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 256 << 20);
}

void DriveClocks() {
    Clocks::DriveByHand(1.0 / 60);
    if (options.date.empty()) return;
    const auto date = DateTime::FromText(options.date);
    if (!date) throw StartError("--date needs a moment such as 2026-12-26T12:00:00Z, not \"" + options.date + "\"");
    Clocks::SetDate(date->ToUtc().Ticks());
}

constexpr const char* kHelp = R"(usage: ./play [options]
  --headless          no window, no sound device
  --data DIR          where preferences and saved files live (default: the user's data folder;
                      for --scene and --preview, "scenes" in it)
  --device FILE       another device file instead of content/device.json
  --fast              do not wait: each frame moves every clock by 1/60 s
  --date MOMENT       with --fast: begin at 2026-12-26T12:00:00Z, say; such a run repeats itself exactly
  --for SECONDS       leave after so much unscaled time
  --size WxH          size of the window or picture (default 1280x720)
  --scene NAME        begin in this scene, without the boot
  --preview NAME      show one template alone
  --picture FILE.png  on leaving, write what the window shows
  --sound FILE.wav    write the mixed sound of the run
  --help              show this
)";

template <class Number>
Number ToNumber(const std::string& option, std::string_view text) {
    Number number{};
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !(number > 0) || !(number < 1e9))
        throw StartError(option + " needs a number above 0, not \"" + std::string(text) + "\"");
    return number;
}

Options Parse(const std::vector<std::string>& arguments) {
    Options options;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& option = arguments[i];
        auto value = [&]() -> const std::string& {
            if (++i == arguments.size() || arguments[i].empty() || arguments[i].starts_with("--"))
                throw StartError(option + " needs a value");
            return arguments[i];
        };
        if (option == "--headless") options.headless = true;
        else if (option == "--fast") options.fast = true;
        else if (option == "--data") options.data = value();
        else if (option == "--device") options.device = value();
        else if (option == "--for") options.seconds = ToNumber<double>(option, value());
        else if (option == "--scene") options.scene = value();
        else if (option == "--date") options.date = value();
        else if (option == "--preview") options.preview = value();
        else if (option == "--picture") options.picture = value();
        else if (option == "--sound") options.sound = value();
        else if (option == "--size") {
            const std::string& size = value();
            size_t x = size.find('x');
            if (x == size.npos) throw StartError("--size needs a size like 1280x720, not \"" + size + "\"");
            options.width = ToNumber<int>(option, std::string_view(size).substr(0, x));
            options.height = ToNumber<int>(option, std::string_view(size).substr(x + 1));
            if (std::max(options.width, options.height) > 16384) throw StartError("--size goes up to 16384x16384");
        } else {
            throw StartError("there is no option \"" + option + "\"; --help lists them");
        }
    }
    if (!options.scene.empty() && !options.preview.empty()) throw StartError("--scene and --preview exclude each other");
    return options;
}

std::string DefaultDataFolder() {
    if (const char* xdg = std::getenv("XDG_DATA_HOME"); xdg && *xdg == '/') return std::string(xdg) + "/skarvolt";
    if (const char* home = std::getenv("HOME"); home && *home) return std::string(home) + "/.local/share/skarvolt";
    throw StartError("neither HOME nor XDG_DATA_HOME tells where to keep data: use --data");
}

void PrepareDataFolder() {
    // A scene that is opened without the start has loaded no progress, and would save over it.
    const bool isWholeGame = options.scene.empty() && options.preview.empty();
    if (options.data.empty()) options.data = DefaultDataFolder() + (isWholeGame ? "" : "/scenes");
    std::error_code error;
    fs::create_directories(options.data, error);
    if (!fs::is_directory(options.data) || access(options.data.c_str(), W_OK | X_OK) != 0)
        throw StartError("the data folder " + options.data + " cannot be written");
}

// The folder "content" beside the program or above it.
std::string FindContent() {
    std::error_code error;
    for (fs::path at = fs::read_symlink("/proc/self/exe", error).parent_path(); !at.empty(); at = at.parent_path()) {
        if (fs::is_directory(at / "content") && fs::exists(at / "content/device.json")) return (at / "content").string();
        if (at == at.root_path()) break;
    }
    throw StartError("the folder \"content\" is missing beside the program");
}

void FindContentFolders(bool testsToo) {
    contentFolder = FindContent();
    std::vector<std::string> folders{contentFolder};
    std::string tests = (fs::path(contentFolder).parent_path() / "tests/content").string();
    if (testsToo && fs::is_directory(tests)) folders.push_back(tests);
    Assets::SetFolders(std::move(folders));
}

void BeginFirstScene() {
    if (!options.preview.empty()) {
        Scenes::Create("Preview");
        Ref<SceneObject> original = Assets::Load<SceneObject>(options.preview);
        if (!original) throw StartError("there is no template \"" + options.preview + "\"");
        Clone(original)->SetActive(true);
    } else if (!options.scene.empty()) {
        if (!Scenes::Exists(options.scene)) throw StartError("there is no scene \"" + options.scene + "\"");
        Scenes::LoadNow(options.scene);
    } else {
        if (Scenes::NameOf(0).empty()) throw StartError(contentFolder + "/scenes.json names no scene to begin with");
        Scenes::LoadNow(Scenes::NameOf(0));
    }
}

}  // namespace

const Options& Program::GetOptions() { return options; }
const std::string& Program::DataFolder() { return options.data; }
const std::string& Program::ContentFolder() { return contentFolder; }

// The lock ends with the process, however that ends.
bool Program::ClaimDataFolder() {
    static int claimed = -1;
    const int folder = open(options.data.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return true;
    if (flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK) {
        close(folder);
        return false;
    }
    if (claimed >= 0) close(claimed);
    claimed = folder;
    return true;
}

// Whatever is half begun ends with the process; nothing of it may run now.
[[noreturn]] static void EndWith(std::string problem) {
    std::replace_if(problem.begin(), problem.end(), [](unsigned char letter) { return letter < ' '; }, ' ');  // one line
    std::cerr << "skarvolt: " << problem << '\n';
    std::cout.flush();
    std::_Exit(1);
}

int Program::Main(int count, char** arguments) {
    try {
        std::vector<std::string> given(arguments + 1, arguments + count);
        if (std::find(given.begin(), given.end(), "--help") != given.end()) {
            std::cout << kHelp;
            return 0;
        }
        options = Parse(given);
        FindContentFolders(!options.scene.empty() || !options.preview.empty());
        if (options.device.empty()) options.device = contentFolder + "/device.json";
        PrepareDataFolder();
        if (!ClaimDataFolder()) throw StartError("the game is already running with the data folder " + options.data);
        if (options.fast) DriveClocks();
        ListenToSignals();
        KeepFreedMemory();

        AtStart::Run(StartMoment::ResetStatics);
        AtStart::Run(StartMoment::BeforeFirstScene);
        BeginFirstScene();
        AtStart::Run(StartMoment::AfterFirstScene);
        Loop::Run(options.seconds);
        Loop::End();
        if (!Preferences::End()) throw StartError("the last progress could not be saved in " + options.data);
        return 0;
    } catch (const FatalError& error) {
        EndWith(error.what());
    } catch (const std::exception& error) {
        EndWith(error.what());
    }
}

void Program::PrepareTests() {
    KeepFreedMemory();
    options.headless = true;
    options.fast = true;
    FindContentFolders(true);
    options.device = contentFolder + "/device.json";
    options.data = fs::temp_directory_path() / ("skarvolt-test-" + std::to_string(getpid()));
    fs::remove_all(options.data);
    PrepareDataFolder();
    std::atexit([] {
        std::error_code error;
        fs::remove_all(options.data, error);
    });
    options.date = "2026-12-26T12:00:00Z";  // the game draws lots by the date
    DriveClocks();
}
