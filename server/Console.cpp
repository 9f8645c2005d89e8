/*
 * Turns one line typed by the operator into a call to the server. Carry splits the line into a
 * command and its arguments, checks them and makes the call; Obey turns a thrown std::exception
 * into the answer. The checks throw before the server is called, so input they refuse has no
 * effect.
 */
#include "server/Console.h"
#include "engine/base/Parse.h"
#include "engine/base/Text.h"
#include "net/protocol/Announcement.h"
#include "server/Server.h"
#include "server/World.h"
#include <algorithm>
#include <limits>
#include <nlohmann/json.hpp>
#include <sstream>
#include <stdexcept>

using nlohmann::json;

static constexpr const char *help =
    R"(shift SECONDS               its time runs ahead, also after a restart; a negative number takes it back
level PLAYER LEVEL          the game takes it over with its next login
campaign PLAYER NAME        where the player came from
push PLAYER CHANNEL JSON    a message to the game:
    push 1001 announcement {"params":{"title":"Sorry","content":"We were down","coins":50}}
    push 1001 interLevel {"params":{"level":30}}
    An announcement may bring {0}
fault KIND TIMES            the next requests fail: 1 request lost, 2 reply lost, 3 error, 4 garbled, 5 late, 6 silence
quit
PLAYER is the number that is printed when the player logs in.)";

static std::string Help()
{
    std::string gifts;
    for(const std::string_view gift : announcedGifts)
        gifts += (gifts.empty() ? "" : ", ") + std::string(gift);
    return Format(help, gifts);
}

static constexpr int anyNumber = std::numeric_limits<int>::max();
static constexpr int largestGift = 100'000; // more is a slip of the finger

// Both limits are themselves allowed. The exceptions thrown here become the operator's answer, so
// their texts are meant to be read.
static long long Number(const std::string &text, long long least, long long most)
{
    const auto number = Parse<long long>(text);
    if(!number)
        throw std::invalid_argument(Format("\"{0}\" is no whole number", text));
    if(*number < least || *number > most)
        throw std::invalid_argument(Format("{0} is not between {1} and {2}", text, least, most));
    return *number;
}

// Refuses what the game would ignore.
static void CheckMessage(const std::string &channel, const std::string &content)
{
    // With false as the last argument, broken JSON gives a discarded value instead of an
    // exception. It is no object, so it ends in the same message as missing params. The test for
    // an object must come before value(), which throws on other types.
    const json message = json::parse(content, nullptr, false);
    const json params = message.is_object() ? message.value("params", json()) : json();
    if(!params.is_object() || params.empty())
        throw std::invalid_argument("a message looks like {\"params\":{\"coins\":50}}");
    const bool isAnnouncement = channel == "announcement";
    if(!isAnnouncement && channel != "interLevel")
        throw std::invalid_argument(channel + ": the channels are announcement and interLevel");
    for(const auto &[name, value] : params.items())
    {
        // dump would put quotes around a string, so strings are taken as they are; 50 and \"50\"
        // are both checked as 50.
        const std::string text = value.is_string() ? value.get<std::string>() : value.dump();
        // In an announcement each gift must be from 0 to 100,000, so 50 coins pass and 200,000 do
        // not, while title and content may be anything. For interLevel only level is accepted.
        if(isAnnouncement ? std::ranges::count(announcedGifts, name) > 0 : name == "level")
            Number(text, 0, isAnnouncement ? largestGift : anyNumber);
        else if(!isAnnouncement || (name != "title" && name != "content"))
            throw std::invalid_argument(Format("{0}: the game knows no such member of the channel {1}", name, channel));
    }
}

static std::string Carry(Server &server, const std::string &line)
{
    std::istringstream words(line);
    std::string command, first, second, rest;
    words >> command >> first >> second;
    // Takes the remainder of the line whole, because the JSON of a push may contain spaces.
    // Arguments that were not typed stay empty, and the tests below rely on that.
    std::getline(words >> std::ws, rest);
    // Read only when a command needs it, as the first word is not a player in every command.
    const auto player = [&first] { return Number(first, 1, anyNumber); };
    if(command == "push" && !rest.empty())
    {
        CheckMessage(second, rest);
        return server.Push(player(), second, rest);
    }
    if(command == "shift" && !first.empty() && second.empty())
        return server.Shift(Number(first, -anyNumber, anyNumber));
    if(command == "help")
        return Help();
    const bool areTwo = !second.empty() && rest.empty();
    if(command == "level" && areTwo)
        return server.SetLevel(player(), Number(second, 1, maxLevel));
    if(command == "campaign" && areTwo)
        return server.SetCampaign(player(), second);
    if(command == "fault" && areTwo)
    {
        // The numbers 1 to 6 are the values of Faults::Kind from RequestLost to Silent; 0 would be
        // None.
        const auto kind = Faults::Kind(Number(first, 1, 6));
        // 0 times is allowed and ends a series of faults that is still running.
        const int times = int(Number(second, 0, anyNumber));
        server.faults.Next(kind, times);
        return Format("The next {0} requests fail", times);
    }
    // An empty line gets an empty answer. A known command with the wrong number of arguments falls
    // through to the error below.
    if(command.empty())
        return "";
    throw std::invalid_argument("no command looks like this; \"help\" lists them");
}

std::string Obey(Server &server, const std::string &line)
{
    try
    {
        return Carry(server, line);
    }
    catch(const std::exception &problem)
    {
        return Format("Nothing has changed: {0}", problem.what());
    }
}
