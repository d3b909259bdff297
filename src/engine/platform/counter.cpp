#include "engine/platform/counter.h"

#include <malloc.h>
#include <unistd.h>

#include <fstream>

#include "engine/core/object.h"

namespace {

auto& Known() {
    static auto& known = *new std::map<std::string, std::function<int64_t()>, std::less<>>;
    return known;
}

int64_t UsedMemory() {
    std::ifstream file("/proc/self/statm");
    int64_t all = 0, resident = 0;
    file >> all >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

const Counter memory("Total Used Memory", UsedMemory);
const Counter heap("Heap Used Memory", HeapInUse);
const Counter objects("Object Count", [] { return static_cast<int64_t>(Lifetimes::Alive()); });

}  // namespace

int64_t HeapInUse() { return static_cast<int64_t>(mallinfo2().uordblks); }

Counter::Counter(const char* name, std::function<int64_t()> read) { Known()[name] = std::move(read); }

std::optional<int64_t> Counter::Read(std::string_view name) {
    const auto at = Known().find(name);
    if (at == Known().end()) return {};
    return at->second();
}

std::vector<std::string> Counter::Names() {
    std::vector<std::string> names;
    for (const auto& [name, read] : Known()) names.push_back(name);
    return names;
}
