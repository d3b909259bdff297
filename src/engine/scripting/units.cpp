/*
 * The units that come with the engine. StartUnit and UpdateUnit set off chains from Step, IfUnit
 * picks the next output when it is entered, and CompareUnit works out its answers anew whenever
 * one is asked for. SubgraphUnit keeps an inner run in the outer run's data and passes Start, Step
 * and Stop on to it.
 */
#include "engine/scripting/units.h"

#include "engine/scripting/machine.h"

DESCRIBE(StartUnit) {}
DESCRIBE(UpdateUnit) {}
DESCRIBE(IfUnit) {}
DESCRIBE(CompareUnit) {}
DESCRIBE(SubgraphUnit) { FIELD(graph); }

void StartUnit::Step(GraphRun& run) {
    // The flag is new, thus false, in each run and is set before firing: the first Step fires,
    // later ones do not.
    if (!std::exchange(run.Data<bool>(*this), true)) run.Fire(*this, "trigger");
}
void UpdateUnit::Step(GraphRun& run) { run.Fire(*this, "trigger"); }

void IfUnit::Define(Ports& ports) {
    ports.ValueInput("condition", false);
    ports.ControlInput("enter", [this](GraphRun& run) { return run.Value(*this, "condition").AsBool() ? "true" : "false"; });
    ports.ControlOutput("true");
    ports.ControlOutput("false");
}

void CompareUnit::Define(Ports& ports) {
    ports.ValueInput("a");
    ports.ValueInput("b");
    auto ordering = [this](GraphRun& run) -> std::partial_ordering {
        const Json a = run.Value(*this, "a"), b = run.Value(*this, "b");
        if (a.IsNumber() && b.IsNumber()) return a.AsNumber() <=> b.AsNumber();
        if (a.IsText() && b.IsText()) return a.AsText() <=> b.AsText();
        // Unequal values of other or mixed kinds are unordered, which makes all three outputs
        // false.
        return a == b ? std::partial_ordering::equivalent : std::partial_ordering::unordered;
    };
    ports.ValueOutput("less", [ordering](GraphRun& run) { return std::is_lt(ordering(run)); });
    ports.ValueOutput("equal", [ordering](GraphRun& run) { return std::is_eq(ordering(run)); });
    ports.ValueOutput("greater", [ordering](GraphRun& run) { return std::is_gt(ordering(run)); });
}

namespace {
using Inner = std::shared_ptr<GraphRun>;
constexpr int kDeepestGraphs = 20;
}  // namespace

void SubgraphUnit::Start(GraphRun& run) {
    if (!graph) return;
    static int depth = 0;
    // Twenty nested starts pass, the next one throws; the run around it logs that and goes on, so
    // the outer starts still count down.
    if (depth >= kDeepestGraphs) throw std::logic_error("the graph holds itself");
    ++depth;
    const Inner inner = run.Data<Inner>(*this) = std::make_shared<GraphRun>(graph);
    inner->Start();
    --depth;
}
void SubgraphUnit::Step(GraphRun& run) {
    if (const Inner& inner = run.Data<Inner>(*this)) inner->Step();
}
void SubgraphUnit::Stop(GraphRun& run) {
    if (const Inner inner = std::exchange(run.Data<Inner>(*this), nullptr)) inner->Stop();
}
