// What reshapes a value between the control and the action. Documents name them with their members: "Scale(factor=3)".
#pragma once

#include "engine/input/control.h"
#include "engine/members/describe.h"

class InputProcessor : public Object {
public:
    virtual InputValue Process(InputValue value) const = 0;

    template <class T>
    struct Registration {
        explicit Registration(const char* name) { Register(name, typeid(T)); }
    };
    // Those that a text names, in its order. What nobody has registered is left out, with a warning.
    static std::vector<Ref<InputProcessor>> Read(std::string_view text);

private:
    static void Register(std::string name, const std::type_info& type);
};
