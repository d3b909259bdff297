/*
 * Turns the challenges' saved record into text and back, checks it, and lifts older records to a
 * newer schema. Serialize and Deserialize both run Validate, so a record that breaks its rules is
 * neither written nor handed out. Deserialize leaves the schema as it was read; older data must go
 * through MigrateTo before it reaches ChallengeSession, which takes only the current schema.
 * Content that fails a check throws JsonError, on writing too.
 */
#include "challenges/session/save_data.h"

#include "engine/members/describe.h"
#include "engine/text/format.h"

DESCRIBE(ChallengeRewardReceipt) {
    FIELD(TransactionId).Saved("tx");
    FIELD(ChallengeInstanceId).Saved("instance");
    FIELD(RewardTypeId).Saved("type");
    FIELD(RewardAssetId).Saved("asset");
    FIELD(Amount).Saved("amount");
}
// Deserialize looks up these four names by hand as well, so a renamed one must change there too.
DESCRIBE(ChallengeSaveData) {
    FIELD(SchemaVersion).Saved("schema");
    FIELD(Progress).Saved("progress").ReplaceOnRead();
    FIELD(RewardReceipts).Saved("receipts").ReplaceOnRead();
    FIELD(Boards).Saved("boards").ReplaceOnRead();
}

namespace {

void Demand(bool holds, const std::string& otherwise) {
    if (!holds) throw JsonError(otherwise, 0);
}

void ValidateProgress(const List<Ref<ChallengeProgress>>& all) {
    for (size_t i = 0; i < all.size(); ++i) {
        // This must come first: the lines after it read through the reference.
        Demand(static_cast<bool>(all[i]), Format("Challenge progress at index {0} is null.", i));
        const ChallengeValidationResult check = all[i]->Validate();
        Demand(check.IsValid(), Format("Challenge progress '{0}' is invalid: {1}", all[i]->InstanceId, check.Text()));
    }
}

void ValidateReceipts(const List<ChallengeRewardReceipt>& all) {
    std::set<std::string> seen;
    for (size_t i = 0; i < all.size(); ++i) {
        const ChallengeRewardReceipt& receipt = all[i];
        // Built only to borrow the reward's own rules.
        const ChallengeRewardDefinition reward{receipt.RewardTypeId, receipt.RewardAssetId, receipt.Amount};
        Demand(!IsBlank(receipt.TransactionId) && !IsBlank(receipt.ChallengeInstanceId) && reward.Validate().IsValid(),
               Format("Challenge reward receipt at index {0} is invalid.", i));
        // FindReceipt stops at the first match, so an id may stand for one grant only. Two
        // receipts for one instance pass when their transactions differ.
        Demand(seen.insert(receipt.TransactionId).second,
               Format("Duplicate challenge reward transaction '{0}'.", receipt.TransactionId));
    }
}

void ValidateBoards(const List<ChallengeBoardState>& all) {
    // The version belongs to the key: one board may stand twice in a period, as version 1 and as
    // version 2.
    std::set<std::tuple<std::string, int, std::string>> seen;
    for (size_t i = 0; i < all.size(); ++i) {
        const ChallengeBoardState& board = all[i];
        const ChallengeValidationResult check = board.Validate();
        Demand(check.IsValid(), Format("Challenge board at index {0} is invalid: {1}", i, check.Text()));
        Demand(seen.emplace(board.BoardId, board.BoardVersion, board.PeriodId).second,
               Format("Duplicate challenge board period '{0}' v{1} period '{2}'.", board.BoardId, board.BoardVersion,
                      board.PeriodId));
    }
}

// Broken syntax and a well-formed text such as [1] end in the same error.
Json ParseObject(std::string_view text) {
    try {
        if (Json json = Json::Parse(text); json.IsObject()) return json;
    } catch (const JsonError&) {
    }
    throw JsonError("Challenge save json must be an object.", 0);
}

}  // namespace

Ref<ChallengeSaveData> ChallengeSaveData::Restore(int schemaVersion, List<Ref<ChallengeProgress>> progress) {
    if (schemaVersion < 0) throw std::out_of_range("schemaVersion");
    const Ref<ChallengeSaveData> data = New<ChallengeSaveData>();
    data->SchemaVersion = schemaVersion;
    data->Progress = std::move(progress);
    return data;
}

ChallengeSaveMigrator::ChallengeSaveMigrator(std::initializer_list<ChallengeSaveMigration> all) {
    for (const ChallengeSaveMigration& migration : all)
        if (!migrations.emplace(migration.FromVersion, migration).second)
            throw std::invalid_argument("two migrations begin with one schema");
}

// Goes up one schema at a time and changes the data in place. From 1 to 3 it finds the step from
// 1, sets 2, finds the step from 2, sets 3 and stops. If the second step is absent it throws, with
// the data left at 2.
void ChallengeSaveMigrator::MigrateTo(ChallengeSaveData& data, int targetVersion) const {
    if (targetVersion < data.SchemaVersion) throw std::logic_error("Challenge save downgrade is not supported.");
    while (data.SchemaVersion < targetVersion) {
        const auto next = migrations.find(data.SchemaVersion);
        if (next == migrations.end() || next->second.ToVersion != data.SchemaVersion + 1)
            throw std::logic_error(Format("Missing valid challenge save migration from schema {0}.", data.SchemaVersion));
        if (next->second.Apply) next->second.Apply(data);
        // Set only after Apply, which therefore still sees the old number; if it throws, that
        // number stands.
        data.SchemaVersion = next->second.ToVersion;
    }
}

std::string ChallengeSaveJson::Serialize(const ChallengeSaveData& saveData) {
    Validate(saveData);
    return ToJson(saveData, Dialect::Save);
}

Ref<ChallengeSaveData> ChallengeSaveJson::Deserialize(std::string_view text) {
    if (IsBlank(text)) throw std::invalid_argument("Challenge save json is required.");
    const Json json = ParseObject(text);
    // Checked on the raw json, because a missing schema could otherwise pass as the default 0,
    // which Validate accepts.
    Demand(json["schema"].GetKind() == Json::Kind::Integer, "Challenge save schema is missing or invalid.");
    Demand(json["progress"].IsArray(), "Challenge save progress collection is missing or invalid.");
    const Ref<ChallengeSaveData> data = New<ChallengeSaveData>();
    FromJson(*data, json, Dialect::Save);
    auto isNull = [&](std::string_view member) { return json.Has(member) && json[member].IsNull(); };
    Demand(!isNull("receipts"), "Challenge reward receipt collection is missing.");
    // A null list of boards is let through below schema 3, which had none yet.
    Demand(!isNull("boards") || data->SchemaVersion < 3, "Challenge board collection is missing.");
    Validate(*data);
    return data;
}

void ChallengeSaveJson::Validate(const ChallengeSaveData& saveData) {
    Demand(saveData.SchemaVersion >= 0, "Challenge save schema cannot be negative.");
    ValidateProgress(saveData.Progress);
    ValidateReceipts(saveData.RewardReceipts);
    ValidateBoards(saveData.Boards);
}
