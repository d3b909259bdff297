// What the game asks of the world outside: services of other makers, and the device. Each stands behind an interface:
//
//     class Greetings : public Service<Greetings> {
//     public:
//         virtual Task<std::string> Greet(std::string name) = 0;
//     };
//     std::string answer = co_await Greetings::Get().Greet("Ida");
//
// This program comes with local stand-ins for all of them: see stand_in.h.
#pragma once

#include "engine/routines/task.h"

// The service did not do what was asked.
class ServiceError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

template <class Interface>
class Service {
public:
    using Maker = std::shared_ptr<Interface> (*)();

    virtual ~Service() = default;
    static Interface& Get() {
        if (!Current()) Current() = DefaultMaker()();
        return *Current();
    }
    // Puts another in its place; an empty one brings the default back, as new.
    static void Use(std::shared_ptr<Interface> other) { Current() = std::move(other); }

    // In the source file of the default: `static const Greetings::Default<LocalGreetings> local;`
    template <class Implementation>
    struct Default {
        Default() {
            DefaultMaker() = []() -> std::shared_ptr<Interface> { return std::make_shared<Implementation>(); };
        }
    };

private:
    static std::shared_ptr<Interface>& Current() {
        static std::shared_ptr<Interface> current;
        return current;
    }
    static Maker& DefaultMaker() {
        static Maker maker = nullptr;
        return maker;
    }
};
