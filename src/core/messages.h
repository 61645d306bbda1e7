// The server's messages: between bytes and values, by the descriptor files that come with the assets.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"

namespace messages {

// Registers a descriptor file: one file's descriptor or a set of them. A file registered again replaces the
// older one. False when the bytes are no descriptor.
bool registerFile(std::string_view bytes);
void forgetAll();

bool isKnown(std::string_view name); // by full name, as "login.LoginReq"

// Fields are set by name: enums by name or number; 64-bit integers as numbers, decimal text or the 8 bytes
// that decode() gives. Zeros and empty texts that were set are sent. None, with an error that names the
// field, when a message, a field or a value does not fit.
std::optional<std::string> encode(std::string_view name, const Value& fields);

// Fields that were not sent are absent, repeated ones empty lists. Enums read as their value's name, 64-bit
// integers as 8 bytes, the highest first. Damaged bytes give none.
std::optional<Value> decode(std::string_view name, std::string_view bytes);

// A 64-bit integer as decode() gives it, as a number. Other values read as usual.
double number64(const Value& value);
std::string decimal64(const Value& value); // the same as decimal text, with every digit

// What the functions above work on. A game server in the same process has one of its own, on its own thread.
class Catalogue {
public:
    Catalogue();
    ~Catalogue();
    Catalogue& operator=(Catalogue&&) noexcept;

    bool registerFile(std::string_view bytes);
    bool isKnown(std::string_view name);
    std::string encode(std::string_view name, const Value& fields); // throws std::runtime_error instead
    std::optional<Value> decode(std::string_view name, std::string_view bytes);

private:
    struct Files;
    std::unique_ptr<Files> files;
};

}
