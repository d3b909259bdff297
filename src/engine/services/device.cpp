/*
 * Answers questions about the machine from SDL, OpenGL, uname, the environment and the files under
 * /proc and /sys. Most getters work out the machine's own value and hand it to Fact as the
 * fallback, so an entry in the device file wins. What the machine can't tell comes back as a
 * marker such as -1, NAN, 0 or an empty text. The object itself keeps just the orientation and,
 * for headless runs, a clipboard; nearly everything else is asked anew at each call.
 */
#include "engine/services/device.h"

#include <GL/gl.h>
#include <SDL.h>
#include <fcntl.h>
#include <link.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <fstream>

#include "engine/app/program.h"
#include "engine/members/describe.h"
#include "engine/platform/graphics_context.h"
#include "engine/platform/window.h"
#include "engine/services/stand_in.h"
#include "engine/storage/encoding.h"

DESCRIBE_ENUM(PowerState, Unknown, Discharging, Charging, Full, NoBattery);
DESCRIBE_ENUM(ScreenOrientation, Portrait, PortraitUpsideDown, LandscapeLeft, LandscapeRight, Automatic);

namespace {

constexpr const char* kVersion = "1.0.0";

// The mark that the linker gives each build of the library in which this stands.
std::string LinkedBuildId() {
    std::string id;
    // Calls the lambda for one loaded object after another until it returns something other than
    // 0. A plain function pointer is expected, so the lambda can't capture anything and id travels
    // through the void pointer.
    dl_iterate_phdr(
        [](dl_phdr_info* object, size_t, void* to) {
            // This function's own address tells which loaded object is the right one: the one with
            // a loaded segment around it.
            auto here = reinterpret_cast<uintptr_t>(&LinkedBuildId);
            bool holdsThis = false;
            std::string found;
            for (int i = 0; i < object->dlpi_phnum; ++i) {
                const ElfW(Phdr)& part = object->dlpi_phdr[i];
                const char* begin = reinterpret_cast<const char*>(object->dlpi_addr + part.p_vaddr);
                // The subtraction is unsigned, so an address below begin wraps to a huge number
                // and fails the comparison too. One test thus covers both ends of the segment.
                holdsThis |= part.p_type == PT_LOAD && here - reinterpret_cast<uintptr_t>(begin) < part.p_memsz;
                if (part.p_type != PT_NOTE) continue;
                for (const char* at = begin; at + sizeof(ElfW(Nhdr)) < begin + part.p_memsz;) {
                    auto& note = *reinterpret_cast<const ElfW(Nhdr)*>(at);
                    // Name and content are each padded to a multiple of 4 bytes: a name of 4 bytes
                    // takes 4, one of 5 takes (5 + 3) / 4 * 4 = 8. Without the rounding the next
                    // header would be read from the wrong place.
                    const char* content = at + sizeof note + (note.n_namesz + 3) / 4 * 4;
                    if (note.n_type == NT_GNU_BUILD_ID) found.assign(content, note.n_descsz);
                    at = content + (note.n_descsz + 3) / 4 * 4;
                }
            }
            // Decided after the loop, because the note may stand before or after the segment that
            // holds this function.
            if (holdsThis) *static_cast<std::string*>(to) = ToHex(found);
            return holdsThis ? 1 : 0;
        },
        &id);
    return id;
}

// Leading white space is skipped, empty lines included. A file that can't be opened gives an empty
// text, which the callers take as "not there".
std::string FirstLine(const char* path) {
    std::string line;
    std::getline(std::ifstream(path) >> std::ws, line);
    return line;
}

// Finds the name in the text and reads the number behind it, which the kernel gives in units of
// 1024 bytes: "MemTotal:  16000 kB" becomes 16384000. The result is 0 when the file can't be
// opened or the name isn't in the part that was read.
int64_t FromMemoryFile(std::string_view name) {
    std::array<char, 512> begin{};  // a race reads it too, so without a stream
    const int file = open("/proc/meminfo", O_RDONLY | O_CLOEXEC);
    if (file < 0) return 0;
    // One byte less than the array holds, so that a zero is left behind the text and strtoll stops
    // there.
    const ssize_t size = read(file, begin.data(), begin.size() - 1);
    close(file);
    const size_t at = std::string_view(begin.data(), static_cast<size_t>(std::max<ssize_t>(size, 0))).find(name);
    return at == std::string_view::npos ? 0 : std::strtoll(begin.data() + at + name.size(), nullptr, 10) * 1024;
}

// Of the part that is nearest to the temperature at which the system slows it down.
float HeadroomOfThermalZones() {
    // fmax passes over NAN, so the first ratio replaces it and later ones count only when higher.
    // Without a usable passive trip point NAN remains, which means unknown.
    float most = NAN;
    for (int zone = 0;; ++zone) {
        const auto read = [&](const std::string& file) {
            return FirstLine(("/sys/class/thermal/thermal_zone" + std::to_string(zone) + "/" + file).c_str());
        };
        // Zones and their trip points are numbered from 0, and the first number without a type
        // ends the search.
        if (read("type").empty()) return most;
        for (int trip = 0;; ++trip) {
            const std::string point = "trip_point_" + std::to_string(trip), type = read(point + "_type");
            if (type.empty()) break;
            const float limit = std::strtof(read(point + "_temp").c_str(), nullptr);
            // Both values are in the same unit, so it cancels out: 63000 against a limit of 90000
            // gives 0.7. The test for a limit above 0 also keeps out a division by zero.
            if (type == "passive" && limit > 0) most = std::fmax(most, std::strtof(read("temp").c_str(), nullptr) / limit);
        }
    }
}

// Gives an empty text before there is a graphics context, and also when OpenGL answers with null,
// from which a std::string must not be made.
std::string FromOpenGl(GLenum what) {
    if (!GraphicsContext::Exists()) return {};
    auto ask = reinterpret_cast<const GLubyte* (*)(GLenum)>(GraphicsContext::Function("glGetString"));
    const GLubyte* text = ask(what);
    return text ? reinterpret_cast<const char*>(text) : "";
}

// The machine itself, except where the device file says something else.
class LocalDevice : public Device, StandIn {
public:
    // The member's initialiser has already run here, so LandscapeLeft is the fallback.
    LocalDevice() : StandIn("device", Reached::OnTheDevice) { held = Fact("orientation", held); }

