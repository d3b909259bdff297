/*
 * Swaps a board's own picture for the advert's surface once playback begins. Waking forces the
 * advert's renderer off; the playback event releases it and disables the fallback. When the
 * service isn't running as the component is enabled, nothing is subscribed and the fallback is
 * left as it was.
 */
#include "services/placements/anzu_placements_controller.h"

#include "engine/render/renderer.h"
#include "engine/services/in_game_ads.h"
#include "services/placements/anzu_clickable.h"
#include "services/placements/anzu_third_party_manager.h"

DESCRIBE(AnzuPlacementsController) {
    FIELD(anzuAd);
    FIELD(fallbackRenderer).MayBeEmpty();
    FIELD(anzuRenderer);
    FIELD(clickable).MayBeEmpty();
}

void AnzuPlacementsController::Awake() { anzuRenderer->forcedOff = true; }

void AnzuPlacementsController::OnEnable() {
    if (!AnzuThirdPartyManager::IsRunning()) return;
    anzuAd->OnPlaybackStarted += Bind<&AnzuPlacementsController::OnPlaybackStarted>(this);
    const Ref<AnzuInstanceHolder>& holder = AnzuThirdPartyManager::Instance()->AnzuInstanceHolder;
    // Boards that share a channel name share one copy, so the second of them adds nothing.
    if (!holder->HasClone(anzuAd->channelName)) holder->AddInstanceAsChild(*this, anzuAd->channelName);
    if (clickable) clickable->OnEnableInit();
}

void AnzuPlacementsController::OnDisable() {
    if (anzuAd) anzuAd->OnPlaybackStarted -= Bind<&AnzuPlacementsController::OnPlaybackStarted>(this);
    if (clickable) clickable->OnDisableInit();
}

void AnzuPlacementsController::OnPlaybackStarted() {
    if (fallbackRenderer) fallbackRenderer->SetEnabled(false);
    anzuRenderer->forcedOff = false;
}
