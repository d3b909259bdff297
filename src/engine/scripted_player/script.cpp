#include "engine/scripted_player/script.h"

#include <filesystem>

#include "engine/app/loop.h"
#include "engine/app/program.h"
#include "engine/assets/content.h"
#include "engine/core/log.h"
#include "engine/platform/window.h"
#include "engine/scripted_player/eyes.h"
#include "engine/services/device_file.h"
#include "engine/text/words.h"
#include "engine/time/clock.h"

namespace {

constexpr double kWithin = 30;  // s that a step may take unless it says otherwise
constexpr int kDeepestScripts = 8;

struct KnownStep {
    ScriptStep::Kind::Run run;
    std::vector<std::string> options;
};
std::map<std::string, KnownStep>& KnownSteps() {
    static auto& known = *new std::map<std::string, KnownStep>;
    return known;
}

ScriptStep ReadStep(const Json& from, const std::string& file) {
    ScriptStep step{from, {}, file + ":" + std::to_string(from.Line())};
    if (!from.IsObject() || from.Members().empty()) throw ContentError(step.place + ": a step is an object that names its kind");
    step.name = from.Members()[0].name;
    const auto kind = KnownSteps().find(step.name);
    if (kind == KnownSteps().end()) throw ContentError(step.place + ": there is no step \"" + step.name + '"');
    for (const Json::Member& member : from.Members()) {
        const bool known = member.name == step.name || (member.name == "within" && member.value.IsNumber()) ||
                           (member.name == "optional" && member.value.IsBool()) ||
                           std::ranges::count(kind->second.options, member.name);
        if (!known) throw ContentError(step.place + ": the step \"" + step.name + "\" takes no such \"" + member.name + '"');
    }
    return step;
}

void ReadScript(const Json& script, const std::string& file, std::deque<ScriptStep>& steps, int depth = 0) {
    if (!script.IsArray()) throw ContentError(file + ": \"script\" is a list of steps");
    if (depth > kDeepestScripts) throw ContentError(file + ": the script includes itself");
    for (const Json& step : script.Items()) {
        if (step["include"].IsText()) {
            const std::string other = std::filesystem::path(file).parent_path() / step["include"].AsText();
            ReadScript(ReadContentJson(other)["script"], other, steps, depth + 1);
        } else {
            steps.push_back(ReadStep(step, file));
        }
    }
}

class Play {
public:
    explicit Play(std::deque<ScriptStep> steps) : steps(std::move(steps)) {}

    void Continue() {
        if (steps.empty()) return;
        if (!begun) Begin(steps.front());
        ScriptStep& step = steps.front();
        if (const std::string error = FirstError(); !error.empty()) Fail(step, "an error was logged: " + error);
        if (running && Time::UnscaledNow() < step.deadline) return;
        if (running && !step.json.Get("optional", false)) Fail(step, step.obstacle.empty() ? "it did not come about" : step.obstacle);
        running.Stop();
        steps.pop_front();
        begun = false;
        if (steps.empty()) Loop::Quit();
    }

    // The game may leave by itself only in the last step.
    void End() {
        if (steps.size() > 1 && Program::GetOptions().seconds == 0) Fail(steps.front(), "the game has ended");
    }

    // Whether such a line was logged since the last one that was asked for.
    bool TakeLine(std::string_view part) {
        std::lock_guard guard(lock);
        const auto found = std::ranges::find_if(lines, [&](const std::string& line) { return Contains(line, part); });
        if (found == lines.end()) return false;
        lines.erase(lines.begin(), found + 1);
        return true;
    }
    void Tolerate(std::string part) {
        std::lock_guard guard(lock);
        tolerated.push_back(std::move(part));
    }

private:
    void Begin(ScriptStep& step) {
        begun = true;
        step.deadline = Time::UnscaledNow() + step.json.Get("within", kWithin);
        running = StartRoutine(KnownSteps()[step.name].run(step));
    }

    [[noreturn]] static void Fail(const ScriptStep& step, const std::string& why) {
        throw StartError(step.place + ": " + step.json.Text() + ": " + why + "; " + Eyes::Describe());
    }

    bool Hear(LogLevel level, std::string_view message) {
        std::lock_guard guard(lock);
        lines.emplace_back(message);
        const bool expected = std::ranges::any_of(tolerated, [&](const std::string& part) { return Contains(message, part); });
        if (level == LogLevel::Error && !expected && firstError.empty()) firstError = message;
        return false;
    }
    std::string FirstError() {
        std::lock_guard guard(lock);
        return firstError;
    }

    std::deque<ScriptStep> steps;  // the first is on
    bool begun = false;
    RunningRoutine running;

    std::mutex lock;  // any thread may log
    std::deque<std::string> lines;
    std::vector<std::string> tolerated;
    std::string firstError;
    LogListener listener{[this](LogLevel level, std::string_view message) { return Hear(level, message); }};
};

Play* play = nullptr;

void BeginPlay() {
    const Json& script = DeviceFile::Section("script");
    if (script.IsNull()) return;
    std::deque<ScriptStep> steps;
    ReadScript(script, Program::GetOptions().device, steps);
    if (steps.empty()) return;
    Window::PlayOnWhenLeft();
    play = new Play(std::move(steps));
}

void ContinuePlay() {
    if (!play) return;
    play->Continue();
    if (Loop::IsQuitting()) play->End();
}

const AtStart beginPlay(StartMoment::ResetStatics, BeginPlay, -90);
const Loop::Part continuePlay(Phase::EndOfFrame, ContinuePlay, -1000);

const ScriptStep::Kind logStep("log", [](ScriptStep& step) -> Routine {
    while (!play->TakeLine(step.Text())) co_await NextFrame();
});
const ScriptStep::Kind tolerateStep("tolerate", [](ScriptStep& step) -> Routine {
    play->Tolerate(step.Text());
    co_return;
});
const ScriptStep::Kind waitStep("wait", [](ScriptStep& step) -> Routine {
    step.deadline += step.Number();
    co_await RealSeconds(step.Number());
});

}  // namespace

ScriptStep::Kind::Kind(std::string name, Run run, std::vector<std::string> options) {
    KnownSteps()[std::move(name)] = {run, std::move(options)};
}
