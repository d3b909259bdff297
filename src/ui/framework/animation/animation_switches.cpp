DESCRIBE(AnimationToggleWithButtonController) {
    Field("button", &AnimationToggleWithButtonController::button);
    Field("tween", &AnimationToggleWithButtonController::tween);
}
DESCRIBE(ToggleSwitchController) {
    Field("toggle", &ToggleSwitchController::toggle);
    Field("animatorController", &ToggleSwitchController::animatorController);
}

void AnimationToggleWithButtonController::OnEnableInit() {
    ElementBase::OnEnableInit();
    button->OnClick += Bind<&AnimationToggleWithButtonController::OnClick>(this);
    if (clickCount % 2 == 1) OnClick();  // it begins closed, and the next click opens it
}

void AnimationToggleWithButtonController::OnDisableInit() {
    ElementBase::OnDisableInit();
    button->OnClick -= Bind<&AnimationToggleWithButtonController::OnClick>(this);
}

void AnimationToggleWithButtonController::OnClick() {
    if (clickCount++ % 2 == 0) tween->ComeInAnimation();
    else tween->GoAnimation();
}

bool ToggleSwitchController::isOn() const { return toggle->IsOn(); }

void ToggleSwitchController::SetToggle(bool value, std::string_view triggerName) {
    if (isOn() == value) return;
    animatorController->SetTrigger(triggerName);
    toggle->SetOn(value);
}
