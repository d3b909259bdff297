/*
 * Offers the player pictures and frames, then applies and saves what he picked. FirstInit builds
 * the items from the catalogues; each showing enables them, which requests their pictures, and
 * marks what is worn. An item reports back through Clicked, which moves the selection, and Loaded,
 * which may start the intro scroll. The choice takes effect only in OnStartClicked.
 */
#include "ui/account/player_avatar_selection_popup.h"

#include "app/save/save_manager.h"
#include "cars/catalogue/profile_avatars.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/button.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "foundation/holders/global_variables_holder.h"
#include "ui/framework/core/ui_events.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"
#include "ui/race/menu/panels/chapter_background.h"

using AvatarItem = PlayerAvatarSelectItemUI;
using AvatarChoice = PlayerAvatarSelectionPopup;

DESCRIBE(PlayerAvatarSelectItemUI) {
    FIELD(avatarImage);
    FIELD(selectedGo);
    FIELD(button);
}
DESCRIBE(PlayerAvatarSelectionPopup) {
    FIELD(freeAvatarIds);
    FIELD(itemTemplate);
    FIELD(frameTemplate);
    FIELD(startButton);
    FIELD(scrollRect);
    FIELD(frames);
    FIELD(backgroundSetter);
    FIELD(introScrollDuration);
    FIELD(introScrollEase);
}

void AvatarItem::FirstInit() {
    ElementBase::FirstInit();
    button->OnClick += Bind<&AvatarItem::OnClick>(this);
    avatarImage->SpriteAssigned += Bind<&AvatarItem::OnSpriteAssigned>(this);
}

void AvatarItem::OnEnableInit() {
    ElementBase::OnEnableInit();
    // Reset before Init, so that a picture arriving during that call already counts.
    isLoaded = false;
    avatarImage->Init(part->Picture());
}

void AvatarItem::OnDisableInit() {
    ElementBase::OnDisableInit();
    avatarImage->ReleaseAddressed();
}

void AvatarItem::OnSpriteAssigned(Ref<Sprite> sprite) {
    // Loaded is raised once per enabling; an empty sprite does not count, and a later one raises
    // nothing.
    if (sprite && !std::exchange(isLoaded, true)) Loaded(*this);
}

// --- The window ---

void AvatarChoice::TryEnqueue() {
    if (GlobalVariablesHolder_SO::Instance()->PlayedRaceCount < 1 || !AllUserProfileAvatars_SO::Instance()->IsDefaultActive())
        return;
    Quenbrel::UI::EventManager::AddPopUpToQueue(PopUpNameStrings::AvatarSelectionPopup, {}, false, true, QueuePriority, true);
}

// The default picture is not offered: who kept it would be asked again and again.
void AvatarChoice::FirstInit() {
    PopUpBase::FirstInit();
    const AllUserProfileAvatars_SO& all = *AllUserProfileAvatars_SO::Instance();
    for (const std::string& id : freeAvatarIds) AddItem(all.FindItemById(id), itemTemplate, *scrollRect);
    // Avatars already listed as free are skipped here, otherwise they would appear twice.
    for (const auto& avatar : all.items)
        if (avatar->LockStatus == LockStatus::Unlocked && avatar->id != all.defaultItemId && !freeAvatarIds.Contains(avatar->id))
            AddItem(avatar, itemTemplate, *scrollRect);
    AddFrames();
    startButton->OnClick += Bind<&AvatarChoice::OnStartClicked>(this);
}

void AvatarChoice::AddFrames() {
    // This is a copy of the list, so erasing the locked frames leaves the catalogue whole.
    List<Ref<UserProfileAvatarFrame>> owned = AllUserProfileAvatarFrames_SO::Instance()->items;
    std::erase_if(owned, [](const auto& frame) { return frame->LockStatus != LockStatus::Unlocked; });
    const bool isChoice = owned.size() > 1;
    frames->object->SetActive(isChoice);
    if (!isChoice) return;
    for (const auto& frame : owned) AddItem(frame, frameTemplate, *frames);
    RectTransform& window = *frames->Place().ParentRect();
    // The window makes room for the row: one 600 high with frames 150 high becomes 750. It adds to
    // the current size, so a second run would enlarge it again.
    window.SetSize(Axis::Vertical, window.Size().y + frames->Place().Size().y);
}

