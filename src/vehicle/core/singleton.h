#pragma once

#include "engine/objects/scene.h"
#include "vehicle/core/generic_component.h"

// A manager of which a scene has one.
template <class T>
class Torvex_Singleton : public Torvex_GenericComponent {
public:
    // The one in the open scenes; it is made when there is none.
    static const Ref<T>& Instance() {
        if (!instance) instance = Scenes::FindFirst<T>();
        if (!instance) instance = SceneObject::Make(TypeName(typeid(T)))->template Add<T>();
        return instance;
    }

private:
    static inline Ref<T> instance;
};
