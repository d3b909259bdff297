#include "bench/probes/memory_figures.h"

#include "engine/platform/counter.h"
#include "engine/render/loaded_textures.h"

MemoryFigures MemoryFigures::Now() {
    constexpr double kMegabyte = 1048576;
    const auto read = [](std::string_view counter) {
        const std::optional<int64_t> bytes = Counter::Read(counter);
        return bytes ? static_cast<double>(*bytes) / kMegabyte : -1;
    };
    int64_t fixed = 0, all = 0;
    for (const Texture* const texture : LoadedTextures()) {
        all += texture->Bytes();
        if (!texture->IsStreaming()) fixed += texture->Bytes();
    }
    return {read("Heap Used Memory"), read("Total Used Memory"), read("Gfx Used Memory"), static_cast<double>(fixed) / kMegabyte,
            static_cast<double>(all) / kMegabyte};
}
