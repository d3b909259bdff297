#pragma once

#include "engine/core/list.h"
#include "engine/core/object.h"

class Material;
class Renderer;

// One material of one renderer that belongs to a lamp.
struct LampMaterialSlot {
    Ref<Renderer> renderer;
    int materialIndex = 0;

    Ref<Material> Held() const;  // none where the slot cannot be used
    void Hold(const Ref<Material>& material) const;
};

// Slots whose materials have given way to copies, which a car can light by itself.
class ReplacedSlots {
public:
    static Ref<Material> RuntimeCopy(const Material& source, std::string_view label);

    void Put(const LampMaterialSlot& slot, const Ref<Material>& copy);
    // One copy, of the first usable slot's material, for all of them. None without such a slot.
    Ref<Material> PutOneCopy(const List<LampMaterialSlot>& slots, std::string_view label);
    void Restore();  // the newest first, so that a slot which was replaced twice ends as it began

private:
    std::vector<std::pair<LampMaterialSlot, Ref<Material>>> originals;
};
