/*
 * Chooses the car that carries the lit screen marker and sets the name and picture shown with it.
 * FirstInit derives from the race which cars qualify; at the race start CheckForHudSystemTarget
 * gives them unlit markers and starts a routine that weighs the police cars frame by frame. The
 * police come before the rivals: activePoliceIndex records which police car holds the marker, and
 * LightRival lights a rival only while it is -1. Both sides end in SetIcon, which remembers the
 * shown picture to avoid loading it again.
 */
#include "ui/race/hud/positions/hud_icon_setter.h"

#include "career/catalogue/ai_car_holder.h"
#include "career/catalogue/driver.h"
#include "career/catalogue/race.h"
#include "career/constants/race_constants.h"
#include "cars/catalogue/car_database.h"
#include "cars/catalogue/profile_avatars.h"
#include "cars/spawning/dravik_proxy.h"
#include "engine/ui/canvas.h"
#include "engine/ui/hud_marker_system.h"
#include "engine/ui/label.h"
#include "foundation/events/hubs.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/helpers/unit_helper.h"
#include "foundation/types/races.h"
#include "race/core/car_race_position_calculator.h"
#include "race/core/reference_manager_racing_system.h"
#include "race/objectives/objectives.h"
#include "race/objectives/race_resolvers.h"
#include "race_ai/core/police_chase_agent.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/hud/played_race.h"

DESCRIBE(UIReferenceManager_RacingSystem) {
    FIELD(HudOffScreenIcon);
    FIELD(HudOnScreenIcon);
    FIELD(HudNameText);
    FIELD(HudMarkerCanvas);
}
DESCRIBE(HUDIconSetter) {
    FIELD(policeSwitchHysteresis);
    FIELD(policeAvatar).MayBeEmpty();
}

void HUDIconSetter::FirstInit() {
    ElementBase::FirstInit();
    const Ref<Race_SO_Base>& race = PlayedRace();
    const bool isStreet = race->RaceType() == RaceType::STREET;
    // The objectives count in street races only. The police chase is tested before the single
    // opponent, so a race with both marks the police and leaves opponentAICarHolderIndex at -1.
    isFinishFirstObjective = isStreet && PlayedObjective<FinishFirstObjective>();
    isPoliceChase = isStreet && PlayedObjective<EscapeFromPoliceObjective>();
    if (isPoliceChase) policeChaseAvatar = FindRaceDriverAvatar(*race);
    else if (isStreet && PlayedObjective<BeatOpponentObjective>())
        opponentAICarHolderIndex = RaceOpponentResolver::TryResolve(race).index;
    hasLatePolice = !isPoliceChase && RaceConstants_SO::Instance()->IsEmergencyLanePoliceEnabled(race->GameMode());

    // Stays off until OnEnableInit finds that this race uses markers.
    UIReferenceManager_RacingSystem::Instance()->HudMarkerCanvas->SetEnabled(false);
    hudMarkerSystem = GetInParents<HudMarkerSystem>();
    ReferenceManager_RacingSystem::Instance()->hudMarkerSystem = hudMarkerSystem;
    hudMarkerSystem->Initialize();
    hudMarkerSystem->distanceFormat = [](float metres) {
        return Format("{0} {1}", UnitHelper::GetLengthUnitBasedOnMeasurementSettings(metres),
                      UnitHelper::GetShortLengthLocalizationBasedOnMeasurementSettings());
    };
}

Ref<UserProfileAvatar> HUDIconSetter::FindRaceDriverAvatar(const Race_SO_Base& race) {
    // Takes the first car in the list whose driver has a picture. Empty entries are passed over,
    // and with no match SetPoliceIcon falls back to policeAvatar.
    for (const Ref<AICarHolder>& car : race.aICarHolderList)
        if (car && car->driver && car->driver->userProfileAvatar) return car->driver->userProfileAvatar;
    return nullptr;
}

