// Draws what a race will show while the loading screen still covers it, so that the driver builds its shaders there.
//
// A list names materials by entries that "|" parts: the beginning of a shader's name, "+KEYWORD" for each that must be on, and
// after "@" flags. x: also while it fades between levels of detail; r: also beside the player's car; s: only as a shadow.
#pragma once

#include "engine/render/renderer.h"
#include "engine/routines/routine.h"
#include "foundation/graphics/graphics_log.h"
#include "foundation/graphics/warmup_basics.h"

class RaceDrawWarmup {
public:
    static constexpr const char* DefaultLiveList =
        "Skidmark|Reflective Lit@r|Land@r|Highway@r|Scenery@r|Water|TrafficBody@r|SignLamps@r|Hologram@r|"
        "Quenbrel/Car/Wheel Paint@r|Lit@s|Lit@xr|Ghost|Particles|Pieces|Siren|High Beam|WorldText";
    static constexpr const char *DefaultFilter = "", *CopySuffix = " (DrawWarmup)";
    static constexpr float FrontDistance = 4;    // m before the camera
    static constexpr float NearCarDistance = 3;  // m beside the car
    static constexpr float PoseRadius = 7;       // m from it
    static constexpr int PoseFrames = 2;
    static constexpr float QuadLifetimeSeconds = 3;

    enum class Mode { Off, On, All };  // of the replay; On: the variants that the filter selects

    static inline GraphicsLogSink Sink;
    static inline std::string LiveList = DefaultLiveList;
    static inline int LivePerFrame = 8;
    static inline bool LivePoses = true, LiveBooth = true;
    static inline Mode Override = Mode::Off;
    static inline std::string Filter = DefaultFilter;  // "Car+_NORMALMAP|Road": all parts of one alternative are in its name
    static inline bool LiveLayout = false;             // it draws with the vertices of a mesh that has the material

    struct Entry {
        std::string text, shader;
        List<std::string> keywords;
        bool crossFade = false, nearCar = false, shadowOnly = false;

        bool Matches(const Ref<Material>& material) const;
    };
    static List<Entry> ParseList(std::string_view list);
    static List<std::string> DescribeList(std::string_view list);
    static bool ListSelects(std::string_view list, const Ref<Material>& material);

    struct Item {
        Ref<Material> material;
        int layer = 0;
        uint32_t renderingLayers = 1;
        ShadowCasting shadows = ShadowCasting::On;
        bool crossFade = false, shadowOnly = false, nearCar = false;
        std::string source;  // for the log
    };
    // One item for each variant of a shader, set of flags and layer.
    struct Collection {
        List<Item> items;
        std::set<std::string> keys;
        int prefabCars = 0;  // that were found among the templates

        int CollectCars();  // each answers how many it has added
        int CollectList();
        void Add(const Ref<Material>& material, const Ref<Renderer>& renderer, bool crossFade, bool nearCar,
                 const std::string& source, bool shadowOnly);
    };
    static std::string MaterialKeywords(const Material& material);
    static bool CrossFades(const Renderer& renderer);

    // The scene's own materials on squares, then views around the player's car, sparks and a card.
    static Routine RunLive(WarmupProgress progress, std::function<void(bool)> done);
    // For the benchmark: the recorded states of a trace, one in each frame.
    static Routine Run(std::optional<std::string> trace, std::string id, std::string key);
    static bool Selected(const ShaderVariant& variant);

    static void ResetStatics();

private:
    class Live;
    class Replay;

    static List<std::string> Split(std::string_view text, char between);
    static void Tell(std::string_view text, const auto&... values) {
        if (Sink) Sink(Format(text, values...));
    }
};
