// What the driver of the graphics card has to build while the game runs: it can hold a frame.
#pragma once

#include "engine/objects/component.h"
#include "engine/render/shader.h"

class Camera;
class Renderer;
struct GraphicsState;
struct ShaderVariant;

// Tells of each shader and each way to draw with it that comes up for the first time, and of renderers that come into sight.
class GraphicsBenchPsoNew {
public:
    static constexpr int MaxRenderers = 6, MaxStates = 3;

    static void Install();  // while graphics states are recorded
    static void Uninstall();
    // The states of a recording, a line each, for shaders whose names hold one of the pieces between bars. Answers how many.
    static int DumpStates(const std::string& recording, const std::string& output, std::string_view shaders);  // -1: no such file

private:
    static void AfterCamera(Camera& camera) { Check(&camera); }
    static void Check(const Camera* camera);
    static void Snapshot(const Camera* camera, bool logs);
    static void LogVariant(const ShaderVariant& variant, const Camera* camera, int before);
    static void LogCandidates(const ShaderVariant& variant, const Camera* camera);

    static inline bool installed = false;
    static inline std::map<std::string, int> known;  // states by variant
    static inline int lastTotal = -1, events = 0;
};

// Tells of each frame in which shaders were built.
class GraphicsBenchVariantUploads : public Component {
public:
    static constexpr float HitchMs = 50;
    static constexpr int MaxItems = 8;

    static void Install();
    void LateUpdate();
    void Summary();  // once
    void OnDestroy() { Summary(); }

private:
    struct Item {
        double ms = 0;
        std::string description;
    };
    void OnMade(const ShaderProgram::Origin& program, double ms);

    List<Item> items;  // since the last frame, the slowest first
    int count = 0;
    double ms = 0;
    int events = 0, uploads = 0, frames = 0, hitches = 0, hitchesWithVup = 0;
    double totalMs = 0, maxFrameMs = 0, maxItemMs = 0;
    bool summarized = false;
};

// Tells when a track's reflection is first seen, and how the frames were in which it first blended.
class GraphicsBenchTrackReflFirst : public Component {
public:
    static constexpr int Windows = 3, Ring = 120;
    static constexpr float HitchMs = 40;

    static void Install();
    void Update();

private:
    struct Window {
        double start = 0;  // s of real time
        int frames = 0, over = 0, updates = 0;
        float maxMs = 0, sumMs = 0, preMed = 0;
    };
    void EndWindow();

    std::deque<float> ring;  // ms
    bool seen = false, warmed = false;
    int windows = 0;
    std::optional<Window> window;
};

float MeasuredDistance();  // m of the drive or the flight; -1 when there is neither
std::string SortedKeywords(std::vector<std::string> keywords, std::string_view between);
