/*
 * Exercises SkarvoltClient from the outside: a test calls the client, pumps frames until the
 * returned task is done, then compares the requests the backend received, the events raised and
 * the text left in the store. Backend, store and platform belong to the fixture and outlive the
 * client, so a new client finds the accounts and credentials of the one before, as after a
 * restart. Answers queued in backend->next go to the next requests for that path, before the
 * backend answers by its own rules. The last tests speak to an HTTP server on this machine, where
 * the bytes sent and received matter.
 */
#include "account/client/skarvolt_orvan.h"
#include "engine/storage/preferences.h"
#include "engine/time/clock.h"
#include "support/engine_test.h"
#include "support/local_server.h"
#include "support/scripted_backend.h"

namespace {

using testing::ElementsAre, testing::IsEmpty;
using State = SkarvoltConnection;

// Holds a single text whatever the key, so a test can copy it, compare it or put it back. Only
// reading fails while available is false; writing and deleting still work.
struct MemoryStore : ISecretStore {
    OptionalText Read(const std::string&) override { return available ? text : throw std::runtime_error("locked"); }
    void Write(const std::string&, const std::string& value) override { text = value; }
    void Delete(const std::string&) override { text.reset(); }
    // Parsed anew on each call, so it shows what the client has written, not what it holds in
    // memory.
    StoredCredentials Stored() const { return StoredCredentials::Parse(text.value_or("")); }
    OptionalText text;
    bool available = true;
};

struct PlayGames : IPlatformSignIn {
    std::string Provider() const override { return PlatformProof::kPlayGames; }
    // The delay ignores the cancellation, so a platform that is slow stays slow and the client has
    // to give up by itself.
    Task<std::optional<PlatformProof>> GetProofAsync(Cancellation) override {
        co_await Delay(TimeSpan::FromSeconds(takes));
        co_return PlatformProof::GooglePlayGames("code");
    }
    double takes = 0;  // s
};

class Client : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Relaunch();
    }
    // Routines stop first, so nothing begun by the old client runs beside the new one. The
    // listeners are attached again because they belong to the client. Requests are cleared, while
    // states, blocks and signIns keep adding up over all launches of a test.
    void Relaunch() {
        Routines::StopEverything();
        client = std::make_unique<SkarvoltClient>(SkarvoltOptions{"https://api.example", ClientPlatform::Android, "1.0"}, backend,
                                                  store);
        client->ConnectionChanged += [this](State state) { states.push_back(state); };
        client->Blocked += [this](const SkarvoltError& error) { blocks.push_back(error.ToString()); };
        client->SignedIn += [this](const SignInResult& result) { signIns.push_back(result); };
        backend->requests.clear();
    }
    // Pumps at most 60 * 400 = 24,000 frames, which is 400 s of engine time at 1/60 s a frame, so
    // a task that hangs cannot hang the test run. Result also rethrows what ended the task, such
    // as Cancelled.
    template <class T>
    T Wait(Task<T> task) {
        for (int frame = 0; frame < 60 * 400 && !task.IsDone(); ++frame) {
            RunFrames();
            std::this_thread::sleep_for(framePause);
        }
        return task.Result();
    }
    // For sign-ins that have to succeed: value() throws when there is no result. Where a failure
    // is expected, the tests call SignInAsync themselves and look at the reply.
    SignInResult SignIn(SkarvoltClient::Platform offered = {}) { return Wait(client->SignInAsync(offered)).Value.value(); }
    // Adds one refusal behind those already queued for the path, so two calls spoil two requests.
    void Refuse(std::string path, int status, std::string code) {
        backend->next[path].push_back(ScriptedBackend::Refusal(status, code));
    }

    std::shared_ptr<ScriptedBackend> backend = std::make_shared<ScriptedBackend>();
    std::shared_ptr<MemoryStore> store = std::make_shared<MemoryStore>();
    std::shared_ptr<PlayGames> platform = std::make_shared<PlayGames>();
    std::unique_ptr<SkarvoltClient> client;
    std::vector<State> states;
    std::vector<std::string> blocks;
    std::vector<SignInResult> signIns;
    // Real time slept after each frame; zero unless a real server needs time to answer.
    std::chrono::milliseconds framePause{};
};

