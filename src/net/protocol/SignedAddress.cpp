/*
 * Builds request addresses with a signature and checks them. Both directions produce the text with
 * Address, where the map fixes the order of parameters, so equal input gives equal text to sign.
 */
#include "net/protocol/SignedAddress.h"
#include "engine/base/Text.h"
#include "net/protocol/ServerKey.h"
#include <cstdlib>

static constexpr long long validFor = 600; // seconds, before and after

static std::string Escape(const std::string &text)
{
    std::string out;
    // Other bytes become % and two digits: "a b" turns into "a%20b". The cast keeps bytes above
    // 127 from giving a negative index.
    for(const char c : text)
        if((c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '-' || c == '_' || c == '.' || c == '~')
            out += c;
        else
            out += {'%', "0123456789ABCDEF"[static_cast<unsigned char>(c) >> 4], "0123456789ABCDEF"[c & 15]};
    return out;
}

static std::string Address(const std::string &path, const std::map<std::string, std::string> &parameters)
{
    std::string address = path;
    for(const auto &[name, value] : parameters)
        address += (address.size() == path.size() ? "?" : "&") + Escape(name) + "=" + Escape(value);
    return address;
}

std::string SignedAddress(const ServerKey &key, const std::string &path, const std::map<std::string, std::string> &parameters)
{
    const std::string address = Address(path, parameters);
    // The "&" needs at least one parameter before it, which has brought the "?".
    return address + "&sign=" + key.Sign(address);
}

bool IsSigned(const ServerKey &key, const std::string &path, std::map<std::string, std::string> parameters, long long now)
{
    // A missing signature reads as empty and fails. The signature does not cover itself, so it is
    // removed first.
    const std::string signature = parameters["sign"];
    parameters.erase("sign");
    // A "ts" of 1000 is accepted from 400 to 1600.
    return key.IsSignature(signature, Address(path, parameters)) && std::llabs(now - ToInteger(parameters["ts"])) <= validFor;
}
