#pragma once

#include "engine/objects/scene_object.h"

class Button;
class Label;
class Slider;
class TextField;
class Toggle;

// A panel of five tabs that stands by itself. It keeps what the player picks, and puts none of it on a car.
class CarCustomizationPanel : public Component {
public:
    enum class Tab { Color, Body, Height, Neon, Plate };
    enum class CustomizationState { Initial, Detail };  // the bar is shown, or a tab's panel

    Ref<Button> colorTabBtn, bodyTabBtn, heightTabBtn, neonTabBtn, plateTabBtn;
    Ref<Transform> tabBarTr;
    List<Ref<Button>> colorSwatches, neonColorSwatches;
    float minHeight = -0.1f, maxHeight = 0.2f;  // m

    // These may be empty.
    Ref<SceneObject> colorPanel, bodyPanel, heightPanel, neonPanel, platePanel;
    Ref<Label> carNameText, bodyNameText, heightValueText, platePreviewText;
    Ref<Button> bodyPrevBtn, bodyNextBtn, plateApplyBtn, backButton;
    Ref<Slider> heightSlider;
    Ref<Toggle> neonToggle;
    Ref<TextField> plateInputField;

    Event<> OnBackClicked;  // on the bar
    Tab activeTab = Tab::Color;
    CustomizationState customizationState = CustomizationState::Initial;
    int bodyIndex = 0, selectedColorIndex = 0, neonColorIndex = 0;

    void SwitchTab(Tab tab);
    void SetPanel(const Ref<SceneObject>& panel, bool active);
    static void SetTabActive(const Ref<Button>& tab, bool active);  // its name is bold
    void BackButtonAction();
    void SetCarName(std::string name);
    void SelectColor(int index) { selectedColorIndex = index; }
    void SelectNeonColor(int index) { neonColorIndex = index; }
    void PrevBody() { StepBody(-1); }
    void NextBody() { StepBody(1); }
    void RefreshBodyUI();
    void OnHeightChanged(float share);
    void OnNeonToggle(bool on);
    void ApplyPlate();

    void Awake();

private:
    void OnClickOf(const Ref<Button>& button, std::function<void()> action);
    void StepBody(int step);

    Ref<SceneObject> activePanel;
};
