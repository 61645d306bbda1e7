#include "core/credentials.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <utility>

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "core/codecs.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/secret_service.h"

namespace credentials {

namespace {

constexpr std::size_t keySize = 32;
constexpr std::size_t nonceSize = 12;
constexpr std::size_t tagSize = 16;

// Earlier versions kept passwords in the desktop's keyring. This entry says that nothing is left there.
constexpr std::string_view isMoved = "keyring is moved";

struct Settings {
    bool usesKeyring = true;
    bool hasLookedThere = false; // in this run
    std::string keyFolder;       // the user's own settings folder when empty
    bool hasLost = false;        // what was saved, also when others stand there by now
    bool hasToldOfLoss = false;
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

// --- files and their keys
//
// Each file has a key of its own, and both are numbered. When one of them is damaged or out of reach, they
// stay as they are for whoever can restore them, and the next ones begin beside them.

constexpr std::string_view baseName = "credentials", fileEnding = ".bin", keyEnding = ".key";

std::string nameOf(int number, std::string_view ending)
{
    return std::string(baseName) + (number > 1 ? "-" + std::to_string(number) : "") + std::string(ending);
}

std::string filePath(int number)
{
    return files::writableFolder() + nameOf(number, fileEnding);
}

// The key lies apart from the file, so that a copy of the game's folder gives nothing away.
std::string keyPath(int number)
{
    std::string folder = settings.keyFolder;
    if (folder.empty()) {
        const char* config = std::getenv("XDG_CONFIG_HOME");
        const char* home = std::getenv("HOME");
        folder
            = config && config[0] == '/' ? std::string(config) : std::string(home ? home : "") + "/.config";
        folder += "/club";
    }
    return folder + "/" + nameOf(number, keyEnding);
}

// The numbers of all files that there are, lowest first.
std::vector<int> existingFiles()
{
    std::vector<int> numbers;
    std::error_code ignored;
    for (const auto& entry : std::filesystem::directory_iterator(files::writableFolder(), ignored)) {
        const std::string name = entry.path().filename();
        const std::size_t dash = baseName.size();
        const int number = name.size() > dash && name[dash] == '-'
            ? Value(name.substr(dash + 1, name.find('.') - dash - 1)).integer()
            : 1;
        if (name == nameOf(number, fileEnding))
            numbers.push_back(number);
    }
    std::ranges::sort(numbers);
    return numbers;
}

std::optional<std::string> existingKey(int number)
{
    std::optional<std::string> key = files::readExact(keyPath(number));
    return key && key->size() == keySize ? key : std::nullopt;
}

std::optional<std::string> keyForWriting(int number)
{
    if (auto key = existingKey(number))
        return key;
    std::error_code ignored;
    std::filesystem::create_directories(std::filesystem::path(keyPath(number)).parent_path(), ignored);
    const std::optional<std::string> key = randomBytes(keySize);
    return key && files::writeExact(keyPath(number), *key, files::Readers::owner) ? key : std::nullopt;
}

// The first number whose key can be used or made.
int unusedAfter(int last)
{
    int number = last + 1;
    std::error_code ignored;
    while (!existingKey(number) && std::filesystem::exists(keyPath(number), ignored))
        ++number;
    return number;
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

// --- what they hold

// By key: a secret in base64, or false for one that was removed while the keyring may still have held it.
struct Contents {
    Value entries = Value::record();
    int number = 0;           // of the newest file that can be read; 0: none
    std::vector<int> earlier; // others that can be read
};

std::optional<Value> decrypted(const std::string& stored, int number)
{
    const auto key = existingKey(number);
    const auto plain = key ? decrypt(stored, *key) : std::nullopt;
    return plain ? json::parse(*plain).value : std::nullopt;
}

// Into the newest file. What others held is in it from then on.
bool write(Contents& contents)
{
    if (contents.number == 0) {
        const std::vector<int> lost = existingFiles();
        contents.number = unusedAfter(lost.empty() ? 0 : lost.back());
    }
    const auto key = keyForWriting(contents.number);
    const auto stored = key ? encrypt(json::write(contents.entries), *key) : std::nullopt;
    if (!stored || !files::write(nameOf(contents.number, fileEnding), *stored, files::Readers::owner))
        return false;
    for (const int number : std::exchange(contents.earlier, {}))
        files::remove(nameOf(number, fileEnding));
    return true;
}

// None while a file is there but the disk doesn't give it.
std::optional<Contents> read()
{
    Contents contents;
    const std::vector<int> numbers = existingFiles();
    for (const int number : numbers) {
        const std::optional<std::string> stored = files::read(filePath(number));
        if (!stored)
            return std::nullopt;
        const std::optional<Value> entries = decrypted(*stored, number);
        if (!entries) {
            logging::write(nameOf(number, fileEnding) + " can't be read: it or its key is damaged");
            continue;
        }
        for (const auto& [key, entry] : entries->fields())
            contents.entries.set(key, entry);
        if (contents.number > 0)
            contents.earlier.push_back(contents.number);
        contents.number = number;
    }
    if (!numbers.empty() && contents.number == 0)
        settings.hasLost = true;
    if (!contents.earlier.empty())
        write(contents); // a file's key has come back
    return contents;
}

// Setting nothing removes the key. Writes nothing when the file says so already.
bool change(const std::vector<std::pair<std::string, Value>>& entries)
{
    std::optional<Contents> contents = read();
    if (!contents)
        return false;
    bool isNew = false;
    for (const auto& [key, entry] : entries) {
        isNew = isNew || contents->entries[key] != entry;
        contents->entries.set(key, entry);
    }
    return !isNew || write(*contents);
}

// Once, as soon as the keyring is open. What stands in the file is newer than what it holds. Answers whether
// there was a look at it.
bool takeFromKeyring()
{
    if (!settings.usesKeyring || std::exchange(settings.hasLookedThere, true))
        return false;
    const std::optional<Contents> contents = read();
    if (!contents || contents->entries[isMoved])
        return false;
    const auto take = [&](const std::string& key, const std::string& secret) {
        return contents->entries.has(key) || set(key, secret);
    };
    if (secretService::moveOut(take))
        change({{std::string(isMoved), true}});
    return true;
}

}

std::optional<std::string> get(std::string_view key)
{
    const std::optional<Contents> contents = read();
    if (!contents)
        return std::nullopt;
    const Value entry = contents->entries[key];
    if (entry.kind() == Value::Kind::text)
        return codecs::fromBase64(entry.bytes());
    return entry.isNone() && takeFromKeyring() ? get(key) : std::nullopt;
}

bool set(std::string_view key, std::string_view secret)
{
    return setAll({{std::string(key), std::string(secret)}});
}

bool setAll(const std::vector<std::pair<std::string, std::string>>& secrets)
{
    std::vector<std::pair<std::string, Value>> entries;
    for (const auto& [key, secret] : secrets)
        entries.emplace_back(key, codecs::toBase64(secret));
    return change(entries);
}

bool remove(std::string_view key)
{
    const std::optional<Contents> contents = read();
    const bool mayBeInKeyring = contents && settings.usesKeyring && !contents->entries[isMoved];
    return change({{std::string(key), mayBeInKeyring ? Value(false) : Value()}});
}

std::vector<std::string> keys(std::string_view beginning)
{
    std::vector<std::string> found;
    if (const std::optional<Contents> contents = read())
        for (const auto& [key, entry] : contents->entries.fields())
            if (key.starts_with(beginning) && entry)
                found.emplace_back(key);
    return found;
}

bool takeLoss()
{
    read();
    return settings.hasLost && !std::exchange(settings.hasToldOfLoss, true);
}

void useFileOnly(std::string_view keyFolder)
{
    settings = {.usesKeyring = false, .keyFolder = std::string(keyFolder)};
}

}
