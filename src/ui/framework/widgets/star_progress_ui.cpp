/*
 * Writes the finished and total counts of all chapters into a label each time the element is
 * enabled, not in between.
 */
#include "ui/framework/widgets/star_progress_ui.h"

#include "career/catalogue/all_race_list_holders.h"
#include "career/catalogue/chapter.h"
#include "engine/ui/label.h"

DESCRIBE(StarProgressUI) { FIELD(valueText); }

void StarProgressUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    const ChapterProgress progress = AllRaceListHolders_SO::Instance()->allChaptersHolder->GetProgress();
    valueText->SetText(Format("{0}/{1}", progress.done, progress.total));
}
