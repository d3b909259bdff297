#pragma once

#include "engine/events/event.h"
#include "race/scoring/crash_info.h"

class Collider;
struct CrashSettings;

// Tells taps, crashes and scrapes apart. An impact is judged at once; lasting contact is summed up in windows, of which the
// first still belongs to the impact.
class CrashClassifier {
public:
    enum class ContactKind { Enter, StayWindow };
    enum class Result { Ignored, Crash, Scrape };
    struct Verdict {
        Result result = Result::Ignored;
        CrashInfo info;
        float scrapeSeconds = 0;
    };

    // For those who tune the thresholds: every verdict, in the log or to a listener.
    struct DebugRecord {
        double Time = 0;
        ContactKind Kind = ContactKind::Enter;
        Verdict verdict;
        Ref<Collider> Other;

        std::string ToText() const;
    };
    static inline bool LogToConsole = false;
    [[clang::no_destroy]] static inline constinit Event<const DebugRecord&> Recorded;

    explicit CrashClassifier(const CrashSettings& settings) : settings(settings) {}

    static float DeltaVKmh(float impulse, float massKg) { return impulse / massKg * 3.6f; }

    Verdict Enter(float impulse, float massKg, CrashSource source, float playerSpeedKmh, double time,
                  const Ref<Collider>& other = {});
    void AddStayStep(float impulse, CrashSource source, double stepTime, const Ref<Collider>& other = {});
    Verdict CloseStayWindow(float massKg, float playerSpeedKmh, double time, float stepSeconds);
    void ResetWindow() { window = {}; }
    CrashSource WindowSource() const;  // what has pushed hardest; a prop only when nothing else was touched
    bool RegisterMerge(double time);   // whether a crash then follows up an earlier one; if not, it is the one that others follow

private:
    struct Window {
        float impulse = 0;                     // N·s
        std::array<float, 4> sourceImpulse{};  // by CrashSource
        int steps = 0;
        double lastStepTime = -std::numeric_limits<double>::infinity();
        bool hasNonProp = false;
        Ref<Collider> strongestCollider;
        float strongestImpulse = 0;
        std::optional<float> impactDeltaV;  // of the impact that it follows
    };
    static void Record(const DebugRecord& record);

    const CrashSettings& settings;
    Window window;
    double mergeWindowEnd = -std::numeric_limits<double>::infinity();
};
