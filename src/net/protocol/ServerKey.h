#pragma once
#include <array>
#include <optional>
#include <string>
#include <string_view>

// The secret key that a game shares with its server. It encrypts all messages; requests whose address must stay readable are signed. The
// key is in a file that only its owner can read.
class ServerKey
{
public:
    // These throw if there is no usable key.
    static ServerKey Load(const std::string &file);
    static ServerKey LoadOrMake(const std::string &file); // the server's

    std::string Seal(std::string_view plain) const;
    std::optional<std::string> Open(std::string_view sealed) const; // empty: encrypted with another key, or modified
    std::string Sign(std::string_view text) const;
    bool IsSignature(std::string_view signature, std::string_view text) const;

private:
    using Half = std::array<unsigned char, 32>;
    Half sealing{}, signing{};
};

std::string Sha256(std::string_view bytes); // as hex digits, like signatures
std::string RandomToken();                  // 32 random bytes as hex digits
