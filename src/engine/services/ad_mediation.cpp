#include "engine/services/ad_mediation.h"

#include "engine/members/describe.h"
#include "engine/services/stand_in.h"

using Geography = AdMediation::Geography;
using FormStatus = AdMediation::FormStatus;
DESCRIBE_ENUM(Geography, Unknown, Gdpr, Other);
DESCRIBE_ENUM(FormStatus, Unknown, NotRequired, Required, Obtained);

namespace {

// "adMediation": { "geography": "Gdpr", "formStatus": "Required", "consents": true, "consentText": "..." }
// 'consents' is what the player answers in the form.
class LocalAdMediation : public AdMediation, StandIn {
public:
    LocalAdMediation() : StandIn("adMediation") {
        geography = EnumValue<Geography>(Facts().Get("geography", "Other")).value_or(Geography::Unknown);
        Json status = Remembered("formStatus");
        formStatus = EnumValue<FormStatus>(status.IsText() ? status.AsText() : Facts().Get("formStatus", "NotRequired"));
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

    bool HasUserConsent() const override { return consent; }
    void SetUserConsent(bool given) override {
        Note("SetUserConsent", given);
        Remember("consent", consent = given);
    }

    bool HasConsentForm() const override { return Facts().Get("hasForm", true); }
    Task<> ShowConsentForm() override {
        co_await Answer("ShowConsentForm");
        TakeAnswer();
    }
    std::optional<FormStatus> ConsentFormStatus() const override { return formStatus; }
    std::optional<std::string> ConsentText() const override {
        if (formStatus != FormStatus::Obtained || !Facts().Has("consentText")) return std::nullopt;
        return Facts()["consentText"].AsText();
    }

private:
    Task<> Begin(Json units) {
        co_await Answer("Initialise", std::move(units));
        if (geography == Geography::Gdpr && formStatus == FormStatus::Required) TakeAnswer();
        OnInitialised(geography);
    }
    void TakeAnswer() {
        Remember("consent", consent = Facts().Get("consents", true));
        Remember("formStatus", EnumName(*(formStatus = FormStatus::Obtained)));
    }

    Geography geography;
    std::optional<FormStatus> formStatus;
    bool consent;
};
const AdMediation::Default<LocalAdMediation> local;

}  // namespace
