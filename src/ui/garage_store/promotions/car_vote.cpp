/*
 * Lets the player pick cars in order of preference and sends the ranking to analytics. The pop-up
 * makes one card for each candidate, and a card reports its click back to the pop-up, which alone
 * holds the selection. A card's rank is its place in that list, so each change repaints all the
 * cards. Closing destroys the cards and forgets the picks.
 */
#include "ui/garage_store/promotions/car_vote.h"

#include "cars/catalogue/car_database.h"
#include "engine/ui/button.h"
#include "engine/ui/localized_text.h"
#include "engine/ui/sprite.h"
#include "foundation/sounds/audio_player_ui.h"
#include "services/analytics/analytics_manager.h"
#include "ui/framework/core/element_instantiation.h"

DESCRIBE(CarVoteCardUI) {
    FIELD(button);
    FIELD(carInfo);
    FIELD(drivetrain);
    FIELD(checkmark);
    FIELD(rankBadge);
    FIELD(rankLocalize);
    FIELD(rankTerms);
}
DESCRIBE(CarVotePopUp) {
    FIELD(cardPrefab);
    FIELD(cardParent);
    FIELD(candidateCars);
    FIELD(candidateImages);
    FIELD(voteButton);
    FIELD(maxSelection);
}

// Has to run before OnEnableInit, which reads the car without a check.
void CarVoteCardUI::Init(const Ref<CarDatabase_SO>& car, const Ref<Sprite>& image, Handler<Ref<CarVoteCardUI>> clicked) {
    Car = car;
    imageOverride = image;
    onClick = std::move(clicked);
    object->name = car->id;
}

void CarVoteCardUI::OnEnableInit() {
    ElementBase::OnEnableInit();
    carInfo.Init(Car);
    carInfo.SetCarImageOverride(imageOverride);
    drivetrain.Init(*Car);
    SetRank(-1);
    button->OnClick += Bind<&CarVoteCardUI::OnClick>(this);
}

void CarVoteCardUI::OnDisableInit() {
    ElementBase::OnDisableInit();
    button->OnClick -= Bind<&CarVoteCardUI::OnClick>(this);
    carInfo.OnDisableInitInternal();
}

// Ranks count from 0, and a negative one means not chosen. A rank beyond the list of terms still
// gets the checkmark, but no badge.
void CarVoteCardUI::SetRank(int rank) {
    const bool hasName = rank >= 0 && rank < rankTerms.Count();
    checkmark->SetActive(rank >= 0);
    rankBadge->SetActive(hasName);
    if (hasName) rankLocalize->SetTerm(rankTerms[rank]);
}

void CarVotePopUp::OnEnableInit() {
    PopUpBase::OnEnableInit();
    for (int i = 0; i < candidateCars.Count(); ++i) {
        if (!candidateCars[i]) continue;
        // Images are matched by the index of the candidate, so an empty slot does not shift the
        // ones after it. A car without an image gets a null override.
        const Ref<Sprite> image = i < candidateImages.Count() ? candidateImages[i] : nullptr;
        const auto fill = [&](CarVoteCardUI& card) {
            card.Init(candidateCars[i], image, Bind<&CarVotePopUp::OnCardClicked>(this));
        };
        cards.push_back(ElementBaseInstantiationHelper::InstantiateElementBase(cardPrefab, fill, cardParent.Get(), true));
    }
    voteButton->OnClick += Bind<&CarVotePopUp::Vote>(this);
    RefreshSelection();
}

void CarVotePopUp::OnDisableInit() {
    PopUpBase::OnDisableInit();
    voteButton->OnClick -= Bind<&CarVotePopUp::Vote>(this);
    for (const auto& card : std::exchange(cards, {})) ElementBaseInstantiationHelper::DestroyElementBase(card, true);
    selected.clear();
}

void CarVotePopUp::OnCardClicked(Ref<CarVoteCardUI> card) {
    // Clicking a chosen card takes it out, and later picks move up: without the first of A, B, C,
    // B becomes rank 0. When the selection is full, a click on another card is ignored without a
    // sound.
    if (!selected.Remove(card)) {
        if (selected.Count() >= maxSelection) return;
        selected.push_back(card);
    }
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
    RefreshSelection();
}

void CarVotePopUp::RefreshSelection() {
    for (const auto& card : cards) card->SetRank(selected.IndexOf(card));
    // The vote needs exactly maxSelection picks, no fewer.
    voteButton->SetInteractable(selected.Count() == maxSelection);
}

void CarVotePopUp::Vote() {
    if (selected.Count() != maxSelection) return;
    AudioPlayerUI_SO::Instance()->PlayButtonClick01();
    std::string line = "[CarVote] ";
    // Ranks are written from 1 here and in the events below, though the list counts from 0.
    for (int i = 0; i < selected.Count(); ++i) line += Format("{0}{1}: {2}", i > 0 ? ", " : "", i + 1, selected[i]->Car->id);
    LogInfo(line);
    if (const auto analytics = AnalyticsManager::Instance())
        for (int i = 0; i < selected.Count(); ++i)
            analytics->LogDesignEvent({"car_vote", Format("rank{0}", i + 1), selected[i]->Car->CarName()});
    // Comes last, because OnDisableInit empties the selection that is read above.
    HideWithEvent();
}
