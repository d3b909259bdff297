/*
 * Turns a car's recipe into its template object. It first copies what it shares with another car,
 * then builds and keeps three skins, of which the coarser outer one also serves to lay out the
 * parts. The resulting values fill the shared blueprint, whose assets are made and kept before the
 * template itself.
 */
#include "cars/building/car_recipe.h"

#include "cars/building/blueprint.h"
#include "cars/building/car_layout.h"
#include "cars/performance/performance_profile.h"
#include "engine/assets/content.h"

DESCRIBE(CarRecipe) {
    FIELD(like).MayBeEmpty();
    FIELD(styling);
    FIELD(profile);
    FIELD(tyreWidth);
    FIELD(frontPlate);
    FIELD(rearPlate);
    FIELD(spoiler);
    FIELD(exhausts);
    FIELD(paint);
    FIELD(accent);
    FIELD(markings);
    FIELD(lightBar);
    FIELD(lights);
}

namespace {

constexpr float kShowCell = 0.04f, kRaceCell = 0.065f;              // m; the size of the body's triangles
constexpr float kShowTolerance = 0.0006f, kRaceTolerance = 0.003f;  // m

void PutOnLayer(SceneObject& car, int layer) {
    // Parts that already have a layer of their own keep it; just those on 0 follow the car.
    for (const auto& part : car.GetAllInChildren<Transform>(true))
        if (part->object->layer == 0) part->object->layer = layer;
}

}  // namespace

// Overwrites whatever this recipe had in these fields, so it has to run before anything reads the
// styling or the profile.
void CarRecipe::TakeOverLikeness() {
    styling = like->styling;
    profile = like->profile;
    tyreWidth = like->tyreWidth;
    frontPlate = like->frontPlate;
    rearPlate = like->rearPlate;
    spoiler = like->spoiler;
    exhausts = like->exhausts;
}

Ref<CarBodyMesh> CarRecipe::MakeBody(const std::string& level, float cell) const {
    // Markings go onto a copy, so the recipe's styling stays free of them and the cockpit skin
    // shows none. Their part is forced to the accent, whatever they name.
    CarStyling marked = styling;
    for (CarPatch marking : markings) {
        marking.part = CarPart::Accent;
        marked.details.push_back(marking);
    }
    const Ref<CarBodyMesh> body = New<CarBodyMesh>();
    // The cell also chooses the level of detail: exactly kShowCell brings seams, a floor and the
    // fine tolerance. A new size would count as the coarse kind.
    marked.Shape(*body, WheelRadiusOf(profile->rearTyre), cell == kShowCell);
    body->cell = cell;
    body->tolerance = cell == kShowCell ? kShowTolerance : kRaceTolerance;
    body->hasFloor = cell == kShowCell;
    body->OnLoaded();
    Assets::Keep(body, name + " Skin " + level);
    return body;
}

// What the roof and the pillars are taken from in the cockpit view. Its windows are larger: the true ones would hide a lane.
void CarRecipe::MakeCockpitSkin() const {
    const Ref<CarBodyMesh> body = New<CarBodyMesh>();
    // Shaping sets marks and glazing anew, so the changes below have to follow it.
    styling.Shape(*body, WheelRadiusOf(profile->rearTyre), false);
    body->marks.clear();
    body->glazing.pillar = 0.048f;
    body->glazing.roofFront -= 0.1f;
    body->cell = 0.035f;
    body->tolerance = kRaceTolerance / 2;
    body->OnLoaded();
    Assets::Keep(body, name + " Skin Cockpit");
}

Ref<Object> CarRecipe::Make() {
    if (like) TakeOverLikeness();
    MakeBody("LOD0", kShowCell);
    MakeCockpitSkin();
    const Json values = LayOutCar(*this, *MakeBody("LOD1", kRaceCell));
    const std::string file = Assets::FileOf("Car", ".blueprint");
    Json filled;
    // An error from reading or filling is passed on with the file and line, so that it can be
    // found in the blueprint.
    try {
        filled = FillBlueprint(ReadContentJson(file), values);
    } catch (const JsonError& error) {
        throw ContentError(file + ":" + std::to_string(error.line) + ": " + error.what());
    }
    for (const Json& own : filled["assets"].Items()) {
        const std::string& called = own["name"].AsText();
        Assets::Keep(MakeContent(own["is"], called), called);
    }
    const Ref<SceneObject> car = MakeContent(filled["template"], "Car.blueprint of " + name).As<SceneObject>();
    PutOnLayer(*car, car->layer);
    return car;
}
