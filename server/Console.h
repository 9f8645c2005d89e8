#pragma once
#include <string>

class Server;

// Carries out a command of the operator and returns the answer: what has changed, or why nothing has.
std::string Obey(Server &server, const std::string &line);