// With a real server, which answers in real time.
class ClientOnTheWire : public Client {
protected:
    void SetUp() override {
        Client::SetUp();
        // Each frame now advances the clock by 0.0001 s but takes at least 1 ms, so engine time
        // runs at a tenth of real time or slower. The client's own time limits therefore do not
        // run out while a real answer is on its way.
        Clocks::DriveByHand(1e-4);
        framePause = std::chrono::milliseconds(1);
    }
    void TearDown() override {
        // The clock is shared by all tests, so the usual step has to be put back.
        Clocks::DriveByHand(1.0 / 60);
        Client::TearDown();
    }
};

TEST_F(Client, AFirstLaunchMakesAGuestAndTheNextOneComesBackToIt) {
    // Added after the fixture's own listeners. Its exception must neither stop the launch nor
    // change what is recorded below.
    client->ConnectionChanged += [](State) { throw std::runtime_error("a listener's own trouble"); };
    Wait(client->StartAsync({}));
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/bootstrap", "v1/auth/guest", "v1/me"));
    EXPECT_THAT(states, ElementsAre(State::Online));
    EXPECT_TRUE(signIns.at(0).IsNewAccount);

    Relaunch();
    // SignInAsync alone skips the bootstrap that StartAsync begins with, and the stored session is
    // refreshed instead of registering another guest.
    EXPECT_EQ(SignIn().SignedInWith, "session");
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/auth/refresh", "v1/me"));
    EXPECT_EQ(client->AccountId(), 42);
}

TEST_F(Client, RetriesWaitLongerEachTimeAndAsLongAsTheServerAsks) {
    // Four bad answers in a row: one that comes after 99 s, one whose body is no JSON, a plain
    // 500, and a 429 that asks for 100 s.
    backend->next["v1/bootstrap"] = {{.after = 99}, {200, "cut"}, {500}, {429, Json::MakeObject({{"code", "slow"}}), "100"}};
    Wait(client->StartAsync({}));
    // Four tries fail, yet Offline is reported once, since only a change of state is told.
    EXPECT_THAT(states, ElementsAre(State::Offline, State::Online));
    // Least and greatest seconds between one request and the next. The wait is drawn from the
    // upper half of a span that doubles: 1 to 2, 2 to 4, 4 to 8. A time named by the server
    // replaces it exactly. The 0.3 added below leaves room for whole frames.
    const double gaps[][2] = {{5 + 1, 5 + 2}, {2, 4}, {4, 8}, {100, 100}};  // the first runs into its time limit
    for (size_t i = 0; i < 4; ++i)
        EXPECT_THAT(backend->requests[i + 1].at - backend->requests[i].at,
                    testing::AllOf(testing::Ge(gaps[i][0]), testing::Le(gaps[i][1] + 0.3)));
    // The doubling has a ceiling: try 1000 still waits between 150 and 300 s.
    EXPECT_THAT(client->Backoff(1000, {}).TotalSeconds(), testing::DoubleNear(225, 75));
}

TEST_F(Client, AnOldVersionNeverSignsInButMaintenanceDoes) {
    backend->versionStatus = 2;
    Wait(client->StartAsync({}));
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/bootstrap"));
    // The status is 200 because the request itself succeeded; the client makes the error out of
    // the version status in the answer.
    EXPECT_THAT(blocks, ElementsAre("UpdateRequired (200, client.update_required)"));

    backend->versionStatus = 0;
    backend->maintenance = true;
    // Not waited for, because the task stays open during maintenance while the client keeps
    // asking. The paths below show that the guest was signed in meanwhile.
    const auto start = client->StartAsync({});
    RunSeconds(30);
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/bootstrap", "v1/auth/guest", "v1/me", "v1/bootstrap"));
    // One of the repeated questions fails. The states below hold no Offline, so a failed poll
    // leaves Maintenance standing.
    Refuse("v1/bootstrap", 500, "");
    backend->maintenance = false;
    Wait(start);
    EXPECT_THAT(states, ElementsAre(State::UpdateRequired, State::Maintenance, State::Online));

    const int64_t now = *client->ServerTime.TryGetNowUnixMs();
    // Were this earlier time taken over, the first case below would give 26 s instead of 21.
    client->ServerTime.Observe(now - 5000, {});  // it never goes back
    // The wait is the time left plus one second, kept between 1 and 60: 20 gives 21, -9 would give
    // -8 and becomes 1, and 60 would give 61 and becomes 60.
    for (auto [left, wait] : {std::pair(20, 21), {-9, 1}, {60, 60}})
        EXPECT_EQ(client->MaintenanceWait(now + left * 1000).TotalSeconds(), wait);
}

