#pragma once

#include "engine/objects/scene_object.h"
#include "foundation/events/subscriptions.h"
#include "presentation/impacts/exhaust/exhaust_pop_voices.h"
#include "presentation/impacts/haptics/impact_haptics.h"
#include "presentation/impacts/impact_contact.h"
#include "presentation/impacts/impact_particles.h"

class Camera;
struct PropImpactInfo;

// Why a contact showed nothing.
enum class ImpactFxReject {
    None,
    Intensity,
    Disabled,
    Distance,
    Frustum,
    BurstBudget,
    ScrapeBudget,
    EmitBudget,
    AiRule,
    Cooldown,
    NotOwner,
    Duplicate
};

struct ScrapeHandle {
    int Index = -1;
    int Generation = 0;
    bool IsValid() const { return Index >= 0; }
};

// A contact of a car, with what the car adds to it. The player's sparks and pieces keep up with him more than the contact does.
struct CarContactFx {
    ImpactContact contact;
    Vector3 sparkCarrier, pieceCarrier;
    float intensity = 0;
    Color paint;
};

// Decides which impacts of a race are shown, within the budget of the quality tier. The first car's sensor makes it.
class ImpactFxSystem : public Component {
public:
    static constexpr int MaxScrapeSlots = 8, MaxBurstRecords = 32, RecentCount = 16, BurstSpotCount = 8, TrafficRecordCount = 8;
    static constexpr float NearSlack = 5;           // m by which a body's middle may be further off than its contact
    static constexpr float FrustumMargin = 1.5f;    // m
    static constexpr float MaxSubframeStep = 3;     // m that a scrape may move in a frame and still be one streak
    static constexpr float SparkEmitShare = 0.6f;   // of a frame's particles, for one burst
    static constexpr float HeadOnStart = 0.55f, HeadOnFull = 0.85f;           // cosines between normal and car
    static constexpr float DuplicateRadius = 1.5f, DuplicateWindow = 0.15f;  // m, s
    static constexpr float CabinMargin = 0.05f;                              // m

    struct Stats {
        int bursts = 0, scrapesStarted = 0, emitted = 0, externalBursts = 0, propBursts = 0, exhaustPops = 0;
        int rejectIntensity = 0, rejectDistance = 0, rejectFrustum = 0, rejectBudget = 0, rejectAi = 0;
    };
    struct RecentContact {
        Vector3 point, normal;
        ImpactFxType type = ImpactFxType::Sparks;
        double time = 0;
        bool scrape = false;
    };

    static inline Ref<ImpactFxSystem> Instance;
    static inline std::function<int()> TierProvider;  // of the graphics
    static inline int TierOverride = -1;
    static inline bool EditorPreview = false;  // all is in view, and every request has a whole frame's budget
    static inline Ref<Transform> Player;
    static inline std::optional<Bounds> PlayerBody;  // in his car's space
    ImpactFxReject LastReject = ImpactFxReject::None;

    static Ref<ImpactFxSystem> Ensure(const Ref<ImpactFxSettings_SO>& settings, const Ref<Scene>& scene);
    void Init(const Ref<ImpactFxSettings_SO>& settings);
    static void NotifyTierChanged();
    void ApplyTier();

    const Ref<ImpactFxSettings_SO>& Settings() const { return settings; }
    int Tier() const { return tier; }
    const TierBudget& Budget() const { return budget; }
    Stats CurrentStats() const;
    const std::array<RecentContact, RecentCount>& Recent() const { return recent; }
    const ImpactParticles& Particles() const { return particles; }
    int LiveParticles(ImpactFxType type) const { return particles.LiveParticles(type); }
    ImpactHaptics* Haptics() { return haptics ? &*haptics : nullptr; }

    // --- budgets: each refusal leaves its reason in LastReject ---
    bool InView(Vector3 point);
    bool AllowsAiContact(Vector3 point);
    bool NearPlayerForAi(Vector3 position) const;  // a first, rough test that leaves no reason
    int TakeEmits(int wanted);                     // how many of them this frame still allows
    int ActiveBursts() const;

    // --- bursts ---
    bool Burst(ImpactFxType type, const ImpactEmission& emission, float countScale = 1);
    bool CarBurst(const CarContactFx& fx, Vector3 forward, bool dedupe);  // all that the surface's look asks for
    bool RecentBurstNear(Vector3 point) const;

    // --- scrapes: a stream that moves with the anchor, and ends by itself when the updates do ---
    ScrapeHandle ScrapeBegin(const Ref<Transform>& anchor, const CarContactFx& fx);
    bool ScrapeUpdate(ScrapeHandle handle, const CarContactFx& fx);
    void ScrapeEnd(ScrapeHandle handle);
    bool IsAlive(ScrapeHandle handle) const;
    int ActiveScrapes() const;

