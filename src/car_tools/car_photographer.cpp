/*
 * Photographs each car of the catalogue and then each option of the customization groups named in
 * the shots, and quits the program. Start walks through both lists; for each picture Spawn
 * replaces the car, Start places the camera, and Save writes a PNG and a sprite description. The
 * car member is shared between these steps and is only valid once Spawn has been awaited. Pictures
 * are rendered at twice their size and halved by Developed, which smooths the edges.
 */
#include "cars/catalogue/all_cars_database.h"
#include "cars/catalogue/car_model.h"
#include "cars/looks/car_customization_manager.h"
#include "cars/looks/customization_group.h"
#include "cars/spawning/car_instantiate_helper.h"
#include "engine/app/loop.h"
#include "engine/render/camera.h"
#include "engine/render/lod_group.h"
#include "engine/render/renderer.h"
#include "engine/render/texture.h"
#include "engine/storage/files.h"
#include "engine/text/format.h"
#include "foundation/graphics/blob_shadow_settings.h"
#include "presentation/car_references.h"

// Takes the pictures of all cars, rims and spoilers that cards and buttons show, and ends the program.
class CarPhotographer : public Component {
public:
    struct Shot {
        CustomizationType type = CustomizationType::Rim;
        std::string subject;  // the object on the car
        Vector3 from, aim;    // counted from it
        bool alone = false;   // without the rest of the car
    };
    Ref<Camera> camera;
    Ref<CarDatabase_SO> model;                         // that wears the options ...
    OrderedMap<CustomizationType, std::string> looks;  // ... in colours that show them well
    List<Shot> shots;

    Routine Start();

private:
    Routine Spawn(Ref<CarDatabase_SO> definition);
    void Save(const std::string& sprite, const std::string& beside, int width, int height);

    // Kept after spawning, because the next Spawn releases the old car through it.
    Ref<CarInstantiateHelper> spawner;
    Ref<SceneObject> car;
};

DESCRIBE(CarPhotographer::Shot) {
    FIELD(type);
    FIELD(subject);
    FIELD(from);
    FIELD(aim);
    FIELD(alone);
}
DESCRIBE(CarPhotographer) {
    FIELD(camera);
    FIELD(model);
    FIELD(looks);
    FIELD(shots);
}

namespace {

// Half as large, and with plain colours where the camera has multiplied them by their alpha.
Image Developed(const Image& negative) {
    Image image(negative.width / 2, negative.height / 2);
    for (int y = 0; y < image.height; ++y)
        for (int x = 0; x < image.width; ++x) {
            Color sum = Color::Clear();
            // i runs through a block of two by two pixels: the offsets are (0,0), (1,0), (0,1) and
            // (1,1).
            for (int i = 0; i < 4; ++i) sum = sum + negative.ColorAt(x * 2 + i % 2, y * 2 + i / 2);
            // Dividing by the summed alpha undoes the multiplication. Two opaque red pixels and
            // two clear ones sum to red 2 and alpha 2, which gives red 1 with alpha 2 / 4 = 0.5.
            // Blocks with almost no alpha become clear, which also avoids dividing by zero.
            image.SetColor(x, y, sum.a > 0.02f ? (sum * (1 / sum.a)).WithAlpha(sum.a / 4) : Color::Clear());
        }
    return image;
}

}  // namespace

Routine CarPhotographer::Start() {
    co_await Seconds(1);  // to open the scene and leave it again writes nothing
    const AllCarsDatabase_SO& all = *AllCarsDatabase_SO::Instance();
    BlobShadowSettings::SetMode(BlobShadowMode::Legacy);  // the other kind is not seen in pictures taken between frames
    for (const auto* cars : {&all.items, &all.extraCars})
        for (const auto& definition : *cars) {
            co_await Spawn(definition->Clone(true));
            // Each car prefab carries its own place for the camera, so large and small cars are
            // both framed well.
            const Transform& place = *car->Get<CarReferenceHolderOnCarPrefab>()->frontLeftCameraPosition;
            camera->transform->SetPose(place.Position(), place.Rotation());
            Save(definition->CarLargeImage(), definition->name, 512, 256);
        }
    BlobShadowSettings::SetMode(BlobShadowMode::Off);
    for (const Shot& shot : shots)
        for (const auto& option : model->customizationGroupDict.At(shot.type)->itemList) {
            const Ref<CarDatabase_SO> dressed = model->Clone(true);
            // The looks come first and the option second, so the option wins if looks also names
            // its type.
            for (const auto& [type, id] : looks) dressed->customizationGroupDict.At(type)->savedItemId = id;
            dressed->customizationGroupDict.At(shot.type)->savedItemId = option->ID();
            co_await Spawn(dressed);
            // Searched anew for each option, since Spawn has replaced the car. The name must exist
            // on it, because the result is used unchecked.
            const Transform& subject = *car->transform->FindDeep(shot.subject);
            for (const auto& renderer : car->GetAllInChildren<Renderer>())
                renderer->forcedOff = shot.alone && !renderer->transform->IsChildOf(&subject);
            // Both offsets are added along the axes of the world and do not turn with the object.
            // The aim is counted from the object too, not from the camera.
            camera->transform->SetPosition(subject.Position() + shot.from);
            camera->transform->LookAt(subject.Position() + shot.aim);
            Save(option->customizationItemProperties->ThumbnailImage(), EnumName(shot.type) + " " + option->ID(), 128, 128);
        }
    Loop::Quit();
}

Routine CarPhotographer::Spawn(Ref<CarDatabase_SO> definition) {
    if (spawner) spawner->ReleaseInstance();
    // Without this the wait below could end at once on the car that has just been released.
    car = nullptr;
    spawner = New<CarInstantiateHelper>(definition, CarPlayerType::PLAYER, nullptr,
                                        [this](Ref<SceneObject> spawned) { car = spawned; });
    co_await Until([this] { return car && car->Get<CarCustomizationManager>()->IsCustomizationApplied(); });
    co_await NextFrame();
    // Level 0 is the most detailed one; forcing it keeps the camera's distance from choosing a
    // coarser shape.
    for (const auto& levels : car->GetAllInChildren<LodGroup>()) levels->ForceLevel(0);
}

void CarPhotographer::Save(const std::string& sprite, const std::string& beside, int width, int height) {
    const Ref<RenderTarget> film = New<RenderTarget>(width * 2, height * 2);
    camera->Render(*film);
    // The picture goes into the folder of the asset named by beside: for "cars/a/b.json" the part
    // up to the last slash is "cars/a/", and sprite follows.
    const std::string neighbour = Assets::FileOf(beside, ".json"), path = neighbour.substr(0, neighbour.rfind('/') + 1) + sprite;
    if (!Developed(film->Read()).Save(path + " Texture.png")) LogError("The picture " + path + " cannot be written");
    // The doubled braces come out as single ones. The texture name repeats the " Texture" ending
    // of the PNG above, and the two must stay equal.
    Files::Write(path + ".json", Format("{{ \"kind\": \"Sprite\", \"texture\": \"@{0} Texture\" }}\n", sprite));
}
