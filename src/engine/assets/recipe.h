// A short description that stands for something larger: a car, a road, a chapter. Whoever asks for its name and wants
// something else than the recipe itself gets what it makes, which is made once, on first use.
//
//     class RoadRecipe : public Recipe {
//         Ref<Object> Make() override { return MakeContent(Json::MakeObject({{"children", Pieces()}}), name); }
//     };
#pragma once

#include "engine/assets/asset.h"

class Recipe : public DataAsset {
public:
    const Ref<Object>& Product();  // a data asset, or the root of a template

protected:
    virtual Ref<Object> Make() = 0;

private:
    Ref<Object> product;
    bool making = false;
};
