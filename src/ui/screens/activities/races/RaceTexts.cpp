#include "ui/screens/activities/races/RaceTexts.h"
#include "activities/races/RaceActivity.h"
#include "engine/base/Text.h"
#include "frame/LanguageDataComponent.h"

static std::string WithNumber(const char *key, int number)
{
    std::string text = GameEntry::LanguageData().GetLocalization(key);
    if(const std::size_t place = text.find("%s"); place != std::string::npos)
        text.replace(place, 2, ToText(number));
    return text;
}

std::string RaceTexts::Round(const RaceActivity &race) { return WithNumber("下一轮", race.RoundIndex() + 1); }

// A running round keeps the goal that it began with, even if an update has changed the table.
std::string RaceTexts::Goal(const RaceActivity &race)
{
    return WithNumber(race.kind.type == ActivityType::Race ? "比赛活动提示" : "模型比赛活动提示",
                      race.RaceRound() ? race.RaceRound()->Distance() : race.GetStarNum());
}
