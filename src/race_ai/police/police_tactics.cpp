/*
 * Decides in each step how the police car attacks: whether it launches, rams, blocks, evades,
 * follows or lets go. Tick settles the launch first because ChooseAttack gives up during it, and
 * then derives following and mayPlan. The contact timers that ChooseAttack updates feed the
 * misalignment and back-off state, from which AimLaneTarget takes the sideways aim and WantedLead
 * the distance along the road. Speed and push code read these results, so they should run after
 * Tick.
 */
#include "race_ai/police/police_tactics.h"

#include "engine/render/renderer.h"
#include "race_ai/core/rival_driver.h"
#include "race_ai/perception/collider_facts.h"

namespace RaceAI {

namespace {

constexpr float kTouchingGap = 0.3f;   // m between two sides
constexpr float kTrafficHoldTime = 1;  // s

// Answers the collider's width across the car afterwards. Only colliders with an object of their own can be scaled.
float NarrowCollider(const Transform& root, const Collider& collider, float width) {
    const std::optional<Bounds>& box = ColliderFacts::Of(collider).box;
    Transform& own = *collider.transform;
    const float present = box ? BoxIn(root, own, *box).Size().x : 0;
    // Scaling would also squeeze children and visibly shrink a rendered mesh, so such objects keep
    // their size. Only local x is scaled, which must therefore point across the car, to within
    // about 8 degrees.
    if (present <= width || own.ChildCount() > 0 || own.Get<Renderer>() || std::abs(Dot(own.Right(), root.Right())) <= 0.99f)
        return present;
    own.SetLocalScale(own.LocalScale() * Vector3{width / present, 1, 1});
    return width;
}

}  // namespace

float PressureScaled(float value, float pressure) {
    // A pressure of 0.5 doubles the limit. Near 1 it becomes infinite, so that it is never
    // exceeded, and the division by zero is avoided.
    return pressure >= 0.999f ? std::numeric_limits<float>::infinity() : value / (1 - Clamp01(pressure));
}

void PoliceTactics::Tick(float seconds) {
    const PlayerView& player = driver.player;
    CountDown(resetBrakeTimer, seconds);
    NarrowBody();
    launching = IsLaunching();
    ChooseAttack(seconds);
    const bool free = player && !launching && !IsResetBraking();
    following = free && driver.Profile().IsRearRole() && player.lead > 0 && player.lead <= driver.Police().ramEngageDistance;
    // During the grace period the planner runs only for a car that follows.
    mayPlan = free && driver.Police().usePlanner && (!IsInGrace() || following) && !driver.recovery.IsReversing();
}

void PoliceTactics::BeginResetBraking() { resetBrakeTimer = driver.Police().playerResetBrakeDuration; }

void PoliceTactics::NarrowBody() {
    // An empty bodyWidth means that the colliders have not been measured yet. It is filled once,
    // so they are not scaled again, while the car's width is set from it in each step.
    if (const float wanted = driver.Police().bodyColliderWidth; !bodyWidth && wanted > 0) {
        bodyWidth = 0;
        for (const Ref<Collider>& collider : driver.car.Solids())
            if (collider && collider->IsObjectActive())
                bodyWidth = std::max(*bodyWidth, NarrowCollider(*driver.car.body->transform, *collider, wanted));
    }
    if (bodyWidth > 0.5f) driver.car.width = *bodyWidth;
}

bool PoliceTactics::IsLaunching() {
    const bool inTime = driver.start.IsLaunching(driver.Police().raceStartLaunchDuration);
    // Once reached, the place stays reached until the launch window ends, so a car that drifts out
    // of it does not launch again.
    if (!inTime || !driver.start.startTime) reachedPlace = false;
    else if (driver.player)
        reachedPlace |=
            std::abs(driver.player.lead + driver.Profile().formationLeadDistance) <= driver.Police().catchUpStartDistance;
    return inTime && !reachedPlace;
}

bool PoliceTactics::IsInGrace() const {
    const std::optional<double>& start = driver.start.startTime;
    // Before there is a start time the car counts as in grace, and so does not attack.
    return !start || Time::Now() - *start < driver.Police().raceStartGraceDuration || Time::Now() < graceUntil;
}

void PoliceTactics::ChooseAttack(float seconds) {
    constexpr float kEvadeGap = 10, kEvadeReachTime = 1.5f;
    const PoliceBehaviorProfileSO& profile = driver.Profile();
    const PlayerView& player = driver.player;
    // Kept before the flags are cleared, because MayBlock is more lenient with a block that is
    // already under way.
    const bool blocked = blocking;
    ramming = blocking = evading = false;
    CountDown(pressTimer, seconds);
    CountDown(backOffTimer, seconds);
    if (!(profile.enableRearRamming || profile.enableFrontCutIn) || !player || launching || IsResetBraking() || IsInGrace())
        return;

    CountDown(trafficHoldTimer, seconds);
    // Traffic that holds the car well below the player's speed calls off the attack for a second.
    // A permitted deficit of 40 km/h becomes 80 at a pressure of 0.5.
    if (player.speedKmh - driver.speed.followingLimitKmh >
        PressureScaled(driver.Police().ramTrafficAbortSpeedDeficitKmh, profile.RearPressure))
        trafficHoldTimer = kTrafficHoldTime;
    // Set before the traffic hold returns, since a front car must still dodge then. It applies
    // with less than 10 m between the bumpers and slower traffic within 1.5 s.
    evading = profile.IsFrontRole() && player.lead < 0 && -player.lead < player.HalfLengths() + kEvadeGap &&
              OwnCorridorReachTime() < kEvadeReachTime;
    if (trafficHoldTimer > 0) return;

    ramming = profile.enableRearRamming && player.lead > 0 && player.lead <= driver.Police().ramEngageDistance;
    TickContact(seconds);
    blocking = profile.enableFrontCutIn && MayBlock(blocked, seconds);
}

// It lets go of a player whom it has pressed for long, spun or lifted.
void PoliceTactics::TickContact(float seconds) {
    constexpr float kContactGap = 0.8f, kPressTime = 0.5f, kBackOffTime = 2.5f, kSlideTime = 0.3f, kLiftTime = 0.1f;
    constexpr float kAligned = 4.5f, kAlignBlend = 2;  // m aside
    const PoliceBehaviorProfileSO& profile = driver.Profile();
    PlayerView& player = driver.player;
    const float aside = std::abs(player.aside), touching = player.HalfWidths() + kTouchingGap,
                gap = player.lead - player.HalfLengths();
    const bool contact = aside < touching && gap < kContactGap && player.lead > -driver.car.halfLength;

    // Contact time runs down as fast as it builds up: after 2 s of contact and 0.5 s apart, 1.5 s
    // remain. A short bounce thus does not start the count afresh.
    inContactFor = std::max(0.f, inContactFor + (contact ? seconds : -seconds));
    CountWhile(player.IsSliding(), playerSlidesFor, seconds);
    CountWhile(contact && player.HasAxleInTheAir(), playerLiftedFor, seconds);
    if (inContactFor > PressureScaled(profile.ContactHoldTime, profile.RearPressure) || playerSlidesFor >= kSlideTime ||
        playerLiftedFor >= kLiftTime) {
        inContactFor = 0;
        backOffTimer = kBackOffTime;
    }
    const bool keepsGap = IsBackingOff() || MergedOffset(CornerOffset(), profile.LaneMerge) > touching;
    // At 5.5 m aside the first term is 0.5. A car that keeps its gap gets 1 while the sides would
    // touch and 0 from a metre farther out, which makes WantedLead hold it behind his bumper until
    // it is clear.
    misalignment = std::max(Clamp01((aside - kAligned) / kAlignBlend), keepsGap ? 1 - Clamp01(aside - touching) : 0);
    const bool mayPush = profile.enablePitSpin || (MayPushSideways() && gap < -1);
    if (contact && mayPush && profile.enableRearRamming && !keepsGap && profile.PitPressStrength > 0) pressTimer = kPressTime;
}

// A new cut-in needs so much lead that the player cannot close the gap while the car moves across.
bool PoliceTactics::MayBlock(bool blocked, float seconds) {
    constexpr float kClearMargin = 1;  // m
    const PlayerView& player = driver.player;
    CountDown(blockHoldTimer, seconds);
    if (IsSlowTrafficAheadOfPlayer()) blockHoldTimer = kTrafficHoldTime;
    const float ownLead = -player.lead, aside = std::abs(player.aside);
    if (blockHoldTimer > 0 || evading || ownLead > driver.Police().frontBlockEngageDistance) return false;
    // An existing block goes on without the lead test below, as long as the car stays in his lane
    // or is brake checking and has not fallen back to his bumper.
    if (blocked && (aside < driver.Police().sameLaneLateralTolerance || driver.chaseSpeed.IsBrakeChecking()) &&
        ownLead > player.HalfLengths())
        return true;
    const float closing = std::max(0.f, Dot(player.velocity - driver.car.Velocity(), driver.car.forward));
    const float lateralSpeed = std::max(1.f, LaneTargetSpeed() * driver.Profile().LateralApproachSpeed);
    // Closing at 10 m/s with 3 m to cross at 6 m/s costs 5 m of lead. With half lengths of 4.5 m
    // and the margin, the car needs more than 10.5 m.
    return closing * aside / lateralSpeed + player.HalfLengths() + kClearMargin < ownLead;
}

float PoliceTactics::OwnCorridorReachTime() const {
    const ObstacleScan& scan = driver.scan;
    float time = kNoLimit;
    for (const GapObstacle& other : scan.obstacles)
        if (!other.isPlayer && other.IsAhead() && other.band.Overlaps(scan.OwnBand()) && scan.ownSpeed > other.speed)
            time = std::min(time, std::max(0.f, other.Gap()) / (scan.ownSpeed - other.speed));
    return time;
}

bool PoliceTactics::IsSlowTrafficAheadOfPlayer() const {
    constexpr float kReachTime = 3;
    const PlayerView& player = driver.player;
    const LanePlace lane = driver.lanes.Ahead();
    // The band follows the player's line but has this car's width, as this car would have to fit
    // there.
    const Band his = Band::Around(lane.LateralOf(player.position), driver.car.HalfWidth());
    const float speed = std::max(driver.scan.ownSpeed, player.speedKmh / kKmhPerMps), hisDistance = lane.AheadOf(player.position);
    return std::ranges::any_of(driver.scan.obstacles, [&](const GapObstacle& other) {
        // Looks beyond the player and takes the faster of the two speeds. A vehicle 20 m/s slower
        // counts from a gap below 60 m.
        return !other.isPlayer && other.distance > hisDistance && other.band.Overlaps(his) && speed > other.speed &&
               other.Gap() < kReachTime * (speed - other.speed);
    });
}

float PoliceTactics::CornerOffset() const { return driver.Profile().enablePitSpin ? driver.Police().ramCornerOffset : 0; }

// From escorting him in the next lane to aiming at his corner.
float PoliceTactics::MergedOffset(float corner, float merge) const {
    constexpr float kEscortGap = 1.6f;  // m
    // With half widths of 2 m and a corner of 0.6 m, the offset is 3.6 m at merge 0, 2.1 at 0.5
    // and 0.6 at 1.
    return Lerp(driver.player.HalfWidths() + kEscortGap, corner, merge);
}

void PoliceTactics::AimLaneTarget() {
    constexpr float kSideHysteresis = 1, kPitContactOffset = 0.3f;  // m
    const ObstacleScan& scan = driver.scan;
    const PoliceBehaviorProfileSO& profile = driver.Profile();
    if (!HasLaneTarget() || !driver.player) return;
    if (blocking) {
        // Aims where he will be: drifting right at 2 m/s with 0.5 s of anticipation moves the
        // target 1 m right.
        laneTarget =
            scan.playerLateral + Dot(driver.player.velocity, scan.frame.Right()) * driver.Police().frontBlockAnticipationTime;
        return;
    }
    // The room on his right less that on his left. On a road from -6 to 6 with him at -2, it is 4,
    // so the car takes the right. It changes sides only when the other has over 1 m more.
    const float moreRoomRight = 2 * (scan.road.Middle() - scan.playerLateral);
    if (ramSide == 0 || moreRoomRight * ramSide < -kSideHysteresis) ramSide = moreRoomRight > 0 ? 1 : -1;
    float offset = MergedOffset(profile.enablePitSpin && IsPressing() ? kPitContactOffset : CornerOffset(),
                                IsBackingOff() ? 0 : profile.LaneMerge);
    // A car that may not spin him would catch his corner with a small offset, so it lines up
    // squarely behind him instead.
    if (!profile.enablePitSpin && offset < driver.player.HalfWidths() + kTouchingGap) offset = 0;
    laneTarget = scan.playerLateral + offset * ramSide;
}

bool PoliceTactics::MayPushSideways() const { return driver.Profile().enableSidePush && driver.player.speedKmh < 200; }

// A front car that has yet to pass the player stays out of his lane.
bool PoliceTactics::YieldsPlayersLane() const {
    return driver.Profile().IsFrontRole() && !blocking && driver.player && Dot(driver.player.offset, driver.player.forward) > 0;
}

std::optional<float> PoliceTactics::GoalLateral() const {
    if (HasLaneTarget()) return laneTarget;
    return following ? std::optional(driver.scan.playerLateral) : std::nullopt;
}

// A fast blocker in a bend moves across at half the speed.
float PoliceTactics::LaneTargetSpeed() const {
    constexpr float kSpeed = 6;
    if (!blocking) return kSpeed;
    // From 250 km/h, in a bend limited to 500 or less, it is 3 m/s; at 225 in the same bend, 4.5.
    return kSpeed * (1 - 0.5f * InverseLerp(200, 250, driver.car.SpeedKmh()) * InverseLerp(700, 500, driver.speed.curveLimitKmh));
}

// Behind one who stands it comes closer: otherwise it would wait there just out of reach.
float PoliceTactics::WantedLead() const {
    constexpr float kSlotGap = 2, kStandingGap = 0.5f;  // m behind his bumper
    if (!ramming) return driver.Profile().formationLeadDistance;
    const float ramLead = driver.Police().ramLeadDistance, gap = driver.player.Stands() ? kStandingGap : kSlotGap;
    // Negative leads lie behind the player. With half lengths of 4.5 m, a fully misaligned car
    // waits at -6.5 m, or at -5 if he stands, unless ramLeadDistance is farther back.
    return Lerp(ramLead, std::min(ramLead, -(driver.player.HalfLengths() + gap)), misalignment);
}

}  // namespace RaceAI
