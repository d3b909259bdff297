/*
 * Writes the bodies of requests as JSON and reads the JSON of answers into structs. Each Write
 * hands its members to a JsonObjectWriter under their wire names. Each Read checks the required
 * members first and returns nothing if one is missing or out of range, so a caller gets no
 * half-filled answer; other members may be missing and then stay empty or get a default.
 */
#include "account/protocol/contracts.h"

namespace {

// Checks the 64-bit number before the cast, so nothing wraps: with T as int, 3000000000 gives
// nothing instead of a negative number. Both limits are inclusive, and T follows from them when it
// is not named.
template <class T>
std::optional<T> Within(const Json& value, T least = std::numeric_limits<T>::min(), T most = std::numeric_limits<T>::max()) {
    const auto number = AsInt64(value);
    return number && *number >= least && *number <= most ? std::optional(static_cast<T>(*number)) : std::nullopt;
}

}  // namespace

std::string ContractJson::Write(const GuestRegisterRequest& request) {
    return JsonObjectWriter().Add("deviceModel", request.DeviceModel).ToString();
}

// Flag turns a false CancelDeletion into no value, so only a wish to cancel is written as a
// boolean.
std::string ContractJson::Write(const GuestLoginRequest& request) {
    return JsonObjectWriter()
        .Add("guestCredential", request.GuestCredential)
        .Add("deviceModel", request.DeviceModel)
        .AddBoolean("cancelDeletion", Flag(request.CancelDeletion))
        .ToString();
}

std::string ContractJson::Write(const RefreshRequest& request) {
    return JsonObjectWriter().Add("refreshToken", request.RefreshToken).ToString();
}

std::string ContractJson::Write(const GooglePlayGamesRequest& request) {
    return JsonObjectWriter()
        .Add("serverAuthCode", request.ServerAuthCode)
        .Add("deviceModel", request.DeviceModel)
        .AddBoolean("cancelDeletion", Flag(request.CancelDeletion))
        .ToString();
}

// Timestamp goes through AddUnsigned because a uint64_t can exceed what an int64_t holds.
std::string ContractJson::Write(const GameCenterRequest& request) {
    return JsonObjectWriter()
        .Add("teamPlayerId", request.TeamPlayerId)
        .Add("bundleId", request.BundleId)
        .Add("publicKeyUrl", request.PublicKeyUrl)
        .Add("signature", request.Signature)
        .Add("salt", request.Salt)
        .AddUnsigned("timestamp", request.Timestamp)
        .Add("alias", request.Alias)
        .Add("deviceModel", request.DeviceModel)
        .AddBoolean("cancelDeletion", Flag(request.CancelDeletion))
        .ToString();
}

std::string ContractJson::Write(const UpdateUsernameRequest& request) {
    return JsonObjectWriter().Add("username", request.Username).ToString();
}

// Confirm is handed on without Flag, so an explicit false stays distinct from unset.
std::string ContractJson::Write(const AccountDeletionRequest& request) {
    return JsonObjectWriter()
        .AddBoolean("confirm", request.Confirm)
        .Add("orvanAnalyticsUserId", request.OrvanAnalyticsUserId)
        .ToString();
}

std::string ContractJson::Write(const OrvanAnalyticsIdRequest& request) {
    return JsonObjectWriter().Add("userId", request.UserId).ToString();
}

std::optional<BootstrapResponse> ContractJson::ReadBootstrap(const Json& json) {
    const Json& maintenance = json["maintenance"];
    const auto time = AsInt64(json["serverTimeUnixMs"]);
    // The limits are the first and last values of VersionStatus, which makes the cast below valid:
    // 2 is UpdateRequired, 3 gives nothing. A value added to the enum needs a higher limit here.
    const auto status = Within(json["versionStatus"], 0, 2);
    const auto active = AsBoolean(maintenance["active"]);
    // Without a maintenance block there is no active flag either, so the whole answer is refused.
    if (!time || !status || !active) return std::nullopt;
    return BootstrapResponse{.ServerTimeUnixMs = *time,
                             .VersionStatus = static_cast<VersionStatus>(*status),
                             .StoreUrl = AsString(json["storeUrl"]),
                             .Maintenance = {*active, AsString(maintenance["messageKey"]), AsInt64(maintenance["endsAtUnixMs"])}};
}

std::optional<AuthResponse> ContractJson::ReadAuth(const Json& json) {
    // int64_t is named because the plain 1 would make T an int and refuse ids above 2147483647.
    const auto account = Within<int64_t>(json["accountId"], 1);
    const auto accessToken = AsFilledString(json["accessToken"]), refreshToken = AsFilledString(json["refreshToken"]);
    // Here the limit makes T an int, as the field needs; a life of 0 s is refused.
    const auto life = Within(json["accessTokenExpiresInSeconds"], 1);
    if (!account || !accessToken || !life || !refreshToken) return std::nullopt;
    // A missing isNewAccount is not equal to true and so counts as false; a missing life of the
    // refresh token becomes 0.
    return AuthResponse{.AccountId = *account,
                        .AccessToken = *accessToken,
                        .AccessTokenExpiresInSeconds = *life,
                        .RefreshToken = *refreshToken,
                        .RefreshTokenExpiresInSeconds = AsInt64(json["refreshTokenExpiresInSeconds"]).value_or(0),
                        .GuestCredential = AsString(json["guestCredential"]),
                        .IsNewAccount = AsBoolean(json["isNewAccount"]) == true};
}

std::optional<MeResponse> ContractJson::ReadMe(const Json& json) {
    const auto account = Within<int64_t>(json["accountId"], 1);
    if (!account) return std::nullopt;
    MeResponse me{.AccountId = *account,
                  .CreatedAtUnixMs = AsInt64(json["createdAtUnixMs"]).value_or(0),
                  .StoreAccountToken = AsString(json["storeAccountToken"]).value_or("")};
    // Without a list no provider counts as linked, and entries that are not text are skipped
    // without failing the answer.
    if (const Json& providers = json["linkedProviders"]; providers.IsArray())
        for (const Json& provider : providers.Items())
            if (provider.IsText()) me.LinkedProviders.push_back(provider.AsText());
    return me;
}

std::optional<ProfileResponse> ContractJson::ReadProfile(const Json& json) {
    const auto friendCode = AsFilledString(json["friendCode"]), displayName = AsFilledString(json["displayName"]);
    // No limits but those of int: zero and negative ids pass, a missing one does not.
    const auto avatar = Within<int>(json["avatarId"]), frame = Within<int>(json["frameId"]);
    if (!friendCode || !displayName || !avatar || !frame) return std::nullopt;
    return ProfileResponse{.FriendCode = *friendCode,
                           .SupportCode = AsString(json["supportCode"]),
                           .Username = AsString(json["username"]),
                           .DisplayName = *displayName,
                           .UsernameChangeAvailableAtUnixMs = AsInt64(json["usernameChangeAvailableAtUnixMs"]),
                           .AvatarId = *avatar,
                           .FrameId = *frame,
                           .Country = AsString(json["country"]),
                           .Language = AsString(json["language"])};
}

std::optional<AccountDeletionResponse> ContractJson::ReadAccountDeletion(const Json& json) {
    // A time of 0 or less is refused like a missing one.
    const auto at = Within<int64_t>(json["deletionAtUnixMs"], 1);
    return at ? std::optional(AccountDeletionResponse{*at}) : std::nullopt;
}
