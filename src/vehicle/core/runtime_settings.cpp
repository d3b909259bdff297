#include "vehicle/core/runtime_settings.h"

#include "vehicle/core/changeable_wheels.h"
#include "vehicle/core/ground_materials.h"
#include "vehicle/core/settings.h"

namespace {

// Without an asset a car runs with the defaults.
template <class T>
Ref<T> FreshCopy(const Ref<T>& asset) {
    Ref<T> copy = New<T>();
    if (!asset) return copy;
    Copies by;
    ClassTable::Of<T>().Copy(Whole(copy.Get()), Whole(asset.Get()), by);
    copy->name = asset->name;
    return copy;
}

template <class T>
Ref<T>& CopyOf() {
    static auto& copy = *new Ref<T>;
    return copy;
}

template <class T>
const Ref<T>& RuntimeCopy() {
    if (!CopyOf<T>()) CopyOf<T>() = FreshCopy<T>(T::Instance());
    return CopyOf<T>();
}

}  // namespace

const Ref<Torvex_Settings>& Torvex_RuntimeSettings::TorvexSettingsInstance() { return RuntimeCopy<Torvex_Settings>(); }
const Ref<Torvex_GroundMaterials>& Torvex_RuntimeSettings::TorvexGroundMaterialsInstance() {
    return RuntimeCopy<Torvex_GroundMaterials>();
}
const Ref<Torvex_ChangableWheels>& Torvex_RuntimeSettings::TorvexChangableWheelsInstance() {
    return RuntimeCopy<Torvex_ChangableWheels>();
}

void Torvex_RuntimeSettings::Clear() {
    CopyOf<Torvex_Settings>() = nullptr;
    CopyOf<Torvex_GroundMaterials>() = nullptr;
    CopyOf<Torvex_ChangableWheels>() = nullptr;
}
