#include "core/store.h"

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"

namespace store {

namespace {

constexpr std::string_view fileName = "store.json";

struct State {
    bool loaded = false;
    Value entries = Value::record();
};
State state;

Value parsed(const std::string& text)
{
    const json::Parsed content = json::parse(text);
    if (content.value && content.value->kind() == Value::Kind::record)
        return *content.value;
    if (!content.value || !content.value->empty())
        errors::report(std::string(fileName) + " is damaged, so accounts and settings start anew");
    return Value::record();
}

// False while the file is there but can't be read; writing would then cost what is in it.
bool load()
{
    if (state.loaded)
        return true;
    static const bool registered = (files::onForget([] { state = {}; }), true);
    static_cast<void>(registered);
    const std::string path = files::writableFolder() + std::string(fileName);
    const std::optional<std::string> text = files::read(path);
    if (!text && files::exists(path))
        return false;
    state = {true, text ? parsed(*text) : Value::record()};
    return true;
}

}

Value get(std::string_view key)
{
    return load() ? state.entries[key] : Value();
}

bool set(std::string_view key, const Value& value)
{
    if (!load())
        return false;
    state.entries.set(key, value);
    return files::write(fileName, json::write(state.entries));
}

}
