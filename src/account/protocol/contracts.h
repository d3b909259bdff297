// What travels to and from the backend, in version 1 of its interface.
#pragma once

#include "account/protocol/wire_json.h"

// SkarvoltOptions::Validate accepts what lies after Unknown and up to Steam, so a new platform
// belongs between these two.
enum class ClientPlatform { Unknown, Android, IOS, Steam };
// The order is part of the wire format: ReadBootstrap casts the numbers 0 to 2 straight to it, so
// the values must not be reordered.
enum class VersionStatus { UpToDate, UpdateRecommended, UpdateRequired };

struct GuestRegisterRequest {
    OptionalText DeviceModel;
};
struct GuestLoginRequest {
    OptionalText GuestCredential, DeviceModel;
    // False is handed to the writer as no value, see ContractJson::Flag.
    bool CancelDeletion = false;
};
struct RefreshRequest {
    OptionalText RefreshToken;
};
struct GooglePlayGamesRequest {
    OptionalText ServerAuthCode, DeviceModel;
    bool CancelDeletion = false;
};
struct GameCenterRequest {
    OptionalText TeamPlayerId, BundleId, PublicKeyUrl, Signature, Salt;
    uint64_t Timestamp = 0;
    OptionalText Alias, DeviceModel;
    bool CancelDeletion = false;
};
struct UpdateUsernameRequest {
    OptionalText Username;
};
struct AccountDeletionRequest {
    std::optional<bool> Confirm;
    OptionalText OrvanAnalyticsUserId;
};
struct OrvanAnalyticsIdRequest {
    OptionalText UserId;
};

struct MaintenanceInfo {
    bool Active = false;
    OptionalText MessageKey;
    std::optional<int64_t> EndsAtUnixMs;
};
struct BootstrapResponse {
    int64_t ServerTimeUnixMs = 0;
    ::VersionStatus VersionStatus = ::VersionStatus::UpToDate;
    OptionalText StoreUrl;
    MaintenanceInfo Maintenance;
};
// ReadAuth fills this only when the account id and the life of the access token are at least 1 and
// both tokens are there and not empty.
struct AuthResponse {
    int64_t AccountId = 0;
    std::string AccessToken;
    int AccessTokenExpiresInSeconds = 0;
    std::string RefreshToken;
    // 0 when the answer tells none.
    int64_t RefreshTokenExpiresInSeconds = 0;
    // ReadAuth accepts an answer without it.
    OptionalText GuestCredential;
    bool IsNewAccount = false;
};
struct MeResponse {
    int64_t AccountId = 0;
    // 0 when the answer tells none; of this struct only the account id is required.
    int64_t CreatedAtUnixMs = 0;
    std::vector<std::string> LinkedProviders;
    std::string StoreAccountToken;

    // Compares exactly, so upper and lower case differ; an empty list contains nothing.
    bool Contains(std::string_view provider) const { return std::ranges::count(LinkedProviders, provider) > 0; }
};
struct ProfileResponse {
    std::string FriendCode;
    // ReadProfile lets these be missing, while FriendCode and DisplayName must be there and
    // filled.
    OptionalText SupportCode, Username;
    std::string DisplayName;
    std::optional<int64_t> UsernameChangeAvailableAtUnixMs;
    int AvatarId = 0, FrameId = 0;
    OptionalText Country, Language;
};
struct AccountDeletionResponse {
    // At least 1 when it comes from ReadAccountDeletion.
    int64_t DeletionAtUnixMs = 0;
};

// The Read functions share one signature, so that SkarvoltClient::Read can take each as a pointer;
// it turns their empty result into an error.
class ContractJson {
public:
    static std::string Write(const GuestRegisterRequest& request);
    static std::string Write(const GuestLoginRequest& request);
    static std::string Write(const RefreshRequest& request);
    static std::string Write(const GooglePlayGamesRequest& request);
    static std::string Write(const GameCenterRequest& request);
    static std::string Write(const UpdateUsernameRequest& request);
    static std::string Write(const AccountDeletionRequest& request);
    static std::string Write(const OrvanAnalyticsIdRequest& request);

    // Nothing when a required member is missing or out of its range.
    static std::optional<BootstrapResponse> ReadBootstrap(const Json& json);
    static std::optional<AuthResponse> ReadAuth(const Json& json);
    static std::optional<MeResponse> ReadMe(const Json& json);
    static std::optional<ProfileResponse> ReadProfile(const Json& json);
    static std::optional<AccountDeletionResponse> ReadAccountDeletion(const Json& json);

private:
    // Gives the writer true or no value at all, so that an unset flag is not written as false.
    static std::optional<bool> Flag(bool set) { return set ? std::optional(true) : std::nullopt; }
};
