// What a race asks for one star, and what that pays.
#pragma once

#include "foundation/events/subscriptions.h"
#include "ui/framework/core/element_base.h"

class AudioClip;
class Label;
class ObjectiveBase;
class Picture;
class Race_SO_Base;

struct ObjectiveBarContext {
    Ref<Race_SO_Base> Race;
    bool HasStars = false;
    bool IsAlreadyEarned = false;
    bool ShowResultIcons = false;
    bool IsFinalResult = false;  // what is not achieved has failed
    std::string reward0, reward1;

    int RewardCount() const { return reward0.empty() ? 0 : reward1.empty() ? 1 : 2; }
    const std::string& GetRewardText(int index) const { return index == 0 ? reward0 : reward1; }
};

// One objective.
class ObjectiveLineUI_Base : public ElementBase {
public:
    enum class LineResult { Neutral, Done, Failed };

    Ref<Label> objectiveText;
    Ref<Picture> iconImage;

    void Init(const Ref<ObjectiveBase>& objective, const Ref<Race_SO_Base>& race, LineResult result);  // none hides it
    virtual void OnObjectiveSet(const Ref<ObjectiveBase>&) {}
};

class ObjectiveBarUI : public ElementBase {
public:
    List<Ref<Picture>> starImages;
    Ref<Picture> doneBigImage;  // in place of the star, in series without any; may be empty, as may the objects
    List<Ref<ObjectiveLineUI_Base>> lines;
    Ref<SceneObject> prizeParent, completedParent, animatedTriangles;
    List<Ref<Label>> prizeTexts;
    Ref<AudioClip> successAudio, failAudio;  // for the audio source beside it

    void Bind(const List<Ref<ObjectiveBase>>& shown, ObjectiveBarContext next);  // without objectives it hides
    bool AllAchieved() const;
    ObjectiveLineUI_Base::LineResult ResultFor(const Ref<ObjectiveBase>& objective) const;

    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void Subscribe();
    void OnObjectiveStateChanged(bool);
    void ApplyRewards();
    void Refresh();
    void ShowStar(bool lit);

    List<Ref<ObjectiveBase>> objectives;
    ObjectiveBarContext context;
    bool firstStateSet = false;  // the first change is the race's own setting up, and silent
    Subscriptions subscriptions{this};
};
