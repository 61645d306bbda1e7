/*
 * Offers two ways to use the callback-driven transfers: get waits for the answer, while post
 * returns at once and hands it to a handler. Both build their order in orderFor, collect the body
 * piece by piece in an Exchange and close it with finish. Requests without a limit of their own
 * share the one that setLimit changes.
 */
#include "core/http.h"

#include <utility>

#include "core/background.h"
#include "core/transfer.h"
#include "core/wait.h"

namespace http {

namespace {

constexpr double firstLimit = 10;              // seconds
constexpr std::size_t largestReply = 64 << 20; // bytes; the asset manifest is the largest there is

double sharedLimit = firstLimit;

// A request under way, with what has come in so far.
struct Exchange {
    Reply reply;
    bool done = false;
    // Declared last and so destroyed first, while the reply that its callbacks write into still
    // exists.
    std::unique_ptr<transfer::Transfer> transfer;
};

// The order keeps a reference to the reply, which must stay in place until the transfer has ended.
transfer::Order orderFor(std::string_view url, std::optional<double> limit, Reply& reply)
{
    transfer::Order order;
    order.url = url;
    order.limit = limit.value_or(sharedLimit);
    order.connectLimit = order.limit;
    order.sizeLimit = largestReply;
    order.receive = [&reply](std::string_view piece) {
        reply.body += piece;
        return true;
    };
    return order;
}

void finish(Exchange& exchange, int status)
{
    exchange.reply.status = status;
    // A transfer that breaks off may have left half a body; without an answer the reply holds
    // none.
    if (status == 0)
        exchange.reply.body.clear();
    exchange.done = true;
}

}

void setLimit(double seconds)
{
    sharedLimit = seconds;
}

Reply get(std::string_view url, std::optional<double> limit)
{
    Exchange exchange;
    transfer::Order order = orderFor(url, limit, exchange.reply);
    order.done = [&exchange](int status) { finish(exchange, status); };
    const double longest = order.limit + 1; // the transfer ends by itself; this is for a closing window
    exchange.transfer = transfer::start(std::move(order));
    const bool arrived = waitUntil([&exchange] { return exchange.done; }, longest);
    return arrived ? std::move(exchange.reply) : Reply{};
}

void post(std::string_view url, std::string_view body, Wanted wanted, std::weak_ptr<void> owner,
    Handler handler, std::optional<double> limit)
{
    const auto exchange = std::make_shared<Exchange>();
    transfer::Order order = orderFor(url, limit, exchange->reply);
    order.post = body;
    order.headers = {wanted == Wanted::json ? "Accept: application/json" : "Accept: text/plain, */*"};
    // The exchange keeps itself alive until its answer has been handed over.
    order.done = [exchange, owner = std::move(owner), handler = std::move(handler)](int status) {
        finish(*exchange, status);
        // This callback belongs to the transfer, so destroying that is put off until the call is
        // over.
        background::post([exchange, owner, handler] {
            exchange->transfer.reset();
            if (const auto alive = owner.lock())
                handler(exchange->reply);
        });
    };
    exchange->transfer = transfer::start(std::move(order));
}

void redirectTo(std::string_view hostAndPort)
{
    transfer::redirectTo(hostAndPort);
}

void failNext(int times)
{
    transfer::failNext(times);
}

}
