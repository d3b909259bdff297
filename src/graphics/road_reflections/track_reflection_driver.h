// Lets a track's reflection probe show what is around the camera: the cube of the nearest point of a set, and half way between
// two points a blend of both. Where the tier does without, or a cube is missing, the probe shows its own.
#pragma once

#include "engine/objects/scene_object.h"
#include "graphics/road_reflections/track_reflection_blend.h"
#include "graphics/road_reflections/track_reflection_cubes.h"
#include "graphics/road_reflections/track_reflection_path.h"

class ReflectionProbe;
struct ResolvedGraphicsSettings;

class TrackReflectionDriver : public Component {
public:
    static constexpr int ExecutionOrder = 10000;
    static constexpr const char* ShaderName = TrackReflectionBlend::ShaderName;
    static constexpr float TeleportDistance = 50;     // m in one frame
    static constexpr float AlphaEpsilon = 1 / 1024.f;  // a smaller step is not blended
    static constexpr float ResidencyLead = 3;         // s of driving for which cubes are loaded ahead
    static constexpr int MaxReach = 3;                // points
    static constexpr float ReleaseDelay = 1;          // s
    static constexpr float SpeedSmoothing = 0.5f;     // s
    static constexpr float RetryDelay = 5;            // s after a set has failed to load

    enum class Holding { Original, A, B, Blend };
    struct Tier {
        bool on = false;
        int resolution = 0;  // pixels of the blend at most; 0: those of the cubes
        float rate = 0;      // blends a second
        float window = 0;    // m to each side of a segment's middle
        int setLevel = 0;    // 1: the high set
    };

    std::string standardSet, highSet;  // addresses; without a high one the standard one serves
    Ref<ReflectionProbe> probe;        // empty: that of its own object
    Ref<Transform> trackRoot;          // in whose space the points lie; empty: its own root
    Ref<Shader> blendShader;           // empty: the one of ShaderName

    // For the benchmark. As they begin, they leave all to the tier.
    static inline int DebugMode = -1;  // 1: on; any other from 0 on: off
    static inline float DebugRate = -1, DebugWindow = -1;
    static inline int DebugResolution = 0, DebugSetLevel = -1;
    static inline bool DebugResidentAll = false;
    static inline float DebugLogInterval = 0;   // s
    static inline bool DebugLogEvents = false;  // each change of what is shown
    [[clang::no_destroy]] static inline Ref<Transform> Target;                // that is followed; empty: the main camera
    [[clang::no_destroy]] static inline Ref<TrackReflectionDriver> Active;  // that was enabled last

    static Tier CurrentTier();
    static Tier FromResolved(const ResolvedGraphicsSettings& resolved);
    static bool EffectiveOn() { return DebugMode == 1 || (DebugMode < 0 && CurrentTier().on); }
    static int EffectiveResolution() { return DebugResolution > 0 ? DebugResolution : CurrentTier().resolution; }
    static float EffectiveRate() { return DebugRate >= 0 ? DebugRate : CurrentTier().rate; }
    static float EffectiveWindow() { return DebugWindow >= 0 ? DebugWindow : CurrentTier().window; }
    static int EffectiveSetLevel() { return (DebugSetLevel >= 0 ? DebugSetLevel : CurrentTier().setLevel) > 0 ? 1 : 0; }
    static void ResetStatics();

    // Why they cannot be used.
    static std::optional<std::string> Validate(const Ref<TrackReflectionSet>& set, const Ref<ReflectionProbe>& probe);

    const Ref<TrackReflectionSet>& Set() const { return overrideSet ? overrideSet : request.set; }
    void OverrideSet(const Ref<TrackReflectionSet>& other);  // empty: the track's own again
    std::string ReferenceFor(int level, int& effective) const;
    bool Loading() const { return request.load && !request.set; }
    int LoadedLevel() const { return Loading() ? -1 : request.level; }  // -1: none
    bool Build();
    const std::optional<std::string>& Invalid() const { return invalid; }
    bool IsValid() const { return !invalid; }

    Holding Current() const { return holding; }
    const TrackReflectionPath::Sample& LastSample() const { return sample; }
    int PointId(int index) const;  // -1 for none
    float Speed() const { return speed; }  // m/s
    float Alpha() const { return alpha; }
    const Ref<CubeTexture>& BlendTexture() const { return blend.Result(); }
    const Ref<CubeTexture>& OriginalTexture() const { return original; }
    void NotifyTeleport() { lastPos.reset(); }
    void DebugEvict(int index);

    // What has happened so far.
    int SetLoads = 0, LastLoadFrames = 0, FirstPairFrames = 0;
    float LastLoadMs = 0, FirstPairMs = -1;  // from the request until the set, and two cubes, were there
    int Reach = 1, FullSearches = 0, JumpFrames = 0;
    int WindowMisses = 0, HoldMisses = 0;  // a cube was not there in time
    int Swaps = 0, Reasserts = 0;          // of the probe's texture: by itself, and by others
    int HeldCubes() const { return cubes.Held(); }
    int MaxHeldCubes() const { return cubes.MaxHeld; }
    int CubeLoads() const { return cubes.Loads; }
    int CubeReleases() const { return cubes.Releases; }
    int Updates() const { return blend.Updates(); }
    double CpuMsPerUpdate() const { return blend.CpuMsPerUpdate(); }
    std::string StateText() const;
    std::string MemoryText() const;

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    struct SetRequest {
        Ref<AssetLoad> load;
        Ref<TrackReflectionSet> set;
        int level = -1;
        double began = 0;  // s of real time
        int beganInFrame = 0;
    };
    struct BlendWindow {
        int segment = -1;  // -1: outside of any
        float blendedAlpha = -1;
        double nextUpdate = 0;  // s of unscaled time
    };
    struct Logging {
        int missedWindow = -1, missedPoint = -1, misses = 0;
        double next = 0;
        uint64_t texture = 0;
        int window = -1;
    };

    void RequestSet(int level);
    void OnSetLoaded();
    void ReleaseSet();

    void Step();
    void NoticeOthersTexture();
    void Follow(Vector3 place);
    void KeepCubesAround();
    bool PreparePair();
    void ShowBlend();
    void ShowPoint(Holding which, int index);
    void Missing(bool inWindow, int index);
    bool BlendPair(float share);
    void ResizeBlend();

    bool IsOurs(const Ref<CubeTexture>& cube) const { return cube && (cube == blend.Result() || cubes.Contains(cube)); }
    void Assign(const Ref<CubeTexture>& cube);
    void RestoreOriginal();
    void Rest();
    void Log();

    SetRequest request;
    double retryAt = 0;  // s of real time
    Ref<TrackReflectionSet> overrideSet;
    std::optional<std::string> invalid = "not built";

    TrackReflectionPath path;
    Matrix builtFor;  // the place of the track's root
    TrackReflectionPath::Sample sample;
    int segment = -1;  // where the search begins
    std::optional<Vector3> lastPos;
    float speed = 0, alpha = 0;
    bool jumping = true;  // no cube was shown since the camera came from elsewhere

    TrackReflectionCubes cubes;
    TrackReflectionBlend blend;
    BlendWindow window;
    Holding holding = Holding::Original;
    Ref<CubeTexture> original, assigned;  // the probe's own; what it had when last looked at
    Logging logging;
};
