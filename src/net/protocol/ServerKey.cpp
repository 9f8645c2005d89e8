/*
 * Encrypts and signs what game and server exchange, using a key file of 64 bytes. LoadOrMake sets
 * an incomplete file aside, creates a key if there is none, and ends in Load, which splits the
 * bytes into a half for encryption and a half for signatures. Seal and Open are counterparts that
 * share one message layout, and IsSignature repeats Sign and compares. Nonces, new keys and tokens
 * draw on the same random source, which throws if it fails.
 */
#include "net/protocol/ServerKey.h"
#include "engine/base/Log.h"
#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>

// 12 bytes is the nonce length that OpenSSL assumes for GCM, so another one would have to be set
// on the cipher. Freshness also takes the first 12 bytes of a message as its nonce and must change
// along with it.
static constexpr std::size_t nonceSize = 12, tagSize = 16, keySize = 64;

static unsigned char *Raw(std::string &text) { return reinterpret_cast<unsigned char *>(text.data()); }
static const unsigned char *Raw(std::string_view text) { return reinterpret_cast<const unsigned char *>(text.data()); }

// The high four bits come first: the byte 0xAF becomes "af". The unsigned loop variable keeps the
// index within 0 to 15.
static std::string ToHex(std::string_view bytes)
{
    std::string text;
    for(const unsigned char byte : bytes)
        text += {"0123456789abcdef"[byte >> 4], "0123456789abcdef"[byte & 15]};
    return text;
}

static void FillRandom(unsigned char *bytes, std::size_t size)
{
    // Continuing after a failure would leave predictable bytes in keys and nonces.
    if(RAND_bytes(bytes, int(size)) != 1)
        throw std::runtime_error("no random numbers for secrets");
}

namespace
{
// Owns a file descriptor and closes it on each way out, exceptions included. It cannot be copied,
// since two owners would close the same descriptor. A failed open leaves a negative handle, which
// the users test. The permissions matter only when the file is created, and a symbolic link as the
// last part of the path is refused.
class File
{
public:
    File(const std::string &path, int flags) : handle(open(path.c_str(), flags | O_CLOEXEC | O_NOFOLLOW, S_IRUSR | S_IWUSR)) {}
    ~File()
    {
        if(handle >= 0)
            close(handle);
    }
    File(const File &) = delete;
    const int handle;
};
}

// Two servers may start at once: both write a file of their own, and the first one to give it the name has made the key.
ServerKey ServerKey::LoadOrMake(const std::string &path)
{
    // The test for a regular file comes first because file_size throws if there is none.
    if(std::filesystem::is_regular_file(path) && std::filesystem::file_size(path) < keySize)
    {
        std::filesystem::rename(path, path + ".damaged");
        Log::Error("The server key is incomplete. It was kept as {0}.damaged, and a new one is made.", path);
    }
    if(!std::filesystem::exists(path))
    {
        std::array<unsigned char, keySize> secret;
        FillRandom(secret.data(), secret.size());
        std::filesystem::create_directories(std::filesystem::absolute(path).parent_path());
        // The random ending gives each starting server a file of its own, and O_EXCL refuses one
        // that exists already.
        const std::string fresh = path + "." + RandomToken().substr(0, 8);
        const File file(fresh, O_WRONLY | O_CREAT | O_EXCL);
        // Unlike a rename, link fails if the name is taken, so it cannot replace a key that
        // another server has just made. The result may be ignored, because Load then reads
        // whichever key won. The name appears only after the whole key is written.
        if(file.handle >= 0 && write(file.handle, secret.data(), secret.size()) == ssize_t(secret.size()))
            (void)!link(fresh.c_str(), path.c_str());
        // Removes just the temporary name; after a successful link, the content remains under the
        // real one.
        unlink(fresh.c_str());
        // An ordinary memset of an array that is not read again may be optimized away; this call
        // is not.
        OPENSSL_cleanse(secret.data(), secret.size());
    }
    return Load(path);
}

