/*
 * Builds one sequence that scales the items of a name plate up to full size, and replays it on
 * enable and on each change of the active car. The sequence is built once and reused, so Play
 * winds it back instead of making another. All groups share the same clock: items with the same
 * index start together, whatever their group.
 */
#include "ui/framework/animation/car_info_animations.h"

#include "cars/catalogue/car_database.h"
#include "engine/tween/ease.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/tween/value_tween.h"
#include "engine/ui/graphic.h"
#include "engine/ui/ui_tweens.h"
#include "foundation/events/car_system.h"

DESCRIBE(CarInfoAnimations::ItemGroup) { FIELD(items); }
DESCRIBE(CarInfoAnimations) {
    FIELD(itemGroups);
    FIELD(animationDurationPerItemGroup1);
    FIELD(animationDurationPerItemGroup2);
    FIELD(animationDurationPerItemGroup3);
}

void CarInfoAnimations::OnEnable() {
    subscriptions.Add(Quenbrel::CarSystem::EventManager::OnActiveCarChanged, Bind<&CarInfoAnimations::OnActiveCarChanged>(this));
    Play();
}

void CarInfoAnimations::OnDisable() { subscriptions.Clear(); }

void CarInfoAnimations::Play() {
    // A run still under way is finished first, so that a quick second change of car starts over
    // from a completed one.
    if (HasSequenceCreated()) CreatedSequence()->Complete();
    FirstFrame();
    ComeInAnimation();
}

void CarInfoAnimations::CreateTween(Sequence& sequence) {
    const float start = animationDurationPerItemGroup1, each = animationDurationPerItemGroup2;
    const float step = animationDurationPerItemGroup3;
    // Group 1, for example, starts its first three items from nothing, and INT_MAX takes in a
    // whole group of any size. Other items grow from the scale they have.
    constexpr int kHiddenAtFirst[] = {1, 3, 1, INT_MAX};  // items of each group
    if (itemGroups.Count() < std::ssize(kHiddenAtFirst)) return;

    constexpr Vector3 kLine{1, 0.1f, 0.1f};  // the very first item unrolls as a line before it opens
    // Group 0 must hold an item. With the default times the line unrolls from 0.5 to 0.7 s.
    sequence.Insert(start + step,
                    TweenScale(itemGroups[0].items[0]->transform, kLine, each)->From(Vector3::Zero())->SetEase(Ease::Linear));
    for (int group = 0; group < itemGroups.Count(); ++group)
        for (int item = 0; item < itemGroups[group].items.Count(); ++item) {
            Ref<ValueTween<Vector3>> grow = TweenScale(itemGroups[group].items[item]->transform, 1, each);
            if (group == 0 && item == 0) grow->From(kLine, false);
            else if (group < std::ssize(kHiddenAtFirst) && item < kHiddenAtFirst[group]) grow->From(Vector3::Zero());
            // By default item 0 starts at 0.4 + 0.1 * 3 = 0.7 s, just when the line is done, and
            // item 1 at 0.8 s.
            sequence.Insert(start + step * (item + 3), grow->SetEase(group == 0 ? Ease::Linear : Ease::InOutBack));
        }

    if (itemGroups.Count() < 5) return;
    for (const Ref<Component>& item : itemGroups[4].items)
        if (Ref<Graphic> picture = item.As<Graphic>()) {
            // It fades to the alpha it has when the sequence is built, together with the growth of
            // the first items.
            sequence.Insert(start + 3 * step, TweenFade(picture, picture->GetColor().a, each)->From(0));
            return;
        }
}
