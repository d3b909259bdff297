// The window in which the player chooses his picture, and its frame once he has won one.
#pragma once

#include "engine/tween/ease.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class ActiveChapterBGSetter;
class Button;
class ScrollView;
class Sprite;
class SpriteUIAddressedAtlas;
class Tween;
class UserProfileAvatarPartBase;

// One picture or frame of its list.
class PlayerAvatarSelectItemUI : public ElementBase {
public:
    Ref<UserProfileAvatarPartBase> part;
    Ref<SpriteUIAddressedAtlas> avatarImage;
    Ref<SceneObject> selectedGo;
    Ref<Button> button;
    Event<PlayerAvatarSelectItemUI&> Clicked, Loaded;

    bool IsLoaded() const { return isLoaded; }  // its picture has come since it was enabled
    void SetSelected(bool selected) { selectedGo->SetActive(selected); }

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;

private:
    void OnClick() { Clicked(*this); }
    void OnSpriteAssigned(Ref<Sprite> sprite);

    bool isLoaded = false;
};

class PlayerAvatarSelectionPopup : public PopUpBase {
public:
    static constexpr int QueuePriority = 0;

    List<std::string> freeAvatarIds;  // for everybody; those that the player has won or bought follow them
    Ref<PlayerAvatarSelectItemUI> itemTemplate, frameTemplate;
    Ref<Button> startButton;
    Ref<ScrollView> scrollRect;
    Ref<ScrollView> frames;    // is seen once there is a choice; the window grows by its height
    Ref<ActiveChapterBGSetter> backgroundSetter;
    float introScrollDuration = 0.5f;  // s in which the list passes by once, when its pictures are there
    Ease introScrollEase = Ease::InOutQuad;

    static void TryEnqueue();  // after his first race, for as long as he has not chosen one

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDisableInitAfterHide() override;

private:
    void AddItem(const Ref<UserProfileAvatarPartBase>& part, const Ref<PlayerAvatarSelectItemUI>& original, const ScrollView& list);
    void AddFrames();
    void Select(PlayerAvatarSelectItemUI& item);
    void ScrollTo(float position);
    void TryPlayIntroScroll();
    void OnStartClicked();

    List<Ref<PlayerAvatarSelectItemUI>> items;
    Ref<PlayerAvatarSelectItemUI> selected, selectedFrame;  // no frame: there is no choice
    bool applied = false;  // in this showing
    bool introPlayed = false;
    Ref<Tween> introTween;
};
