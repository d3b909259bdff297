/*
 * Passes clicks on the customization widgets to the managers of the player's car, and shows the
 * state of one performance figure. The handlers look their manager up anew through OfPlayer, so
 * they follow a change of the player's car. Only Torvex_UI_Upgrade shows anything back: it reads
 * the figure when enabled and after its own click, so a change made elsewhere appears at the next
 * of these.
 */
#include "vehicle/damage_fx/customization/buttons.h"

#include "engine/render/material.h"
#include "engine/text/format.h"
#include "engine/ui/label.h"
#include "engine/ui/picture.h"
#include "engine/ui/slider.h"
#include "vehicle/core/car_controller.h"
#include "vehicle/core/scene_manager.h"
#include "vehicle/damage_fx/customization/attachments.h"
#include "vehicle/damage_fx/customization/customizer.h"
#include "vehicle/damage_fx/customization/projections.h"
#include "vehicle/damage_fx/customization/wheel_sets.h"

DESCRIBE(Torvex_UI_Upgrade) {
    FIELD(upgradeClass);
    FIELD(levelText).MayBeEmpty();
    FIELD(levelSlider).MayBeEmpty();
    FIELD(previewFill).MayBeEmpty();
    FIELD(statText).MayBeEmpty();
    Operation("OnClick", &Self::OnClick);
}
DESCRIBE(Torvex_UI_Wheel) {
    FIELD(wheelIndex);
    Operation("OnClick", &Self::OnClick);
}
DESCRIBE(Torvex_UI_Spoiler) {
    FIELD(index_);
    Operation("OnClick", &Self::OnClick);
}
DESCRIBE(Torvex_UI_Siren) {
    FIELD(index);
    Operation("Upgrade", &Self::Upgrade);
}
DESCRIBE(Torvex_UI_Neon) {
    FIELD(material);
    Operation("Upgrade", &Self::Upgrade);
}

namespace {

// Takes the customizer's accessor, from which T follows. The result is null without a car or
// customizer, and also when the accessor finds no manager, so callers have to test it.
template <class T>
Ref<T> OfPlayer(const Ref<T>& (Torvex_Customizer::*manager)()) {
    const Ref<Torvex_CarController>& car = Torvex_SceneManager::Instance()->activePlayerVehicle;
    return car && car->Customizer() ? ((*car->Customizer()).*manager)() : nullptr;
}

// Small figures keep two decimals and others are rounded: 1.25 stays 1.25, 309.4 becomes 309.
std::string StatNumber(float value) { return std::abs(value) < 10 ? ToText(value, "F2") : ToText(RoundToInt(value)); }

std::string StatLine(UpgradeClass kind, Torvex_UpgradeLevel& figure) {
    const std::optional<float> now = figure.Value();
    if (!now) return "";
    // Indexed by the upgrade class, so the order has to match that enum, and a new class needs an
    // entry here.
    constexpr std::array kUnits = {" Nm", "", " Nm", " km/h"};
    // Handling is shown in percent of its base value: with base 0.2, now 0.25 and next 0.26, the
    // line reads "125 > 130%". A base of zero cannot be divided by, so the plain figure is shown
    // then.
    const bool asShare = kind == UpgradeClass::Handling && figure.BaseValue() > 0;
    const auto shown = [&](float value) { return StatNumber(asShare ? value / figure.BaseValue() * 100 : value); };
    const bool rises = figure.Level() < Torvex_UpgradeLevel::kHighest;
    const std::string next = rises ? " > " + shown(figure.ValueAt(figure.Level() + 1)) : "";
    return shown(*now) + next + (asShare ? "%" : kUnits[static_cast<size_t>(kind)]);
}

}  // namespace

void Torvex_UI_Upgrade::OnClick() {
    if (const auto manager = OfPlayer(&Torvex_Customizer::UpgradeManager)) manager->Upgrade(upgradeClass);
    Refresh();
}

void Torvex_UI_Upgrade::Refresh() {
    const auto manager = OfPlayer(&Torvex_Customizer::UpgradeManager);
    if (!manager) return;
    Torvex_UpgradeLevel& figure = manager->Of(upgradeClass);
    // Floats, because the fill below would lose its fraction in a division of integers.
    const auto level = static_cast<float>(figure.Level()), highest = static_cast<float>(Torvex_UpgradeLevel::kHighest);
    if (levelText) levelText->SetText(ToText(figure.Level()));
    if (levelSlider) {
        levelSlider->SetInteractable(false);
        levelSlider->SetRange(0, highest);
        levelSlider->SetWholeNumbers(true);
        levelSlider->Set(level);
    }
    if (previewFill) {
        // Hidden at the highest level, where the fill would exceed 1. If the highest were 5, level
        // 2 would fill 3 / 5 = 0.6.
        previewFill->SetEnabled(level < highest);
        previewFill->SetFillAmount((level + 1) / highest);
    }
    if (statText) statText->SetText(StatLine(upgradeClass, figure));
}

void Torvex_UI_Wheel::OnClick() {
    if (const auto manager = OfPlayer(&Torvex_Customizer::WheelManager)) manager->UpdateWheel(wheelIndex);
}

// The index goes on unchecked: the manager ignores one outside its list, and -1 takes the spoiler
// off.
void Torvex_UI_Spoiler::OnClick() {
    if (const auto manager = OfPlayer(&Torvex_Customizer::SpoilerManager)) manager->Upgrade(index_);
}

void Torvex_UI_Siren::Upgrade() {
    if (const auto manager = OfPlayer(&Torvex_Customizer::SirenManager)) manager->Upgrade(index);
}

void Torvex_UI_Neon::Upgrade() {
    if (const auto manager = OfPlayer(&Torvex_Customizer::NeonManager)) manager->Upgrade(material);
}