    std::string Model() const override {
        utsname system{};
        uname(&system);
        return Fact("model", std::string(system.sysname) + " " + system.machine);
    }
    std::string UniqueId() const override {
        if (Facts().Has("id")) return Fact("id", std::string());
        // The machine's own id is confidential: what others get to see is only derived from it.
        static const std::string id = ToHex(Sha256("skarvolt device " + FirstLine("/etc/machine-id"))).substr(0, 32);
        return id;
    }
    // The first variable that is set and not empty wins, in the order in which the C library ranks
    // them. "pt_BR.UTF-8" is cut at the dot and becomes "pt-BR".
    std::string Language() const override {
        std::string language;
        for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"})
            if (const char* value = std::getenv(variable); value && *value && language.empty())
                language.assign(value, std::strcspn(value, ".@"));
        std::replace(language.begin(), language.end(), '_', '-');
        // "C.UTF-8" has been cut to "C", which names no language; being shorter than two letters
        // it becomes "en", as does an empty result.
        return Fact("language", language.size() < 2 || language == "POSIX" ? "en" : language);
    }
    DeviceMemory Memory() const override {
        const Json& file = Facts()["memory"];
        DeviceMemory memory;
        // Arguments are evaluated before the call, so the check with Has saves reading /proc when
        // the file already gives the number.
        memory.total = file.Get("total", file.Has("total") ? 0 : FromMemoryFile("MemTotal:"));
        memory.available = file.Get("available", file.Has("available") ? 0 : FromMemoryFile("MemAvailable:"));
        // A twentieth of the total unless the file says otherwise: 8000 MB give 400 MB. When
        // nothing is known both sides of the next comparison are 0, and memory doesn't count as
        // low.
        memory.threshold = file.Get("threshold", memory.total / 20);
        memory.low = memory.available < memory.threshold;
        return memory;
    }
    float BatteryLevel() const override {
        int percent = -1;
        SDL_GetPowerInfo(nullptr, &percent);
        // SDL counts in whole percent, so 57 becomes 0.57; its -1 for an unknown charge is passed
        // on undivided.
        return Fact("battery", percent < 0 ? -1 : static_cast<float>(percent) / 100);
    }
    PowerState Power() const override {
        if (Facts().Has("power")) return Fact("power", PowerState::Unknown);
        switch (SDL_GetPowerInfo(nullptr, nullptr)) {
            case SDL_POWERSTATE_ON_BATTERY: return PowerState::Discharging;
            case SDL_POWERSTATE_CHARGING: return PowerState::Charging;
            case SDL_POWERSTATE_CHARGED: return PowerState::Full;
            case SDL_POWERSTATE_NO_BATTERY: return PowerState::NoBattery;
            default: return PowerState::Unknown;
        }
    }
    int ThermalStatus() const override { return Fact("thermalStatus", -1); }

