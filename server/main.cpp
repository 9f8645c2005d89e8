// The server on its own, for several games on one computer. It reads operator commands from standard input.
#include "engine/base/Log.h"
#include "engine/base/Text.h"
#include "server/Server.h"
#include <CLI/CLI.hpp>
#include <iostream>
#include <random>
#include <sstream>

static const char *const help = R"(shift SECONDS               its time runs ahead
level PLAYER LEVEL          the game takes it over with its next login
campaign PLAYER NAME        where the player came from
push PLAYER CHANNEL JSON    a message to the game
fault KIND TIMES            the next requests fail: 1 request lost, 2 reply lost, 3 error, 4 garbled, 5 late, 6 silence
quit)";

static void Obey(Server &server, const std::string &line)
{
    std::istringstream words(line);
    std::string command, name, rest;
    long long number = 0;
    words >> command >> number;
    if(command == "shift")
        server.Shift(number);
    else if(command == "level" && words >> name)
        server.SetLevel(number, ToInteger(name));
    else if(command == "campaign" && words >> name)
        server.SetCampaign(number, name);
    else if(command == "push" && words >> name && std::getline(words, rest))
        server.Push(number, name, rest);
    else if(command == "fault" && words >> name && number >= 1 && number <= 6)
        server.faults.Next(Faults::Kind(number), int(ToInteger(name)));
    else if(!command.empty())
        std::cout << help << std::endl;
}

int main(int count, char **arguments)
{
    CLI::App options("The game's server, for this computer only.");
    Server::Options server;
    std::string folder;
    server.port = 8090;
    server.seed = std::random_device()();
    server.content = CONTENT_DIR "/server.bundle";
    options.add_option("--state", folder, "folder of its memory and its key")->required();
    options.add_option("--port", server.port, "0: any free one")->capture_default_str();
    options.add_option("--updates", server.updates, "folder with changed tables and bundles");
    options.add_option("--seed", server.seed, "of its simulated people");
    CLI11_PARSE(options, count, arguments);
    server.state = folder + "/server.db";
    server.key = folder + "/server.key";
    try
    {
        Server running(server);
        std::cout << "Start games with --server " << running.Url() << " --server-key " << server.key << std::endl;
        for(std::string line; std::getline(std::cin, line) && line != "quit";)
            Obey(running, line);
    }
    catch(const std::exception &error)
    {
        std::cerr << error.what() << std::endl;
        return 1;
    }
}
