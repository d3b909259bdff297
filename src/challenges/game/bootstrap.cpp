// Starts the challenges with the game. Whatever fails here is logged, and the game goes on without them.
#include "challenges/definitions/definition_content.h"
#include "challenges/game/daily_challenge_service.h"
#include "challenges/game/season_challenge_service.h"
#include "engine/app/loop.h"
#include "foundation/events/common.h"

namespace ChallengeSystemBootstrap {
namespace {

void ResetState() {
    SeasonChallengeService::Shutdown();
    DailyChallengeService::Shutdown();
    ChallengeSystemService::Shutdown();
}

void InitializeAfterSaveLoad() {
    const auto catalog = Assets::Load<ChallengeDefinitionCatalogAsset>(ChallengeDefinitionCatalogAsset::ResourceName);
    if (!catalog) return LogError("Challenge catalog resource 'ChallengeDefinitionCatalog' was not found.");
    try {
        ChallengeSystemService::Initialize(*catalog);
    } catch (const std::exception& error) {
        LogError(error.what());
        ChallengeSystemService::Shutdown();
    }
}

void InitializeDailyAfterSystemsReady() {
    if (!ChallengeSystemService::IsInitialized())
        return LogError("Daily challenges could not initialize because the challenge runtime is not ready.");
    try {
        DailyChallengeService::Initialize();
    } catch (const std::exception& error) {
        LogError(error.what());
        DailyChallengeService::Shutdown();
    }
}

void Subscribe() {
    Quenbrel::Common::EventManager::OnReloadGameStarted += ResetState;
    Quenbrel::Common::EventManager::OnSaveLoaded += InitializeAfterSaveLoad;
    Quenbrel::Common::EventManager::OnAllGameSystemsAreReady += InitializeDailyAfterSystemsReady;
}

const AtStart subscribe(StartMoment::BeforeFirstScene, Subscribe);

}  // namespace
}  // namespace ChallengeSystemBootstrap
