// The server on its own, for several games on one computer. It reads operator commands from standard input, if there is any, and runs until
// "quit", Ctrl+C or SIGTERM.
#include "engine/app/DataFolder.h"
#include "engine/base/Text.h"
#include "net/protocol/Words.h"
#include "server/Console.h"
#include "server/Server.h"
#include "server/Updates.h"
#include <CLI/CLI.hpp>
#include <csignal>
#include <iostream>
#include <poll.h>
#include <random>
#include <sys/signalfd.h>
#include <unistd.h>

static constexpr int writeBackPause = 60'000, backgroundPause = 500; // milliseconds

// The signals that end the server. From now on they are only read here, so it always ends in order.
static int EndingSignals()
{
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGINT);
    sigaddset(&signals, SIGTERM);
    sigprocmask(SIG_BLOCK, &signals, nullptr); // for the server's threads, too
    return signalfd(-1, &signals, SFD_CLOEXEC);
}

static void Run(Server &server, int endingSignals)
{
    pollfd ending{endingSignals, POLLIN, 0}, input{STDIN_FILENO, POLLIN, 0};
    std::string typed;
    for(;;)
    {
        server.WriteBack();
        pollfd both[] = {ending, input};
        if(poll(both, std::size(both), writeBackPause) > 0 && both[0].revents)
            return;
        if(!both[1].revents)
            continue;
        char bytes[4096];
        const ssize_t size = read(STDIN_FILENO, bytes, sizeof bytes);
        if(size > 0)
            typed.append(bytes, std::size_t(size));
        else if(size < 0 && errno == EIO) // in the background the terminal belongs to others, until the shell's "fg"
        {
            if(poll(&ending, 1, backgroundPause) > 0)
                return;
        }
        else // the end of the input, such as /dev/null
        {
            typed += '\n';
            input.fd = -1;
            std::cout << "No more commands. Ctrl+C or SIGTERM ends the server." << std::endl;
        }
        for(std::size_t end; (end = typed.find('\n')) != typed.npos; typed.erase(0, end + 1))
        {
            const std::string line = Trimmed(typed.substr(0, end));
            if(line == "quit")
                return;
            if(const std::string answer = Obey(server, line); !answer.empty())
                std::cout << answer << std::endl;
        }
    }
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
    options.add_option("--port", server.port, "0: any free one")->capture_default_str()->check(CLI::Range(0, 65534));
    options.add_option("--updates", server.updates, "folder with changed tables and bundles")->check(CLI::ExistingDirectory);
    options.add_option("--seed", server.seed, "of its simulated people");
    CLI11_PARSE(options, count, arguments);
    try
    {
        const DataFolder state(folder);
        server.state = state / "server.db";
        server.key = state / "server.key";
        const int endingSignals = EndingSignals();
        signal(SIGTTIN, SIG_IGN); // or a key that is typed in its terminal would stop a server in the background
        Server running(server);
        const long long players = running.CountPlayers();
        std::cout << (players ? Format("{0}: known players: {1}", state.Path(), players) : state.Path() + " is new: no players yet")
                  << std::endl;
        if(const std::string time = running.ShiftedTime(); !time.empty())
            std::cout << time << std::endl;
        if(const long long update = Updates(server.updates).Version())
            std::cout << Format("{0} offers update {1}", server.updates, update) << std::endl;
        else if(!server.updates.empty())
            std::cout << server.updates << " holds no update: games return to what they were installed with" << std::endl;
        std::cout << "Start games with --server " << running.Url() << " --server-key " << server.key << std::endl;
        Run(running, endingSignals);
    }
    catch(const std::exception &error)
    {
        std::cerr << error.what() << std::endl;
        return 1;
    }
}
