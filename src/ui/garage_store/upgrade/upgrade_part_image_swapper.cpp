#include "ui/garage_store/upgrade/upgrade_part_image_swapper.h"

#include "engine/render/material.h"
#include "engine/tween/sequence.h"
#include "engine/tween/shorthands.h"
#include "engine/ui/picture.h"
#include "ui/framework/pictures/sprite_ui_addressed_atlas.h"

DESCRIBE(UpgradePartImageSwapper) {
    FIELD(imageA);
    FIELD(imageB);
    FIELD(outScale);
    FIELD(inStartScale);
    FIELD(inOvershootScale);
    FIELD(outGrowDuration);
    FIELD(outDissolveDuration);
    FIELD(inDelay);
    FIELD(inDissolveDuration);
    FIELD(inGrowDuration);
    FIELD(inSettleDuration);
}

namespace {

void SetDissolve(SpriteUIAddressedAtlas& image, float whole) {
    image.Image()->GetMaterial()->SetFloat(PropertyId("_Dissolve"), whole);
}

void SetSwapLook(SpriteUIAddressedAtlas& image, float whole = 1, float scale = 1) {
    SetDissolve(image, whole);
    image.transform->SetLocalScale(Vector3::One() * scale);
}

Ref<Tween> TweenDissolve(const Ref<SpriteUIAddressedAtlas>& image, float from, float to, float seconds) {
    return TweenValue(from, to, seconds, [image](float whole) { SetDissolve(*image, whole); });
}

}  // namespace

void UpgradePartImageSwapper::TakeMaterials() {
    front = imageA;
    for (const Ref<SpriteUIAddressedAtlas>& image : {imageA, imageB}) {
        image->Image()->SetMaterial(image->Image()->GetMaterial()->Copy());
        SetSwapLook(*image);
    }
}

void UpgradePartImageSwapper::Show(const std::string& address, bool animate) {
    if (!front) TakeMaterials();
    Finish();
    if (address == frontKey) return;
    if (!animate || frontKey.empty() || !IsActiveAndEnabled()) {
        frontKey = address;
        return front->Init(address);
    }
    pending = front == imageA ? imageB : imageA;
    pendingKey = address;
    SetSwapLook(*pending, 0, inStartScale);
    pending->SpriteAssigned += Bind<&UpgradePartImageSwapper::OnPendingAssigned>(this);
    pending->Init(address);
}

void UpgradePartImageSwapper::OnPendingAssigned(Ref<Sprite>) {
    pending->SpriteAssigned -= Bind<&UpgradePartImageSwapper::OnPendingAssigned>(this);
    frontKey = std::exchange(pendingKey, {});
    PlaySwap(front, std::exchange(pending, nullptr));
}

void UpgradePartImageSwapper::PlaySwap(Ref<SpriteUIAddressedAtlas> outgoing, Ref<SpriteUIAddressedAtlas> incoming) {
    front = incoming;
    incoming->transform->SetAsLastSibling();
    sequence = NewSequence();
    sequence->Append(TweenScale(outgoing->transform, outScale, outGrowDuration));
    sequence->Append(TweenDissolve(outgoing, 1, 0, outDissolveDuration)->SetEase(Ease::InQuad));
    sequence->Join(TweenScale(outgoing->transform, outScale * 1.05f, outDissolveDuration));
    sequence->Insert(inDelay, TweenDissolve(incoming, 0, 1, inDissolveDuration));
    sequence->Insert(inDelay, TweenScale(incoming->transform, inOvershootScale, inGrowDuration));
    sequence->Insert(inDelay + inGrowDuration, TweenScale(incoming->transform, 1, inSettleDuration)->SetEase(Ease::InOutQuad));
    sequence->BindTo(this)->Then([outgoing, incoming] {
        outgoing->ReleaseAddressed();
        SetSwapLook(*outgoing);
        SetSwapLook(*incoming);
    });
}

void UpgradePartImageSwapper::Finish() {
    if (const Ref<SpriteUIAddressedAtlas> loading = std::exchange(pending, nullptr)) {
        loading->SpriteAssigned -= Bind<&UpgradePartImageSwapper::OnPendingAssigned>(this);
        loading->ReleaseAddressed();
        SetSwapLook(*loading);
        pendingKey.clear();
    }
    if (sequence) std::exchange(sequence, nullptr)->Kill(true);
}

void UpgradePartImageSwapper::Release() {
    Finish();
    imageA->ReleaseAddressed();
    imageB->ReleaseAddressed();
    frontKey.clear();
}

void UpgradePartImageSwapper::OnDisableInit() {
    ElementBase::OnDisableInit();
    Finish();
}
