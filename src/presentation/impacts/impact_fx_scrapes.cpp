// The streams of sparks where something slides along something else.
#include "engine/math/noise.h"
#include "presentation/impacts/impact_fx_math.h"
#include "presentation/impacts/impact_fx_system.h"

// Claims a free slot and returns a handle to it, or an empty handle with the stream refused. The
// caller has to keep feeding it through ScrapeUpdate, or it times out.
ScrapeHandle ImpactFxSystem::ScrapeBegin(const Ref<Transform>& anchor, const CarContactFx& fx) {
    if (fx.intensity <= 0 || !anchor || benchDisabled) {
        Reject(ImpactFxReject::Intensity);
        return {};
    }
    if (!InView(fx.contact.point)) return {};
    const auto slot = std::ranges::find(scrapes, false, &ScrapeSlot::active);
    // Two limits apply: the fixed number of slots, and the budget, which may allow fewer.
    if (slot == scrapes.end() || ActiveScrapes() >= budget.maxScrapes) {
        Reject(ImpactFxReject::ScrapeBudget);
        return {};
    }
    // The first frame already throws a spark and a clump.
    *slot = {.active = true, .generation = slot->generation + 1, .anchor = anchor, .fx = fx, .prevPoint = {}, .accumulator = 1};
    // The copy above still holds the contact in world space; this turns it into the anchor's space
    // and stamps the time.
    WriteContact(*slot, fx);
    ++stats.scrapesStarted;
    LastReject = ImpactFxReject::None;
    return {static_cast<int>(slot - scrapes.begin()), slot->generation};
}

// False tells the caller that its stream is gone and a new one has to be begun.
bool ImpactFxSystem::ScrapeUpdate(ScrapeHandle handle, const CarContactFx& fx) {
    if (!IsAlive(handle)) return false;
    WriteContact(scrapes[static_cast<size_t>(handle.Index)], fx);
    return true;
}

void ImpactFxSystem::ScrapeEnd(ScrapeHandle handle) {
    // An outdated handle is ignored, so it cannot end a stream that has since taken over the slot.
    if (IsAlive(handle)) scrapes[static_cast<size_t>(handle.Index)].active = false;
}

bool ImpactFxSystem::IsAlive(ScrapeHandle handle) const {
    if (handle.Index < 0 || handle.Index >= MaxScrapeSlots) return false;
    const ScrapeSlot& slot = scrapes[static_cast<size_t>(handle.Index)];
    // Each start raises the slot's generation. A handle from generation 3 is dead once the slot
    // has been reused as 4, even though the slot is active.
    return slot.active && slot.generation == handle.Generation;
}

int ImpactFxSystem::ActiveScrapes() const { return static_cast<int>(std::ranges::count(scrapes, true, &ScrapeSlot::active)); }

// Surface and paint stay those of the beginning.
void ImpactFxSystem::WriteContact(ScrapeSlot& slot, const CarContactFx& fx) {
    // Kept in the anchor's space, so the stream moves along with the car between physics updates.
    // The carriers stay in world space.
    slot.fx.contact.point = slot.anchor->ToLocal(fx.contact.point);
    slot.fx.contact.normal = slot.anchor->DirectionToLocal(fx.contact.normal);
    slot.fx.sparkCarrier = fx.sparkCarrier;
    slot.fx.pieceCarrier = fx.pieceCarrier;
    slot.fx.intensity = fx.intensity;
    slot.lastUpdate = Time::Now();
}

void ImpactFxSystem::StepScrape(int index, float seconds) {
    ScrapeSlot& slot = scrapes[static_cast<size_t>(index)];
    // Ends streams whose car is gone or whose contact has stopped reporting, so a missed ScrapeEnd
    // leaves nothing running.
    if (!slot.anchor || Time::Now() - slot.lastUpdate > settings->scrapeTimeout) slot.active = false;
    if (!slot.active) return;
    const Vector3 point = slot.anchor->ToWorld(slot.fx.contact.point);
    if (!InView(point)) {
        // Nothing is saved up while out of view, and the last point is forgotten, so the return
        // brings neither a surge of sparks nor a streak across the gap.
        slot.accumulator = 0;
        slot.prevPoint.reset();
        return;
    }
    // Sparks are spread between the last point and this one. After a jump of MaxSubframeStep or
    // more they all start at the new point.
    const Vector3 from = slot.prevPoint && Distance(*slot.prevPoint, point) < MaxSubframeStep ? *slot.prevPoint : point;
    slot.prevPoint = point;

    const SurfaceLook& look = settings->GetLook(slot.fx.contact.surface);
    // The index shifts the noise, so that streams running side by side do not flicker in step.
    const float wobble = 2 * Noise(static_cast<float>(Time::Now() * 6), static_cast<float>(index) * 17.3f) - 1;
    const float rate =
        (1 + settings->scrapeRateNoise * wobble) * look.scrapeRate * Within(settings->scrapeRate, slot.fx.intensity);
    // Fractions carry over, which makes the rate independent of the frame time: 1.5 sparks a frame
    // come out as 1 and 2 in turn.
    slot.accumulator += rate * seconds;
    int count = ToInt(slot.accumulator);
    slot.accumulator -= static_cast<float>(count);
    // The timer runs down on every visible step; a clump comes on top of the steady stream.
    const bool clump = (slot.clumpTimer -= seconds) <= 0;
    if (clump) {
        slot.clumpTimer = AnyWithin(settings->scrapeClumpInterval);
        count += ImpactFxMath::Count(slot.fx.intensity, settings->scrapeClumpCount, look.sparks);
    }
    // Sparks the budget refuses are dropped, not owed to the next frame.
    if (count <= 0 || (count = TakeEmits(count)) <= 0) return;

    const Vector3 normal = slot.anchor->DirectionToWorld(slot.fx.contact.normal);
    particles.Emit(ImpactFxType::Sparks, settings->scrape, count,
                   {.point = point, .normal = normal, .carrier = slot.fx.sparkCarrier, .intensity = slot.fx.intensity,
                    .speedScale = look.sparkSpeed, .upScale = look.sparkUp, .from = from, .subframe = seconds});
    Remember(ImpactFxType::Sparks, point, normal, true);
    // The extras depend on the sparks: without a grant above, this clump throws neither flake nor
    // dust.
    if (clump) EmitClumpExtras(slot, {point, normal, slot.fx.pieceCarrier, slot.fx.intensity, slot.fx.paint});
}

// Now and then a flake of paint, and a puff of dust.
void ImpactFxSystem::EmitClumpExtras(const ScrapeSlot& slot, ImpactEmission emission) {
    const SurfaceLook& look = settings->GetLook(slot.fx.contact.surface);
    // A look with 0.5 flakes gives a chance of 0.25 per clump. The chance is drawn first, so a
    // miss takes nothing from the budget.
    if (Random::Value() < look.flakes / 2 && TakeEmits(1) > 0) {
        particles.PlaceGround(emission.point);
        particles.Emit(ImpactFxType::Flakes, settings->flakes, 1, emission);
    }
    // Dust comes out at half the intensity. The emission is this method's own copy, and the flake
    // has already used the full value and the paint colour.
    emission.intensity /= 2;
    emission.color = look.dustTint;
    if (budget.smoke && Random::Value() < look.dust / 2)
        particles.Emit(ImpactFxType::Dust, settings->dust, TakeEmits(1), emission);
}
