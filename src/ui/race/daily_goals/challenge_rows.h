// One challenge as a row of a list.
#pragma once

#include "challenges/session/view_data.h"
#include "foundation/events/subscriptions.h"
#include "ui/framework/buttons/button_states.h"

class Picture;
struct ChallengeSessionChange;

class ChallengeProgressRowBase : public ElementBase {
public:
    Ref<Label> nameText, progressText;
    Ref<Picture> slider;  // a filled one
    Ref<Graphic> bgImage;
    Ref<SceneObject> completedPanel;  // is seen once it is claimed

    ChallengeViewData challenge;

    void Init(ChallengeViewData shown, Color color);
    void SetRowColor(Color color);
    void Refresh(ChallengeViewData shown);
    void OnEnableInit() override;

protected:
    bool IsPaid() const;
    virtual void SetChallengeName();
    virtual void UpdateCompleteState();
};

// With its reward, and the button that claims it.
class DailyGoalProgressRow : public ChallengeProgressRowBase {
public:
    Ref<Label> rewardText;
    ButtonIntearactibleExtention buttonIntearactibleExtention;
    Ref<SceneObject> claimedText;

    static void Claim(const std::string& instanceId);  // a grant that fails is logged

    void OnEnableInit() override;
    void OnDisableInit() override;

protected:
    void UpdateCompleteState() override;

private:
    void UpdateRewardText();
    void OnClickClaim();
    void OnChallengeChanged(const ChallengeSessionChange& change);

    Subscriptions subscriptions{this};
};
