// What the client remembers between runs, and where.
#pragma once

#include "account/protocol/wire_json.h"

struct WebAddress;

struct StoredCredentials {
    std::optional<int64_t> AccountId;
    OptionalText GuestCredential, RefreshToken;  // secrets; never empty
    std::optional<int64_t> DeletionPendingAccountId;

    static std::string KeyFor(const WebAddress& baseUrl);
    static StoredCredentials Parse(std::string_view text);  // blank when the text is none of ours
    std::string Serialize() const;
    bool IsBlank() const { return *this == StoredCredentials(); }
    bool IsEmpty() const { return !GuestCredential && !RefreshToken; }
    bool operator==(const StoredCredentials&) const = default;
};

// Each operation throws when the store cannot be used just now.
class ISecretStore {
public:
    virtual ~ISecretStore() = default;
    virtual OptionalText Read(const std::string& key) = 0;
    virtual void Write(const std::string& key, const std::string& value) = 0;
    virtual void Delete(const std::string& key) = 0;
};
