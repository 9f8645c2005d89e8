/*
 * Turns text into AES-128 ciphertext spelled in base64, and back. Both directions share RunCipher
 * and one key: AESEncrypt ciphers first and then encodes, while AESDecrypt drops whitespace,
 * decodes and then deciphers. A failing cipher or decoding step ends in std::runtime_error.
 */
#include "data/tables/EncryptUtils.h"
#include <memory>
#include <openssl/evp.h>
#include <stdexcept>

static constexpr std::string_view AESKey = CONFIG_KEY;
// OpenSSL gets a bare pointer to the key and reads 16 bytes from it, whatever the real length.
static_assert(AESKey.size() == 16, "the key of tables and levels has 16 characters");

static const auto *Bytes(std::string_view text) { return reinterpret_cast<const unsigned char *>(text.data()); }
static auto *Bytes(std::string &text) { return reinterpret_cast<unsigned char *>(text.data()); }

static std::string RunCipher(std::string_view text, bool encrypt)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes when encrypting: 5 characters become 16 bytes, and 16 become 32.
    std::string result(text.size() + 16, '\0');
    int length = 0, rest = 0;
    if(!EVP_CipherInit_ex(cipher.get(), EVP_aes_128_ecb(), nullptr, Bytes(AESKey), nullptr, encrypt) ||
       !EVP_CipherUpdate(cipher.get(), Bytes(result), &length, Bytes(text), int(text.size())) ||
       !EVP_CipherFinal_ex(cipher.get(), Bytes(result) + length, &rest))
        throw std::runtime_error("damaged, or written with another key");
    result.resize(length + rest);
    return result;
}

std::string EncryptUtils::AESEncrypt(std::string_view text)
{
    if(text.empty())
        return {};
    const std::string cipher = RunCipher(text, true);
    // EVP_EncodeBlock also writes a closing zero: 16 bytes need 24 letters and 1 more, and 16 / 3
    // * 4 + 5 = 25. The resize cuts the zero off.
    std::string base64(cipher.size() / 3 * 4 + 5, '\0');
    base64.resize(EVP_EncodeBlock(Bytes(base64), Bytes(cipher), int(cipher.size())));
    return base64;
}

std::string EncryptUtils::AESDecrypt(std::string_view base64)
{
    std::string letters(base64);
    std::erase_if(letters, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    if(letters.empty())
        return {};
    std::string cipher(letters.size() / 4 * 3 + 3, '\0');
    const int length = letters.size() % 4 ? -1 : EVP_DecodeBlock(Bytes(cipher), Bytes(letters), int(letters.size()));
    if(length < 0)
        throw std::runtime_error("not base64");
    // The decoder also counts the bytes that = stands for: 24 letters ending in == give 18, of
    // which 16 are cipher.
    cipher.resize(length - (letters.ends_with("==") ? 2 : letters.ends_with('=') ? 1 : 0));
    return RunCipher(cipher, false);
}
