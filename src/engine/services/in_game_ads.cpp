/*
 * Connects surfaces in the scene with the advert service, and plays that service with a plain
 * colour. A surface offers itself whenever it is enabled; if the service is initialised and the
 * device file has an advert, Play colours its renderer a frame later and raises OnPlaybackStarted.
 */
#include "engine/services/in_game_ads.h"

#include "engine/render/renderer.h"
#include "engine/services/stand_in.h"

DESCRIBE(AdSurface) {
    FIELD(channelName);
    FIELD(renders);
}

void AdSurface::OnEnable() { InGameAds::Get().Offer(this); }
void AdSurface::Interact(int mouseButton) { InGameAds::Get().Interact(*this, mouseButton); }

namespace {

// It has no adverts, unless the device file gives it one, which is a plain colour:
// "inGameAds": { "advert": "#2060C0", "clickable": true }
class LocalInGameAds : public InGameAds, StandIn {
public:
    LocalInGameAds() : StandIn("inGameAds") {}

    void Initialise(const Settings& settings) override {
        Note("Initialise", Json::MakeObject({{"appId", settings.appId}, {"logLevel", settings.logLevel}}));
        initialised = true;
    }
    void Uninitialise() override {
        Note("Uninitialise");
        initialised = false;
    }
    void Offer(Ref<AdSurface> surface) override {
        // An offer made before Initialise is dropped, not queued; the surface has to be enabled
        // again to get another chance.
        if (initialised && Facts().Has("advert")) Play(std::move(surface));
    }
    void Interact(const AdSurface& surface, int mouseButton) override {
        Note("Interact", Json::MakeObject({{"channel", surface.channelName}, {"button", mouseButton}}));
    }

private:
    Task<> Play(Ref<AdSurface> surface) {
        co_await NextFrame();
        // Checked again, because during the frame the service may have been shut down, or the
        // surface destroyed or switched off.
        if (!initialised || !surface || !surface->renders) co_return;
        surface->Get<Renderer>()->SetOwnColor(Fact("advert", Color()));
        // Set before the event, so that its listeners already see whether the advert can be
        // clicked.
        surface->isClickable = Fact("clickable", false);
        surface->OnPlaybackStarted();
    }

    bool initialised = false;
};
const InGameAds::Default<LocalInGameAds> localInGameAds;

}  // namespace
