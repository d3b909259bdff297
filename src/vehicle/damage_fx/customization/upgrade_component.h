#pragma once

#include "vehicle/core/component.h"
#include "vehicle/damage_fx/customization/loadout.h"

class Torvex_Customizer;

// A manager of one kind of choice, on a child of the car's Torvex_Customizer. An operation "WithoutSave" only changes the
// car; its twin also writes the choice into the loadout, and has that saved.
class Torvex_UpgradeComponent : public Torvex_Component, public ITorvex_UpgradeComponent {
public:
    void Initialize(const Ref<Torvex_CarController>& car) override { Torvex_Component::Initialize(car); }

    virtual void Initialize() = 0;  // makes the car what the loadout says
    virtual void Restore() = 0;     // as it was before any choice
    virtual void WriteTo(Torvex_CustomizationLoadout& loadout) const = 0;

    // These are the customizer's. Without one they log an error and do nothing.
    Torvex_CustomizationLoadout* Loadout();
    void Save();
    void Load();
    void Refresh(const Torvex_UpgradeComponent& component);

protected:
    Torvex_CustomizationLoadout Chosen();  // the loadout; one without any choice when there is no customizer
    void Keep();                           // the present choice: in the loadout, and saved when the customizer saves by itself

    // A saved index that does not fit its list counts as none.
    template <class T>
    static int Fitting(int index, const List<T>& list) {
        return index >= 0 && index < list.Count() ? index : -1;
    }
    template <class T>
    static int LastIndexOf(const Ref<T>& item, const List<Ref<T>>& list) {
        return static_cast<int>(list.rend() - std::find(list.rbegin(), list.rend(), item)) - 1;
    }
    // The first T below it; made on a child of that name when there is none.
    template <class T>
    T& Child(Ref<T>& child, const char* name) {
        if (!child) child = GetInChildren<T>(true);
        if (!child) child = SceneObject::Make(name, transform)->Add<T>();
        return *child;
    }

private:
    Torvex_Customizer* Customizer();
};