    float ThermalHeadroom() const override {
        // Once the file sets a thermal status, the real zones are left out, so that an invented
        // state isn't mixed with the heat of this machine.
        return Fact("thermalHeadroom", Facts().Has("thermalStatus") ? NAN : HeadroomOfThermalZones());
    }
    float BatteryCelsius() const override {
        const float tenths = std::strtof(FirstLine("/sys/class/power_supply/BAT0/temp").c_str(), nullptr);
        // The kernel counts in tenths of a degree: "312" is 31.2. A missing file reads as 0 and so
        // ends up as -1.
        return Fact("batteryCelsius", tenths < 1 ? -1 : tenths / 10);
    }

    std::string GraphicsCard() const override { return Fact("graphicsCard", FromOpenGl(GL_RENDERER)); }
    std::string GraphicsLibrary() const override {
        const std::string version = FromOpenGl(GL_VERSION);  // "4.5 (Core Profile) ..."
        return Fact("graphicsLibrary", version.empty() ? version : "OpenGL " + version.substr(0, version.find(' ')));
    }
    float ScreenRate() const override {
        // Starts zeroed, so the rate is 0 when no window is open or SDL can't tell the mode.
        SDL_DisplayMode mode{};
        if (Window::IsOpen()) SDL_GetCurrentDisplayMode(0, &mode);
        return Fact("screenRate", static_cast<float>(mode.refresh_rate));
    }

    std::string ApplicationVersion() const override { return Fact("version", std::string(kVersion)); }
    std::string BuildId() const override {
        // Walked through once and then kept, since the build can't change while the program runs.
        static const std::string id = LinkedBuildId();
        return Fact("build", id);
    }

    ScreenOrientation Orientation() const override { return held; }
    void SetOrientation(ScreenOrientation orientation) override {
        Note("SetOrientation", EnumName(orientation));
        // Automatic is noted but not held, so Orientation goes on answering with the last definite
        // direction that was set.
        if (orientation != ScreenOrientation::Automatic) held = orientation;
    }
    void AllowRotation(ScreenOrientation to, bool allowed) override {
        Note("AllowRotation", Json::MakeObject({{"to", EnumName(to)}, {"allowed", allowed}}));
    }

    // Without a window there is none but the game's own.
    std::string Clipboard() const override {
        if (Program::GetOptions().headless) return ownClipboard;
        // SDL allocates the text and wants it back through SDL_free. The pointer does that after
        // the returned string has been copied from it.
        std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
        return text.get();
    }
    void SetClipboard(const std::string& text) override {
        if (Program::GetOptions().headless) ownClipboard = text;
        else SDL_SetClipboardText(text.c_str());
    }

    bool OpenAddress(const std::string& address) override {
        bool opens = address.starts_with("https://") || address.starts_with("http://");
        Note("OpenAddress", Json::MakeObject({{"address", address}, {"opens", opens}}));
        // A headless run starts no browser but still returns true for a web address, so callers
        // take the same path.
        if (opens && !Program::GetOptions().headless) SDL_OpenURL(address.c_str());
        return opens;
    }

private:
    ScreenOrientation held = ScreenOrientation::LandscapeLeft;
    std::string ownClipboard;
};
const Device::Default<LocalDevice> localDevice;

}  // namespace

int DeviceMemory::AvailableMB() {
    const DeviceMemory memory = Device::Get().Memory();
    // Shifting by 20 divides by 1048576, so 3221225472 bytes are 3072 MB. An amount of 0 stands
    // for unknown and becomes -1, while anything from 1 byte to just under a megabyte gives 0.
    return memory.available > 0 ? static_cast<int>(memory.available >> 20) : -1;
}
