/*
 * Runs the tabs of the customization panel and shows the player's picks in its labels. Awake wires
 * the controls to the methods below, and from then on customizationState tells whether the tab bar
 * or the panel of one tab is up. SwitchTab leads from the bar to a panel; BackButtonAction leads
 * back to the bar, and from the bar out of the customization. Input that arrives while the
 * component is disabled is dropped.
 */
#include "ui/garage_store/customization/car_customization_panel.h"

#include "engine/text/format.h"
#include "engine/text/utf8.h"
#include "engine/text/words.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/text_field.h"
#include "engine/ui/toggle.h"
#include "ui/garage_store/garage/cameras/menu_camera_states.h"

DESCRIBE(CarCustomizationPanel) {
    FIELD(colorTabBtn);
    FIELD(bodyTabBtn);
    FIELD(heightTabBtn);
    FIELD(neonTabBtn);
    FIELD(plateTabBtn);
    FIELD(tabBarTr);
    FIELD(colorSwatches);
    FIELD(neonColorSwatches);
    FIELD(minHeight);
    FIELD(maxHeight);
    FIELD(colorPanel).MayBeEmpty();
    FIELD(bodyPanel).MayBeEmpty();
    FIELD(heightPanel).MayBeEmpty();
    FIELD(neonPanel).MayBeEmpty();
    FIELD(platePanel).MayBeEmpty();
    FIELD(carNameText).MayBeEmpty();
    FIELD(bodyNameText).MayBeEmpty();
    FIELD(heightValueText).MayBeEmpty();
    FIELD(platePreviewText).MayBeEmpty();
    FIELD(bodyPrevBtn).MayBeEmpty();
    FIELD(bodyNextBtn).MayBeEmpty();
    FIELD(plateApplyBtn).MayBeEmpty();
    FIELD(backButton).MayBeEmpty();
    FIELD(heightSlider).MayBeEmpty();
    FIELD(neonToggle).MayBeEmpty();
    FIELD(plateInputField).MayBeEmpty();
}

void CarCustomizationPanel::Awake() {
    // The order has to match enum Tab, because the index is cast to it: index 2 is heightTabBtn
    // and opens Tab::Height.
    const List<Ref<Button>> tabs{colorTabBtn, bodyTabBtn, heightTabBtn, neonTabBtn, plateTabBtn};
    for (int i = 0; i < tabs.Count(); ++i) OnClickOf(tabs[i], [this, i] { SwitchTab(static_cast<Tab>(i)); });
    for (int i = 0; i < colorSwatches.Count(); ++i) OnClickOf(colorSwatches[i], [this, i] { SelectColor(i); });
    for (int i = 0; i < neonColorSwatches.Count(); ++i) OnClickOf(neonColorSwatches[i], [this, i] { SelectNeonColor(i); });
    OnClickOf(bodyPrevBtn, [this] { PrevBody(); });
    OnClickOf(bodyNextBtn, [this] { NextBody(); });
    OnClickOf(plateApplyBtn, [this] { ApplyPlate(); });
    OnClickOf(backButton, [this] { BackButtonAction(); });
    if (heightSlider) heightSlider->OnChanged += Bind<&CarCustomizationPanel::OnHeightChanged>(this);
    if (neonToggle) neonToggle->OnChanged += Bind<&CarCustomizationPanel::OnNeonToggle>(this);
}

// Whether the component is enabled is tested at each click, not here, so one subscription serves
// through all later switching on and off. An empty button is skipped, which lets Awake pass the
// optional ones without a test.
void CarCustomizationPanel::OnClickOf(const Ref<Button>& button, std::function<void()> action) {
    const auto whileEnabled = [this, action] {
        if (IsActiveAndEnabled()) action();
    };
    if (button) button->OnClick += {this, whileEnabled};
}

void CarCustomizationPanel::SwitchTab(Tab tab) {
    // This list follows enum Tab as well, so just one index matches and the other panels are
    // hidden.
    const List<Ref<SceneObject>> panels{colorPanel, bodyPanel, heightPanel, neonPanel, platePanel};
    activeTab = tab;
    for (int i = 0; i < panels.Count(); ++i) SetPanel(panels[i], static_cast<Tab>(i) == tab);
    tabBarTr->object->SetActive(false);
    customizationState = CustomizationState::Detail;
}

void CarCustomizationPanel::SetPanel(const Ref<SceneObject>& panel, bool active) {
    // An empty panel is stored too. A tab without a panel thus clears activePanel instead of
    // leaving the previous tab's there, and BackButtonAction has to test it.
    if (active) activePanel = panel;
    if (panel) panel->SetActive(active);
}

void CarCustomizationPanel::SetTabActive(const Ref<Button>& tab, bool active) {
    constexpr std::string_view kBold = "<b>";
    const Ref<Label> name = tab ? tab->GetInChildren<Label>() : nullptr;
    // Bold is a prefix in the text itself. Leaving when the prefix is already as wanted keeps
    // repeated calls from stacking it, and makes sure that the cut below removes only a real
    // prefix.
    if (!name || name->Text().starts_with(kBold) == active) return;
    name->SetText(active ? std::string(kBold) + name->Text() : name->Text().substr(kBold.size()));
}

void CarCustomizationPanel::BackButtonAction() {
    // The state becomes Initial either way, and the old value picks the case: from the bar the
    // player leaves, from a panel the bar comes back.
    if (std::exchange(customizationState, CustomizationState::Initial) == CustomizationState::Initial) {
        OnBackClicked();
        return CamRigEventManager::ChangMenuCamera(MenuCameraState::Initial);
    }
    if (activePanel) activePanel->SetActive(false);
    tabBarTr->object->SetActive(true);
    CamRigEventManager::ChangMenuCamera(MenuCameraState::Customization);
}

void CarCustomizationPanel::SetCarName(std::string name) {
    if (carNameText) carNameText->SetText(std::move(name));
}

void CarCustomizationPanel::StepBody(int step) {
    // Stepping back from the first body stays there: max(0 - 1, 0) is 0, shown as "Body 01".
    bodyIndex = std::max(bodyIndex + step, 0);
    RefreshBodyUI();
}

void CarCustomizationPanel::RefreshBodyUI() {
    if (bodyNameText) bodyNameText->SetText(Format("Body {0:00}", bodyIndex + 1));
}

void CarCustomizationPanel::OnHeightChanged(float share) {
    if (heightValueText && IsActiveAndEnabled())
        heightValueText->SetText(Format("{0:+0.00;-0.00;0.00} m", Lerp(minHeight, maxHeight, Clamp01(share))));
}

void CarCustomizationPanel::OnNeonToggle(bool on) {
    if (!IsActiveAndEnabled()) return;
    for (const auto& swatch : neonColorSwatches) swatch->SetInteractable(on);
}

void CarCustomizationPanel::ApplyPlate() {
    if (!plateInputField || !platePreviewText) return;
    // Trimming comes before the test for empty, so a text of spaces alone also falls back to
    // "PLATE".
    const std::string word = ToUpper(Trim(plateInputField->Text()), Culture::Device());
    platePreviewText->SetText(word.empty() ? "PLATE" : word);
}
