/*
 * Times two basic services of the engine: calling components in each frame, and turning objects
 * into save text and back. The save figures fill a garage of small types, whose descriptions give
 * the saved members and their short keys, and relate the time to the length of the text. The hook
 * figure compares frames of one scene as objects are added to it.
 */
#include "engine/app/loop.h"
#include "engine/members/describe.h"
#include "engine/objects/scene.h"
#include "measure.h"

namespace {

struct Busy : Component {
    int count = 0;
    void Update() { ++count; }
};
// Has no Update, so it shows what an object costs that has nothing to do in a frame.
struct Idle : Component {};

struct Upgrade : Object {
    int level = 3;
    float factor = 0.1f;
    std::string name = "Engine stage 3";
    bool owned = true;
};
DESCRIBE(Upgrade) {
    Field("level", &Upgrade::level).Saved("l");
    Field("factor", &Upgrade::factor).Saved("f");
    Field("name", &Upgrade::name).Saved("n");
    Field("owned", &Upgrade::owned).Saved("o");
}
struct Car : Object {
    std::string id;
    List<Ref<Upgrade>> upgrades;
    OrderedMap<int, float> best;
    std::string Id_() const { return id; }
};
DESCRIBE(Car) {
    Field("id", &Car::id).Saved();
    Field("upgrades", &Car::upgrades).Saved("up").ReplaceOnRead();
    Field("best", &Car::best).Saved("be");
    MatchedBy("id", &Car::Id_, "d");
}
struct Garage : Object {
    List<Ref<Car>> cars;
};
DESCRIBE(Garage) { Field("cars", &Garage::cars).Saved("it"); }

// About a megabyte when written.
Ref<Garage> MakeGarage() {
    Ref<Garage> garage = New<Garage>();
    // This makes 16,000 upgrades and 20,000 entries in the maps.
    for (int i = 0; i < 2000; ++i) {
        Ref<Car> car = New<Car>();
        car->id = "car_" + std::to_string(i);
        for (int u = 0; u < 8; ++u) car->upgrades.push_back(New<Upgrade>());
        for (int b = 0; b < 10; ++b) car->best[b] = static_cast<float>(b) * 1.37f;
        garage->cars.push_back(car);
    }
    return garage;
}

MEASURE("hooks") {
    Ref<Scene> scene = Scenes::Create("Hooks");
    auto frame = [] { return SecondsOf([] { Loop::RunFrame(); }) * 1000; };
    double empty = frame();
    for (int i = 0; i < 10'000; ++i) SceneObject::Make("")->Add<Idle>();
    double idle = frame();
    // The idle objects stay, so the last frame carries both kinds. With 0.1, 0.3 and 0.9 ms for
    // the three frames, 0.2 is printed for the idle ones and 0.8 returned for all.
    for (int i = 0; i < 10'000; ++i) SceneObject::Make("")->Add<Busy>();
    double busy = frame();
    Scenes::Unload(scene);
    std::printf("hooks-idle: %.4g ms\n", idle - empty);
    return {busy - empty, "ms"};
}

MEASURE("save-write") {
    Ref<Garage> garage = MakeGarage();
    size_t bytes = ToJson(*garage, Dialect::Save).size();
    // Per million bytes: 5 ms for 1,250,000 bytes gives 4.
    return {SecondsOf([&] { ToJson(*garage, Dialect::Save); }) * 1000 * 1e6 / static_cast<double>(bytes), "ms/MB"};
}

MEASURE("save-read") {
    Ref<Garage> garage = MakeGarage();
    std::string text = ToJson(*garage, Dialect::Save);
    // Parsing is part of the time. Each call reads into the garage that the text came from, so its
    // cars are already there.
    return {SecondsOf([&] { FromJson(*garage, Json::Parse(text), Dialect::Save); }) * 1000 * 1e6 / static_cast<double>(text.size()), "ms/MB"};
}

}  // namespace
