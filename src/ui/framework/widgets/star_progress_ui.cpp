DESCRIBE(StarProgressUI) { FIELD(valueText); }

void StarProgressUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    const ChapterProgress progress = AllRaceListHolders_SO::Instance()->allChaptersHolder->GetProgress();
    valueText->SetText(Format("{0}/{1}", progress.done, progress.total));
}
