#include "vehicle/effects/dashboard.h"

#include "engine/objects/scene.h"
#include "vehicle/core/events.h"

DESCRIBE(Torvex_UIManager) { FIELD(customization).MayBeEmpty(); }

Ref<Torvex_UIManager> Torvex_UIManager::Instance() { return Scenes::FindFirst<Torvex_UIManager>(); }

void Torvex_UIManager::OnEnable() {
    TorvexSceneManager();  // it must be there to hear of the dashboard
    Torvex_Events::OnTorvexUISpawned(this);
}
void Torvex_UIManager::OnDisable() { Torvex_Events::OnTorvexUIDestroyed(this); }
