/*
 * Reads the cost of the latest measured frame, saves and restores the program-wide rendering
 * settings that a probe alters, and parses small key-value files. KeptRendering works by lifetime:
 * its constructor copies the settings and its destructor writes them back, so Uncap and
 * SetQualityLevel, which save nothing themselves, belong between the two.
 */
#include "bench/scenes/measured_frame.h"

#include "engine/platform/window.h"
#include "engine/render/frame_timings.h"
#include "engine/render/gl.h"
#include "engine/render/screen.h"
#include "engine/storage/files.h"
#include "engine/text/words.h"

std::optional<FrameCost> FrameCost::Latest() {
    FrameTiming latest;
    if (FrameTimings::Latest({&latest, 1}) == 0) return std::nullopt;
    // The braces fill the fields in the order of their declaration. A main time of 16 ms with 10
    // ms of waiting gives 6 ms of work.
    return FrameCost{latest.frame, latest.gpu, latest.render, latest.main - latest.presentWait};
}

FrameCost& FrameCost::operator+=(const FrameCost& other) {
    frame += other.frame, gpu += other.gpu, render += other.render, main += other.main;
    return *this;
}

KeptRendering::KeptRendering()
    : levels(Quality::Levels()),
      level(Quality::Level()),
      targetFrameRate(Time::TargetFrameRate()),
      anisotropy(TextureDetail::Mode()),
      isWatched(Screen::IsWatched()) {
    if (!Clocks::DrivenByHand()) Screen::SetWatched(true);  // else every frame lasts the same
    NeedGl();                                               // a new program has drawn nothing yet, and so knows no graphics card
}

KeptRendering::~KeptRendering() {
    // The list goes back before the level is chosen, so that the index picks from the saved
    // levels.
    Quality::Levels() = levels;
    Quality::SetLevel(level);
    Time::SetTargetFrameRate(targetFrameRate);
    TextureDetail::SetMode(anisotropy);
    Window::SetWaitsForScreen(true);
    Screen::SetWatched(isWatched);
}

bool KeptRendering::SetQualityLevel(const std::string& name) { return !name.empty() && Quality::SetLevel(name); }

void KeptRendering::Uncap(int targetFrameRate) {
    Window::SetWaitsForScreen(false);
    Time::SetTargetFrameRate(targetFrameRate);
}

std::string OverrideFile::PathOf(std::string_view name) { return Files::Inside(Files::PersistentFolder(), name).value(); }

std::optional<OverrideFile> OverrideFile::Read(std::string_view name) {
    std::optional<std::string> text = Files::Read(PathOf(name));
    if (!text) return std::nullopt;
    OverrideFile file{PathOf(name), std::move(*text), {}};
    // The first equals sign divides a line: "a = b=c" gives the key "a" and the value "b=c", while
    // "a =" gives an empty value. Repeated keys all stay, in the order of the file.
    for (const std::string& whole : Split(file.text, "\n")) {
        const std::string_view line = Trim(whole);
        const size_t sign = line.find('=');
        if (line.starts_with('#') || sign == line.npos || sign == 0) continue;
        file.lines.push_back({std::string(Trim(line.substr(0, sign))), std::string(Trim(line.substr(sign + 1)))});
    }
    return file;
}
