// The player ranks his favourites among some cars. Only the analytics hear of it.
#pragma once

#include "ui/framework/pop_ups/pop_up_base.h"
#include "ui/garage_store/upgrade/car_info.h"

class Button;
class LocalizedText;

class CarVoteCardUI : public ElementBase {
public:
    Ref<Button> button;
    CarInfoBaseUI carInfo;
    DrivetrainUI drivetrain;
    Ref<SceneObject> checkmark, rankBadge;
    Ref<LocalizedText> rankLocalize;
    List<std::string> rankTerms{"CAR VOTE/1ST", "CAR VOTE/2ND"};
    Ref<CarDatabase_SO> Car;

    void Init(const Ref<CarDatabase_SO>& car, const Ref<Sprite>& image,
              Handler<Ref<CarVoteCardUI>> clicked);  // none: its own picture
    void SetRank(int rank);                          // from 0; -1: not chosen
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnClick() { onClick(this); }

    Handler<Ref<CarVoteCardUI>> onClick;
    Ref<Sprite> imageOverride;
};

class CarVotePopUp : public PopUpBase {
public:
    Ref<CarVoteCardUI> cardPrefab;
    Ref<Transform> cardParent;
    List<Ref<CarDatabase_SO>> candidateCars;
    List<Ref<Sprite>> candidateImages;  // in place of their own pictures, as far as there are any
    Ref<Button> voteButton;
    int maxSelection = 2;  // so many must be ranked

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnCardClicked(Ref<CarVoteCardUI> card);
    void RefreshSelection();
    void Vote();

    List<Ref<CarVoteCardUI>> cards;
    List<Ref<CarVoteCardUI>> selected;  // the favourite first
};
