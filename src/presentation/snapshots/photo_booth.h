// Where cards are taken: a small set far below the world, which is there only for a shot.
#pragma once

#include "foundation/events/subscriptions.h"
#include "presentation/snapshots/car_card_capture.h"

class AssetLoad;

class ICardResolveMaterialSource {
public:
    virtual ~ICardResolveMaterialSource() = default;
    virtual Ref<Material> CardResolveMaterial() const = 0;
};

// Takes in the car of which the hub tells, and puts it back.
class PhotoBooth : public Component, public ICardResolveMaterialSource {
public:
    Ref<Transform> CarPlacement;
    Ref<Material> cardResolveMaterial;
    Ref<SceneObject> lighting;  // inactive; for the shot it is a part of the car, and takes the place of the scene's

    Ref<Material> CardResolveMaterial() const override { return cardResolveMaterial; }

    void OnEnable();
    void OnDisable() { subscriptions.Clear(); }

private:
    void OnCarSnapshotProgressStarted(Ref<Transform> car);
    void OnCarSnapshotProgressFinished(Ref<Transform> car);

    Vector3 lastPosition;
    Quaternion lastRotation;
    Subscriptions subscriptions{this};
};

// One visit to the booth. Whenever it ends, the booth is gone and the cars have their shadows back:
//
//     PhotoBoothLoader booth;
//     co_await booth.Instantiate();
//     if (booth.ResolveMaterial()) booth.Shoot(*car, *card, 2);
class PhotoBoothLoader {
public:
    static constexpr const char* PhotoBoothAddress = "PhotoBooth";
    static constexpr Vector3 BoothPosition{0, -1000, 0};

    struct Shot {
        float milliseconds = 0;
        int isolatedLights = 0;

        std::string ToText() const;  // for the log, with the quality level
    };

    ~PhotoBoothLoader();

    Routine Instantiate();  // ends a frame after the booth has come, or when it cannot
    bool IsLoaded() const { return static_cast<bool>(instance); }
    Ref<Material> ResolveMaterial() const;  // empty: no card can be taken
    Shot Shoot(Transform& car, Texture& card, int supersample) const;

private:
    CarCardCapture::ShadowModeScope shadows = CarCardCapture::LegacyShadow();
    Ref<SceneObject> instance;
};

// Takes a card that nobody sees, so that the first real one need not wait for its shaders.
class PhotoBoothWarmup {
public:
    // Each of the three may be empty.
    static Routine Run(Ref<Transform> car, std::function<void(const std::string&)> sink, std::function<void()> failed);
};
