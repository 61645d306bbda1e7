/*
 * Keeps a record of keys and values in memory, read from one JSON file at first use and written
 * back whole by the setters. They and get() go through load(); when it gives none, get() answers
 * nothing and the setters refuse, so a file that couldn't be read isn't overwritten.
 */
#include "core/store.h"

#include <filesystem>
#include <optional>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"

namespace store {

namespace {

constexpr std::string_view fileName = "store.json";

struct State {
    State()
    {
        // The next load() then reads the file again.
        files::onForget([this] { entries.reset(); });
    }
    std::optional<Value> entries; // none until the file has been read
    std::string damagedFile;
};

State& state()
{
    static State only;
    return only;
}

// Somebody may still read there which accounts have played here.
bool putAside()
{
    namespace fs = std::filesystem;
    std::string name;
    std::error_code error;
    // The empty name makes the first round run; with store.damaged-1.json taken, the second tries
    // store.damaged-2.json.
    for (int n = 1; name.empty() || fs::exists(files::writableFolder() + name, error); ++n)
        name = "store.damaged-" + std::to_string(n) + ".json";
    fs::rename(files::writableFolder() + std::string(fileName), files::writableFolder() + name, error);
    state().damagedFile = name;
    return !error;
}

std::optional<Value> parsed(const std::string& text)
{
    const json::Parsed content = json::parse(text);
    if (content.value && content.value->kind() == Value::Kind::record)
        return *content.value;
    if (content.value && content.value->empty())
        return Value::record();
    logging::write(std::string(fileName) + " is damaged, so accounts and settings start anew");
    return putAside() ? std::optional(Value::record()) : std::nullopt;
}

// None while the file is there but can't be read or put aside; writing would then cost what is in it.
const std::optional<Value>& load()
{
    std::optional<Value>& entries = state().entries;
    if (entries)
        return entries;
    const std::string path = files::writableFolder() + std::string(fileName);
    const std::optional<std::string> text = files::read(path);
    // A file that is there but gave no text leaves entries unset, so the next call tries again.
    if (text || !files::exists(path))
        entries = text ? parsed(*text) : std::optional(Value::record());
    return entries;
}

bool write(const Value& entries)
{
    return files::write(fileName, json::write(entries), files::Readers::owner); // it may hold login tokens
}

}

Value get(std::string_view key)
{
    const std::optional<Value>& entries = load();
    return entries ? (*entries)[key] : Value();
}

bool set(std::string_view key, const Value& value)
{
    const std::optional<Value>& entries = load();
    if (!entries)
        return false;
    // Memory changes before the disk, so a failed write leaves the new value in place.
    entries->set(key, value);
    return write(*entries);
}

bool setAll(const Entries& changed)
{
    const std::optional<Value>& entries = load();
    if (!entries)
        return false;
    // Changes go into a copy that replaces the entries once it is written; a failure leaves memory
    // as it was.
    const Value all = entries->copy();
    for (const auto& [key, value] : changed)
        all.set(key, value);
    if (!write(all))
        return false;
    state().entries = all;
    return true;
}

std::string takeDamagedFile()
{
    // Damage is noticed while loading, so this has to come before the name is taken.
    load();
    return std::exchange(state().damagedFile, "");
}

}
