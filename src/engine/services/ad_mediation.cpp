/*
 * Plays the part of advert services with answers taken from facts, such as whether an advert is
 * watched or what it pays. Load and Show start coroutines that report through events, and an
 * advert must be loaded before each show. Consent and form status are remembered. At
 * initialisation the form is gone through first where the rules call for it, and only then do
 * listeners hear of the start.
 */
#include "engine/services/ad_mediation.h"

#include "engine/core/log.h"
#include "engine/members/describe.h"
#include "engine/services/stand_in.h"

using Geography = AdMediation::Geography;
using FormStatus = AdMediation::FormStatus;
DESCRIBE_ENUM(Geography, Unknown, Gdpr, Other);
DESCRIBE_ENUM(FormStatus, Unknown, NotRequired, Required, Obtained);

namespace {

// "rewardedAds": { "seconds": 3, "watched": false, "revenue": 0.01 } tells how long each is shown, whether the player watches
// it to its end, and what it pays. With "watched": "ask" it is really put before him, and he may close it early.
class LocalAds : public FullScreenAds, StandIn {
public:
    LocalAds(std::string name, bool rewards) : StandIn(std::move(name)), rewards(rewards) {}

    void Load(std::string unit) override { Fetch(std::move(unit)); }
    bool IsReady(const std::string& unit) const override { return ready.contains(unit); }
    void Show(std::string unit, std::string placement) override { Play({std::move(unit), std::move(placement), "local"}); }

private:
    Task<> Fetch(std::string unit) {
        AdInfo ad{unit, "", "local"};
        // Carried out of the handler, so that the listeners run outside the try and an error of
        // theirs is not taken for a failed load.
        std::optional<AdError> error;
        try {
            co_await Answer("Load", unit);
        } catch (const ServiceError& failure) {
            error = {"NoFill", failure.what()};
        }
        if (error) {
            OnLoadFailed(ad, *error);
        } else {
            // Entered before the event, so that a listener may ask IsReady or call Show at once.
            ready.insert(unit);
            OnLoaded(ad);
        }
    }
    Task<> Play(AdInfo ad) {
        Note("Show", Json::MakeObject({{"unit", ad.unit}, {"placement", ad.placement}}));
        co_await NextFrame();
        // Taking the unit out makes one load good for one show, even if that show then fails by
        // "showFails".
        if (ready.erase(ad.unit) == 0) {
            OnDisplayFailed(ad, {"NotReady", "it was not loaded"});
            co_return;
        }
        if (const std::string fault = Fact("showFails", std::string()); !fault.empty()) {
            OnDisplayFailed(ad, {"DisplayFailed", fault});
            co_return;
        }
        // Set before the first event, so that OnDisplayed and the ones after it carry the same
        // revenue; without the fact it is 0.
        ad.revenue = Fact("revenue", 0.0);
        OnDisplayed(ad);
        OnRevenuePaid(ad);
        const bool watched = co_await Watch(Fact("seconds", 1.0));
        // Interstitials are made with rewards off, so they end in OnHidden alone even when watched
        // in full.
        if (rewards && watched) OnRewarded(ad);
        OnHidden(ad);
    }
    Task<bool> Watch(double seconds) const {
        // Any text puts the advert on the screen, and the player decides; otherwise the seconds
        // pass and the fact decides, with true as default.
        if (Facts()["watched"].IsText()) co_return co_await AdScreens::Get().ShowAdvert(seconds, rewards);
        co_await RealSeconds(seconds);
        co_return Fact("watched", true);
    }

    bool rewards;
    std::set<std::string> ready;
};

// "adMediation": { "geography": "Gdpr", "formStatus": "Required", "consents": true, "consentText": "..." }
// 'consents' is what the player answers in the form; "ask" shows it to him.
class LocalAdMediation : public AdMediation, StandIn {
public:
    LocalAdMediation() : StandIn("adMediation") {
        geography = Fact("geography", Geography::Other);
        // What was remembered goes before the facts: with "Required" in the facts and "Obtained"
        // remembered, the form counts as obtained and Begin does not ask again.
        Json status = Remembered("formStatus");
        formStatus = status.IsText() ? EnumValue<FormStatus>(status.AsText()) : Fact("formStatus", FormStatus::NotRequired);
        // With nothing remembered there is no consent, whatever "consents" says; that fact counts
        // only once the form is gone through.
        Json given = Remembered("consent");
        consent = given.IsBool() && given.AsBool();
    }

    void Initialise(std::vector<std::string> adUnits) override {
        Json units = Json::Array();
        for (const std::string& unit : adUnits) units.Add(unit);
        Begin(std::move(units));
    }
    void SetExtraParameter(const std::string& name, const std::string& value) override {
        Note("SetExtraParameter", Json::MakeObject({{"name", name}, {"value", value}}));
    }

    FullScreenAds& Rewarded() override { return rewarded; }
    FullScreenAds& Interstitials() override { return interstitials; }

    bool HasUserConsent() const override { return consent; }
    void SetUserConsent(bool given) override {
        Note("SetUserConsent", given);
        Remember("consent", consent = given);
    }

    bool HasConsentForm() const override { return Fact("hasForm", true); }
    Task<> ShowConsentForm() override {
        co_await Answer("ShowConsentForm");
        co_await TakeAnswer();
    }
    std::optional<FormStatus> ConsentFormStatus() const override { return formStatus; }
    std::optional<std::string> ConsentText() const override {
        return formStatus == FormStatus::Obtained ? Fact("consentText", std::optional<std::string>()) : std::nullopt;
    }

private:
    Task<> Begin(Json units) {
        co_await Answer("Initialise", std::move(units));
        if (geography == Geography::Gdpr && formStatus == FormStatus::Required) {
            try {
                co_await TakeAnswer();
            } catch (const ServiceError& error) {  // the service begins all the same, and asks him again at the next start
                LogInfo(error.what());
            }
        }
        OnInitialised(geography);
    }
    Task<> TakeAnswer() {
        const Json& answer = Facts()["consents"];
        // A text asks the player, true or false answers for him, and anything else counts as yes.
        // If asking fails, the error leaves here before consent or status change.
        Remember("consent",
                 consent = answer.IsText() ? co_await AdScreens::Get().AskConsent() : !answer.IsBool() || answer.AsBool());
        // Obtained means that he has answered, be it yes or no.
        Remember("formStatus", EnumName(*(formStatus = FormStatus::Obtained)));
    }

    LocalAds rewarded{"rewardedAds", true}, interstitials{"interstitialAds", false};
    Geography geography;
    std::optional<FormStatus> formStatus;
    bool consent;
};
const AdMediation::Default<LocalAdMediation> localAdverts;

class LocalAdExperiments : public AdExperiments, StandIn {
public:
    LocalAdExperiments() : StandIn("adExperiments") {}

    bool IsInitialised() const override { return initialised; }
    Task<> Start(Configuration with) override {
        Json told = Json::MakeObject({{"applicationId", with.applicationId}, {"userConsent", with.userConsent}});
        if (with.subjectToGdpr) told.Set("subjectToGdpr", *with.subjectToGdpr);
        co_await Answer("Start", std::move(told));
        // Reached only when the service has answered; an error from Answer leaves it false.
        initialised = true;
    }
    void SetAssignment(const std::string& testId, const std::string& groupId) override {
        Note("SetAssignment", Json::MakeObject({{"test", testId}, {"group", groupId}}));
    }

private:
    bool initialised = false;
};
const AdExperiments::Default<LocalAdExperiments> localExperiments;

}  // namespace
