// The copying of a tree of objects, bit by bit.
#pragma once

#include "engine/objects/life.h"

class TreeCopy {
public:
    TreeCopy(const SceneObject& original, Transform* parent, Scene* scene, Copies& by);
    bool Step();  // one object, and when all are there, the members of one. False when it is complete; no hook has run
    SceneObject* Root() const { return made.front().copy; }

private:
    struct Made {
        const SceneObject* original;
        SceneObject* copy;
    };
    struct Waiting {
        const SceneObject* original;
        Transform* parent;
    };
    void Make(Waiting next);

    Scene* scene;
    Copies& by;
    std::vector<Waiting> waiting;
    std::vector<Made> made;
    size_t filled = 0;
};

// As Clone of a template, with so many milliseconds of work in a frame. `copy` is there at once, and sleeps until the end;
// whoever ends it before that ends the work too.
Routine CloneInSlices(Ref<SceneObject> original, Vector3 position, Quaternion rotation, Transform* parent, float milliseconds,
                      Ref<SceneObject>& copy);
