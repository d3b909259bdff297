/*
 * Starts the in-game advert service at the first consent event and stops it when adverts are
 * bought away. InitAwake publishes the manager and makes a holder object that is kept across
 * scenes. Placements that are enabled while the service runs hand themselves to that holder, which
 * keeps one stripped, distant copy for each channel name.
 */
#include "services/placements/anzu_third_party_manager.h"

#include "engine/objects/scene.h"
#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "engine/services/in_game_ads.h"
#include "foundation/currency/store_events.h"
#include "foundation/events/common.h"
#include "foundation/helpers/settings.h"
#include "foundation/holders/global_variables_holder.h"
#include "services/placements/anzu_placements_controller.h"

using namespace Quenbrel;

DESCRIBE(AnzuInstanceHolder) {}
DESCRIBE(AnzuThirdPartyManager) {}
DESCRIBE(AnzuObjectToggleOnInit) {}

namespace {
[[clang::no_destroy]] Ref<AnzuThirdPartyManager> placementsManager;
constexpr Vector3 kFarAway{1000, 1000, 1000};
}  // namespace

Ref<AnzuThirdPartyManager> AnzuThirdPartyManager::Instance() { return placementsManager; }

void AnzuThirdPartyManager::InitAwake() {
    placementsManager = this;
    // The leading :: is needed to name the type, because inside this class the plain name is the
    // field.
    AnzuInstanceHolder = SceneObject::Make("Anzu Instance Holder")->Add<::AnzuInstanceHolder>();
    Scenes::KeepAcrossScenes(*AnzuInstanceHolder->object);
}

void AnzuThirdPartyManager::OnEnableInit() {
    subscriptions.Add(Common::EventManager::OnFirstConsentState, Bind<&AnzuThirdPartyManager::OnFirstConsent>(this));
    subscriptions.Add(StoreSystem::EventManager::OnNoAdsBought, Bind<&AnzuThirdPartyManager::OnNoAdsBought>(this));
}

void AnzuThirdPartyManager::OnDisableInit() {
    subscriptions.Clear();
    if (AnzuInstanceHolder) Destroy(AnzuInstanceHolder->object);
}

void AnzuThirdPartyManager::OnFirstConsent(bool, bool, std::string) {
    if (GlobalVariablesHolder_SO::Instance()->GetRemoteValue<bool>("anzuForceClose")) return;
    if (GlobalVariablesHolder_SO::Instance()->isNoAdsBought->Value) return;
    const Json& given = Setting("inGameAds");
    const InGameAds::Settings settings{given.Get("appKey", ""), given.Get("appId", ""), "Warning"};
    // Without both values the service isn't started and isInitialized stays false, so IsRunning()
    // tells placements to leave their own pictures.
    if (settings.appKey.empty() || settings.appId.empty()) return;
    InGameAds::Get().Initialise(settings);
    isInitialized = true;
}

void AnzuThirdPartyManager::OnNoAdsBought(bool bought) {
    if (bought) UnInitialize();
}

void AnzuThirdPartyManager::UnInitialize() {
    // The flag is cleared as it is read, so a second call, or one before the service has started,
    // doesn't reach it.
    if (std::exchange(isInitialized, false)) InGameAds::Get().Uninitialise();
}

void AnzuInstanceHolder::AddInstanceAsChild(const AnzuPlacementsController& placement, const std::string& channelName) {
    channelNames.insert(channelName);
    // The holder itself is moved far off, and the copy then sits at its origin.
    transform->SetLocalPosition(kFarAway);
    const Ref<SceneObject> copy = CloneInactive(placement.object, transform);
    copy->transform->SetLocalPosition({});
    const Ref<AnzuPlacementsController> controller = copy->Get<AnzuPlacementsController>();
    // Both settings are reached through the controller, so they have to be made before it is
    // destroyed.
    controller->anzuAd->renders = false;
    controller->anzuRenderer->forcedOff = true;
    if (const Ref<Collider> collider = copy->Get<Collider>()) collider->SetEnabled(false);
    // DestroyNow matters for the loop below: it counts the children afresh each round and wouldn't
    // end if their removal were put off.
    DestroyNow(controller);
    while (copy->transform->ChildCount() > 0) DestroyNow(copy->transform->Child(0)->object);
    copy->SetActive(true);
}

void AnzuObjectToggleOnInit::Awake() {
    if (!AnzuThirdPartyManager::IsRunning()) object->SetActive(false);
}
