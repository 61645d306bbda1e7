#include "core/store.h"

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
        files::onForget([this] { entries.reset(); });
    }
    std::optional<Value> entries; // none until the file has been read
};

State& state()
{
    static State only;
    return only;
}

Value parsed(const std::string& text)
{
    const json::Parsed content = json::parse(text);
    if (content.value && content.value->kind() == Value::Kind::record)
        return *content.value;
    if (!content.value || !content.value->empty())
        errors::report(std::string(fileName) + " is damaged, so accounts and settings start anew");
    return Value::record();
}

// None while the file is there but can't be read; writing would then cost what is in it.
const std::optional<Value>& load()
{
    std::optional<Value>& entries = state().entries;
    if (entries)
        return entries;
    const std::string path = files::writableFolder() + std::string(fileName);
    const std::optional<std::string> text = files::read(path);
    if (text || !files::exists(path))
        entries = text ? parsed(*text) : Value::record();
    return entries;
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
    entries->set(key, value);
    return files::write(fileName, json::write(*entries), files::Readers::owner); // it may hold login tokens
}

}
