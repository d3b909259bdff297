// Small things that move scenery, or only mark it.
#pragma once

#include "engine/events/stored_event.h"
#include "engine/objects/scene_object.h"

class Camera;

// Always lies flat before the camera.
class Billboard : public Component {
public:
    Ref<Camera> cam;  // none: the main one

    void Start();
    void LateUpdate();
};

// Turns slowly about its own y axis.
class Rotate : public Component {
public:
    void Update();
};

// Tells a number that runs from 0 to 1, again and again.
class Timer : public Component {
public:
    float timerMin = 3, timerMax = 10;  // s: its period is drawn from between them
    float timer = 10;                   // s, the period
    bool randomStart = false;
    StoredEvent<float> timerEvent;

    float TheTime() const { return time; }
    void SetTheTime(float value);  // above 1: 0

    void Start();
    void Update();

private:
    float time = 0;
};

class DisableGizmos : public Component {};

// Notes what a stand-in in a scene is meant to become.
class LandmarkPlaceholder : public Component {
public:
    std::string landmarkName;
    float realSizeMeters = 0;
    std::string note;
};