    // --- what has no sensor of its own ---
    static ImpactFxReject TrafficContact(const Ref<RigidBody>& body, const Collision& collision, bool stay);
    static ImpactFxReject PolicePlow(const Ref<RigidBody>& police, const Ref<RigidBody>& car, Vector3 point);
    ImpactFxReject TrafficImpact(const RigidBody& body, const ImpactContact& contact);
    ImpactFxReject TrafficScrape(const RigidBody& body, const ImpactContact& contact);
    ImpactFxReject PropHit(const PropImpactInfo& info);
    void PlayerPropHaptics(const Ref<PropImpactProfile_SO>& profile, float speedMs, float intensity, bool fromSensor);
    static std::optional<Color> TryGetPaint(const RigidBody* body);
    static bool IsProp(ImpactSurface surface, const SceneObject& other);
    static std::optional<Bounds> TryLocalBodyBounds(const Transform& root);  // around its solid colliders

    // A pipe is its middle in the car's space, and its diameter.
    bool ExhaustPop(const Ref<Transform>& car, const RigidBody* body, Vector4 pipe, float strength, bool isPlayer, bool sound);

    // --- for the warm-up and the benchmark ---
    int WarmupEmit(Vector3 point, Vector3 right) { return particles.WarmupEmit(point, right); }
    std::string WarmupState() const { return particles.WarmupState(); }
    void WarmupClear() { particles.Clear(); }
    static inline bool BenchTiming = false, BenchGc = true;
    static inline int64_t BenchTicks = 0;    // ns of the late steps while BenchTiming
    static inline int64_t BenchGcBytes = 0;  // by which the heap grew in them, while BenchGc too
    static bool BenchDisabled() { return benchDisabled; }
    static void SetBenchDisabled(bool off);
    void ClearForBench();
    static void ResetStatics();

    void LateUpdate();
    void OnDestroy();

private:
    struct ScrapeSlot {
        bool active = false;
        int generation = 0;
        Ref<Transform> anchor;
        CarContactFx fx;  // point and normal in the anchor's space
        double lastUpdate = 0;
        std::optional<Vector3> prevPoint;
        float accumulator = 0;  // sparks that are due
        float clumpTimer = 0;   // s
    };
    struct BurstSpot {
        Vector3 point;
        double time = -INFINITY;
    };
    // What a sensor would know of a traffic car.
    struct TrafficRecord {
        uint64_t id = 0;
        double lastUse = -INFINITY, nextBurst = -INFINITY;
        StrongestSlide slide;
        ScrapeHandle scrape;
        std::optional<Color> paint;
    };

    void LateStep();
    Camera* EnsureCamera();
    void UpdateCabinClip();
    bool Reject(ImpactFxReject reason);  // false
    void Remember(ImpactFxType type, Vector3 point, Vector3 normal, bool scrape);

    void WriteContact(ScrapeSlot& slot, const CarContactFx& fx);
    void StepScrape(int index, float seconds);
    void EmitClumpExtras(const ScrapeSlot& slot, ImpactEmission emission);

    ImpactFxReject OnTrafficCollision(const RigidBody& body, const Collision& collision, bool stay);
    TrafficRecord& Record(const RigidBody& body);
    CarContactFx TrafficFx(TrafficRecord& record, const RigidBody& body, const ImpactContact& contact, float intensity) const;
    void OnPropHit(const PropImpactInfo& info) { PropHit(info); }
    bool IsPlayersHit(const PropImpactInfo& info);
    bool PropBursts(const PropLook& look, const PropImpactInfo& info, float intensity, bool isPlayer);

    void InitHaptics();
    static bool ReadVibrationSetting();
    void ApplyHapticsPause();

    static inline bool benchDisabled = false;

    Ref<ImpactFxSettings_SO> settings;
    int tier = -1;
    TierBudget budget;
    ImpactParticles particles;
    ExhaustPopVoices popVoices;
    Subscriptions subscriptions{this};
    Stats stats;

    Ref<Camera> cam;
    std::array<Plane, 6> planes;
    int planesFrame = -1, emitFrame = -1;
    int emitsLeft = 0;
    bool cabinClip = false;

    std::array<double, MaxBurstRecords> burstEnds{};
    std::array<BurstSpot, BurstSpotCount> burstSpots;
    std::array<RecentContact, RecentCount> recent;
    size_t burstSpotNext = 0, recentNext = 0;
    std::array<ScrapeSlot, MaxScrapeSlots> scrapes;
    std::array<TrafficRecord, TrafficRecordCount> traffic;

    std::optional<ImpactHaptics> haptics;
    bool hapticsGamePaused = false, hapticsRaceOver = false, hapticsBackground = false;
    bool propPlayerFlagWarned = false;
    int propPathsSeen = 0;  // 1: through the sensor, 2: through the prop's event
};
