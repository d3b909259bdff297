#pragma once

#include "vehicle/damage_fx/customization/upgrade_component.h"

class Material;

// Colours what the car has of one material. The shared material itself never changes.
class Torvex_VehicleUpgrade_Paint : public Torvex_Component {
public:
    Ref<Material> paintMaterial;
    std::string id = "_BaseColor";
    List<Ref<Material>> instanceMaterials;  // the renderers' own copies of it

    void UpdatePaint(Color color);

private:
    void CollectMaterials();
    void CollectMaterialsBelow(const SceneObject& root);
};

class Torvex_VehicleUpgrade_PaintManager : public Torvex_UpgradeComponent {
public:
    List<Ref<Torvex_VehicleUpgrade_Paint>> paints;
    Color color = Torvex_CustomizationLoadout::kNoPaint;
    List<Color> defaultColors;  // of the painters that have a material

    void GetAllPainters() { paints = GetAllInChildren<Torvex_VehicleUpgrade_Paint>(true); }
    void Paint(Color next);
    void PaintWithoutSave(Color next);

    void Initialize() override;
    void Restore() override;
    void WriteTo(Torvex_CustomizationLoadout& loadout) const override { loadout.paint = color; }

private:
    List<Ref<Torvex_VehicleUpgrade_Paint>> PaintersWithMaterial() const;
};
