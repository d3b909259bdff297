/*
 * Turns the physics engine's contact impulses into a verdict of ignored, crash or scrape. Enter
 * judges an impact by itself and opens a fresh window that remembers its speed change. AddStayStep
 * then sums the contact that lasts, and CloseStayWindow judges the sum and empties the window.
 * Crashes from both paths share one merge window, so that a run of them can be told from separate
 * ones.
 */
#include "race/scoring/crash_classifier.h"

#include "career/constants/race_rules.h"
#include "engine/assets/content.h"
#include "engine/physics/collider.h"

DESCRIBE_ENUM(CrashSource, Wall, Traffic, Vehicle, Prop);
DESCRIBE_ENUM(CrashClassifier::ContactKind, Enter, StayWindow);
DESCRIBE(CrashInfo) {
    FIELD(DeltaVKmh);
    FIELD(ImpactDeltaVKmh);
    FIELD(Impulse);
    FIELD(MassKg);
    FIELD(Source);
    FIELD(PlayerSpeedKmh);
    FIELD(IsMergedFollowUp);
    FIELD(FromScrape);
}

CrashClassifier::Verdict CrashClassifier::Enter(float impulse, float massKg, CrashSource source, float playerSpeedKmh,
                                                double time, const Ref<Collider>& other) {
    const float deltaV = DeltaVKmh(impulse, massKg);
    // The lower threshold decides. 6000 N·s on 1200 kg is 5 m/s, so 18 km/h.
    const bool isCrash = deltaV >= std::min(settings.tapDeltaVKmh, settings.seriousCrashDeltaVKmh);
    // RegisterMerge stands behind isCrash because it has a side effect: an ignored touch must not
    // open a merge window.
    const Verdict verdict{isCrash ? Result::Crash : Result::Ignored,
                          {deltaV, deltaV, impulse, massKg, source, playerSpeedKmh, isCrash && RegisterMerge(time), false}};
    // This also drops what an unfinished window had summed up. Even an ignored impact is
    // remembered, since the contact after it may still lift it to a crash.
    window = {.impactDeltaV = deltaV};
    Record({time, ContactKind::Enter, verdict, other});
    return verdict;
}

void CrashClassifier::AddStayStep(float impulse, CrashSource source, double stepTime, const Ref<Collider>& other) {
    window.impulse += impulse;
    window.sourceImpulse[static_cast<size_t>(source)] += impulse;
    window.hasNonProp |= source != CrashSource::Prop;
    if (stepTime > window.lastStepTime) {  // several colliders may touch in one step
        window.lastStepTime = stepTime;
        ++window.steps;
    }
    if (impulse > window.strongestImpulse) {
        window.strongestImpulse = impulse;
        window.strongestCollider = other;
    }
}

CrashClassifier::Verdict CrashClassifier::CloseStayWindow(float massKg, float playerSpeedKmh, double time, float stepSeconds) {
    // With a tap threshold of 8, an impact of 5 and a window of 4 make 9: a crash with DeltaVKmh
    // 4, ImpactDeltaVKmh 9 and FromScrape false.
    const float deltaV = DeltaVKmh(window.impulse, massKg);
    const float withImpact = deltaV + window.impactDeltaV.value_or(0);
    const bool isImpactTail = window.impactDeltaV && withImpact >= settings.tapDeltaVKmh;

    Verdict verdict{.info = {deltaV, deltaV, window.impulse, massKg, WindowSource(), playerSpeedKmh, false, !isImpactTail}};
    if (isImpactTail || deltaV > settings.scrapeMaxDeltaVKmh) {
        verdict.result = Result::Crash;
        verdict.info.ImpactDeltaVKmh = withImpact;
        verdict.info.IsMergedFollowUp = RegisterMerge(time);
    } else {
        // The time in touch, not the length of the window: 10 steps of 0.02 s are 0.2 s.
        verdict.scrapeSeconds = static_cast<float>(window.steps) * stepSeconds;
        if (window.impulse > 0 && verdict.scrapeSeconds > 0) verdict.result = Result::Scrape;
    }
    Record({time, ContactKind::StayWindow, verdict, window.strongestCollider});
    // Last, as the verdict and the record read the window. The next one then has no impact to
    // follow.
    ResetWindow();
    return verdict;
}

CrashSource CrashClassifier::WindowSource() const {
    if (!window.hasNonProp) return CrashSource::Prop;
    const auto first = window.sourceImpulse.begin();
    // The search ends before Prop, which therefore has to stay the last enumerator. Wall 100,
    // traffic 300, prop 900 gives Traffic; on a tie the earlier enumerator wins.
    return static_cast<CrashSource>(std::max_element(first, first + static_cast<int>(CrashSource::Prop)) - first);
}

bool CrashClassifier::RegisterMerge(double time) {
    // A follow-up doesn't extend the window. With 1 s, crashes at 10.0, 10.6 and 11.2 are a first,
    // a follow-up and a new first.
    if (time < mergeWindowEnd) return true;
    mergeWindowEnd = time + settings.crashMergeWindowSeconds;
    return false;
}

void CrashClassifier::Record(const DebugRecord& record) {
    if (LogToConsole) LogInfo(record.ToText());
    Recorded(record);
}

std::string CrashClassifier::DebugRecord::ToText() const {
    const CrashInfo& info = verdict.info;
    std::string outcome = "yok";
    if (verdict.result == Result::Scrape) outcome = Format("sürtme {0:0.00} sn", verdict.scrapeSeconds);
    if (verdict.result == Result::Crash) outcome = info.IsMergedFollowUp ? "kaza (devam)" : "kaza";
    const std::string other = Other ? Format("{0} [{1}]", Other->object->name, LayerName(Other->object->layer)) : "-";
    return Format("[Hasar] t={0:0.00} {1} {2} Δv {3:0.0} km/h impulse {4:0} {5:0} kg hız {6:0} {7} → {8}", Time, Kind,
                  info.Source, info.DeltaVKmh, info.Impulse, info.MassKg, info.PlayerSpeedKmh, other, outcome);
}

std::string CrashInfo::ToText() const {
    return Format("{0} Δv {1:0.0}{2} km/h (impulse {3:0}, {4:0} kg, hız {5:0}){6}{7}", Source, DeltaVKmh,
                  DeltaVKmh < ImpactDeltaVKmh ? Format(" (darbe {0:0.0})", ImpactDeltaVKmh) : "", Impulse, MassKg, PlayerSpeedKmh,
                  IsMergedFollowUp ? " devam" : "", FromScrape ? " sürtmeden" : "");
}
