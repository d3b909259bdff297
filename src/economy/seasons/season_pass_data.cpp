#include "economy/seasons/season_pass_data.h"

#include "engine/text/translations.h"
#include "foundation/currency/reward.h"
#include "foundation/helpers/localization_helper.h"
#include "foundation/time/online_time.h"

DESCRIBE(SeasonPassData) {
    FIELD(id).Saved();
    FIELD(seasonNumber);
    FIELD(seasonName);
    FIELD(seed).Saved("sd");
    FIELD(startTime).Saved("st");
    FIELD(endTime).Saved("et");
    FIELD(promotionStartTime).Saved("pst");
    FIELD(rewardClaimEndTime).Saved("rcet");
    FIELD(initialExtraRewards).Saved("ier");
    FIELD(standartRewards).Saved("sr");
    FIELD(extraRewards).Saved("er");
    FIELD(benefitLocalizationKeys);
    FIELD(subHeaderKey);
}
DESCRIBE(SeasonPassHolder_SO) { FIELD(seasonPassDataList).Saved("l").ReplaceOnRead(); }

namespace {

int WholeWeeks(TimeSpan span) { return std::min(ToInt(span.TotalDays() / SeasonPassData::weekDayCount), SeasonPassData::maxWeek); }

}  // namespace

bool SeasonPassData::IsStarted() const { return OnlineTime::Instance().Now() > StartTime(); }
bool SeasonPassData::IsEnded() const { return OnlineTime::Instance().Now() > EndTime(); }
int SeasonPassData::DaysSinceStart() const { return (OnlineTime::Instance().Now() - StartTime()).Days(); }
int SeasonPassData::CurrentWeek() const { return WholeWeeks(OnlineTime::Instance().Now() - StartTime()); }
DateTime SeasonPassData::NextWeekStartTime() const { return StartTime().AddDays((CurrentWeek() + 1) * weekDayCount); }
int SeasonPassData::WeekCount() const { return WholeWeeks(seasonPassLong()); }

std::string SeasonPassData::LocalizedName() const { return Translations::OfName("SEASON NAME", seasonName); }

std::string SeasonPassData::NumberText() const {
    return LocalizationHelper::GetTranslation("SEASON PASS/SEASON_X", {{"X", std::to_string(seasonNumber)}});
}
std::string SeasonPassData::GetResourceName() const { return NumberText() + " - " + LocalizedName(); }

List<Ref<Reward_Base>> SeasonPassData::GetRewards() const {
    List<Ref<Reward_Base>> all = standartRewards;
    all.insert(all.end(), extraRewards.begin(), extraRewards.end());
    std::erase(all, nullptr);
    return all;
}

Ref<SeasonPassData> SeasonPassHolder_SO::GetCurrentSeasonPassData() const {
    const int64_t now = OnlineTime::Instance().Now().Ticks();
    for (const auto& season : seasonPassDataList)
        if (season->promotionStartTime.t < now && now < season->rewardClaimEndTime.t) return season;
    return {};
}

Ref<SeasonPassData> SeasonPassHolder_SO::GetNextSeasonPassData() const {
    const int64_t now = OnlineTime::Instance().Now().Ticks();
    for (const auto& season : seasonPassDataList)
        if (season->promotionStartTime.t > now) return season;
    return {};
}

Ref<SeasonPassData> SeasonPassHolder_SO::Find(std::string_view id) const {
    const auto found = std::ranges::find(seasonPassDataList, id, [](const auto& season) { return std::string_view(season->id); });
    return found == seasonPassDataList.end() ? nullptr : *found;
}

void SeasonPassHolder_SO::FromJSON(const std::string& text) {
    const auto read = New<SeasonPassHolder_SO>();
    read->seasonPassDataList = seasonPassDataList;
    FromJson(*read, Json::Parse(text), Dialect::Save);
    std::erase(read->seasonPassDataList, nullptr);
    seasonPassDataList = read->seasonPassDataList;
}
