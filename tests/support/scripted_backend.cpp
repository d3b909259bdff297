/*
 * Plays the account server for a client inside the process and for one that speaks HTTP. SendAsync
 * and AnswerHttp turn their input into the same Request and pass it to Serve, which records it and
 * takes either a scripted answer or the real one. Real answers go from RealAnswer to SignIn or,
 * with a valid access token, to ServeAccount. All of them share the account map, and the two token
 * maps lead from a token to its account.
 */
#include "support/scripted_backend.h"

#include "engine/storage/encoding.h"
#include "engine/text/utf8.h"
#include "engine/time/clock.h"

namespace {

constexpr int64_t kDayInMs = 86'400'000;

int64_t NowUnixMs() { return DateTime::UtcNow().UnixMilliseconds(); }
std::string ProviderOf(const std::string& path) { return path.ends_with("/google") ? "google_play_games" : "game_center"; }

// Gives the text between the two marks: " /" and " " cut "v1/me" out of "GET /v1/me HTTP/1.1".
// Without the first mark the result is empty; without the second it is all the rest.
std::string Between(const std::string& text, std::string_view before, std::string_view after) {
    const size_t found = text.find(before), begin = found + before.size();
    return found == text.npos ? "" : text.substr(begin, text.find(after, begin) - begin);
}

Json MeOf(int64_t id, const ScriptedBackend::Account& account) {
    return Json::MakeObject({{"accountId", id}, {"linkedProviders", Json::Array(account.providers.begin(), account.providers.end())}});
}

// Codes and the default name come from the id, so account 42 is "Driver1042". The date of the next
// change is only there once a name has been chosen.
Json ProfileOf(int64_t id, const ScriptedBackend::Account& account) {
    const std::string number = std::to_string(1000 + id);
    Json profile = Json::MakeObject({{"friendCode", "FRND-" + number}, {"supportCode", "SKRV-7Q2M-" + number},
                                     {"displayName", account.username.empty() ? "Driver" + number : account.username},
                                     {"avatarId", 0}, {"frameId", 0}});
    if (account.username.empty()) return profile;
    profile.Set("username", account.username);
    profile.Set("usernameChangeAvailableAtUnixMs", account.renamedAt + 7 * kDayInMs);
    return profile;
}

// Why a name is refused; empty when it is not.
std::string Complaint(const std::string& name) {
    // Counted in UTF-16 units, so a character beyond the basic plane counts as two. The length is
    // judged before the characters: nine emoji are "too_long", not "invalid_characters".
    const int length = Utf16Length(name);
    const std::u32string letters = ToCharacters(name);
    if (length < 3 || length > 16) return length < 3 ? "too_short" : "too_long";
    // Spaces and letters such as é pass, while ASCII punctuation, the underscore included, does
    // not. The test for 128 comes before ispunct, which is only defined for values of an unsigned
    // char.
    if (std::ranges::any_of(letters, [](char32_t one) { return one < 32 || one >= 0x2000 || (one < 128 && std::ispunct(one)); }))
        return "invalid_characters";
    return name == "Darn" ? "profane" : name == "Admin" ? "reserved" : "";
}

// The waiting time is checked before the name itself, so a bad name within the seven days is
// refused as too soon. A new account has renamedAt 0, which puts the end of the wait in 1970 and
// lets the first change through.
ScriptedBackend::Answer Rename(int64_t id, ScriptedBackend::Account& account, const std::string& name) {
    if (const int64_t from = account.renamedAt + 7 * kDayInMs; NowUnixMs() < from)
        return ScriptedBackend::Refusal(409, "profile.username_change_too_soon", Json::MakeObject({{"availableAtUnixMs", from}}));
    if (const std::string reason = Complaint(name); !reason.empty())
        return ScriptedBackend::Refusal(400, "profile.username_invalid", Json::MakeObject({{"reason", reason}}));
    account.username = name;
    account.renamedAt = NowUnixMs();
    return {200, ProfileOf(id, account)};
}

}  // namespace

ScriptedBackend::Answer ScriptedBackend::Refusal(int status, std::string code, Json more) {
    more.Set("code", code);
    return {status, more};
}

std::vector<std::string> ScriptedBackend::TakePaths() {
    std::vector<std::string> paths;
    // The exchange leaves the list empty, so the next call tells only of later requests.
    for (const Request& request : std::exchange(requests, {})) paths.push_back(request.path);
    return paths;
}