void AvatarChoice::AddItem(const Ref<UserProfileAvatarPartBase>& part, const Ref<AvatarItem>& original, const ScrollView& list) {
    const Ref<AvatarItem> item = Clone(original, list.content.Get());
    item->part = part;
    item->object->name = part->itemName;
    item->Clicked += Bind<&AvatarChoice::Select>(this);
    item->Loaded += [this](AvatarItem&) { TryPlayIntroScroll(); };
    items.push_back(item);
}

void AvatarChoice::OnEnableInit() {
    PopUpBase::OnEnableInit();
    applied = false;
    if (!backgroundSetter->Enabled) backgroundSetter->OnEnableInit();
    // This is the fallback for a player whose worn avatar is not in the list; the loop below
    // replaces it with what he wears.
    Select(*items[0]);
    for (const auto& item : items) {
        // An item that is already enabled is left alone, as another OnEnableInit would clear
        // isLoaded and request its picture anew.
        if (!item->Enabled) item->OnEnableInit();
        const bool isWorn = item->part == AllUserProfileAvatars_SO::Instance()->Active() ||
                            item->part == AllUserProfileAvatarFrames_SO::Instance()->Active();
        if (isWorn) Select(*item);
    }
    if (introPlayed) return;
    Layout::RebuildNow(*scrollRect->content);
    ScrollTo(1);
    // The pictures may all be there already, and then no further Loaded event would start the
    // scroll.
    TryPlayIntroScroll();
}

void AvatarChoice::OnDisableInit() {
    PopUpBase::OnDisableInit();
    // introPlayed stays true, so a scroll cut short here is not played again.
    if (introTween) introTween->Kill();
}

// The items are disabled only once the window is hidden, because that releases their pictures,
// which should last through the closing.
void AvatarChoice::OnDisableInitAfterHide() {
    PopUpBase::OnDisableInitAfterHide();
    if (backgroundSetter->Enabled) backgroundSetter->OnDisableInit();
    for (const auto& item : items)
        if (item->Enabled) item->OnDisableInit();
}

// Picture and frame are chosen independently: the type of the item's part decides which of the two
// is replaced, and both stay marked.
void AvatarChoice::Select(AvatarItem& item) {
    (item.part.As<UserProfileAvatarFrame>() ? selectedFrame : selected) = &item;
    for (const auto& other : items) other->SetSelected(other == selected || other == selectedFrame);
}

void AvatarChoice::ScrollTo(float position) {
    scrollRect->Stop();
    scrollRect->SetPosition(Axis::Horizontal, position);
}

void AvatarChoice::TryPlayIntroScroll() {
    // Each item's Loaded event leads here, and only the last missing picture lets it pass: with
    // five items, the first four calls return.
    if (introPlayed || !Enabled || !std::ranges::all_of(items, [](const auto& item) { return item->IsLoaded(); })) return;
    introPlayed = true;
    Layout::RebuildNow(*scrollRect->content);
    ScrollTo(1);
    introTween = TweenValue<float>(1, 0, introScrollDuration, [this](float position) { ScrollTo(position); });
    // Unscaled time keeps the scroll moving while the game's time is slowed or stopped.
    introTween->SetEase(introScrollEase)->SetUnscaled()->BindTo(object);
}

void AvatarChoice::OnStartClicked() {
    // Without a selection the exchange is not reached and applied stays false. After a valid
    // click, further ones are ignored until OnEnableInit resets it.
    if (!selected || std::exchange(applied, true)) return;
    // A free avatar may still be locked in the catalogue; choosing it unlocks it.
    selected->part->LockStatus = LockStatus::Unlocked;
    AllUserProfileAvatars_SO::Instance()->SetActive(selected->part.As<UserProfileAvatar>());
    SaveManager::Instance()->SaveAllProfileAvatars();
    if (selectedFrame) {
        AllUserProfileAvatarFrames_SO::Instance()->SetActive(selectedFrame->part.As<UserProfileAvatarFrame>());
        SaveManager::Instance()->SaveAllProfileAvatarFrames();
    }
    // Raised after the new parts are active, because listeners such as PlayerAvatarAtlasImage read
    // the active id when it comes.
    Quenbrel::UI::EventManager::AvatarChanged();
    HideWithEvent();
}
