#pragma once

#include "engine/assets/asset.h"

class TextAsset;

// The recorded graphics states of a race, for each platform and tier. engine/render/graphics_states.h tells of their form.
class PsoWarmupSet_SO : public DataAsset {
public:
    static constexpr const char* ResourcePath = "Rendering/PsoWarmupSet";

    struct Entry {
        std::string platform;
        int tier = -1;
        Ref<TextAsset> trace;
        bool enabled = true;
        bool everyLaunch = false;  // otherwise once for each build and trace
        float budgetSeconds = 5;
        int slice = 16;    // states a frame
        std::string hash;  // of the trace; left empty, it is worked out on loading

        // How it was recorded.
        int variants = 0, states = 0;
        std::string qualityLevelName, graphicsApi, sourceCommit, source;
    };
    List<Entry> entries;

    const Entry* Find(std::string_view platform, int tier) const;  // whatever the case of the letters; null for none
    static std::string Hash(std::string_view bytes);               // FNV-1a, as 16 hexadecimal digits

    void OnLoaded() override;
};
