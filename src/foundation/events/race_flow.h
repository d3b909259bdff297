// The course of a race: intro, start, checkpoints, gears, cameras, end.
#pragma once

#include "engine/math/vector.h"
#include "foundation/events/hub.h"
#include "foundation/types/races.h"
#include "foundation/types/settings.h"

class FloatVariable;
class IDravikProxy;
class Transform;

namespace Quenbrel::InGameSystem::Events::EventManager {

// Before the start
EVENT(RaceIntroStarted);
EVENT(CinematicSkippableChanged, bool);
inline bool IsCinematicSkippable = true;
inline void SetCinematicSkippable(bool skippable) { CinematicSkippableChanged(IsCinematicSkippable = skippable); }
EVENT(SetRaceType, RaceType);
EVENT(BurnoutBeforeRace, RaceType, bool);  // at full throttle
EVENT(StartWheelSpin);
EVENT(SkipCinematic);
EVENT(ShowButtonsBeforeRaceStart);
EVENT(RaceStarted);

// The end
EVENT(RaceIsOverForCar, Ref<Transform>, Ref<FloatVariable>);  // its time in seconds
EVENT(RaceEnd);
EVENT(StartGameOverCam);
EVENT(GameOverCameraIsDone);
EVENT(StartGameOverUISequence);
EVENT(RaceResultSet);
EVENT(GameOverSequenceFinished);
EVENT(QuitRace);
EVENT(ShowFinishLineObjects);
EVENT(PhotoFinishAreaEnter);
EVENT(PhotoFinishAreaExit);

// The player's car
EVENT(GearChangedTo, Ref<IDravikProxy>, int);
EVENT(PlayerCarUseNitro, bool);
EVENT(PlayerCarGearShift, GearShift);
EVENT(PlayerCarToggleNitro);
EVENT(ResetPlayerCar, Ref<Transform>);
EVENT(PlayerCarResetPlaced, Ref<Transform>, Vector3, Quaternion);
EVENT(PlayerCarCrash);
EVENT(SetCarBehaviour, Ref<Transform>, VehicleMode);
EVENT(BrakeZoneEntered, bool, Ref<Transform>, float);  // speed limit
EVENT(AirTimeCompleted);

// Checkpoints and speed traps
EVENT(CheckPointFoundByRaycast, Ref<Transform>, int);
EVENT(CheckPointPassed, Ref<Transform>, int);
EVENT(SpeedTrapGatePassed, int, float, float, float);  // trap; speed, target and average in km/h
EVENT(CheckPointEntered, int);
EVENT(RoadGuideSet, bool);

// Cameras
EVENT(ChangeCamera);
EVENT(LookBackCamera, bool);
QUERY(ChangeDravikCameraMode, std::string, std::string);  // changes to that mode and tells the one before
EVENT(ActivateDravikCamera, bool);
EVENT(ChangeDravikCameraFOV);

// Controls, ground, shade
EVENT(CarControlSettingTypeChanged, CarControlSettingType);
EVENT(GroundMaterialChange, GroundMaterialType, int, Ref<Transform>);  // wheel
EVENT(StopGroundParticle, int, Ref<Transform>);                        // wheel
EVENT(ShadowAreaEnter, Ref<Transform>);
EVENT(ShadowAreaExit, Ref<Transform>);

}  // namespace Quenbrel::InGameSystem::Events::EventManager
