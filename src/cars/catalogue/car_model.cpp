/*
 * Describes car models and their engine sounds to the asset system and works out the names and
 * logos shown for them. A model stores only enum values for its maker and itself; the readable
 * texts and the sprites are looked up in CarSystemConstantsHolder_SO. Where that holder is not
 * there, names fall back to the enum's spelling and logos to null. The engine's sounding revs take
 * a similar path, from the sound's own curve to a common one.
 */
#include "cars/catalogue/car_model.h"

#include "cars/catalogue/car_system_constants_holder.h"
#include "cars/catalogue/game_mode_element.h"
#include "cars/performance/performance_profile.h"
#include "engine/text/words.h"
#include "engine/ui/sprite.h"
#include "foundation/holders/car_constants_holder.h"

DESCRIBE_ENUM(CarGroup, AllCars, DClassCars, CClassCars, BClassCars, AClassCars, SClassCars, StarterCars, PlayerCars);
DESCRIBE_ENUM(CarManufacturer, GENERIC, Vossler, Evade, McLeroy, Meireles, Sansan, Turtle, Pessi, PoliceCar, Ambulance, Dasaudo,
              Seyon, Caldera, Kaisi, Halvorn, Granger, Zavier, Kingslei, Vandall, Dancelotti, Mexi, Callister, Krones, Torque,
              Sonari, Tokiota);
DESCRIBE_ENUM(CarModel, GenericClassicMuscleCar, VosslerRegent10, VosslerTeroR5, EvadeSarj, McLeroyArtist2022, MeirelesRally,
              SansanSalF15, TurtlePopsicle, PessiSprintCab, PoliceCarPoliceCar, AmbulanceAmbulance, DasaudoClubGT, SeyonRikuS,
              SeyonArashiMR, CalderaMarauder, CalderaVortexZ, CalderaVespera69, CalderaVortexR, KaisiDriftline, KaisiAzureR,
              KaisiRaijin, HalvornHarzCoupe, HalvornDreiEvo, HalvornZweiR, HalvornFalkenGT, GrangerWildlineR, GrangerIronline,
              ZavierArdente, ZavierMirageX, KingsleiSovereignS, VandallThunder440, DancelottiFiamma, DancelottiNovaS, MexiAuora,
              CallisterHelion, KronesWald16, KronesValenS, KronesObsidian, TorqueKlassikT, TorqueApexTurbo, TorqueClubR,
              SonariRallyRX, TokiotaHachiR, TokiotaKumoRZ);

DESCRIBE(GameModeTypeElementHolder) { FIELD(gameMode); }
DESCRIBE(CarSound_SO) {
    FIELD(soundReference);
    // May be empty because SoundingRevs then turns to the common curve.
    FIELD(streetAndDriftCurve).MayBeEmpty();
    FIELD(volume);
}
DESCRIBE(CarModel_SO) {
    FIELD(carClass);
    FIELD(rarity);
    FIELD(cardCounts);
    FIELD(carManufacturer);
    FIELD(carModel);
    FIELD(carGroups);
    FIELD(carDefaultThumbnail);
    FIELD(carLargeImage);
    FIELD(isCarElectric);
    FIELD(assetReference);
    FIELD(carSoundSo).MayBeEmpty();
    FIELD(performanceProfile);
    FIELD(isPlaceholder);
    FIELD(inGame);
}

// Tries the sound's own curve, then the common asset "SoundingRevs". With neither, the share comes
// back unchanged, so 0.5 sounds at 0.5.
float CarSound_SO::SoundingRevs(float share) const {
    const auto& curve = streetAndDriftCurve ? streetAndDriftCurve : Assets::Load<AnimationCurve_SO>("SoundingRevs");
    return curve ? curve->Evaluate(share) : share;
}

// The holder is tested because a name may be asked for without one; the enum's name then stands
// in, so the result is still readable.
std::string CarModel_SO::CarBrandString() const {
    const auto& constants = CarSystemConstantsHolder_SO::Instance();
    return constants ? constants->GetManufacturerName(carManufacturer) : EnumName(carManufacturer);
}

std::string CarModel_SO::CarModelString() const {
    const auto& constants = CarSystemConstantsHolder_SO::Instance();
    return constants ? constants->GetModelName(carModel) : EnumName(carModel);
}

// Brand "Vossler" and model "Regent" give "Vossler Regent". If the two differ only in case, as
// "Ambulance" and "ambulance", the model's spelling is used alone, so the word is not shown twice.
std::string CarModel_SO::FullCarName() const {
    const std::string brand = CarBrandString(), model = CarModelString();
    return EqualIgnoringCase(brand, model) ? model : brand + " " + model;
}

// Null when there is no holder or it knows no such maker, so whoever draws the logo must be ready
// for that.
Ref<Sprite> CarModel_SO::CarBrandSmallLogo() const {
    const auto& constants = CarSystemConstantsHolder_SO::Instance();
    return constants ? constants->GetManufacturerSmallLogo(carManufacturer) : nullptr;
}

Ref<Sprite> CarModel_SO::CarBrandBigLogo() const {
    const auto& constants = CarSystemConstantsHolder_SO::Instance();
    return constants ? constants->GetManufacturerLargeLogo(carManufacturer) : nullptr;
}