void HUDIconSetter::OnEnableInit() {
    ElementBase::OnEnableInit();
    if (!UsesMarkers()) return;
    // The lists are filled at the race start, so this switches the system on only when the HUD is
    // enabled again with cars already known.
    hudMarkerSystem->SetEnabled(!rivals.empty() || !police.empty());
    UIReferenceManager_RacingSystem::Instance()->HudMarkerCanvas->SetEnabled(true);
    // Without rivals the police picture is set ahead of time, before a police car has been chosen.
    if (activePoliceIndex >= 0 || rivals.empty()) SetPoliceIcon();
    LightRival();

    subscriptions.Add(RaceHub::OnRaceStarted, Bind<&HUDIconSetter::CheckForHudSystemTarget>(this));
    subscriptions.Add(InGameHub::OnUpdatePositionTexts, Bind<&HUDIconSetter::LightRival>(this));
    if (hasLatePolice) subscriptions.Add(CarHub::OnLatePoliceCarSpawned, Bind<&HUDIconSetter::OnLatePoliceCarSpawned>(this));
}

void HUDIconSetter::OnDisableInit() {
    ElementBase::OnDisableInit();
    subscriptions.Clear();
    const Ref<UIReferenceManager_RacingSystem> ui = UIReferenceManager_RacingSystem::Instance();
    // The manager or the marker system may already be gone when this is disabled, so both are
    // checked before use.
    if (!UsesMarkers() || !ui || !hudMarkerSystem) return;
    hudMarkerSystem->SetEnabled(false);
    ui->HudOnScreenIcon->ReleaseAddressed();
    ui->HudOffScreenIcon->ReleaseAddressed();
    ui->HudMarkerCanvas->SetEnabled(false);
    // The pictures have been released, so the next SetIcon must not take the same avatar for one
    // still on display.
    shownIconAvatar = nullptr;
}

void HUDIconSetter::CheckForHudSystemTarget() {
    const List<Ref<AICarHolder>>& opponents = ActiveRace().OpponentCars;
    for (int i = 0; i < opponents.Count(); ++i) {
        const Ref<Transform>& car = opponents[i]->carDatabase->RuntimeTransform;
        if (!car) continue;
        // A named opponent is matched by index, so index 2 marks just the third car. Otherwise a
        // race to finish first makes every opponent with a car a rival.
        const bool isRival = opponentAICarHolderIndex >= 0 ? i == opponentAICarHolderIndex : isFinishFirstObjective;
        if (isPoliceChase) TryAddPoliceHud(car);
        else if (isRival) rivals.push_back({opponents[i]->driver, AddHud(car)});
    }
    LightRival();
    StartRoutine(WaitForModeChange());
}

Ref<HudMarker> HUDIconSetter::AddHud(const Ref<Transform>& target) {
    const Ref<HudMarker> marker = hudMarkerSystem->AddMarker(target, ActiveRace().PlayerTransform());
    marker->isLit = false;
    return marker;
}

void HUDIconSetter::TryAddPoliceHud(const Ref<Transform>& target) {
    // A car reported twice keeps its one marker; a second entry would compete with the first in
    // ChoosePolice.
    if (std::ranges::any_of(police, [&](const Police& known) { return known.marker->target == target; })) return;
    // A car without a chase agent gets no marker, since there would be nothing to ask whether it
    // is chasing.
    if (const auto agent = target->GetInChildren<IPoliceChaseAgent>(true)) police.push_back({agent, AddHud(target)});
}

void HUDIconSetter::OnLatePoliceCarSpawned(Ref<IDravikProxy> car) { TryAddPoliceHud(car->carTransform()); }

Routine HUDIconSetter::WaitForModeChange() {
    hudMarkerSystem->placesBehindViewer = true;
    // Distances change all the time, so the choice is made anew each frame until the game over
    // sequence starts, and is left as it stands while this is disabled.
    while (!ActiveRace().isGameOverSequenceStarted->Value) {
        if (Enabled && !police.empty()) UpdateNearestPolice();
        co_await NextFrame();
    }
}

