/*
 * Wraps OpenSSL's Ed25519 calls for raw keys and signatures held in strings. newKeys() makes a
 * pair, sign() uses its secret half and matches() its open half; a failed OpenSSL call throws in
 * the first two and gives false in matches().
 */
#include "core/signatures.h"

#include <memory>
#include <stdexcept>

#include <openssl/evp.h>

namespace signatures {

namespace {

constexpr std::size_t keySize = 32, signatureSize = 64;

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using Context = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;

const unsigned char* bytesOf(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

unsigned char* bytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

void require(bool done)
{
    if (!done)
        throw std::runtime_error("a signature can't be made");
}

}

bool matches(std::string_view bytes, std::string_view signature, std::string_view publicKey)
{
    // OpenSSL gets bare pointers with fixed sizes below, so a shorter text would be read past its
    // end.
    if (publicKey.size() != keySize || signature.size() != signatureSize)
        return false;
    const Key key(
        EVP_PKEY_new_raw_public_key(EVP_PKEY_ED25519, nullptr, bytesOf(publicKey), keySize), EVP_PKEY_free);
    const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    // No digest is named because Ed25519 hashes the message itself. Failures may be 0 or negative,
    // so just 1 counts.
    return key && context && EVP_DigestVerifyInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1
        && EVP_DigestVerify(context.get(), bytesOf(signature), signatureSize, bytesOf(bytes), bytes.size())
        == 1;
}

KeyPair newKeys()
{
    const Key key(EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"), EVP_PKEY_free);
    KeyPair pair{std::string(keySize, '\0'), std::string(keySize, '\0')};
    // Room on the way in, bytes written on the way out; the secret half fills all 32, so the value
    // serves the open half too.
    std::size_t size = keySize;
    require(key && EVP_PKEY_get_raw_private_key(key.get(), bytesOf(pair.secret), &size) == 1
        && EVP_PKEY_get_raw_public_key(key.get(), bytesOf(pair.open), &size) == 1);
    return pair;
}

std::string sign(std::string_view bytes, std::string_view secretKey)
{
    // A secret of the wrong length gives no key, which require() turns into an exception.
    const Key key(
        EVP_PKEY_new_raw_private_key(EVP_PKEY_ED25519, nullptr, bytesOf(secretKey), secretKey.size()),
        EVP_PKEY_free);
    const Context context(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    std::string signature(signatureSize, '\0');
    std::size_t size = signatureSize;
    require(key && context && EVP_DigestSignInit(context.get(), nullptr, nullptr, nullptr, key.get()) == 1
        && EVP_DigestSign(context.get(), bytesOf(signature), &size, bytesOf(bytes), bytes.size()) == 1);
    return signature;
}

}