TEST_F(Client, CancellingEndsOnlyThatCallersWait) {
    CancellationSource source;
    // Both calls join one sign-in, as the single SignedIn event below proves. Cancelling the first
    // must leave the shared work running for the second.
    const auto impatient = client->SignInAsync({}, source.Token()), patient = client->SignInAsync(platform);
    source.Cancel();
    EXPECT_THROW(Wait(impatient), Cancelled);
    EXPECT_EQ(Wait(patient).Value->SignedInWith, "new_guest");
    EXPECT_EQ(signIns.size(), 1u);
    EXPECT_THROW(Wait(client->StartAsync({}, source.Token())), Cancelled);
    // The sign-in that succeeded reports no state either; it was made without StartAsync.
    EXPECT_THAT(states, IsEmpty());
}

TEST_F(Client, AStaleTokenIsRenewedOnceForAllAndARefusedOneOnceForEach) {
    backend->tokenLife = 120;
    SignIn();
    // About 59 s of the token's 120 are left, and it already counts as stale. Both calls then wait
    // for the same refresh.
    RunSeconds(61);
    backend->requests.clear();
    const auto one = client->GetMeAsync(), other = client->GetMeAsync();
    EXPECT_TRUE(Wait(one).IsSuccess() && Wait(other).IsSuccess());
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/auth/refresh", "v1/me", "v1/me"));

    // The first 401 makes the client renew its session: the refresh is refused, so it logs in with
    // the guest credential and repeats the call. The second 401 goes to the caller, because one
    // call gets one renewal and must not loop.
    for (int i = 0; i < 2; ++i) Refuse("v1/profile", 401, "auth.token_expired");
    Refuse("v1/auth/refresh", 401, "auth.refresh_invalid");
    EXPECT_TRUE(Wait(client->GetProfileAsync()).FailedWith(SkarvoltErrorKind::SignedOut));
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/profile", "v1/auth/refresh", "v1/auth/guest/login", "v1/profile"));
    EXPECT_EQ(store->Stored().GuestCredential, backend->accounts[42].guestCredential);
}

TEST_F(Client, OnlyAnAccountThatIsGoneGivesWayToANewGuest) {
    SignIn();
    const OptionalText good = store->text;
    Relaunch();
    // A store that cannot be read may still hold an account, so the sign-in fails as Offline
    // instead of making a guest whose credentials would replace it.
    store->available = false;
    EXPECT_TRUE(Wait(client->SignInAsync({})).FailedWith(SkarvoltErrorKind::Offline));
    // A logout while the store is locked must not write over it either; the text is compared
    // further down.
    Wait(client->LogoutAsync(false));
    store->available = true;
    Refuse("v1/auth/refresh", 500, "");
    EXPECT_TRUE(Wait(client->SignInAsync({})).FailedWith(SkarvoltErrorKind::ServerError));
    EXPECT_EQ(store->text, good);

    // Now the server itself no longer knows the account, and only this leads to a new guest. It
    // counts as lost, not deleted, since nobody had asked for a deletion.
    backend->accounts.clear();
    const SignInResult result = SignIn();
    EXPECT_TRUE(result.PreviousAccountLost && !result.PreviousAccountDeleted);
    EXPECT_EQ(result.AccountId, 43);
}

