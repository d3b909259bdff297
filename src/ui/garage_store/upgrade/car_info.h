// What the menus tell of one car: its names, class, vehicle points and picture.
#pragma once

#include "foundation/events/subscriptions.h"
#include "foundation/types/cars.h"
#include "ui/framework/core/element_base.h"

class CarClassUI;
class CarDatabase_SO;
class CarModel_SO;
class Graphic;
class Label;
class Picture;
class Sprite;
class SpriteUIAddressedAtlas;
class TextNumberAnimator;

// A member of whatever shows a car. Any of its parts may be missing.
struct CarInfoBaseUI {
    Ref<Label> carNameText;  // the model; without a brand text the whole name
    Ref<Label> carBrandText;
    Ref<CarClassUI> carClassUI;
    Ref<SpriteUIAddressedAtlas> carImage;
    bool useLargeCarImage = false;
    bool useCurrentPictureIfAvailable = false;  // the player's own picture of it
    Ref<Picture> carLogoImage;
    bool useBigLogo = false;
    Ref<Label> carVPText;
    Ref<Graphic> rarityColorBGImage;
    Ref<Label> rarityText;

    void Init(const Ref<CarDatabase_SO>& car) const;  // none changes nothing
    void Init(const Ref<CarModel_SO>& model) const;
    void SetCarImageOverride(const Ref<Sprite>& sprite) const;
    void SetCarClass(CarClass carClass) const;
    void SetCarVPText(float vehiclePoint) const;
    void OnDisableInitInternal() const;
};

// Which wheels a car drives. Either part may be missing.
struct DrivetrainUI {
    Ref<Picture> drivetrainImage;
    Ref<Label> drivetrainText;
    Ref<Sprite> fwdSprite, rwdSprite, awdSprite;

    void Init(const CarDatabase_SO& car) const;
};

// An element that shows one car, and keeps no copy of what it shows.
class CarUI_ElementBase : public ElementBase {
public:
    Ref<CarDatabase_SO> activeCar;

    void OnEnableInit() override;
    void OnDisableInit() override;
    virtual void SetActiveCar(Ref<CarDatabase_SO> car, bool updateView);
    virtual void SetActiveCarValues() = 0;

protected:
    // Until it is disabled, it redraws whenever one of these events names its car.
    template <class... Events>
    void RedrawOn(Events&... events) {
        const auto redraw = [this](const Ref<CarDatabase_SO>& car, auto&&...) {
            if (car == activeCar) SetActiveCarValues();
        };
        (subscriptions.Add(events, {this, redraw}), ...);
    }

    Subscriptions subscriptions{this};  // end when it is disabled
};

// Shows another car only when it is enabled the next time.
class CarCardUIBase : public CarUI_ElementBase {
public:
    CarInfoBaseUI carInfoBaseUI;

    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetActiveCarValues() override {}
};

// Follows the upgrades of its car.
class CarInfoUI : public CarUI_ElementBase {
public:
    CarInfoBaseUI carInfoBaseUI;
    Ref<TextNumberAnimator> currentVPTextNumberAnimator;  // may be empty

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void SetActiveCarValues() override { carInfoBaseUI.Init(activeCar); }

private:
    void CountVehiclePoints(const Ref<CarDatabase_SO>& car);
};

// Shows whichever car is the active one.
class ActiveCarInfoUI : public ElementBase {
public:
    Ref<CarInfoUI> carInfoUI;
    Ref<CarUI_ElementBase> carSpecStatsUI;  // may be empty

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnActiveCarChanged(Ref<CarDatabase_SO> car);

    Subscriptions subscriptions{this};
};
