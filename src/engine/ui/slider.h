#pragma once

#include "engine/events/stored_event.h"
#include "engine/ui/selectable.h"

// A value between two ends, chosen by dragging, or by keys and pad.
class Slider : public Selectable, public PotentialDragHandler, public DragHandler {
public:
    Ref<RectTransform> fill;          // reaches from the start to the value, by its anchors
    Ref<RectTransform> handle;        // stands at the value, by its anchors
    Axis axis = Axis::Horizontal;
    bool reversed = false;            // starts at the right, or at the top
    StoredEvent<float> OnChanged;

    float Value() const { return value; }
    virtual void Set(float next, bool tell = true);  // kept between the ends
    float Least() const { return least; }
    float Most() const { return most; }
    void SetRange(float least, float most);
    bool WholeNumbers() const { return wholeNumbers; }
    void SetWholeNumbers(bool on);
    float Part() const;               // 0 to 1
    void SetPart(float part) { Set(Lerp(least, most, part)); }

    void OnEnable();
    void OnPointerDown(PointerEvent& event) override;
    void OnPotentialDrag(PointerEvent& event) override { event.usesDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;
    bool OnMove(Vector2 direction) override;

protected:
    void ShowValue();

private:
    void Follow(const PointerEvent& event);

    float value = 0, least = 0, most = 1;
    bool wholeNumbers = false;
};