TEST_F(Client, AGuestIsLinkedToItsPlatformWhenThatCanBe) {
    // Longer than the client waits for a platform. The guest is signed in all the same, and only
    // Link tells what was missed.
    platform->takes = 11;
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::PlatformUnavailable);
    platform->takes = 0;
    // The platform's player already belongs to account 7, so linking fails and the error names
    // that account.
    backend->accounts[7] = {.providers = {PlatformProof::kPlayGames}};
    EXPECT_EQ(SignIn(platform).LinkError->OtherAccountId, 7);
    backend->accounts[7].banned = true;
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::Banned);
    // The ban is on account 7, not on the guest who is playing, so Blocked must stay quiet.
    EXPECT_THAT(blocks, IsEmpty());
    backend->accounts.erase(7);
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::Linked);
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::AlreadyLinked);

    Wait(client->LogoutAsync(true));
    EXPECT_EQ(store->text, std::nullopt);
    // With the guest credential erased, the platform is the only way back to 42. A provider that
    // is down must therefore fail the sign-in; a new guest would hide the old account.
    Refuse("v1/auth/google", 503, "auth.provider_unavailable");
    EXPECT_TRUE(Wait(client->SignInAsync(platform)).FailedWith(SkarvoltErrorKind::ProviderUnavailable));
    EXPECT_EQ(SignIn(platform).AccountId, 42);
}

TEST_F(Client, ADeletionIsRememberedUntilItIsTakenBackOrDone) {
    SignIn();
    EXPECT_TRUE(Wait(client->RequestAccountDeletionAsync()).IsSuccess());
    Relaunch();
    Wait(client->StartAsync({}));
    // One comes from the request, the other from the new client's start.
    EXPECT_THAT(states, ElementsAre(State::DeletionPending, State::DeletionPending));
    // A platform is offered, but the stored guest credential is enough to take the deletion back.
    EXPECT_EQ(Wait(client->CancelAccountDeletionAsync(platform)).Value->SignedInWith, "guest");
    EXPECT_FALSE(store->Stored().DeletionPendingAccountId);

    Wait(client->RequestAccountDeletionAsync());
    backend->accounts.clear();
    // The same loss as for any vanished account, but the mark kept in the store turns it into a
    // deletion. Reporting it uses up the mark.
    EXPECT_TRUE(SignIn().PreviousAccountDeleted);
    EXPECT_FALSE(store->Stored().DeletionPendingAccountId);
}

TEST_F(Client, AnAccountThatMayNoLongerWaitIsNotCalledDeleted) {
    // In the first round the cancellation's answer is lost, so the server may have restored the
    // account and its later absence proves no deletion. In the second the server plainly refused,
    // so the deletion still stands and the absence is its result.
    for (const bool wasAnswerLost : {true, false}) {
        SignIn();
        Wait(client->RequestAccountDeletionAsync());
        if (wasAnswerLost) backend->next["v1/auth/guest/login"] = {{.status = 0, .cut = true}};
        else Refuse("v1/auth/guest/login", 429, "rate_limited");
        EXPECT_FALSE(Wait(client->CancelAccountDeletionAsync({})).IsSuccess());
        backend->accounts.clear();
        Relaunch();
        const SignInResult result = SignIn();
        EXPECT_TRUE(result.PreviousAccountLost);
        EXPECT_EQ(result.PreviousAccountDeleted, !wasAnswerLost);
    }
}

TEST_F(Client, APlatformsAccountThatStillWaitsIsNotCalledDeletedAndRestoringRisksNothing) {
    SignIn(platform);
    Wait(client->RequestAccountDeletionAsync());
    Wait(client->LogoutAsync(false));
    // Account 42 still owns the platform's player but waits for deletion, so the player gets a
    // fresh guest, and the mark for 42 stays in the store.
    const SignInResult guest = SignIn(platform);
    EXPECT_TRUE(guest.PreviousAccountPendingDeletion && !guest.PreviousAccountDeleted);
    EXPECT_EQ(guest.Link, LinkOutcome::PendingDeletion);
    Relaunch();
    EXPECT_FALSE(SignIn(platform).PreviousAccountDeleted);
    // From here on, two sign-ins get no verdict on 42, first from the backend and then from the
    // platform. Neither may be read as its end.
    Refuse("v1/me", 500, "");
    EXPECT_FALSE(SignIn(platform).PreviousAccountDeleted) << "the backend could not tell";
    platform->takes = 11;
    EXPECT_FALSE(SignIn(platform).PreviousAccountDeleted) << "the platform could not tell";
    platform->takes = 0;

    const StoredCredentials before = store->Stored();
    EXPECT_EQ(before.DeletionPendingAccountId, 42);
    Refuse("v1/auth/google", 429, "rate_limited");
    EXPECT_FALSE(Wait(client->RestorePlatformAccountAsync(platform)).IsSuccess());
    // The present guest is given up only after the server has accepted the restore, so a refusal
    // must leave every stored field as it was.
    EXPECT_EQ(store->Stored(), before);
    EXPECT_EQ(Wait(client->RestorePlatformAccountAsync(platform)).Value->AccountId, 42);
    // After the restore neither the interim guest's credential nor the mark may remain.
    EXPECT_FALSE(store->Stored().GuestCredential || store->Stored().DeletionPendingAccountId);
}

