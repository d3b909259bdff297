// A small backend that keeps its accounts in memory. Tests hand it to the client as its transport; tools/backend serves it.
#pragma once

#include "account/protocol/http_transport.h"

class ScriptedBackend : public IHttpTransport {
public:
    struct Answer {
        int status = 200;  // 0: the real answer
        Json body;
        std::string retryAfter;
        double after = 0;  // s until it comes
        bool cut = false;  // it is lost on its way
    };
    struct Request {
        std::string path;  // "v1/me"
        Json body;
        std::string token;
        double at = 0;  // s of real time
    };
    struct Account {
        std::string guestCredential, username;
        std::set<std::string> providers;  // each has one player
        int64_t deletionAt = 0, renamedAt = 0;  // Unix ms
        bool banned = false;
        int64_t bannedUntil = 0;  // Unix ms; 0: for ever
    };
    static Answer Refusal(int status, std::string code, Json more = {});

    int tokenLife = 3600;  // s
    int versionStatus = 0;
    bool maintenance = false;
    int64_t maintenanceEnds = 0;  // Unix ms; 0: nobody knows
    std::map<int64_t, Account> accounts;
    std::map<std::string, std::deque<Answer>> next;  // by path: given once each, in place of the real answers
    std::optional<Answer> always;                    // in place of all others
    std::vector<Request> requests;

    std::vector<std::string> TakePaths();  // of the requests since the last time
    void Ban(int64_t id, double days);     // 0: for ever
    Task<SkarvoltHttpResponse> SendAsync(SkarvoltHttpRequest request, Cancellation cancel) override;
    std::string AnswerHttp(const std::string& request);  // both as they travel

private:
    Answer Serve(Request request);
    Answer RealAnswer(const Request& request);
    Answer SignIn(const Request& request);
    Answer ServeAccount(int64_t id, const Request& request);
    Answer Session(int64_t id, const Request& request, bool isNew = false);
    std::optional<Answer> Barred(int64_t id) const;
    std::optional<int64_t> Find(const std::function<bool(const Account&)>& is) const;
    std::string Issue(std::map<std::string, int64_t>& tokens, int64_t id);

    std::map<std::string, int64_t> accessTokens, refreshTokens;
    int64_t lastAccount = 41;
};