void ScriptedBackend::Ban(int64_t id, double days) {
    accounts[id].banned = true;
    // Half a day becomes 43,200,000 ms from now. Zero days store 0, which stands for a ban without
    // end.
    accounts[id].bannedUntil = days > 0 ? NowUnixMs() + static_cast<int64_t>(days * kDayInMs) : 0;
}

Task<SkarvoltHttpResponse> ScriptedBackend::SendAsync(SkarvoltHttpRequest request, Cancellation cancel) {
    const HttpResponse sent{.headers = request.Headers};
    // The URL must contain "v1/", from where the path is cut. The request is served here, before
    // any waiting, so the accounts have already changed when the answer is delayed, cancelled or
    // cut.
    const Answer answer = Serve({request.Url.substr(request.Url.find("v1/")), Json::Parse(request.JsonBody.value_or("null")),
                                 Between(sent.Header("Authorization"), "Bearer ", "\n"), Time::Real()});
    co_await NextFrame();
    co_await Delay(TimeSpan::FromSeconds(answer.after), cancel);
    if (answer.cut) throw SkarvoltTransportException("cut");
    co_return SkarvoltHttpResponse{answer.status, answer.body.Text(), "application/json", answer.retryAfter};
}

std::string ScriptedBackend::AnswerHttp(const std::string& request) {
    // A request without a body, or with one that is not JSON, is served with an empty Json.
    const Json body = JsonParser::TryParse(Between(request, "\r\n\r\n", "\r\n\r\n")).value_or(Json());
    const Answer answer = Serve({Between(request, " /", " "), body, Between(request, "Authorization: Bearer ", "\r\n")});
    // This blocks the calling thread, so a server with a single thread keeps its other clients
    // waiting as well.
    std::this_thread::sleep_for(std::chrono::duration<double>(answer.after));
    // The empty text stands for a lost answer: LocalWebServer then sends nothing and closes the
    // connection.
    if (answer.cut) return "";
    const std::string text = answer.body.Text();
    return "HTTP/1.1 " + std::to_string(answer.status) + " \r\nContent-Type: application/json\r\nConnection: close\r\n" +
           (answer.retryAfter.empty() ? "" : "Retry-After: " + answer.retryAfter + "\r\n") +
           "Content-Length: " + std::to_string(text.size()) + "\r\n\r\n" + text;
}

// An answer queued for the path goes before the one in always. Status 0 asks for the real answer
// but keeps the delay and the cut: a queued {0} with after = 2 gives the real answer two seconds
// late.
ScriptedBackend::Answer ScriptedBackend::Serve(Request request) {
    requests.push_back(request);
    Answer scripted = always.value_or(Answer{0});
    if (auto& waiting = next[request.path]; !waiting.empty()) {
        scripted = waiting.front();
        waiting.pop_front();
    }
    if (scripted.status != 0) return scripted;
    Answer real = RealAnswer(request);
    real.after = scripted.after;
    real.cut = scripted.cut;
    return real;
}

ScriptedBackend::Answer ScriptedBackend::RealAnswer(const Request& request) {
    // Answered before any token is looked at, since a client asks for it before it has signed in.
    if (request.path == "v1/bootstrap") {
        Json pause = Json::MakeObject({{"active", maintenance}});
        if (maintenanceEnds) pause.Set("endsAtUnixMs", maintenanceEnds);
        return {200, Json::MakeObject({{"serverTimeUnixMs", NowUnixMs()}, {"versionStatus", versionStatus},
                                       {"storeUrl", "https://skarvolt.example/get"}, {"maintenance", pause}})};
    }
    // Logout and linking lie under the same prefix but act on an account that is signed in, so
    // they go on to the token check.
    if (request.path.starts_with("v1/auth/") && request.path != "v1/auth/logout" && !request.path.starts_with("v1/auth/link/"))
        return SignIn(request);
    const auto session = accessTokens.find(request.token);
    // A token also fails when its account has been taken out of the map.
    if (session == accessTokens.end() || !accounts.contains(session->second)) return Refusal(401, "auth.unauthorized");
    const auto barred = Barred(session->second);
    return barred ? *barred : ServeAccount(session->second, request);
}

