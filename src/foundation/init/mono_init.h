// The usual bases of things with an owner.
#pragma once

#include "engine/objects/component.h"
#include "foundation/init/hooks.h"

// Sets itself up once. Overrides call their base first, then listen to events or begin their work, and stop it again.
template <class Base>
class InitOnce : public Base, public IMonoInit {
public:
    bool isInited = false;  // FirstInit has run
    bool Enabled = false;   // between OnEnableInit and OnDisableInit

    void FirstInit() override {}
    void OnEnableInit() override {
        DealWithFirstInit();
        Enabled = true;
    }
    void OnDisableInit() override { Enabled = false; }

    // Sets it up without switching it on.
    void DealWithFirstInit() {
        if (isInited) return;
        FirstInit();
        isInited = true;
    }
};

class MonoInit_Base : public InitOnce<Component> {};
class MonoInit_Update_Base : public MonoInit_Base, public IUpdateInit {};
class ElementClassBase : public InitOnce<Object> {};  // for what is no component

class SubManager : public Component, public ISubManager {
public:
    void InitAwake() override {}
    void OnEnableInit() override {}
    void OnDisableInit() override {}
};
