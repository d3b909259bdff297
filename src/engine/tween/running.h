#pragma once

#include "engine/tween/tween.h"

// All tweens that exist, and among them those that move.
class Tweens {
public:
    static std::vector<Ref<Tween>> Of(const Ref<Object>& target);  // an object stands for its components too
    static std::vector<Ref<Tween>> Named(std::string_view id);
    static int Count();         // those that move
    static void Step(bool late);

private:
    friend class Tween;
    friend class Sequence;
    static void Register(Tween& tween);
    static void Unregister(Tween& tween);
    static void List(Tween& tween);
    // Lets go of the functions of an ended tween, which may be the ones that run just now.
    static void ReleaseSoon(Tween& tween);
    static void StepOne(Tween& tween, double delta);
    template <class Fits>
    static std::vector<Ref<Tween>> Where(Fits fits);
};
