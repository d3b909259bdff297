/*
 * Shows chosen materials through projectors: up to four decals on the sides of the car and one
 * neon. Torvex_Projection drives a single projector, and the two managers choose its material and
 * remember that material's index in their list. Initialize turns saved indices back into
 * materials, Upgrade shows a new one and keeps it, and WriteTo passes the decal indices to the
 * loadout. The decal manager works through a table of sides, so its methods share one loop.
 */
#include "vehicle/damage_fx/customization/projections.h"

#include "engine/render/decal_projector.h"
#include "vehicle/core/settings.h"

DESCRIBE(Torvex_VehicleUpgrade_Decal) {}
DESCRIBE(Torvex_VehicleUpgrade_Neon) {}
DESCRIBE(Torvex_VehicleUpgrade_DecalManager) {
    FIELD(decalFront).MayBeEmpty();
    FIELD(decalBack).MayBeEmpty();
    FIELD(decalLeft).MayBeEmpty();
    FIELD(decalRight).MayBeEmpty();
    FIELD(decals);
    FIELD(decal_Null).MayBeEmpty();
}
DESCRIBE(Torvex_VehicleUpgrade_NeonManager) {
    FIELD(neons);
    FIELD(neon_Null).MayBeEmpty();
}

namespace {

using Decals = Torvex_VehicleUpgrade_DecalManager;

// Member pointers tie together what belongs to one side: its projector, its current index and its
// place in the loadout.
struct DecalSide {
    Ref<Torvex_VehicleUpgrade_Decal> Decals::*decal;
    int Decals::*index;
    int Torvex_CustomizationLoadout::*saved;
};
// The position in this table is the side number that callers pass, so the order of the rows must
// stay.
constexpr std::array<DecalSide, 4> kDecalSides = {{
    {&Decals::decalFront, &Decals::index_decalFront, &Torvex_CustomizationLoadout::decalIndexFront},
    {&Decals::decalBack, &Decals::index_decalBack, &Torvex_CustomizationLoadout::decalIndexBack},
    {&Decals::decalLeft, &Decals::index_decalLeft, &Torvex_CustomizationLoadout::decalIndexLeft},
    {&Decals::decalRight, &Decals::index_decalRight, &Torvex_CustomizationLoadout::decalIndexRight},
}};

// Null for a number that is no side, and for a side without a projector.
const DecalSide* SideOf(const Decals& manager, int number) {
    if (number < 0 || number >= std::ssize(kDecalSides)) return nullptr;
    const DecalSide& side = kDecalSides[static_cast<size_t>(number)];
    return manager.*side.decal ? &side : nullptr;
}

}  // namespace

// --- one projector ---

DecalProjector& Torvex_Projection::Projector() { return *object->GetOrAdd<DecalProjector>(); }

void Torvex_Projection::Show(const Ref<Material>& material) {
    object->SetActive(true);
    Projector().SetMaterial(material);
}

void Torvex_Projection::Blank(const Ref<Material>& nothing, bool shown) {
    // The material is changed before the object is switched, and an empty one is skipped, so the
    // projector is not left without any.
    if (nothing) Projector().SetMaterial(nothing);
    object->SetActive(shown);
}

void Torvex_Projection::BeginWith(const Ref<Material>& standard) {
    constexpr float kDrawDistance = 500;  // m
    Projector().SetPivot({});
    Projector().drawDistance = kDrawDistance;
    const Ref<Material> own = Projector().GetMaterial();
    // A projector with no material, or one with "Default" anywhere in its name, gets the standard
    // one. The search respects case, so "default" does not match.
    if (standard && (!own || own->name.find("Default") != std::string::npos)) Projector().SetMaterial(standard);
}

void Torvex_VehicleUpgrade_Decal::Awake() {
    Torvex_Projection::Awake();
    BeginWith(TorvexSettings()->defaultDecalMaterial);
}

void Torvex_VehicleUpgrade_Neon::Awake() {
    Torvex_Projection::Awake();
    BeginWith(TorvexSettings()->defaultNeonMaterial);
}

// --- decals ---

void Torvex_VehicleUpgrade_DecalManager::Initialize() {
    const Torvex_CustomizationLoadout chosen = Chosen();
    // Hides every side first, so that one without a valid index stays hidden, also when this runs
    // again with another loadout.
    DisableAll();
    for (const DecalSide& side : kDecalSides) {
        // The index is stored even for a side without a projector. WriteTo therefore hands the
        // saved choice on instead of losing it.
        const int index = this->*side.index = Fitting(chosen.*side.saved, decals);
        if (index != -1 && this->*side.decal) (this->*side.decal)->Show(decals[static_cast<size_t>(index)]);
    }
}

void Torvex_VehicleUpgrade_DecalManager::Upgrade(int side, const Ref<Material>& material) {
    UpgradeWithoutSave(side, material);
    // A number that is no side, or a side without a projector, has changed nothing above and is
    // not kept.
    if (SideOf(*this, side)) Keep();
}

void Torvex_VehicleUpgrade_DecalManager::UpgradeWithoutSave(int number, const Ref<Material>& material) {
    const DecalSide* side = SideOf(*this, number);
    if (!side) return;
    (this->*side->decal)->Show(material);
    // The loadout gets this index and not the material, so Initialize can bring back only what is
    // in decals.
    this->*side->index = FindMaterialIndex(material);
}

// All four indices are written with every choice: one that stayed would bring its deleted decal back.
void Torvex_VehicleUpgrade_DecalManager::Restore() {
    DisableAll();
    for (const DecalSide& side : kDecalSides) this->*side.index = -1;
}

void Torvex_VehicleUpgrade_DecalManager::BlankAll(bool shown) {
    for (const DecalSide& side : kDecalSides)
        if (this->*side.decal) (this->*side.decal)->Blank(decal_Null, shown);
}

void Torvex_VehicleUpgrade_DecalManager::WriteTo(Torvex_CustomizationLoadout& loadout) const {
    for (const DecalSide& side : kDecalSides) loadout.*side.saved = this->*side.index;
}

// --- neon ---

void Torvex_VehicleUpgrade_NeonManager::Initialize() {
    // Goes on first and stays when no neon is chosen; otherwise Show replaces it.
    Neon().Projector().SetMaterial(neon_Null);
    index = Fitting(Chosen().neonIndex, neons);
    if (index != -1) Neon().Show(neons[static_cast<size_t>(index)]);
}

void Torvex_VehicleUpgrade_NeonManager::Upgrade(const Ref<Material>& material) {
    // Needs no check like that for decals, since Neon() makes a missing child. The index is set
    // here before Keep, as WriteTo reads it.
    UpgradeWithoutSave(material);
    Keep();
}

void Torvex_VehicleUpgrade_NeonManager::UpgradeWithoutSave(const Ref<Material>& material) {
    Neon().Show(material);
    index = FindMaterialIndex(material);
}

void Torvex_VehicleUpgrade_NeonManager::Restore() {
    if (neon_Null) DisableAll();
}
