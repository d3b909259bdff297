#pragma once

#include "ui/framework/core/element_base.h"

class CounterTimeTextSetter;
class UnbiasedTimerObject;

// A countdown that is seen only while its timer runs.
class UnbiasedTimerNewUI : public ElementBaseUpdate {
public:
    List<Ref<SceneObject>> sceneObjectsActiveWhenTimerIsActive;
    Ref<CounterTimeTextSetter> counterTimeTextSetter;

    void SetUnbiasedTimerObject(const Ref<UnbiasedTimerObject>& timer);  // may be empty

    void OnEnableInit() override;
    void OnDisableInit() override;
    void UpdateInit(float deltaTime) override;

private:
    void Listen(bool on);
    void OnUserHasSeen() { SetUnbiasedTimerObject(nullptr); }
    void ShowWhileRunning();

    Ref<UnbiasedTimerObject> unbiasedTimerObject;
};
