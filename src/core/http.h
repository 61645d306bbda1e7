// Requests to the account, update and payment services.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace http {

struct Reply {
    int status = 0;   // 0 when no answer came: not reached, timed out, cut off or too large
    std::string body; // any bytes

    bool answered() const noexcept { return status != 0; }
    bool succeeded() const noexcept { return status == 200 && !body.empty(); }
};

// How long a request may take that sets no limit of its own, in seconds; 10 at start.
void setLimit(double seconds);

// Blocks until the answer is there or time is up.
Reply get(std::string_view url, std::optional<double> limit = {});

enum class Wanted { text, json };
using Handler = std::function<void(const Reply&)>;

// Sends a text and goes on; the handler runs in a later frame, unless the owner is gone by then.
void post(std::string_view url, std::string_view body, Wanted wanted, std::weak_ptr<void> owner,
    Handler handler, std::optional<double> limit = {});

// For tests: every request goes unencrypted to this "host:port", whatever its address says ("" ends that).
void redirectTo(std::string_view hostAndPort);
// For tests: the next so many requests get no answer. Downloads count too.
void failNext(int times = 1);

}
