// The three screens of the first scene. Each does one thing, and then tells the flow to go on.
#pragma once

#include "ui/framework/core/view_manager_base.h"

// Has the player asked for his consent. It waits for no answer: the loading screen does.
class ConsentViewManager : public ViewManagerBase {
public:
    void FirstInit() override;
};

// Waits until the managers of the game are ready.
class WaitSaveViewManager : public ViewManagerBase {
public:
    void OnEnableInit() override;

private:
    Routine WaitForManagers();
};

// Leads to the first scene that the player uses.
class LoadingUIViewManager : public ViewManagerBase {
public:
    void OnEnableInit() override;

private:
    Routine LoadSecondScene();
};
