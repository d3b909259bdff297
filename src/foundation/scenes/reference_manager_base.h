#pragma once

#include "engine/core/log.h"
#include "engine/objects/component.h"

// The base of what knows the important objects of a scene.
class ReferenceManager_Base : public Component {};

// The same, itself known everywhere:
//
//     class ReferenceManager_Store : public ReferenceManagerOf<ReferenceManager_Store> { ... };
template <class Self>
class ReferenceManagerOf : public ReferenceManager_Base {
public:
    static Ref<Self> Instance() { return instance; }  // empty while its scene is not there

protected:
    // False, and an error in the log, while there is another one.
    bool BecomeInstance(const std::string& name = "RSReferenceManager") {
        Self* self = static_cast<Self*>(this);
        if (instance && instance != self) return LogError(name + " is already on hierarchy!"), false;
        instance = self;
        return true;
    }

private:
    [[clang::no_destroy]] static inline Ref<Self> instance;
};
