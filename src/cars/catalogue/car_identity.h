// Makers, models and groups of cars. The numbers stand in saves and remote data; what the player reads stands in
// CarSystemConstantsHolder_SO.
#pragma once

// clang-format off
enum class CarGroup { AllCars, DClassCars, CClassCars, BClassCars, AClassCars, SClassCars, StarterCars, PlayerCars };

enum class CarManufacturer {
    GENERIC, Vossler, Evade, McLeroy, Meireles, Sansan, Turtle, Pessi, PoliceCar, Ambulance, Dasaudo, Seyon, Caldera, Kaisi,
    Halvorn, Granger, Zavier, Kingslei, Vandall, Dancelotti, Mexi, Callister = 22, Krones, Torque, Sonari, Tokiota
};

// A thousand times the maker, and a number within it.
enum class CarModel {
    GenericClassicMuscleCar = 0,
    VosslerRegent10 = 1000, VosslerTeroR5,
    EvadeSarj = 2000,
    McLeroyArtist2022 = 3000,
    MeirelesRally = 4000,
    SansanSalF15 = 5003,
    TurtlePopsicle = 6000,
    PessiSprintCab = 7000,
    PoliceCarPoliceCar = 8000,
    AmbulanceAmbulance = 9000,
    DasaudoClubGT = 10000,
    SeyonRikuS = 11000, SeyonArashiMR,
    CalderaMarauder = 12000, CalderaVortexZ, CalderaVespera69, CalderaVortexR,
    KaisiDriftline = 13000, KaisiAzureR, KaisiRaijin,
    HalvornHarzCoupe = 14000, HalvornDreiEvo, HalvornZweiR, HalvornFalkenGT,
    GrangerWildlineR = 15000, GrangerIronline,
    ZavierArdente = 16000, ZavierMirageX,
    KingsleiSovereignS = 17000,
    VandallThunder440 = 18000,
    DancelottiFiamma = 19000, DancelottiNovaS,
    MexiAuora = 20000,
    CallisterHelion = 22000,
    KronesWald16 = 23000, KronesValenS, KronesObsidian,
    TorqueKlassikT = 24000, TorqueApexTurbo, TorqueClubR,
    SonariRallyRX = 25000,
    TokiotaHachiR = 26000, TokiotaKumoRZ
};
// clang-format on
