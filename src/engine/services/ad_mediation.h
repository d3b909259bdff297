// Who shows adverts to the player, and asks for the consent that the law wants before.
#pragma once

#include "engine/events/event.h"
#include "engine/services/service.h"

struct AdInfo {
    std::string unit, placement, network;
    double revenue = 0;  // US dollars
};
struct AdError {
    std::string code, message;
    std::string loadFailureInfo;  // what each network has answered
    std::string ToText() const { return code + ": " + message; }
};

// Adverts of one kind, each under the id of its unit. What is shown covers the game until OnHidden or OnDisplayFailed: one of
// them always comes.
class FullScreenAds {
public:
    virtual ~FullScreenAds() = default;
    virtual void Load(std::string unit) = 0;  // ends in OnLoaded or OnLoadFailed
    virtual bool IsReady(const std::string& unit) const = 0;
    virtual void Show(std::string unit, std::string placement = {}) = 0;

    Event<AdInfo> OnLoaded, OnDisplayed, OnHidden, OnRevenuePaid;
    Event<AdInfo> OnRewarded;  // the player has watched enough of it; always before OnHidden
    Event<AdInfo, AdError> OnLoadFailed, OnDisplayFailed;
};

class AdMediation : public Service<AdMediation> {
public:
    enum class Geography { Unknown, Gdpr, Other };  // which rules of consent apply
    enum class FormStatus { Unknown, NotRequired, Required, Obtained };

    // Begins the service. Where the law wants it, the player is asked for consent before OnInitialised.
    virtual void Initialise(std::vector<std::string> adUnits) = 0;
    virtual void SetExtraParameter(const std::string& name, const std::string& value) = 0;
    Event<Geography> OnInitialised;

    virtual FullScreenAds& Rewarded() = 0;  // videos that give something to those who watch them
    virtual FullScreenAds& Interstitials() = 0;

    virtual bool HasUserConsent() const = 0;
    virtual void SetUserConsent(bool given) = 0;

    virtual bool HasConsentForm() const = 0;  // this platform has one
    virtual Task<> ShowConsentForm() = 0;     // done when the player closes it; fails when it cannot be shown
    virtual std::optional<FormStatus> ConsentFormStatus() const = 0;  // nothing when it cannot be read
    virtual std::optional<std::string> ConsentText() const = 0;       // the player's choices, in the form that advertisers share
};

// A second maker's service, which only learns in which test of adverts this device takes part.
class AdExperiments : public Service<AdExperiments> {
public:
    struct Configuration {
        std::string applicationId;
        std::string userConsent;                   // "1" or "0"
        std::optional<std::string> subjectToGdpr;  // the same; nothing while it is not known
    };
    virtual bool IsInitialised() const = 0;
    virtual Task<> Start(Configuration configuration) = 0;
    virtual void SetAssignment(const std::string& testId, const std::string& groupId) = 0;
};

// A real service brings its own screens. Those of the stand-in are the game's to draw: it names the default.
class AdScreens : public Service<AdScreens> {
public:
    virtual Task<bool> AskConsent() = 0;                              // fails when the form is closed without an answer
    virtual Task<bool> ShowAdvert(double seconds, bool rewards) = 0;  // whether it was watched to its end
};