TEST_F(Client, APlatformsAccountIsCalledDeletedOnceItIsKnownToBeGone) {
    SignIn(platform);
    Wait(client->RequestAccountDeletionAsync());
    Wait(client->LogoutAsync(false));
    SignIn(platform);
    backend->accounts.erase(42);
    EXPECT_TRUE(SignIn(platform).PreviousAccountDeleted);
    // Told once: the sign-in before has used up the mark.
    EXPECT_FALSE(SignIn(platform).PreviousAccountDeleted);
}

TEST_F(Client, NothingButTheServersWordCallsAWaitingAccountDeleted) {
    SignIn(platform);
    Wait(client->RequestAccountDeletionAsync());
    Wait(client->LogoutAsync(false));
    EXPECT_FALSE(SignIn().PreviousAccountDeleted) << "no platform could tell";
    // Kept with its mark for 42, to be put back after the mark has been cleared below.
    const OptionalText guest = store->text;

    // The backend carries out the restore and cuts only the answer, so the client sees a failure
    // although 42 is active again.
    backend->next["v1/auth/google"] = {{.status = 0, .cut = true}};
    EXPECT_FALSE(Wait(client->RestorePlatformAccountAsync(platform)).IsSuccess());
    backend->accounts[42].banned = true;
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::Banned);
    backend->accounts[42].banned = false;
    // A conflict means that 42 exists and no longer waits, which settles the matter: the mark is
    // dropped without a word about deletion.
    EXPECT_EQ(SignIn(platform).Link, LinkOutcome::Conflict) << "it was restored, and only the answer was lost";
    EXPECT_FALSE(store->Stored().DeletionPendingAccountId);

    store->text = guest;
    Relaunch();
    // The guest 43 vanishes while the mark names 42. The loss must be told, but not as the
    // deletion that was asked for 42.
    backend->accounts.erase(43);
    EXPECT_TRUE(SignIn().PreviousAccountLost) << "the guest, not the one that waits";
    EXPECT_THAT(signIns, testing::Each(testing::Field(&SignInResult::PreviousAccountDeleted, false)));
}

TEST_F(Client, ARefusedRestoreSaysNothingOfThePresentAccount) {
    SignIn();
    // The refusal speaks of the platform's account. Neither an event nor a mark may come of it for
    // the guest who is signed in.
    Refuse("v1/auth/google", 403, "account.deletion_pending");
    EXPECT_FALSE(Wait(client->RestorePlatformAccountAsync(platform)).IsSuccess());
    EXPECT_THAT(blocks, IsEmpty());
    EXPECT_FALSE(store->Stored().DeletionPendingAccountId);
}

TEST_F(Client, TheAnalyticsIdIsReportedOnceWhenThereIsASession) {
    // Set before there is a session, so it has to wait for the sign-in. The second id, with its
    // space, is ignored and does not replace the first.
    client->SetOrvanAnalyticsUserId("a-1");
    client->SetOrvanAnalyticsUserId("with space");
    SignIn();
    client->SetOrvanAnalyticsUserId("a-1");
    RunSeconds(1);
    client->SetOrvanAnalyticsUserId("a-1");
    // Read before TakePaths, which empties the list of requests.
    EXPECT_EQ(backend->requests.back().body.Text(), R"({"userId":"a-1"})");
    EXPECT_THAT(backend->TakePaths(), ElementsAre("v1/auth/guest", "v1/me", "v1/account/orvan-analytics-id"));
}

