// The window in which the player chooses his picture.
#pragma once

#include "engine/tween/ease.h"
#include "ui/framework/pop_ups/pop_up_base.h"

class ActiveChapterBGSetter;
class Button;
class ScrollView;
class Sprite;
class SpriteUIAddressedAtlas;
class Tween;
class UserProfileAvatar;

// One picture of its list.
class PlayerAvatarSelectItemUI : public ElementBase {
public:
    Ref<UserProfileAvatar> avatar;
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
    Ref<PlayerAvatarSelectItemUI> itemTemplate;
    Ref<Button> startButton;
    Ref<ScrollView> scrollRect;
    Ref<ActiveChapterBGSetter> backgroundSetter;
    float introScrollDuration = 0.5f;  // s in which the list passes by once, when its pictures are there
    Ease introScrollEase = Ease::InOutQuad;

    static void TryEnqueue();  // after his first race, for as long as he has not chosen one

    void FirstInit() override;
    void OnEnableInit() override;
    void OnDisableInit() override;
    void OnDisableInitAfterHide() override;

private:
    void AddItem(const Ref<UserProfileAvatar>& avatar);
    void Select(PlayerAvatarSelectItemUI& item);
    void ScrollTo(float position);
    void TryPlayIntroScroll();
    void OnStartClicked();

    List<Ref<PlayerAvatarSelectItemUI>> items;
    Ref<PlayerAvatarSelectItemUI> selected;
    bool applied = false;  // in this showing
    bool introPlayed = false;
    Ref<Tween> introTween;
};
