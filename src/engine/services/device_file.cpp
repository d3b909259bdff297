/*
 * Loads the device file once, checks it and keeps it in known, from which sections, the network
 * flag and the player's inputs are served. Whoever asks first triggers the reading, at the latest
 * a hook at the start of the program. Use swaps the content for another or drops it, and after a
 * drop the next question reads the file again.
 */
#include "engine/services/device_file.h"

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/assets/content.h"
#include "engine/members/values.h"
#include "engine/time/clock.h"

namespace {

struct Known {
    Json content;
    std::vector<DeviceInput> inputs;  // the next one last
};
std::optional<Known> known;

DeviceInput ReadInput(const Json& from) {
    DeviceInput input;
    // Checked by hand, because the fallbacks in the calls of Get below would hide a missing entry.
    for (const char* name : {"at", "control", "value"})
        if (!from.Has(name)) throw JsonError("an input needs \"" + std::string(name) + '"', from.Line());
    input.at = from.Get("at", 0.0);
    input.control = from.Get("control", "");
    const Json& value = from["value"];
    const Json::Array numbers = value.IsArray() ? value.Items() : Json::Array{value};
    if (numbers.size() > 3) throw JsonError("a value has up to three numbers", value.Line());
    float* to = &input.value.x;
    for (const Json& number : numbers) *to++ = static_cast<float>(number.AsNumber());
    return input;
}

void Read(Json content) {
    Known read{std::move(content), {}};
    if (const Json* inputs = read.content.Find("inputs"))
        for (const Json& input : inputs->Items()) read.inputs.push_back(ReadInput(input));
    // Inputs of the same time keep the file's order: times 2, 1a, 1b are sorted to 1a, 1b, 2 and
    // reversed to 2, 1b, 1a. Take then removes 1a from the end first, which is cheap in a vector.
    std::stable_sort(read.inputs.begin(), read.inputs.end(), [](const auto& a, const auto& b) { return a.at < b.at; });
    std::reverse(read.inputs.begin(), read.inputs.end());
    read.content.Get("network", true);
    // Set last, so content that throws on the way never becomes known.
    known = std::move(read);
}

Known& File() {
    if (known) return *known;
    const std::string& path = Program::GetOptions().device;
    Json content = ReadContentJson(path);
    try {
        Read(std::move(content));
    } catch (const JsonError& error) {
        throw ContentError(path + (error.line ? ":" + std::to_string(error.line) : "") + ": " + error.what());
    }
    return *known;
}

const AtStart start(
    StartMoment::ResetStatics, [] { File(); }, -100);  // a broken file ends the start

}  // namespace

const Json& DeviceFile::Section(std::string_view name) { return File().content[name]; }
bool DeviceFile::HasNetwork() { return File().content.Get("network", true); }
void DeviceFile::Use(Json content) {
    // References into the old content, such as Section gives out, end here.
    known.reset();
    if (!content.IsNull()) Read(std::move(content));
}

std::vector<DeviceInput> DeviceInputs::Take() {
    std::vector<DeviceInput> due;
    auto& waiting = File().inputs;
    while (!waiting.empty() && waiting.back().at <= Time::UnscaledNow()) {
        due.push_back(std::move(waiting.back()));
        waiting.pop_back();
    }
    return due;
}
