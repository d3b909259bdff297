// Decals on the body and neon on the road below it: materials that projectors throw.
#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

class DecalProjector;
class Material;

// Drives the projector on its object.
class Torvex_Projection : public Torvex_Component {
public:
    DecalProjector& Projector();
    void Show(const Ref<Material>& material);
    void Blank(const Ref<Material>& nothing, bool shown);  // without such a material it keeps the one that it has

protected:
    void BeginWith(const Ref<Material>& standard);  // sets the projector up; a material of its own stays
};

class Torvex_VehicleUpgrade_Decal : public Torvex_Projection {
public:
    void Awake() override;
};

class Torvex_VehicleUpgrade_Neon : public Torvex_Projection {
public:
    void Awake() override;
};

// Its sides are numbered: front 0, back 1, left 2, right 3.
class Torvex_VehicleUpgrade_DecalManager : public Torvex_UpgradeComponent {
public:
    Ref<Torvex_VehicleUpgrade_Decal> decalFront, decalBack, decalLeft, decalRight;
    int index_decalFront = -1, index_decalBack = -1, index_decalLeft = -1, index_decalRight = -1;
    List<Ref<Material>> decals;
    Ref<Material> decal_Null;  // shows nothing

    void Upgrade(int side, const Ref<Material>& material);
    void UpgradeWithoutSave(int side, const Ref<Material>& material);
    int FindMaterialIndex(const Ref<Material>& material) const { return LastIndexOf(material, decals); }
    void DisableAll() { BlankAll(false); }
    void EnableAll() { BlankAll(true); }

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override;

private:
    void BlankAll(bool shown);
};

class Torvex_VehicleUpgrade_NeonManager : public Torvex_UpgradeComponent {
public:
    int index = -1;
    List<Ref<Material>> neons;
    Ref<Material> neon_Null;  // shows nothing

    Torvex_VehicleUpgrade_Neon& Neon() { return Child(_neon, "Neon"); }
    void Upgrade(const Ref<Material>& material);
    void UpgradeWithoutSave(const Ref<Material>& material);
    int FindMaterialIndex(const Ref<Material>& material) const { return LastIndexOf(material, neons); }
    void DisableAll() { Neon().Blank(neon_Null, false); }
    void EnableAll() { Neon().Blank(neon_Null, true); }

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.neonIndex = index; }

private:
    Ref<Torvex_VehicleUpgrade_Neon> _neon;
};
