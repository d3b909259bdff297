// The whole game, and what its services have heard of a player whom the law wants to be asked.
#include <filesystem>

#include "engine/storage/files.h"
#include "engine/text/words.h"
#include "support/engine_test.h"
#include "support/game_process.h"

namespace {

using testing::Contains, testing::Each, testing::HasSubstr, testing::Not, testing::StartsWith;

// One start of the game, until it has been in the menu for a while. Each call is "service.call with".
std::vector<std::string> CallsOfARun(const std::string& data, const std::string& firstSteps) {
    // The steps are pasted into a JSON list in front of others, so firstSteps must be empty or end
    // with a comma.
    Files::Write(data + "/device.json", R"({ "skipTutorial": true, "attribution": { "source": { "network": "Organic" } },
        "adMediation": { "geography": "Gdpr", "formStatus": "Required", "consents": "ask" },
        "script": [)" + firstSteps + R"({ "click": "Main Menu/Races", "within": 5 }, { "wait": 1 }] })");
    // Device settings and saved data share one folder, so another run with the same folder is the
    // same player coming back.
    const GameRun run = RunInShell(GameCommand("--fast --device " + data + "/device.json --data " + data));
    EXPECT_EQ(run.status, 0) << run.log;
    std::vector<std::string> calls;
    // Trimmed first, because the line break at the end would otherwise leave an empty line, which
    // is not JSON.
    for (const std::string& line : Split(Trim(*Files::Read(data + "/services.log")), "\n")) {
        const Json call = Json::Parse(line);
        calls.push_back(call["service"].AsText() + "." + call["call"].AsText() + " " + call["with"].Text());
    }
    return calls;
}

std::string NewDataFolder(const std::string& name) {
    const std::string folder = Files::TemporaryFolder() + "/" + name;
    // Data left by an earlier run would hold an answer already given, and the form would not come
    // up.
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    return folder;
}

TEST(WhatIsTold, NothingBeforeTheAnswerAndNothingPersonalAfterARefusal) {
    const std::string data = NewDataFolder("refusal");
    // The first run refuses. The second has no steps of its own and must find the refusal in the
    // saved data.
    for (const char* steps : {R"({ "popUp": "ConsentForm" }, { "wait": 3 }, { "click": "No, thanks" },)", ""}) {
        const auto calls = CallsOfARun(data, steps);
        const auto answer = std::ranges::find_if(calls, testing::Matches(StartsWith("analytics.")));
        ASSERT_NE(answer, calls.end());
        // The very first call to analytics has to be the refusal, with nothing granted before it.
        EXPECT_THAT(*answer, testing::AllOf(StartsWith("analytics.SetConsent"), HasSubstr("denied"), Not(HasSubstr("granted"))));
        // The calls up to the answer, among which these three services must not appear at all.
        EXPECT_THAT(std::vector(calls.begin(), answer),
                    Each(Not(testing::ContainsRegex("^(attribution|adExperiments|inGameAds)"))));
        EXPECT_THAT(calls, Each(Not(HasSubstr("adid"))));
        EXPECT_THAT(calls, Contains("analytics.SetUserId \"\""));
        // These two services may be set up, but otherwise only be told that submission is off.
        for (const std::string& call : calls)
            if (call.starts_with("designAnalytics") || call.starts_with("platformAnalytics"))
                EXPECT_THAT(call, testing::AnyOf(HasSubstr(".Initialise"), HasSubstr(R"(.SetSubmission {"on":false)")));
    }
}

TEST(WhatIsTold, WhoAgreesIsReportedAndNotAskedAgain) {
    const std::string data = NewDataFolder("agreement");
    const auto first = CallsOfARun(data, R"({ "click": "I agree" },)");
    for (const char* told : {"analytics.consent", "designAnalytics.state_snapshot", "platformAnalytics.SetConsent true"})
        EXPECT_THAT(first, Contains(StartsWith(told)));
    EXPECT_THAT(first, Contains(HasSubstr("adid")));
    // The second start must know the answer, and the log it reads must hold that start alone.
    EXPECT_THAT(CallsOfARun(data, ""), Each(Not(StartsWith("analytics.consent"))));
}

}  // namespace
