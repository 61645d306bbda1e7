// What the server answers, by the names of the messages. The reply files hold one record for each package:
//
//     {"mail.MailInfoRes": {"mail_id": "$request.mail_id", "content": "你好"}}
//
// A text that begins with "$" stands for a value of the moment: $request.FIELD from the request, $now the
// time in seconds, $seed a new number for a match, $token a new login token, $port where the server listens.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "core/value.h"

class Replies {
public:
    explicit Replies(const std::string& folder); // throws std::runtime_error, with the file's name

    // The fields of a message, or nothing when no file has it.
    using Moment = std::function<Value(std::string_view name)>; // gives $now and the like
    Value fields(const std::string& message, const Value& request, const Moment& moment) const;
    void set(const std::string& message, const Value& fields);

private:
    void load(const std::string& path);

    std::map<std::string, Value> messages;
};
