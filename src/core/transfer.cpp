/*
 * Carries out HTTP requests and bare connections with curl's multi interface. Each order becomes a
 * CurlTransfer, which enters itself in the Set of its thread; Set::moveOn() drives curl and passes
 * each result to finish(), which calls the order's done. start() uses the main thread's Set, moved
 * on by the background progress, while carryOut() has a Set for its own thread and drives it in a
 * loop. A Set has no lock, so a transfer must be made, moved on and destroyed on one thread.
 */
#include "core/transfer.h"

#include <atomic>
#include <map>
#include <stdexcept>

#include <curl/curl.h>
#include <fcntl.h>

#include "core/background.h"
#include "core/log.h"

namespace transfer {

namespace {

// A long, because curl reads this option from its variable arguments as one.
constexpr long mostRedirects = 5;
constexpr int lookEvery = 20; // milliseconds, while nothing arrives on a thread of its own

struct TestSettings {
    std::string server;
    // Atomic because carryOut() counts it down on other threads. The server beside it is a plain
    // string and must not change while another thread starts a transfer.
    std::atomic<int> failures = 0;
};
TestSettings tests;

class CurlTransfer;

// The transfers of one thread.
struct Set {
    CURLM* handle = nullptr;
    // Leads from the handle in curl's message back to the transfer. An entry exists only as long
    // as its transfer does.
    std::map<CURL*, CurlTransfer*> running;

    Set()
    {
        // Shared by all Sets: the global set-up runs once, and threads that arrive meanwhile wait
        // for it.
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        handle = ready == CURLE_OK ? curl_multi_init() : nullptr;
        if (!handle)
            throw std::runtime_error("no transfers: out of memory");
    }
    ~Set() { curl_multi_cleanup(handle); }
    Set(const Set&) = delete;
    Set& operator=(const Set&) = delete;

    void moveOn();
};

// Those of the main thread. It is never freed: some may outlive every other part of the program.
Set& mainSet()
{
    static Set* const instance = [] {
        Set* const made = new Set;
        background::onProgress([made] { made->moveOn(); });
        return made;
    }();
    return *instance;
}

// Curl doesn't copy the posted data or the lists, so the order and both lists stay here,
// unchanged, until the handle is gone. Curl and the Set also keep this object's address, hence no
// copies.
class CurlTransfer : public Transfer {
public:
    CurlTransfer(Set& ofThread, Order given)
        : set(ofThread)
        , order(std::move(given))
        , handle(curl_easy_init())
    {
        if (!handle)
            throw std::runtime_error("no transfer: out of memory");
        setAddress();
        setLimits();
        setContent();
        set.running[handle] = this;
        // Nothing is sent yet: the transfer begins with the next moveOn().
        curl_multi_add_handle(set.handle, handle);
    }

    // The handle leaves the Set before it is freed, and the lists go last because curl may read
    // them until then. It may run inside finish(), when the caller drops the transfer in done.
    ~CurlTransfer() override
    {
        set.running.erase(handle);
        curl_multi_remove_handle(set.handle, handle);
        curl_easy_cleanup(handle);
        curl_slist_free_all(headers);
        curl_slist_free_all(connectTo);
    }

    CurlTransfer(const CurlTransfer&) = delete;
    CurlTransfer& operator=(const CurlTransfer&) = delete;

    // Turns curl's result into the status for done, which must be set. An answer such as 404 is no
    // failure here: done gets 404. After a failure it gets 0.
    void finish(CURLcode code)
    {
        long status = 0;
        if (code == CURLE_OK)
            curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &status);
        else
            logging::write(std::string("a transfer failed: ") + curl_easy_strerror(code));
        // A bare connection has no response code, and its 0 would look like a failure.
        if (code == CURLE_OK && order.connectOnly)
            status = 1;
        // The call may end this transfer, and with it the function that it is in.
        const auto done = std::move(order.done);
        done(int(status));
    }

    // Gives a duplicate that belongs to the caller, since curl closes its own socket when this
    // transfer ends.
    int takeSocket() override
    {
        curl_socket_t socket = CURL_SOCKET_BAD;
        curl_easy_getinfo(handle, CURLINFO_ACTIVESOCKET, &socket);
        return socket == CURL_SOCKET_BAD ? -1 : fcntl(socket, F_DUPFD_CLOEXEC, 0);
    }

private:
    void setAddress()
    {
        std::string url = order.url;
        if (!tests.server.empty() && !order.connectOnly) {
            if (url.starts_with("https:"))
                url.erase(4, 1);
            // The empty host and port before the two colons match all addresses, so only the
            // connection is diverted and the URL keeps its host.
            connectTo = curl_slist_append(nullptr, ("::" + tests.server).c_str());
            curl_easy_setopt(handle, CURLOPT_CONNECT_TO, connectTo);
        }
        curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
        curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
        // Once encrypted, always encrypted.
        curl_easy_setopt(
            handle, CURLOPT_REDIR_PROTOCOLS_STR, url.starts_with("https:") ? "https" : "http,https");
        curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
        curl_easy_setopt(handle, CURLOPT_MAXREDIRS, mostRedirects);
        // The game server can't be reached through a proxy, so one is of no use for the rest.
        curl_easy_setopt(handle, CURLOPT_PROXY, "");
        curl_easy_setopt(handle, CURLOPT_CONNECT_ONLY, order.connectOnly ? 1L : 0L);
    }

