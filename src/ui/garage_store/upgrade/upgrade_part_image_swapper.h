// Two pictures on top of each other: the old one swells and dissolves while the new one appears.
#pragma once

#include "ui/framework/core/element_base.h"

class Sequence;
class Sprite;
class SpriteUIAddressedAtlas;

class UpgradePartImageSwapper : public ElementBase {
public:
    Ref<SpriteUIAddressedAtlas> imageA, imageB;  // their material has "_Dissolve": 1 is whole, 0 gone
    float outScale = 1.15f, inStartScale = 0.85f, inOvershootScale = 1.1f;
    float outGrowDuration = 0.15f, outDissolveDuration = 0.3f;                                            // s
    float inDelay = 0.15f, inDissolveDuration = 0.35f, inGrowDuration = 0.25f, inSettleDuration = 0.15f;  // s

    void Show(const std::string& address, bool animate);
    void Release();
    void OnDisableInit() override;

private:
    void TakeMaterials();
    void OnPendingAssigned(Ref<Sprite>);
    void PlaySwap(Ref<SpriteUIAddressedAtlas> outgoing, Ref<SpriteUIAddressedAtlas> incoming);
    void Finish();  // whatever is under way

    Ref<SpriteUIAddressedAtlas> front;
    Ref<SpriteUIAddressedAtlas> pending;  // while it loads
    std::string frontKey, pendingKey;     // addresses
    Ref<Sequence> sequence;
};
