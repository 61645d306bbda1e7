/*
 * Turns a password into the base64 of a random salt followed by the scrypt key made with it; opens
 * takes the salt out of that text, derives the key again and compares the two.
 */
#include "server/passwords.h"

#include <stdexcept>

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

#include "core/codecs.h"

namespace server::passwords {

namespace {

constexpr std::size_t saltSize = 16, keySize = 32;
// A lock doesn't hold these numbers, so after a change here the locks made before no longer open.
constexpr std::uint64_t cost = 1 << 14, blockSize = 8, lanes = 1; // 16 MB and some 50 ms for each guess
constexpr std::uint64_t mostMemory = 64 << 20;

unsigned char* bytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

std::string keyOf(const std::string& password, std::string salt)
{
    std::string key(keySize, '\0');
    if (EVP_PBE_scrypt(password.data(), password.size(), bytesOf(salt), salt.size(), cost, blockSize, lanes,
            mostMemory, bytesOf(key), key.size())
        != 1)
        throw std::runtime_error("a password can't be locked");
    return key;
}

}

std::string lock(const std::string& password)
{
    std::string salt(saltSize, '\0');
    if (RAND_bytes(bytesOf(salt), int(salt.size())) != 1)
        throw std::runtime_error("there are no random numbers");
    return codecs::toBase64(salt + keyOf(password, salt));
}

bool opens(const std::string& lock, const std::string& password)
{
    const std::string bytes = codecs::fromBase64(lock).value_or("");
    if (bytes.size() != saltSize + keySize)
        return false;
    const std::string key = keyOf(password, bytes.substr(0, saltSize));
    // Takes equally long wherever the first difference is, so the time of an answer doesn't tell
    // how much of the key fitted.
    return CRYPTO_memcmp(bytes.data() + saltSize, key.data(), keySize) == 0;
}

}
