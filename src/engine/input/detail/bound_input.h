#pragma once

#include "engine/input/action.h"
#include "engine/input/composite.h"
#include "engine/input/processor.h"

// A binding with the controls that it has found, or a composite with those of its parts.
class BoundInput : public CompositeParts {
public:
    using Processors = std::vector<Ref<InputProcessor>>;

    explicit BoundInput(const InputBinding& binding);
    void AddControls(std::vector<Control*> found);
    void AddPart(const InputBinding& part, std::vector<Control*> found);
    void SetActionProcessors(const Processors& more) { processors.insert(processors.end(), more.begin(), more.end()); }

    InputValue Read() const;          // after all processors
    float Magnitude() const;          // 0 at rest
    const Control* Moved() const;     // the control that is moved most; null at rest
    template <class Use>
    void ForEachControl(Use use) const {
        for (const Part& part : parts)
            for (Control* control : part.controls) use(*control);
    }

    // "Press" on the binding or on its action.
    struct Press {
        float point = 0.5f;
        int behavior = 0;             // performs when it goes down 0, when it is let go 1, both 2
    };
    static std::optional<Press> ReadPress(const std::string& text);
    std::optional<Press> press;
    bool pressed = false;

    bool skipsMouseTouch = false;     // the action hears the mouse itself

    InputValue Value(size_t part) const override;
    std::span<Control* const> Controls(size_t part) const override { return parts[part].controls; }
    bool IsButton(size_t part) const override;
    int PressedAt(size_t part) const override;

private:
    struct Part {
        std::vector<Control*> controls;
        std::vector<std::shared_ptr<Processors>> processors;  // of each control
    };
    InputValue Value(const Control& control) const { return skipsMouseTouch && control.IsByMouse() ? InputValue() : control.Value(); }
    const Control* Strongest(const Part& part) const;

    Ref<InputComposite> composite;
    std::vector<Part> parts;          // just one without a composite
    Processors processors;
};
