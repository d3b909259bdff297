// A screen of 1280 by 720 pixels with a canvas as large, and hands that touch it.
#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/pointer_input.h"
#include "support/engine_test.h"

class InterfaceTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        UiInput::Now() = {};
        root = RectTransform::Make("Screen", nullptr, false);
        canvas = root->object->Add<Canvas>();
        canvas->referenceSize = {1280, 720};
        root->object->Add<Raycaster>();
        root->object->SetActive(true);
    }
    void TearDown() override {
        UiInput::Now() = {};
        EngineTest::TearDown();
    }

    // A control of that size whose lower left corner lies there.
    template <class T>
    Ref<T> Place(Rect rect, RectTransform* parent = nullptr) {
        Ref<RectTransform> place = RectTransform::Make("Control", parent ? parent : root.Get());
        place->SetAt(RectAt::BottomLeft);
        place->SetAnchoredPosition({rect.x, rect.y});
        place->SetSizeDelta({rect.width, rect.height});
        return place->object->Add<T>();
    }

    static void Touch(Vector2 at, bool pressed = true, int finger = 0) {
        List<UiPointer>& pointers = UiInput::Now().pointers;
        std::erase_if(pointers, [&](const UiPointer& pointer) { return pointer.id == finger; });
        UiPointer pointer;
        pointer.id = finger, pointer.position = at, pointer.pressed = pressed;
        pointers.push_back(pointer);
        RunFrames();
        if (!pressed) std::erase_if(pointers, [&](const UiPointer& one) { return one.id == finger; });
    }
    static void Tap(Vector2 at, int finger = 0) {
        Touch(at, true, finger);
        Touch(at, false, finger);
    }
    static void Push(Vector2 direction) {
        UiInput::Now().navigate = direction;
        RunFrames();
        UiInput::Now().navigate = {};
        RunFrames();
    }
    static void Submit() {
        UiInput::Now().submit = true;
        RunFrames();
        UiInput::Now().submit = false;
    }

    Ref<RectTransform> root;
    Ref<Canvas> canvas;
};
