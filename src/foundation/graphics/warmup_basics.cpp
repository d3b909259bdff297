/*
 * Turns a graphics-state recording held in memory into a collection by way of a short-lived file,
 * and supplies the ids and the clock for warm-ups.
 */
#include "foundation/graphics/warmup_basics.h"

#include "engine/services/device.h"
#include "engine/storage/files.h"
#include "engine/text/format.h"
#include "engine/time/clock.h"

std::string WarmupEntryId(std::string_view platform, int tier) { return Format("{0}.{1}", platform, tier); }
std::string BuildStamp() { return Device::Get().ApplicationVersion() + "|" + Device::Get().BuildId(); }

std::optional<GraphicsStateCollection> LoadTrace(std::string_view bytes, const std::string& fileName) try {
    const std::optional<std::string> path = Files::Inside(Files::TemporaryFolder(), fileName + ".graphicsstate");
    if (!path) return std::nullopt;
    Files::Write(*path, bytes);
    std::optional<GraphicsStateCollection> collection = GraphicsStateCollection::Load(*path);
    Files::Delete(*path);
    return collection;
} catch (const FileError&) {
    // A FileError from any step ends here, with the same answer as a name for which there is no
    // path.
    return std::nullopt;
}

double WarmupWatch::Now() { return Time::Real() * 1000; }
// began is set when the watch is made, so no start call is needed.
double WarmupWatch::Elapsed() const { return Now() - began; }