TEST_F(ClientOnTheWire, NoSecretStandsReadable) {
    LogCapture log;
    std::string last;
    LocalWebServer server([&](const std::string& request) { return backend->AnswerHttp(last = request); });
    // This client keeps its credentials in Preferences instead of the MemoryStore, and the
    // fixture's listeners are not attached to it.
    client = SkarvoltOrvan::CreateClient(server.Address(""));
    SignIn();
    // An e followed by a combining accent; it has to come back as the single character.
    const auto renamed = Wait(client->UpdateUsernameAsync("Rene\u0301"));

    EXPECT_EQ(renamed.Value->DisplayName, "Ren\u00e9");
    EXPECT_THAT(last, testing::ContainsRegex("^PUT /v1/profile/username .*X-Platform: android.*Authorization: Bearer token-"));
    const std::string key = "skarvolt.sdk.v1:" + server.Address(""), stored = Preferences::GetText(key);
    EXPECT_THAT(stored, testing::AllOf(testing::StartsWith("k1:"), testing::Not(testing::HasSubstr("guest-"))));
    // The backend's tokens and guest credentials begin with these words, so a leak of either would
    // be found.
    EXPECT_FALSE(log.Has("token-") || log.Has("guest-"));
    // The account is known from the stored text alone, before any request. The slash at the end
    // must lead to the same key.
    EXPECT_EQ(SkarvoltOrvan::CreateClient(server.Address("/"))->AccountId(), 42);

    // Four more characters behind the prefix spoil the encrypted text. The client then starts
    // without an account and logs why, instead of failing.
    Preferences::SetText(key, "k1:AAAA" + stored.substr(3));
    EXPECT_EQ(SkarvoltOrvan::CreateClient(server.Address("/"))->AccountId(), std::nullopt);
    EXPECT_TRUE(log.Has("could not be decrypted"));
}

TEST_F(ClientOnTheWire, NoBrokenAnswerCostsTheAccount) {
    // A length above the body's size announces more than is sent, which makes the answer end too
    // early.
    const auto http = [](const std::string& status, const std::string& body, size_t length = 0) {
        return "HTTP/1.1 " + status + "\r\nContent-Type: application/json\r\nConnection: close\r\nContent-Length: " +
               std::to_string(std::max(length, body.size())) + "\r\n\r\n" + body;
    };
    // Left without its closing brace, so that each case can add to it or leave it cut. Accepted by
    // mistake, it would replace the player's account with 7.
    const std::string session = R"({"accountId":7,"accessToken":"a","refreshToken":"r","accessTokenExpiresInSeconds":99)";
    const std::pair<const char*, std::string> cases[] = {
        {"no http", "hello"},
        {"cut on the way", http("200 OK", session + "}", 500)},
        {"cut by the server", http("200 OK", session)},
        {"too long to parse", http("200 OK", session + R"(,"x":")" + std::string(1 << 20, 'x') + "\"}")},
        {"too long to collect", http("200 OK", session + "}" + std::string(4 << 20, ' '))},
        {"too deep", http("200 OK", session + R"(,"x":)" + std::string(100'000, '['))},
        {"two accounts", http("200 OK", session + R"(,"accountId":8})")},
        {"a refusal without its code", http("401 No", "{}")},
        {"sent elsewhere", http("307 Away\r\nLocation: /v1/elsewhere", "")}};
    // Atomic because the test changes it while the server's handler may be reading it. Like the
    // cases it points into, it is declared before the server and so outlives it.
    std::atomic<const std::string*> broken = nullptr;
    LocalWebServer server([&](const std::string& request) { return broken ? *broken.load() : backend->AnswerHttp(request); });
    const auto launch = [&] {
        client = SkarvoltOrvan::CreateClient(server.Address(""));
        return Wait(client->SignInAsync({}));
    };
    const int64_t account = launch().Value.value().AccountId;
    for (const auto& [name, answer] : cases) {
        broken = &answer;
        // Offline rather than SignedOut, even for the 401: without an error code it is no refusal
        // by the API, and the stored credentials must survive it.
        EXPECT_TRUE(launch().FailedWith(SkarvoltErrorKind::Offline)) << name;
    }
    broken = nullptr;
    EXPECT_EQ(launch().Value.value().AccountId, account);
}

}  // namespace
