/*
 * Collects the named figures, runs those that are asked for and prints them. Measurement objects
 * enter their functions into one map before main begins, and main takes its names from the command
 * line, or the whole map when there are none. A single figure runs in this process; several run
 * one after another in a forked child each. PrepareTests is called only in the process that
 * measures, after any fork.
 */
#include "measure.h"

#include <sys/wait.h>
#include <unistd.h>

#include "engine/app/program.h"

namespace {
auto& Measurements() {
    // Made on first use, since Measurement objects in other files may be constructed before this
    // file's own statics would be.
    static std::map<std::string, std::function<Figure()>> measurements;
    return measurements;
}
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
}  // namespace

// A name given twice keeps only the measurement registered last.
Measurement::Measurement(std::string name, std::function<Figure()> measure) { Measurements()[std::move(name)] = std::move(measure); }

double SecondsOf(const std::function<void()>& call) {
    // An untimed call first, so that work done only once stays out of the figure.
    call();
    int calls = 1;
    double once = 0;
    // Batches grow fourfold until one takes over 10 ms, long enough for the clock to tell: a call
    // of 1 ms is tried 1, 4 and then 16 times.
    while (true) {
        double begin = Now();
        for (int i = 0; i < calls; ++i) call();
        once = (Now() - begin) / calls;
        if (once * calls > 0.01) break;
        calls *= 4;
    }
    std::vector<double> times;
    for (int round = 0; round < 15; ++round) {
        double begin = Now();
        for (int i = 0; i < calls; ++i) call();
        times.push_back((Now() - begin) / calls);
    }
    // Puts the eighth smallest of 15 at index 7, which is the median.
    std::nth_element(times.begin(), times.begin() + 7, times.end());
    return times[7];
}

std::vector<double> InOwnProcess(const std::function<std::vector<double>()>& work) {
    // Text still in the buffer would be copied into the child and printed twice.
    std::fflush(stdout);
    int ends[2];
    if (pipe(ends) != 0) throw std::runtime_error("there is no pipe");
    const pid_t process = fork();
    if (process == 0) {
        Program::PrepareTests();
        const std::vector<double> found = work();
        FILE* const out = fdopen(ends[1], "w");
        std::fwrite(found.data(), sizeof(double), found.size(), out);
        std::fclose(out);
        std::exit(0);
    }
    // While the parent held this end open, the reading below would never come to an end.
    close(ends[1]);
    std::vector<double> found;
    FILE* const in = fdopen(ends[0], "r");
    // Read before waiting: a child with more to say than the pipe holds would otherwise block, and
    // the parent with it.
    for (double one = 0; std::fread(&one, sizeof one, 1, in) == 1;) found.push_back(one);
    std::fclose(in);
    // Stays -1 when fork fails, so that this counts as a failure too.
    int status = -1;
    if (process > 0) waitpid(process, &status, 0);
    if (status != 0) throw std::runtime_error("a process ended without its answer");
    return found;
}

namespace {

void PrintFigure(const std::string& name) {
    Program::PrepareTests();
    const Figure figure = Measurements().at(name)();
    std::printf("%s: %.4g %s", name.c_str(), figure.value, figure.unit.c_str());
    if (!figure.yardstick.empty()) std::printf(" (%.2f x %s)", figure.ratio, figure.yardstick.c_str());
    std::printf("\n");
    std::fflush(stdout);
}

// A process has one world, and each figure wants it untouched. False when it ended without its figure.
bool PrintInOwnProcess(const std::string& name) {
    const pid_t process = fork();
    if (process == 0) {
        PrintFigure(name);
        // Without this the child would go back into main's loop and measure the remaining figures
        // as well.
        std::exit(0);
    }
    int status = -1;
    if (process > 0) waitpid(process, &status, 0);
    if (status != 0) std::fprintf(stderr, "measure: \"%s\" ended without its figure\n", name.c_str());
    return status == 0;
}

}  // namespace

int main(int count, char** arguments) {
    std::vector<std::string> wanted(arguments + 1, arguments + count);
    // All names are checked before any figure runs, so a misspelt one is reported at once.
    for (const std::string& name : wanted)
        if (!Measurements().contains(name)) {
            std::fprintf(stderr, "measure: there is no figure \"%s\"\n", name.c_str());
            return 1;
        }
    if (wanted.empty())
        for (const auto& [name, measure] : Measurements()) wanted.push_back(name);
    if (wanted.size() == 1) {
        PrintFigure(wanted[0]);
        return 0;
    }
    bool allWorked = true;
    // &= does not stop at the first failure, so the remaining figures are still measured.
    for (const std::string& name : wanted) allWorked &= PrintInOwnProcess(name);
    return allWorked ? 0 : 1;
}