    void setLimits()
    {
        curl_easy_setopt(handle, CURLOPT_TIMEOUT_MS, milliseconds(order.limit));
        // A connectLimit of 0 means curl's own default here, not the absence of a limit.
        curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, milliseconds(order.connectLimit));
        // A name server that doesn't answer can't hold up the end of a transfer.
        curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
        if (order.stallLimit > 0) {
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_LIMIT, 1L);
            curl_easy_setopt(handle, CURLOPT_LOW_SPEED_TIME, static_cast<long>(order.stallLimit));
        }
    }

    void setContent()
    {
        if (order.post) {
            curl_easy_setopt(handle, CURLOPT_POST, 1L);
            curl_easy_setopt(handle, CURLOPT_POSTFIELDS, order.post->c_str());
            // With the size given, the data may contain zero bytes; curl would otherwise stop at
            // the first one.
            curl_easy_setopt(
                handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(order.post->size()));
        }
        for (const std::string& header : order.headers)
            headers = curl_slist_append(headers, header.c_str());
        curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
        curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &CurlTransfer::receive);
        curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    }

    static long milliseconds(double seconds) { return static_cast<long>(seconds * 1000); }

    // Curl passes the length as the third argument; the second is always 1. The piece that exceeds
    // the limit isn't delivered, but earlier ones were: with a limit of 10, pieces of 6 and 5
    // bytes deliver 6 and then fail. An order that expects content must set sizeLimit, since its
    // default of 0 admits none.
    static std::size_t receive(char* data, std::size_t, std::size_t size, void* self)
    {
        auto& transfer = *static_cast<CurlTransfer*>(self);
        transfer.received += size;
        if (transfer.received > transfer.order.sizeLimit || !transfer.order.receive({data, size}))
            return CURL_WRITEFUNC_ERROR;
        return size;
    }

    Set& set;
    Order order;
    CURL* handle;
    curl_slist* headers = nullptr;
    curl_slist* connectTo = nullptr;
    std::size_t received = 0;
};

void Set::moveOn()
{
    int count = 0;
    curl_multi_perform(handle, &count);
    while (const CURLMsg* message = curl_multi_info_read(handle, &count)) {
        if (message->msg != CURLMSG_DONE)
            continue;
        const auto transfer = running.find(message->easy_handle);
        // The result is read before finish() runs: done may destroy the transfer, and curl's
        // message is no longer valid once its handle is removed.
        if (transfer != running.end())
            transfer->second->finish(message->data.result);
    }
}

// The failure takes the usual way through moveOn() and finish(), so done hears of it later and not
// within start(). Bare connections are left out; tcp::failNext() counts those.
void failForTests(Order& order)
{
    if (tests.failures > 0 && !order.connectOnly) {
        --tests.failures;
        order.url.clear(); // curl gives up on it at its first step
    }
}

}

// For the main thread only. Destroying the returned transfer cancels it.
std::unique_ptr<Transfer> start(Order order)
{
    failForTests(order);
    return std::make_unique<CurlTransfer>(mainSet(), std::move(order));
}

int carryOut(Order order, const std::function<bool()>& goesOn)
{
    thread_local Set ownSet;
    std::optional<int> status;
    order.done = [&status](int result) { status = result; };
    failForTests(order);
    const CurlTransfer transfer(ownSet, std::move(order));
    // Polling returns early when data arrives, so the wait is an upper bound. If goesOn() ends the
    // loop, the transfer is cancelled on leaving and the answer is 0.
    for (ownSet.moveOn(); !status && goesOn(); ownSet.moveOn())
        curl_multi_poll(ownSet.handle, nullptr, 0, lookEvery, nullptr);
    return status.value_or(0);
}

// Holds for transfers started afterwards, since the address is fixed when one is made; an empty
// text ends it.
void redirectTo(std::string_view hostAndPort)
{
    tests.server = hostAndPort;
}

void failNext(int times)
{
    tests.failures = times;
}

}