ScriptedBackend::Answer ScriptedBackend::SignIn(const Request& request) {
    if (request.path == "v1/auth/refresh") {
        // Extracting removes the token, so each one works once. Session issues the next, and a
        // second use of the old one gets the 401.
        const auto token = refreshTokens.extract(request.body.Get("refreshToken", ""));
        return token && accounts.contains(token.mapped()) ? Session(token.mapped(), request) : Refusal(401, "auth.refresh_invalid");
    }
    if (request.path == "v1/auth/guest/login") {
        const auto id = Find([&](const Account& account) { return request.body["guestCredential"] == Json(account.guestCredential); });
        return id ? Session(*id, request) : Refusal(401, "auth.invalid_credentials");
    }
    if (request.path == "v1/auth/guest") {
        // The counter goes up first, so the first account made here is 42.
        accounts[++lastAccount].guestCredential = "guest-" + RandomId();
        return Session(lastAccount, request, true);
    }
    // An identity that some account already has signs in to it. An unknown one makes a new
    // account, which has no guest credential.
    if (const auto id = Find([&](const Account& account) { return account.providers.contains(ProviderOf(request.path)); }))
        return Session(*id, request);
    accounts[++lastAccount].providers = {ProviderOf(request.path)};
    return Session(lastAccount, request, true);
}

ScriptedBackend::Answer ScriptedBackend::ServeAccount(int64_t id, const Request& request) {
    Account& account = accounts[id];
    if (request.path == "v1/me") return {200, MeOf(id, account)};
    if (request.path == "v1/profile") return {200, ProfileOf(id, account)};
    if (request.path == "v1/profile/username") return Rename(id, account, request.body.Get("username", ""));
    if (request.path == "v1/account/orvan-analytics-id") return {200};
    if (request.path == "v1/auth/logout") {
        accessTokens.erase(request.token);
        return {200};
    }
    if (request.path == "v1/account/deletion" && request.body.Get("confirm", false)) {
        // From now on Barred refuses the account everywhere, until a sign-in with cancelDeletion
        // sets this back to 0.
        account.deletionAt = NowUnixMs() + 30 * kDayInMs;
        return {200, Json::MakeObject({{"deletionAtUnixMs", account.deletionAt}})};
    }
    if (!request.path.starts_with("v1/auth/link/")) return Refusal(404, "not_found");

    // The account that has this identity, or the caller's own when nobody does.
    const int64_t holder = Find([&](const Account& other) { return other.providers.contains(ProviderOf(request.path)); }).value_or(id);
    // The caller's own deletion can't be pending here, as RealAnswer has already asked Barred.
    // This tells of another holder.
    if (const int64_t at = accounts[holder].deletionAt)
        return Refusal(409, "account.deletion_pending", Json::MakeObject({{"deletionAtUnixMs", at}}));
    // A banned holder is reported as banned; otherwise the caller learns which account has the
    // identity.
    if (holder != id) return Barred(holder).value_or(Refusal(409, "auth.identity_taken", Json::MakeObject({{"accountId", holder}})));
    // The providers are a set, so linking the same one again changes nothing.
    account.providers.insert(ProviderOf(request.path));
    return {200, MeOf(id, account)};
}

ScriptedBackend::Answer ScriptedBackend::Session(int64_t id, const Request& request, bool isNew) {
    // This must come before the check below, or an account about to be deleted could never be
    // brought back. It doesn't lift a ban.
    if (request.body.Get("cancelDeletion", false)) accounts[id].deletionAt = 0;
    if (const auto barred = Barred(id)) return *barred;
    return {200, Json::MakeObject({{"accountId", id}, {"accessToken", Issue(accessTokens, id)},
                                   {"accessTokenExpiresInSeconds", tokenLife}, {"refreshToken", Issue(refreshTokens, id)},
                                   {"guestCredential", isNew ? accounts[id].guestCredential : ""}, {"isNewAccount", isNew}})};
}

// A ban is reported ahead of a pending deletion, with its end only where there is one.
std::optional<ScriptedBackend::Answer> ScriptedBackend::Barred(int64_t id) const {
    const Account& account = accounts.at(id);
    if (account.banned && account.bannedUntil)
        return Refusal(403, "account.banned", Json::MakeObject({{"bannedUntilUnixMs", account.bannedUntil}}));
    if (account.banned) return Refusal(403, "account.banned");
    if (!account.deletionAt) return std::nullopt;
    return Refusal(403, "account.deletion_pending", Json::MakeObject({{"deletionAtUnixMs", account.deletionAt}}));
}

std::optional<int64_t> ScriptedBackend::Find(const std::function<bool(const Account&)>& is) const {
    for (const auto& [id, account] : accounts)
        if (is(account)) return id;
    return std::nullopt;
}

// Tokens issued earlier stay in the map, so an account can have several sessions at once.
std::string ScriptedBackend::Issue(std::map<std::string, int64_t>& tokens, int64_t id) {
    return tokens.emplace("token-" + RandomId(), id).first->first;
}
