#include "core/credentials.h"

#include <cstdlib>
#include <filesystem>
#include <memory>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "core/codecs.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/secret_service.h"

namespace credentials {

namespace {

constexpr std::string_view fileName = "credentials.bin";
constexpr std::size_t keySize = 32;
constexpr std::size_t nonceSize = 12;
constexpr std::size_t tagSize = 16;

struct Settings {
    bool fileOnly = false;
    std::string keyFolder; // the user's own settings folder when empty
};
Settings settings;

struct FreeCipher {
    void operator()(EVP_CIPHER_CTX* cipher) const { EVP_CIPHER_CTX_free(cipher); }
};
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, FreeCipher>;

unsigned char* bytesOf(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

const unsigned char* bytesOf(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}

std::optional<std::string> randomBytes(std::size_t size)
{
    std::string bytes(size, '\0');
    if (RAND_bytes(bytesOf(bytes), int(size)) != 1)
        return std::nullopt;
    return bytes;
}

// The key lies apart from the file, so that a copy of the game's folder gives nothing away.
std::string keyPath()
{
    std::string folder = settings.keyFolder;
    if (folder.empty()) {
        const char* config = std::getenv("XDG_CONFIG_HOME");
        const char* home = std::getenv("HOME");
        folder
            = config && config[0] == '/' ? std::string(config) : std::string(home ? home : "") + "/.config";
        folder += "/club";
    }
    return folder + "/credentials.key";
}

std::optional<std::string> existingKey()
{
    std::optional<std::string> key = files::readExact(keyPath());
    return key && key->size() == keySize ? key : std::nullopt;
}

std::optional<std::string> keyForWriting()
{
    if (auto key = existingKey())
        return key;
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(keyPath()).parent_path(), ignored);
    const std::optional<std::string> key = randomBytes(keySize);
    return key && files::writeExact(keyPath(), *key, files::Readers::owner) ? key : std::nullopt;
}

// Nonce, tag and text, in AES-256-GCM.
std::optional<std::string> encrypt(std::string_view plain, std::string_view key)
{
    const Cipher cipher(EVP_CIPHER_CTX_new());
    const std::optional<std::string> nonce = randomBytes(nonceSize);
    std::string tag(tagSize, '\0');
    std::string text(plain.size(), '\0');
    int size = 0;
    const bool done = cipher && nonce
        && EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), bytesOf(*nonce))
        && EVP_EncryptUpdate(cipher.get(), bytesOf(text), &size, bytesOf(plain), int(plain.size()))
        && EVP_EncryptFinal_ex(cipher.get(), bytesOf(text) + size, &size)
        && EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, tag.data());
    return done ? std::optional(*nonce + tag + text) : std::nullopt;
}

std::optional<std::string> decrypt(std::string_view stored, std::string_view key)
{
    if (stored.size() < nonceSize + tagSize)
        return std::nullopt;
    const std::string_view nonce = stored.substr(0, nonceSize);
    std::string tag(stored.substr(nonceSize, tagSize));
    const std::string_view text = stored.substr(nonceSize + tagSize);
    const Cipher cipher(EVP_CIPHER_CTX_new());
    std::string plain(text.size(), '\0');
    int size = 0;
    const bool done = cipher
        && EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, bytesOf(key), bytesOf(nonce))
        && EVP_DecryptUpdate(cipher.get(), bytesOf(plain), &size, bytesOf(text), int(text.size()))
        && EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, tag.data())
        && EVP_DecryptFinal_ex(cipher.get(), bytesOf(plain) + size, &size) == 1;
    return done ? std::optional(plain) : std::nullopt;
}

Value decrypted(const std::string& stored)
{
    const auto key = existingKey();
    const auto plain = key ? decrypt(stored, *key) : std::nullopt;
    const auto entries = plain ? json::parse(*plain).value : std::nullopt;
    if (!entries)
        errors::report("the saved passwords are damaged; they have to be entered again");
    return entries && !entries->empty() ? *entries : Value::record();
}

// What the file holds, by key: a secret in base64, or false for one that was removed while no secret
// service answered, which may still hold it. Whatever stands in the file is newer than the service's.
// None while the file is there but can't be read; writing would then cost what is in it.
std::optional<Value> readFile()
{
    const std::string path = files::writableFolder() + std::string(fileName);
    if (const std::optional<std::string> stored = files::read(path))
        return decrypted(*stored);
    return files::exists(path) ? std::nullopt : std::optional(Value::record());
}

bool writeFile(const Value& entries)
{
    const auto key = keyForWriting();
    const auto stored = key ? encrypt(json::write(entries), *key) : std::nullopt;
    return stored && files::write(fileName, *stored, files::Readers::owner);
}

// Writes nothing when the file says so already.
bool setInFile(std::string_view key, const Value& entry)
{
    const std::optional<Value> entries = readFile();
    if (!entries)
        return false;
    if ((*entries)[key] == entry)
        return true;
    entries->set(key, entry);
    return writeFile(*entries);
}

bool serviceAnswers()
{
    return !settings.fileOnly && secretService::isAvailable();
}

}

std::optional<std::string> get(std::string_view key, Keeper keeper)
{
    const std::optional<Value> entries = readFile();
    if (!entries)
        return std::nullopt;
    const Value entry = (*entries)[key];
    if (entry.kind() == Value::Kind::text)
        return codecs::fromBase64(entry.bytes());
    if (entry.isNone() && keeper == Keeper::keyring && serviceAnswers())
        return secretService::get(std::string(key));
    return std::nullopt;
}

bool set(std::string_view key, std::string_view secret, Keeper keeper)
{
    if (keeper == Keeper::keyring && serviceAnswers()
        && secretService::set(std::string(key), std::string(secret)))
        return setInFile(key, {});
    return setInFile(key, codecs::toBase64(secret));
}

bool remove(std::string_view key)
{
    if (settings.fileOnly || (serviceAnswers() && secretService::remove(std::string(key))))
        return setInFile(key, {});
    return setInFile(key, false);
}

void useFileOnly(std::string_view keyFolder)
{
    settings = {true, std::string(keyFolder)};
}

}
