#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

// The secret that a game shares with its server. Whatever they say to each other is sealed with it; requests whose address is plain
// to see are signed. It lives in a file that only its owner can read.
class ServerKey
{
public:
    // These throw when there is no key to be had.
    static ServerKey Load(const std::string &file);
    static ServerKey LoadOrMake(const std::string &file); // the server's

    std::string Seal(std::string_view plain) const;
    std::optional<std::string> Open(std::string_view sealed) const; // nothing: made with another key, or changed on its way
    std::string Sign(std::string_view text) const;
    bool IsSignature(std::string_view signature, std::string_view text) const;

private:
    using Half = std::array<unsigned char, 32>;
    Half sealing{}, signing{};
};

std::string Sha256(std::string_view bytes); // as hex digits, like signatures
std::string RandomToken();                  // 32 bytes that nobody can guess, as hex digits
