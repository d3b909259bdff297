// Where the game reports what happens in it.
//
//     if (auto analytics = AnalyticsManager::Instance()) analytics->LogSession(3);
#pragma once

#include "engine/objects/component.h"

class AnalyticsManager : public Component {
public:
    static Ref<AnalyticsManager> Instance();  // empty before the start of the game

    void Init();

    void LogRemoteFetch(const std::string& step, float seconds);  // since the fetch of remote values began
    void LogSession(int count);
    void LogPlayedVersions(const List<std::string>& versions);
    void LogInternetConnection();
    void LogSegmentEnter(const std::string& segment);
    void LogSegmentExit(const std::string& segment);
    // The same answer is reported only once, unless its form was shown: its label is another one than "none" then.
    void LogConsent(const std::string& geo, bool granted, const std::string& tracking, const std::string& form,
                    float waitSeconds);
};
