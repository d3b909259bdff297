// All that the challenges remember between runs. It stands in the global variables.
#pragma once

#include "challenges/boards/board_state.h"
#include "challenges/progress/progress.h"

// Proof that a reward was granted.
struct ChallengeRewardReceipt {
    std::string TransactionId;
    std::string ChallengeInstanceId;  // or the source of a reward that belongs to no challenge
    std::string RewardTypeId, RewardAssetId;
    double Amount = 0;
};

class ChallengeSaveData : public Object {
public:
    static constexpr int CurrentSchemaVersion = 3;  // 1 had only the progress, 2 brought the receipts, 3 the boards

    ChallengeSaveData() = default;  // for loading
    static Ref<ChallengeSaveData> Empty() { return Restore(CurrentSchemaVersion, {}); }
    static Ref<ChallengeSaveData> Restore(int schemaVersion, List<Ref<ChallengeProgress>> progress);

    int SchemaVersion = 0;
    List<Ref<ChallengeProgress>> Progress;
    List<ChallengeRewardReceipt> RewardReceipts;
    List<ChallengeBoardState> Boards;
};

struct ChallengeSaveMigration {
    int FromVersion, ToVersion;
    void (*Apply)(ChallengeSaveData&) = nullptr;  // none where the newer form only adds a list, which begins empty
};
inline constexpr ChallengeSaveMigration ChallengeSaveMigrationV1ToV2{1, 2}, ChallengeSaveMigrationV2ToV3{2, 3};

class ChallengeSaveMigrator {
public:
    ChallengeSaveMigrator(std::initializer_list<ChallengeSaveMigration> all);
    void MigrateTo(ChallengeSaveData& data, int targetVersion) const;

private:
    std::map<int, ChallengeSaveMigration> migrations;  // by the version that they begin with
};

// The record as a text of its own, checked both ways. Each throws the first problem that it finds.
class ChallengeSaveJson {
public:
    static std::string Serialize(const ChallengeSaveData& saveData);
    static Ref<ChallengeSaveData> Deserialize(std::string_view json);
    static void Validate(const ChallengeSaveData& saveData);
};
