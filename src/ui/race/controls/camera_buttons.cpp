DESCRIBE(ChangeCameraButton) {}
DESCRIBE(LookBackButton) {}

void ChangeCameraButton::OnClick() {
    Button_Base::OnClick();
    RaceHub::ChangeCamera();
}

void LookBackButton::SetHeld(bool held) {
    if (std::exchange(isHeld, held) != held) RaceHub::LookBackCamera(held);
}