ServerKey ServerKey::Load(const std::string &path)
{
    ServerKey key;
    std::array<unsigned char, keySize> secret;
    const File file(path, O_RDONLY);
    struct stat state = {};
    // Fewer than 64 bytes is an error; bytes after the first 64 are not read.
    if(file.handle < 0 || fstat(file.handle, &state) != 0 || read(file.handle, secret.data(), secret.size()) != ssize_t(secret.size()))
        throw std::runtime_error(path + ": this is not the key of a game server");
    // One permission bit for the group or others is enough: 0640 is changed to 0600. Working on
    // the open descriptor affects the very file that was read.
    if(state.st_mode & (S_IRWXG | S_IRWXO))
    {
        Log::Warning("{0}: others could read the server key; now they no longer can", path);
        fchmod(file.handle, S_IRUSR | S_IWUSR);
    }
    // Bytes 0 to 31 encrypt and 32 to 63 sign. Game and server must split the key alike.
    std::copy_n(secret.begin(), 32, key.sealing.begin());
    std::copy_n(secret.begin() + 32, 32, key.signing.begin());
    OPENSSL_cleanse(secret.data(), secret.size());
    return key;
}

// AES-256-GCM: the nonce, the encrypted bytes, the tag.
std::string ServerKey::Seal(std::string_view plain) const
{
    // 100 plain bytes give 12 + 100 + 16 = 128. The parts are written straight into their places.
    std::string sealed(nonceSize + plain.size() + tagSize, '\0');
    // Each message needs a new nonce; using one twice with the same key breaks the protection of
    // GCM.
    FillRandom(Raw(sealed), nonceSize);
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    // The tag exists only after the final step, so it is fetched last.
    const bool good = EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, sealing.data(), Raw(sealed)) &&
                      EVP_EncryptUpdate(cipher.get(), Raw(sealed) + nonceSize, &size, Raw(plain), int(plain.size())) &&
                      EVP_EncryptFinal_ex(cipher.get(), Raw(sealed) + nonceSize + size, &size) &&
                      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, Raw(sealed) + nonceSize + plain.size());
    if(!good)
        throw std::runtime_error("a message could not be sealed");
    return sealed;
}

std::optional<std::string> ServerKey::Open(std::string_view sealed) const
{
    // Exactly 28 bytes is still valid: an empty message.
    if(sealed.size() < nonceSize + tagSize)
        return std::nullopt;
    const std::string_view hidden = sealed.substr(nonceSize, sealed.size() - nonceSize - tagSize);
    std::string plain(hidden.size(), '\0'), tag(sealed.substr(sealed.size() - tagSize));
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    int size = 0;
    // The tag must be set before the final step, which verifies it. The update has already put
    // decrypted bytes into the buffer, but they are returned only if that step succeeds.
    const bool good = EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, sealing.data(), Raw(sealed)) &&
                      EVP_DecryptUpdate(cipher.get(), Raw(plain), &size, Raw(hidden), int(hidden.size())) &&
                      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data()) &&
                      EVP_DecryptFinal_ex(cipher.get(), Raw(plain) + size, &size) > 0;
    return good ? std::optional(std::move(plain)) : std::nullopt;
}

std::string ServerKey::Sign(std::string_view text) const
{
    // HMAC-SHA256 yields 32 bytes, so a signature has 64 lowercase digits.
    std::string digest(32, '\0');
    HMAC(EVP_sha256(), signing.data(), int(signing.size()), Raw(text), text.size(), Raw(digest), nullptr);
    return ToHex(digest);
}

bool ServerKey::IsSignature(std::string_view signature, std::string_view text) const
{
    const std::string right = Sign(text);
    // The lengths are compared first because CRYPTO_memcmp reads the same number of bytes from
    // both. Its duration does not reveal where they differ.
    return signature.size() == right.size() && CRYPTO_memcmp(signature.data(), right.data(), right.size()) == 0;
}

std::string Sha256(std::string_view bytes)
{
    // No key is involved, so unlike Sign, this gives the same result for anyone.
    std::string digest(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), Raw(digest), nullptr, EVP_sha256(), nullptr);
    return ToHex(digest);
}

std::string RandomToken()
{
    std::string bytes(32, '\0');
    FillRandom(Raw(bytes), bytes.size());
    return ToHex(bytes);
}
