// Values that the makers of the game can change from afar.
#pragma once

#include "engine/core/ordered_map.h"
#include "engine/services/service.h"

class RemoteConfiguration : public Service<RemoteConfiguration> {
public:
    enum class Source { Static, Default, Remote };
    struct Value {
        std::string text;
        Source source = Source::Remote;
    };
    struct Settings {
        int64_t fetchTimeout = 60'000;               // ms
        int64_t shortestFetchInterval = 43'200'000;  // ms: an earlier fetch is answered with what the last one brought
    };

    virtual Task<> Prepare() = 0;  // done when the service can be used
    virtual Settings GetSettings() const = 0;
    virtual Task<> SetSettings(Settings settings) = 0;
    virtual Task<> Activate() = 0;  // makes current what was fetched last, also in an earlier run
    virtual Task<> FetchAndActivate() = 0;
    virtual OrderedMap<std::string, Value> Values() const = 0;
};
