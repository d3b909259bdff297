// What an owner calls on the things that it owns, in an order of its own choosing. Many parts rely on that order; the engine's
// hooks know nothing of who owns whom.
#pragma once

class IMonoInit {  // of parts that are switched on and off
public:
    virtual ~IMonoInit() = default;
    virtual void FirstInit() = 0;  // once, before the first OnEnableInit
    virtual void OnEnableInit() = 0;
    virtual void OnDisableInit() = 0;
};

class ISubManager {  // of managers that belong to a general manager
public:
    virtual ~ISubManager() = default;
    virtual void InitAwake() = 0;  // once, before the first OnEnableInit
    virtual void OnEnableInit() = 0;
    virtual void OnDisableInit() = 0;
};

class IUpdateInit {
public:
    virtual ~IUpdateInit() = default;
    virtual void UpdateInit(float deltaTime) = 0;  // each frame
};

class IFixedUpdateInit {
public:
    virtual ~IFixedUpdateInit() = default;
    virtual void FixedUpdateInit(float deltaTime) = 0;  // each physics step
};

class ILateUpdateInit {
public:
    virtual ~ILateUpdateInit() = default;
    virtual void LateUpdateInit(float deltaTime) = 0;  // after the frame's updates
};