int HUDIconSetter::ChoosePolice(const List<std::optional<float>>& distances, int lit, float hysteresis) {
    int nearest = -1;
    for (int i = 0; i < distances.Count(); ++i)
        if (distances[i] && (nearest < 0 || *distances[i] < *distances[nearest])) nearest = i;
    // The lit car keeps the marker while its lead is lost by less than the hysteresis, which stops
    // flicker between two close cars. With 8 m, a lit car at 20 m stays against one at 15 but
    // loses to one at 11. If the lit car no longer counts, the nearest takes over at once, or -1
    // if there is none.
    const bool keeps = lit >= 0 && distances[lit] && *distances[lit] - *distances[nearest] < hysteresis;
    return keeps ? lit : nearest;
}

void HUDIconSetter::UpdateNearestPolice() {
    const Ref<Transform> player = ActiveRace().PlayerTransform();
    if (!player) return;
    // One entry for each police car, so the index that ChoosePolice returns also fits the police
    // list.
    List<std::optional<float>> distances(police.size());
    for (int i = 0; i < police.Count(); ++i) {
        if (!police[i].agent || !police[i].agent->IsChasing()) continue;
        const Vector3 way = police[i].marker->target->Position() - player->Position();
        // A negative dot product means the car is behind the player. Cars level or ahead keep no
        // distance and cannot be chosen.
        if (Dot(way, player->Forward()) < 0) distances[i] = way.Length();
    }
    const int chosen = ChoosePolice(distances, activePoliceIndex, policeSwitchHysteresis);
    // An unchanged choice ends here, so lights, name and picture are touched only on a switch.
    if (chosen == activePoliceIndex) return;

    if (activePoliceIndex >= 0) hudMarkerSystem->HideIndicator(police[activePoliceIndex].marker);
    activePoliceIndex = chosen;
    for (int i = 0; i < police.Count(); ++i) police[i].marker->isLit = i == chosen;
    if (chosen >= 0) SetPoliceIcon();
    // Comes after activePoliceIndex is set, because LightRival reads it: the rivals go dark when
    // the police take the marker, and one is lit again when they lose it.
    LightRival();
}

// The first of them in the race, unless the police have the marker.
void HUDIconSetter::LightRival() {
    for (const Rival& rival : rivals) rival.marker->isLit = false;
    if (rivals.empty() || activePoliceIndex >= 0) return;
    // A single rival needs no ranking. With several, the end iterator means not found yet, and the
    // loop takes the first ranked car that matches. If none matches, all rivals stay dark.
    auto leader = rivals.size() == 1 ? rivals.begin() : rivals.end();
    for (const auto& position : ReferenceManager_RacingSystem::Instance()->carRacePositionCalculator->Positions())
        if (leader == rivals.end())
            leader =
                std::ranges::find_if(rivals, [&](const Rival& rival) { return rival.marker->target == position->carTransform; });
    if (leader == rivals.end()) return;
    leader->marker->isLit = true;
    SetDriver(leader->driver);
}

void HUDIconSetter::SetDriver(const Ref<Driver_SO>& driver) {
    SetIcon(driver ? driver->userProfileAvatar : nullptr, driver ? driver->DriverName() : "");
}

void HUDIconSetter::SetPoliceIcon() {
    SetIcon(policeChaseAvatar ? policeChaseAvatar : policeAvatar, LocalizationHelper::GetTranslation("INGAME/POLICE"));
}

void HUDIconSetter::SetIcon(const Ref<UserProfileAvatar>& avatar, const std::string& name) {
    const UIReferenceManager_RacingSystem& ui = *UIReferenceManager_RacingSystem::Instance();
    // Set before the check below, since two drivers can share a picture, or both have none, and
    // still differ in name.
    ui.HudNameText->SetText(name);
    if (std::exchange(shownIconAvatar, avatar) == avatar) return;
    for (const auto& image : {ui.HudOnScreenIcon, ui.HudOffScreenIcon}) image->Init(avatar ? avatar->avatarAssetReference : "");
}
