// What is plugged into a screen or a pop-up to give it one more behaviour while it is shown:
//
//     { "kind": "ViewManagerBase", "viewComponentDatas": [{ "kind": "PauseGameEvent" }] }
//
// Those who hear of them count the requests: an effect begins with the first one and ends with the last.
#pragma once

#include "engine/core/object.h"
#include "foundation/init/hooks.h"

class QuenbrelUIComponent : public Object, public IMonoInit {
public:
    bool isInited = false;
    bool Disabled = false;  // its owner never enables it
    bool Enabled = false;

    virtual bool InitAfterShow() const { return false; }  // a pop-up enables it only when it has come in
    void FirstInit() override {}
    void OnEnableInit() override;
    void OnDisableInit() override { Enabled = false; }
    void DealWithFirstInit();
};

class ViewComponent : public QuenbrelUIComponent {};
class PopUpComponent : public QuenbrelUIComponent {};

// One that asks for something when it is enabled, and takes that back when it is disabled.
template <class Base = QuenbrelUIComponent>
class RequestingComponent : public Base {
public:
    void OnEnableInit() override {
        Base::OnEnableInit();
        Request(true);
    }
    void OnDisableInit() override {
        Base::OnDisableInit();
        Request(false);
    }

protected:
    virtual void Request(bool on) = 0;
};

class BlurryBackgroundView : public RequestingComponent<> {
    void Request(bool on) override;
};

// The world is not drawn behind it.
class FullscreenUIView : public RequestingComponent<> {
public:
    bool InitAfterShow() const override { return true; }

private:
    void Request(bool on) override;
};

// No camera runs behind it.
class OnlyUIView : public RequestingComponent<> {
    void Request(bool on) override;
};

class PauseGameEvent : public RequestingComponent<> {
    void Request(bool on) override;
};

// The screens beneath the pop-up make room.
class DisableViewCanveses : public RequestingComponent<PopUpComponent> {
    void Request(bool on) override;
};
