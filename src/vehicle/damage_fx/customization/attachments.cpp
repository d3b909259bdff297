/*
 * Shows one spoiler and one siren out of those a car carries, by switching their objects on and
 * off. Upgrade applies a choice and may then keep it, while Initialize applies the one already
 * chosen; both go through UpgradeWithoutSave. A choice is a position in the list, so reordering
 * the list changes what a kept number means.
 */
#include "vehicle/damage_fx/customization/attachments.h"

#include "engine/core/log.h"
#include "engine/render/renderer.h"

DESCRIBE(Torvex_VehicleUpgrade_Spoiler) {
    FIELD(bodyRenderer).MayBeEmpty();
    FIELD(index);
    Field("property", &Self::id);  // "id" names the component itself
}
DESCRIBE(Torvex_VehicleUpgrade_SpoilerManager) {
    FIELD(spoilers);
    FIELD(paintSpoilers);
}
DESCRIBE(Torvex_VehicleUpgrade_Siren) {}
DESCRIBE(Torvex_VehicleUpgrade_SirenManager) { FIELD(sirens); }

namespace {

template <class T>
void ShowAllOf(const List<Ref<T>>& attachments, bool shown) {
    for (const Ref<T>& attachment : attachments)
        if (attachment) attachment->object->SetActive(shown);
}

template <class T>
void ShowOnly(const List<Ref<T>>& attachments, int index) {
    // Index -1 matches no position and so hides them all. Empty entries are skipped but keep their
    // place in the count.
    for (size_t i = 0; i < attachments.size(); ++i)
        if (attachments[i]) attachments[i]->object->SetActive(static_cast<int>(i) == index);
}

template <class T>
bool CanChoose(const List<Ref<T>>& attachments, int index) {
    // With three attachments -1 to 2 will do; with none even -1 is refused, and the caller changes
    // nothing.
    return !attachments.empty() && index >= -1 && index < attachments.Count();
}

}  // namespace

// --- spoilers ---

void Torvex_VehicleUpgrade_Spoiler::UpdatePaint(Color color) {
    if (index == -1) return;
    if (!bodyRenderer) return LogError("Body renderer of this spoiler is not selected!");
    if (const Ref<Material> material = bodyRenderer->OwnMaterial(index)) material->SetColor(PropertyId(id), color);
}

void Torvex_VehicleUpgrade_SpoilerManager::Initialize() { UpgradeWithoutSave(Fitting(Chosen().spoiler, spoilers)); }
void Torvex_VehicleUpgrade_SpoilerManager::Restore() { UpgradeWithoutSave(-1); }
void Torvex_VehicleUpgrade_SpoilerManager::DisableAll() { ShowAllOf(spoilers, false); }
void Torvex_VehicleUpgrade_SpoilerManager::EnableAll() { ShowAllOf(spoilers, true); }

void Torvex_VehicleUpgrade_SpoilerManager::Upgrade(int index) {
    UpgradeWithoutSave(index);
    if (Fitting(index, spoilers) != -1) Keep();
}

void Torvex_VehicleUpgrade_SpoilerManager::UpgradeWithoutSave(int index) {
    if (!CanChoose(spoilers, index)) return;
    // Set before Paint is called below, which does nothing while the index is -1.
    spoilerIndex = index;
    ShowOnly(spoilers, index);
    if (index == -1) return;
    const Ref<Torvex_VehicleUpgrade_Spoiler>& spoiler = spoilers[static_cast<size_t>(index)];
    const Color paint = Chosen().paint;
    if (spoiler && spoiler->bodyRenderer && Torvex_CustomizationLoadout::IsPaint(paint)) Paint(paint);
}

// Colours the hidden spoilers as well as the shown one. While none is chosen it does nothing;
// UpgradeWithoutSave brings the paint when one is chosen later.
void Torvex_VehicleUpgrade_SpoilerManager::Paint(Color color) {
    if (spoilerIndex == -1) return;
    for (const Ref<Torvex_VehicleUpgrade_Spoiler>& spoiler : spoilers)
        if (spoiler) spoiler->UpdatePaint(color);
}

// --- sirens ---

void Torvex_VehicleUpgrade_SirenManager::Initialize() { UpgradeWithoutSave(Fitting(Chosen().siren, sirens)); }
void Torvex_VehicleUpgrade_SirenManager::Restore() { UpgradeWithoutSave(-1); }
void Torvex_VehicleUpgrade_SirenManager::DisableAll() { ShowAllOf(sirens, false); }
void Torvex_VehicleUpgrade_SirenManager::EnableAll() { ShowAllOf(sirens, true); }

void Torvex_VehicleUpgrade_SirenManager::Upgrade(int index) {
    UpgradeWithoutSave(index);
    // Unlike with spoilers, -1 passes this test, so taking the siren off is kept too.
    if (CanChoose(sirens, index)) Keep();
}

void Torvex_VehicleUpgrade_SirenManager::UpgradeWithoutSave(int index) {
    if (!CanChoose(sirens, index)) return;
    sirenIndex = index;
    ShowOnly(sirens, index);
}
