#include "engine/assets/recipe.h"

DESCRIBE(Recipe) {}

const Ref<Object>& Recipe::Product() {
    if (product) return product;
    if (std::exchange(making, true)) throw ContentError(name + ": what it makes needs itself");
    try {
        product = Make();
    } catch (...) {
        making = false;
        throw;
    }
    making = false;
    return product;
}
