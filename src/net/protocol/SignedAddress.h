#pragma once
#include <map>
#include <string>

class ServerKey;

// The address of a request without a body: its parameters in the order of their names, and a signature that only the game and its server
// can make. The parameter "ts" (Unix seconds) keeps an old address from being used again.
std::string SignedAddress(const ServerKey &key, const std::string &path, const std::map<std::string, std::string> &parameters);
bool IsSigned(const ServerKey &key, const std::string &path, std::map<std::string, std::string> parameters, long long now);
