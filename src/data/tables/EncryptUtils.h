#pragma once
#include <string>
#include <string_view>

// Obfuscates table and level files with AES-128 in ECB mode, encoded as base64. This is not security: the key ships with the game, so
// decrypted text must be validated like any other input.
namespace EncryptUtils
{
std::string AESEncrypt(std::string_view text);   // "" stays ""
std::string AESDecrypt(std::string_view base64); // throws when the text was not written by AESEncrypt
}
