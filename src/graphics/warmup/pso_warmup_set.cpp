#include "graphics/warmup/pso_warmup_set.h"

#include "engine/text/format.h"
#include "engine/text/words.h"
#include "foundation/helpers/resource_reference.h"

DESCRIBE(PsoWarmupSet_SO::Entry) {
    FIELD(platform);
    FIELD(tier);
    FIELD(trace).MayBeEmpty();
    FIELD(enabled);
    FIELD(everyLaunch);
    FIELD(budgetSeconds);
    FIELD(slice);
    FIELD(hash);
    FIELD(variants);
    FIELD(states);
    FIELD(qualityLevelName);
    FIELD(graphicsApi);
    FIELD(sourceCommit);
    FIELD(source);
}
DESCRIBE(PsoWarmupSet_SO) { FIELD(entries); }

void PsoWarmupSet_SO::OnLoaded() {
    for (Entry& entry : entries)
        if (entry.hash.empty() && entry.trace) entry.hash = Hash(entry.trace->text);
}

const PsoWarmupSet_SO::Entry* PsoWarmupSet_SO::Find(std::string_view platform, int tier) const {
    for (const Entry& entry : entries)
        if (entry.tier == tier && EqualIgnoringCase(entry.platform, platform)) return &entry;
    return nullptr;
}

std::string PsoWarmupSet_SO::Hash(std::string_view bytes) {
    uint64_t hash = 0xcbf29ce484222325;
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * 0x100000001b3;
    return Format("{0:x16}", hash);
}
