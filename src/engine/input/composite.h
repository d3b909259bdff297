// A binding made of several controls: two keys that act as an axis, a direction while a button is held.
#pragma once

#include "engine/input/control.h"
#include "engine/members/describe.h"

// What the parts of a composite read at present. Parts are counted as the composite lists them.
class CompositeParts {
public:
    virtual ~CompositeParts() = default;
    virtual InputValue Value(size_t part) const = 0;          // of the control that is moved most
    virtual std::span<Control* const> Controls(size_t part) const = 0;
    virtual bool IsButton(size_t part) const = 0;
    virtual int PressedAt(size_t part) const = 0;             // counts up with each press of any part; 0: not pressed

    float Axis(size_t part) const { return Value(part).As<float>(); }
    bool IsPressed(size_t part) const { return Value(part).Magnitude() >= 0.5f; }
};

// A class of its own registers itself under the name that documents use, and describes its parameters as members:
//
//     static const InputComposite::Registration<PinchingComposite> registered("Pinching");
class InputComposite : public Object {
public:
    virtual std::span<const std::string_view> Parts() const = 0;   // their names, whatever the case
    virtual InputValue Read(const CompositeParts& parts) const = 0;
    // How far it is moved, which decides between the bindings of an action. At rest it never counts.
    virtual float Magnitude(const CompositeParts& parts) const { return Read(parts).Magnitude(); }

    template <class T>
    struct Registration {
        explicit Registration(const char* name) { Register(name, typeid(T)); }
    };
    static Ref<InputComposite> Read(std::string_view text);        // empty when nobody has registered it

private:
    static void Register(std::string name, const std::type_info& type);
};
