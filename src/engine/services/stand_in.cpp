#include "engine/services/stand_in.h"

#include <fcntl.h>
#include <unistd.h>

#include "engine/app/program.h"
#include "engine/core/log.h"
#include "engine/objects/life.h"
#include "engine/services/device_file.h"
#include "engine/services/service.h"
#include "engine/storage/files.h"
#include "engine/time/clock.h"

namespace {

// One line each, written whole, so that the log is complete however the run ends. Each run begins a new one, and so does a
// log that has grown long: the one before it stays as services.old.log.
void WriteLine(std::string line) {
    constexpr size_t kLongest = 4 << 20;  // bytes
    const std::string path = Program::DataFolder() + "/services.log";
    static int file = -1;
    static size_t written = 0;
    if (written > kLongest) {
        close(std::exchange(file, -1));
        std::rename(path.c_str(), (Program::DataFolder() + "/services.old.log").c_str());
        written = 0;
    }
    if (file < 0) file = open(path.c_str(), O_CREAT | O_TRUNC | O_WRONLY | O_APPEND | O_CLOEXEC, 0644);
    written += line.size() + 1;
    line += '\n';
    if (write(file, line.data(), line.size()) != ssize_t(line.size())) {
        static const bool told = (LogWarning("services.log cannot be written"), true);
        (void)told;
    }
}

std::string MemoryPath() { return Program::DataFolder() + "/services.json"; }

Json& Memory() {
    static Json memory = [] {
        try {
            Json read = Json::Parse(Files::Read(MemoryPath()).value_or("{}"));
            for (const Json::Member& service : read.Members()) service.value.Members();  // both throw for anything but objects
            return read;
        } catch (const JsonError& error) {
            LogWarning("The stand-ins of the outside services have forgotten everything: " + std::string(error.what()));
            return Json(Json::Object());
        }
    }();
    return memory;
}

}  // namespace

const Json& StandIn::Facts() const { return DeviceFile::Section(name); }

void StandIn::ReadFact(std::string_view fact, const ValueType& type, void* value) const {
    const Json* found = Facts().Find(fact);
    if (!found) return;
    Reading by{Dialect::Content};
    try {
        type.Read(value, *found, by);
    } catch (const JsonError& error) {
        throw ContentError(Program::GetOptions().device + ":" + std::to_string(found->Line()) + ": \"" + name + "." +
                           std::string(fact) + "\": " + error.what());
    }
}

void StandIn::Note(std::string_view call, const Json& with) const {
    JsonWriter line;
    line.BeginObject();
    line.Key("at"), line.Number(std::round(Time::UnscaledNow() * 1000) / 1000);
    line.Key("service"), line.String(name);
    line.Key("call"), line.String(call);
    if (!with.IsNull()) line.Key("with"), line.Value(with);
    line.EndObject();
    WriteLine(std::move(line.text));
}

Task<> StandIn::Answer(std::string call, Json with) const {
    Note(call, with);
    const Json& own = Facts()["calls"][call];
    auto behaviour = [&](std::string_view key) -> const Json& { return own.Has(key) ? own[key] : Facts()[key]; };
    bool answers = reached == Reached::OnTheDevice || DeviceFile::HasNetwork();
    const Json &silent = behaviour("silent"), &after = behaviour("after"), &fails = behaviour("fails");
    const double wait = after.IsNumber() ? after.AsNumber() : 0;
    const std::string failure = fails.IsText() ? fails.AsText() : "";
    if (!answers || (silent.IsBool() && silent.AsBool())) co_await Completion<>().GetTask();
    if (wait > 0) co_await RealSeconds(wait);
    else co_await NextFrame();  // never inside the call
    if (!failure.empty()) throw ServiceError(failure);
}

Json StandIn::Remembered(std::string_view key) const { return Memory()[name][key]; }

void StandIn::Remember(std::string_view key, Json value) const {
    if (!Memory().Has(name)) Memory().Set(name, Json::Object());
    Memory().Find(name)->Set(key, std::move(value));
    try {
        Files::Write(MemoryPath(), Memory().Text());
    } catch (const FileError& error) {
        LogWarning(std::string("The next run will not know what the outside services were told: ") + error.what());
    }
}
