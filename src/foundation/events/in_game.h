// What happens to the player's car and to the race's world: collisions, police, bonuses, sound, the way out of the race.
#pragma once

#include "engine/math/vector.h"
#include "foundation/events/hub.h"
#include "foundation/types/cars.h"
#include "foundation/types/races.h"

struct CrashInfo;
class InRaceBonusController_Base;
class ObjectiveBase;
class RaceCategoryListHolder_SO;
class RaceContinueRequest;
class Transform;
enum class RaceCategory;

namespace Quenbrel::InGameSystem::EventManager {

EVENT(ObjectiveFailedTerminally, Ref<ObjectiveBase>);
EVENT(FinalizeObjectiveStates);

// Contacts of the player's car
EVENT(PlayerCollisionImpact, float, float, float, bool);  // impulse; relative and own speed in km/h; hit a prop
EVENT(PlayerCrash, CrashInfo);
EVENT(PlayerScrape, float, CrashInfo);  // seconds
EVENT(PlayerVehicleContact, Ref<Transform>);
EVENT(PlayerTradingPaint, Ref<Transform>);
EVENT(PlayerNearMiss, Ref<Transform>, Vector3, float);  // the car passed, where it was, own speed in km/h
EVENT(CarGrounded, float, float);                       // seconds in the air, speed at the take-off
EVENT(CarDamage, Ref<Transform>, float);

EVENT(PlayerBustedByPolice);
EVENT(PlayerCaptureCompleted);

// The offer to go on with a lost race; without a listener there is none to make.
EVENT(RaceContinueOffered, Ref<RaceContinueRequest>);
inline bool HasRaceContinueListener() { return OnRaceContinueOffered.HasListeners(); }

// Bonuses, scores, positions
EVENT(InRaceBonusActivationStateChanged, Ref<InRaceBonusController_Base>, bool);
EVENT(InRaceBonusAwarded, Ref<InRaceBonusController_Base>, int);  // points
EVENT(RiskScoreComboHit, InGameBonusType, int, bool);             // gained; whether it drives the combo
EVENT(UpdatePositionTexts);

// Sound; times in seconds
EVENT(FadeCarMasterAudio, bool, float);                       // out; within
EVENT(SetCarAudioEnvironment, float, float, float);           // low-pass in Hz, reverberation in dB; within
EVENT(RaceAudioZoneChanged, RaceAudioZoneKind, bool, float);  // entered; within

// The end of a race, in this order
EVENT(RaceCategoryUpdatedAfterRace, Ref<RaceCategoryListHolder_SO>, RaceType, RaceCategory, CarClass, bool);  // won
EVENT(GameOverSnapshotsTaken);
EVENT(GameOverSnapshotPhaseEnded);
EVENT(GameOverViewCovered);
EVENT(ReleaseRaceWorld);
EVENT(RaceWorldReleased);

EVENT(CinematicIntroCamEnded);

// Account and saves in the cloud
EVENT(CloudGetProfileSuccess);
EVENT(CloudLoginSuccess);
EVENT(CloudLoginFail);
EVENT(SavedDataLoadSuccess, std::string, std::string);  // the save, when it was made
EVENT(SavedDataLoadFail);
EVENT(SaveDataToCloud, bool);  // whether it worked
EVENT(UpdatePushNotificationSettings);

}  // namespace Quenbrel::InGameSystem::EventManager
