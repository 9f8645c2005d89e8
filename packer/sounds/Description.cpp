/*
 * Turns the JSON text of a description or of a set of instruments into structures. Fields that are
 * left out keep their defaults, so the conversion alone would pass over a misspelt name. Read
 * therefore converts the text and then hands both the source and the result to RefuseUnknown,
 * which is why the structures must be writable as JSON too.
 */
#include "packer/sounds/Description.h"

using Json = nlohmann::json;

void Refuse(const std::string &reason) { throw std::runtime_error(reason); }

static void to_json(Json &json, const Corner &corner) { json = {corner.from, corner.to, corner.seconds}; }
static void from_json(const Json &json, Corner &corner)
{
    // A lone number is a corner that stays: 800 becomes from 0, to 800, seconds 0, for which At
    // returns 800.
    if(json.is_number())
        corner = {.to = json.get<double>()};
    else
        corner = {json.at(0).get<double>(), json.at(1).get<double>(), json.at(2).get<double>()};
}

NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Voice, wave, partials, level, pan, tune, hertz, attack, ring, release, pluck, fm, slide,
                                                vibrato, body, low, high)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Player, instrument, strings, pitch, level, pan, room, strum)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Stroke, play, pitch, at, hold, force, level, pan, room)
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE_WITH_DEFAULT(Description, about, loop, loudness, peak, reverb, instruments, notes, tempo, beats, swing,
                                                players, sections, form)

// Writes the parsed description back and compares it with the source, so that a misspelt field is reported.
static void RefuseUnknown(const Json &given, const Json &understood, const std::string &where = "")
{
    // An array with more entries than its structure holds, such as a fourth number in fm, makes
    // at() throw.
    if(given.is_array() && understood.is_array())
        for(std::size_t i = 0; i < given.size(); ++i)
            RefuseUnknown(given[i], understood.at(i), where);
    if(!given.is_object())
        return;
    for(const auto &[field, value] : given.items())
    {
        if(!understood.contains(field))
            Refuse(where + "unknown field \"" + field + "\"");
        // The path grows on the way down, as in "players: bass: ". The patterns in sections stay
        // plain JSON and come back unchanged, so nothing inside them is refused here.
        RefuseUnknown(value, understood[field], where + field + ": ");
    }
}

template <class T> static T Read(const std::string &text)
{
    const Json given = Json::parse(text);
    const T understood = given.get<T>();
    RefuseUnknown(given, understood);
    return understood;
}

Description ReadDescription(const std::string &text) { return Read<Description>(text); }
Instruments ReadInstruments(const std::string &text) { return Read<Instruments>(text); }
