// What one pass through the cones has different: "off+ts33+shots".
#pragma once

#include "engine/core.h"

class Collider;
class RaceCameraDynamics;
class RigidBody;

class ConeArm {
public:
    ConeArm() = default;
    explicit ConeArm(std::string_view text);

    std::string Name;  // without "+shots"
    bool Shots = false;
    bool PassesThrough = false;  // cars and cones do not collide
    bool Has(std::string_view modifier) const { return modifiers.Contains(std::string(modifier)); }

    struct Things {
        Ref<RigidBody> car;
        Ref<RaceCameraDynamics> dynamics;
        const List<Ref<Collider>>& cones;
    };
    void Apply(const Things& things);
    void Undo();

private:
    template <class Get, class Set, class T>
    void Change(Get get, Set set, T next) {
        undo.push_back([set, was = T(get())] { set(was); });
        set(next);
    }

    List<std::string> modifiers;
    std::vector<std::function<void()>> undo;
};
