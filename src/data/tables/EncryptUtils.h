#pragma once
#include <string>
#include <string_view>

// The scrambling of table and level files: AES-128 in ECB mode, written as base64. It keeps nothing secret, since every copy of the game
// holds the key: what comes out is checked like any other outside text.
namespace EncryptUtils
{
std::string AESEncrypt(std::string_view text);   // "" stays ""
std::string AESDecrypt(std::string_view base64); // throws when the text was not written by AESEncrypt
}
