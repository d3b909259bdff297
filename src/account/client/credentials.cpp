// The client's memory between runs. A store that fails never fails the client.
#include "account/client/skarvolt_client.h"

// After a failed load this is a record in memory alone: SaveCredentials does not write it, and a
// later load that succeeds replaces it.
StoredCredentials& SkarvoltClient::Credentials() {
    LoadCredentials();
    return credentials;
}

// A failure is not remembered, so the next call reads the store again. A missing entry is no
// failure: it is parsed as empty text and counts as loaded.
bool SkarvoltClient::LoadCredentials() {
    if (credentialsLoaded) return true;
    try {
        credentials = StoredCredentials::Parse(store->Read(storeKey).value_or(""));
        credentialsLoaded = true;
    } catch (const std::exception& failure) {
        log->Warning("Skarvolt: stored credentials could not be read (" + TypeName(typeid(failure)) + ").");
    }
    return credentialsLoaded;
}

void SkarvoltClient::SaveCredentials() {
    if (!credentialsLoaded) return;  // what could not be read may be the only way into an account
    try {
        if (credentials.IsBlank()) store->Delete(storeKey);
        else store->Write(storeKey, credentials.Serialize());
    } catch (const std::exception& failure) {
        log->Warning("Skarvolt: credentials could not be stored (" + TypeName(typeid(failure)) + ").");
    }
}

// Needs a known account. If the mark already names it, nothing is written or logged again.
void SkarvoltClient::RememberDeletionPending() {
    StoredCredentials& stored = Credentials();
    if (!stored.AccountId || stored.DeletionPendingAccountId == stored.AccountId) return;
    stored.DeletionPendingAccountId = stored.AccountId;
    SaveCredentials();
    log->Info("Skarvolt: this device's account waits to be deleted; remembered until it is deleted or taken back.");
}

// The caller passes the id it saw. If the mark has come to name another account since, it stays.
void SkarvoltClient::ForgetDeletionPending(std::optional<int64_t> remembered) {
    if (!remembered || Credentials().DeletionPendingAccountId != remembered) return;
    credentials.DeletionPendingAccountId.reset();
    SaveCredentials();
    log->Info("Skarvolt: the account this device remembered as waiting to be deleted is forgotten.");
}
