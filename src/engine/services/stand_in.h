// The base of local stand-ins for outside services. A whole one:
//
//     class LocalGreetings : public Greetings, StandIn {
//     public:
//         LocalGreetings() : StandIn("greetings") {}
//         Task<std::string> Greet(std::string name) override {
//             co_await Answer("Greet", Json::MakeObject({{"name", name}}));
//             co_return Fact("greeting", std::string("Hello")) + " " + name;
//         }
//     };
//     const Greetings::Default<LocalGreetings> local;
//
// It answers at once. Its section of the device file can change that, for all calls or for one of them:
//
//     "greetings": { "after": 2, "calls": { "Greet": { "fails": "nobody is there" }, "Wave": { "silent": true } } }
#pragma once

#include "engine/members/values.h"
#include "engine/routines/task.h"

class StandIn {
protected:
    enum class Reached { OverTheNetwork, OnTheDevice };  // without a network the first kind never answers
    explicit StandIn(std::string name, Reached reached = Reached::OverTheNetwork) : name(std::move(name)), reached(reached) {}

    const Json& Facts() const;  // what the device file says of it
    // One value of that, or `otherwise` when it says nothing. Throws ContentError when it says something else than a T.
    template <class T>
    T Fact(std::string_view fact, T otherwise) const {
        ReadFact(fact, TypeOf<T>(), &otherwise);
        return otherwise;
    }
    // Writes a call to services.log. Secrets stay out of what it came with.
    void Note(std::string_view call, const Json& with = {}) const;
    // Notes the call, and is done when its answer is due. Throws ServiceError when the device file wants it to fail.
    Task<> Answer(std::string call, Json with = {}) const;

    // What the service itself keeps between runs.
    Json Remembered(std::string_view key) const;
    void Remember(std::string_view key, Json value) const;

private:
    void ReadFact(std::string_view fact, const ValueType& type, void* value) const;

    std::string name;
    Reached reached;
};
