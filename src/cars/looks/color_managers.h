// The managers that paint a car. All are done at once.
#pragma once

#include "cars/looks/model_managers.h"
#include "cars/paint/custom_paint.h"

class ParticleSystem;

// How materials shone before they were first painted, so that nothing of one option's finish stays for the next.
class AuthoredFinishes {
public:
    void Restore(const Ref<Material>& material);  // the first time it only takes note
    void KeepOnly(const List<Ref<Material>>& materials);

private:
    std::map<Ref<Material>, std::vector<std::pair<PropertyId, Vector4>>> known;
};

// What both kinds of painting managers are told.
class MaterialPaintingApplyManager : public CustomizationApplyManager_Base {
public:
    std::string materialName;  // a part, as CarMaterialName knows them
    bool colorPropertyHasADifferentName = false;
    std::string colorPropertyNameInShader;

    const List<Ref<Material>>& Materials() const { return materials; }

protected:
    virtual void PaintMaterial(Material& material, const CustomizationItem& item) = 0;
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;
    PropertyId MainColorId(PropertyId usual) const;

    List<Ref<Material>> materials;
    AuthoredFinishes authoredFinish;
};

// Body, calipers or windows: on each renderer its own copy of the first material of that name.
class SetColorToMaterialCustomizationApplyManager : public MaterialPaintingApplyManager {
public:
    List<Ref<MeshRenderer>> meshRenderers;

protected:
    void FindMaterialsAndSceneObjects() override;
    void PaintMaterial(Material& material, const CustomizationItem& item) override;
};

// Rims. The manager of their models hands it new materials.
class SetColorToMaterialWithLODCustomizationApplyManager : public MaterialPaintingApplyManager {
public:
    List<LODMeshHolder> LODMeshHolders;

    void SetMaterials(List<Ref<Material>> next, bool keepFinish);

protected:
    void FindMaterialsAndSceneObjects() override;
    void PaintMaterial(Material& material, const CustomizationItem& item) override;

private:
    bool keepMaterialFinish = false;
};

// Tyre smoke; only preset colours.
class SetColorToParticleCustomizationApplyManager : public CustomizationApplyManager_Base {
public:
    List<Ref<ParticleSystem>> particleSystems;

protected:
    void SetCustomizationVisualChangesToCar(const Ref<CustomizationItem>& item) override;
};
