/*
 * Parses the text that sets the answers of the simulated services. Each word is handled alone, so
 * a bad one costs only a warning, and of two words for the same service the later one wins.
 */
#include "platform/device/Simulation.h"
#include "engine/base/Log.h"
#include <optional>

static std::optional<Simulation::Answer> ToAnswer(const std::string &word)
{
    using Answer = Simulation::Answer;
    for(const auto &[name, answer] :
        {std::pair{"ask", Answer::Ask}, {"yes", Answer::Yes}, {"no", Answer::No}, {"fail", Answer::Fail}, {"crash", Answer::Crash}})
        if(word == name)
            return answer;
    return std::nullopt;
}

Simulation Simulation::Read(const std::string &settings)
{
    Simulation simulation;
    for(const std::string &setting : Split(settings, ' '))
    {
        // Two spaces in a row give an empty word, which is no mistake worth a warning.
        if(setting.empty())
            continue;
        const std::size_t equals = setting.find('=');
        const std::string name = setting.substr(0, equals);
        const std::vector<std::string> values = Split(equals == setting.npos ? "" : setting.substr(equals + 1), ',');
        // This needs Split to return at least one element, even for a setting without a value.
        const auto answer = ToAnswer(values[0]);
        Service *const service = name == "ads"     ? &simulation.ads
                                 : name == "store" ? &simulation.store
                                 : name == "login" ? &simulation.login
                                                   : nullptr;
        // The delay is given in milliseconds and kept in seconds: "login=no,500" stores No and
        // 0.5.
        if(service && answer)
            *service = {*answer, values.size() > 1 ? ToNumber(values[1]) / 1000 : 0};
        else if(name == "banner" && answer)
            simulation.banner = answer == Answer::Yes;
        else
            Log::Warning("Simulated services: {0} is no setting", setting);
    }
    return simulation;
}
