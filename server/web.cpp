/*
 * Runs an HTTP server on the loopback address that offers updates, server lists, announcements,
 * accounts and payments to the game's client. Web is the face for the rest of the program, and its
 * Host owns the listening thread and the state behind it. Requests arrive on worker threads; each
 * takes the world through holdWorld(), lets page() find the answer and lets go before any delay.
 * Published files, mishaps and the list of requests are touched only under the same hold. Port and
 * keys are kept in the world's records, so a later server goes on with them.
 */
#include "server/web.h"

#include <atomic>
#include <chrono>
#include <cstdio>
#include <deque>
#include <exception>
#include <filesystem>
#include <list>
#include <map>
#include <stdexcept>
#include <thread>

#include <httplib.h>

#include "core/archive.h"
#include "core/codecs.h"
#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "core/signatures.h"
#include "core/text.h"
#include "server/accounts.h"
#include "server/calendar.h"
#include "server/payments.h"
#include "server/refusal.h"

namespace server {

namespace {

constexpr std::string_view updates = "/download/upload/", serverLists = "/download/server_configs/";
constexpr std::string_view payment = "/pay";
constexpr std::string_view backup = "/backup";     // before the paths of the second package server
constexpr int badRequest = 400, serverFault = 500; // HTTP's numbers
constexpr std::string_view oldestApp = "1.0.0\n";
constexpr std::size_t handlers = 4;     // requests at a time
constexpr std::size_t mostAsked = 1000; // paths that are kept for whoever asks for them

// A port belongs to one server. The library would let another one of the same user share it.
void ownPort(socket_t socket)
{
    // On Linux SO_REUSEADDR allows binding again soon after a restart, while a second listener on
    // the port still fails.
    const int on = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
}

// The notation in which the game reads lists: {name = "value", list = {1, 2}}.
std::string notation(const Value& value)
{
    // Backslashes are doubled first; in the other order those put before quotes would be doubled
    // too.
    if (value.kind() == Value::Kind::text)
        return '"' + text::replace(text::replace(value.text(), "\\", "\\\\"), "\"", "\\\"") + '"';
    if (value.kind() != Value::Kind::list && value.kind() != Value::Kind::record)
        return json::write(value);
    std::string items;
    if (value.kind() == Value::Kind::list)
        for (const Value& item : value)
            items += "\n" + notation(item) + ",";
    else
        for (const auto& [name, item] : value.fields())
            items += std::string(name) + " = " + notation(item) + ", ";
    return "{" + items + "}";
}

// Percent signs introduce escapes in this file.
std::string serverList(const Value& areas, int port)
{
    // Copied, so that the address and port filled in below don't get into the world's records.
    const Value list = areas.copy();
    for (const Value& area : list)
        for (const Value& entry : area) {
            begun(entry, "ip", "127.0.0.1");
            begun(entry, "port", port);
        }
    return "global_data.game_servers = " + text::replace(notation(list), "%", "%25") + "\n";
}

// Announcements are written on a web page, which stores them so.
std::string announcements(const Value& list)
{
    const Value reply = Value::list();
    for (const Value& entry : list) {
        std::string content = entry["text"].text();
        // The ampersand has to come first, or the "&lt;" made from "<" would end as "&amp;lt;".
        for (const auto& [plain, escaped] : std::initializer_list<std::pair<const char*, const char*>>{
                 {"&", "&amp;"}, {"<", "&lt;"}, {">", "&gt;"}, {"\"", "&quot;"}, {"'", "&#039;"}})
            content = text::replace(content, plain, escaped);
        reply.push({{"channel", entry["channel"]}, {"wd_content", codecs::urlEncode(content)}});
    }
    return json::write(reply);
}

}

// Shared by the thread that owns Web and the workers of the HTTP library, which is why it stays in
// one place until the destructor has joined them.
class Web::Host {
public:
    Host(int port, HoldWorld hold)
        : gamePort(port)
        , holdWorld(std::move(hold))
    {
        const auto answerRequest
            = [this](const httplib::Request& request, httplib::Response& reply) { answer(request, reply); };
        http.Get(".*", answerRequest);
        http.Post(".*", answerRequest);
        http.set_keep_alive_max_count(1); // nobody is waited for at the end
        // A request that a mishap delays occupies one of these workers for as long.
        http.new_task_queue = [] { return new httplib::ThreadPool(handlers); };
        http.set_socket_options(ownPort);
        // Port and keys are settled within one attempt on the world, before the thread starts
        // listening on the bound socket.
        const auto world = holdWorld();
        world->attempt([&] {
            goOnFrom((*world)["web"]);
            return Value();
        });
        thread = std::thread([this] { http.listen_after_bind(); });
        // stop() has an effect only on a running server, so without this wait a Host destroyed at
        // once could hang in join().
        while (!http.is_running())
            std::this_thread::yield();
    }

    ~Host()
    {
        // Set first, so that delayed answers end at once; join() would otherwise wait for them.
        // The members may go only after the join, since the workers use them.
        stopping = true;
        http.stop();
        thread.join();
    }

    // What updates bring now: what was published, and when events run.
    std::map<std::string, std::string> files(World& world) const
    {
        std::map<std::string, std::string> all = published;
        // emplace() doesn't overwrite, so a published file of this name takes precedence over the
        // computed one.
        all.emplace("limit_time.txt", datafile::pack(json::write(datedEvents(world))));
        return all;
    }

    static std::string manifest(const std::map<std::string, std::string>& files)
    {
        // Both lists name the same files, but the second holds the checksum of each file's Base64
        // text instead of its bytes.
        const Value packages = Value::list(), watched = Value::list();
        for (const auto& [path, bytes] : files) {
            packages.push({{"path", path}, {"check", codecs::md5(bytes)}, {"len", bytes.size()}});
            watched.push({{"path", path}, {"check", codecs::md5(codecs::toBase64(bytes))}});
        }
        return "checkAsset = " + notation(packages) + "\ncheckAsset_plus = " + notation(watched) + "\n";
    }

    const int gamePort;
    const HoldWorld holdWorld;
    int webPort = 0;
    std::map<std::string, std::string> published;
    std::list<std::pair<std::string, Mishap>> mishaps; // by the beginning of the path
    std::deque<std::string> asked;

private:
    void goOnFrom(const Value& kept);
    std::optional<std::string> page(World& world, std::string_view path, const httplib::Request& request);
    std::optional<std::string> pageOrFault(World& world, const httplib::Request& request, int& status);
    std::optional<std::string> updatePage(World& world, std::string_view file) const;
    Mishap takeMishap(const std::string& path);
    void answer(const httplib::Request& request, httplib::Response& reply);

    httplib::Server http;
    // Atomic, because the workers read it in their delay without holding the world.
    std::atomic<bool> stopping = false;
    std::thread thread;
};

// What clients were told of an earlier server of this world still holds: its keys, and its port, unless
// somebody else has taken that.
void Web::Host::goOnFrom(const Value& kept)
{
    constexpr const char* loopback = "127.0.0.1";
    const int port = kept["port"].integer();
    // Falls back to any free port when none is stored or the old one is taken; the result is
    // stored for the next start.
    webPort = port > 0 && http.bind_to_port(loopback, port) ? port : http.bind_to_any_port(loopback);
    if (webPort <= 0)
        throw std::runtime_error("the web services can't listen");
    kept.set("port", webPort);
    // Keys are made once per world. New ones would not match the manifest key that clients have
    // been given.
    if (kept.has("manifest_key"))
        return;
    const signatures::KeyPair keys = signatures::newKeys();
    kept.set("manifest_key", codecs::toBase64(keys.open));
    kept.set("manifest_secret", codecs::toBase64(keys.secret));
    // The second key pair serves just as a source of random bytes; the first 19 hex digits of
    // their MD5 become the key.
    kept.set("report_key", codecs::md5(signatures::newKeys().secret).substr(0, 19));
}

std::optional<std::string> Web::Host::updatePage(World& world, std::string_view file) const
{
    constexpr std::string_view packages = "asset/", archive = ".zip";
    if (file == "asset_check_version.txt")
        return std::string(oldestApp);
    // Collected anew for each request, so the manifest follows what has been published and how
    // events change.
    const std::map<std::string, std::string> all = files(world);
    if (file.ends_with(".md5"))
        return codecs::md5(manifest(all));
    if (file.ends_with(".bin"))
        return codecs::deflate(manifest(all));
    // Signs the deflated manifest, as the .bin page serves it, whereas the .md5 page hashes the
    // plain text.
    if (file.ends_with(".sig"))
        return signatures::sign(codecs::deflate(manifest(all)),
            codecs::fromBase64(world["web"]["manifest_secret"].text()).value());
    if (!file.starts_with(packages) || !file.ends_with(archive))
        return std::nullopt;
    // "asset/limit_time.txt.zip" gives "limit_time.txt". The prefix ends in a slash and the ending
    // begins with a dot, so they can't overlap and the length can't fall below 0.
    const std::string name(file.substr(packages.size(), file.size() - packages.size() - archive.size()));
    const auto found = all.find(name);
    return found == all.end() ? std::nullopt : std::optional(archive::pack({{name, found->second}}));
}

std::optional<std::string> Web::Host::page(
    World& world, std::string_view path, const httplib::Request& request)
{
    // The second package server is this one under a prefix; without it the paths are the same.
    if (path.starts_with(backup))
        path.remove_prefix(backup.size());
    // Skips the part after the prefix up to the next slash, so "/download/upload/x/asset/a.zip"
    // asks for "asset/a.zip".
    if (path.starts_with(updates))
        return updatePage(world, path.substr(path.find('/', updates.size()) + 1)); // whatever the channel
    if (path.starts_with(serverLists))
        return serverList(world["servers"]["areas"], gamePort);
    if (path == "/show_game_post.php")
        return announcements(world["announcement"]["list"]);
    const Value parameters = Value::record();
    for (const auto& [name, value] : request.params)
        parameters.set(name, value);
    // Whatever no branch above has taken and is no payment goes to the accounts; an empty reply
    // from either becomes a 404.
    const Value reply = path.starts_with(payment)
        ? payments::answer(world, path, parameters)
        : accounts::answer(world, path, parameters, world["web"]["report_key"].text());
    return reply ? std::optional(json::write(reply)) : std::nullopt;
}

// What the request has changed is in the world's file before it is answered.
std::optional<std::string> Web::Host::pageOrFault(World& world, const httplib::Request& request, int& status)
try {
    std::optional<std::string> body;
    // The page leaves the attempt through the captured body, as the Value returned has nothing to
    // tell here.
    world.attempt([&] {
        body = page(world, request.path, request);
        return Value();
    });
    return body;
} catch (const std::exception& error) {
    std::fprintf(stderr, "game server: %s: %s\n", request.path.c_str(), error.what());
    // The empty text is still a body, so answer() sends this status and not a 404.
    status = serverFault;
    return "";
} catch (const Refusal) {
    status = badRequest;
    return "";
}

Web::Mishap Web::Host::takeMishap(const std::string& path)
{
    // The oldest entry that fits the path is used, so several mishaps for one path take effect in
    // the order of their adding.
    for (auto entry = mishaps.begin(); entry != mishaps.end(); ++entry)
        if (path.starts_with(entry->first)) {
            // Copied before the countdown, because the entry is erased with its last use.
            const Mishap mishap = entry->second;
            if (--entry->second.times == 0)
                mishaps.erase(entry);
            return mishap;
        }
    return {};
}

void Web::Host::answer(const httplib::Request& request, httplib::Response& reply)
{
    Mishap mishap;
    std::optional<std::string> body;
    {
        // The hold ends with this block, so a delayed answer doesn't keep the world from others.
        const auto world = holdWorld();
        asked.push_back(request.path);
        if (asked.size() > mostAsked)
            asked.pop_front();
        mishap = takeMishap(request.path);
        // A mishap with a body replaces the page altogether: the request isn't carried out and
        // changes nothing in the world.
        body = mishap.body ? mishap.body : pageOrFault(*world, request, mishap.status);
    }
    const auto due = std::chrono::steady_clock::now() + std::chrono::duration<double>(mishap.delay);
    // Sleeps in short steps, so that the destructor can cut a long delay short.
    while (std::chrono::steady_clock::now() < due && !stopping)
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    reply.status = body ? mishap.status : 404;
    constexpr const char* type = "application/octet-stream";
    if (!mishap.cut)
        return reply.set_content(body.value_or("not here"), type);
    // Announces the full length but sends the first half, 500 of 1000 bytes, and then returns
    // false, which makes the library break off. The half is captured by value because the provider
    // runs after this method has returned.
    reply.set_content_provider(body->size(), type,
        [half = body->substr(0, body->size() / 2)](std::size_t, std::size_t, httplib::DataSink& sink) {
            sink.write(half.data(), half.size());
            return false;
        });
}

Web::Web(const std::string& folder, int gamePort, HoldWorld holdWorld)
    : host(std::make_unique<Host>(gamePort, std::move(holdWorld)))
{
    // The folder has to exist, and a file that can't be read throws. publish() takes the world
    // itself, so it must not be held here.
    for (const auto& file : std::filesystem::directory_iterator(folder + "/updates"))
        publish(file.path().filename(), files::readExact(file.path()).value());
}

// Defined here because unique_ptr needs the complete Host to delete it.
Web::~Web() = default;

Value Web::clientSettings() const
{
    const std::string address = "http://127.0.0.1:" + std::to_string(host->webPort);
    const auto world = host->holdWorld();
    const Value account = (*world)["account"]["ready"], keys = (*world)["web"];
    Value orderKey, events;
    world->attempt([&] {
        orderKey = payments::key(*world);
        events = datedEvents(*world);
        return Value();
    });
    // All services share one port and are told apart by path. The account is copied, so the caller
    // has no handle on the world's record once the hold ends.
    return {{"updateServer", address}, {"packageServer", address},
        {"backupPackageServer", address + std::string(backup)}, {"announcementServer", address},
        {"accountServer", address}, {"verificationServer", address}, {"reviewServer", "127.0.0.1"},
        {"paymentServer", address + std::string(payment)}, {"orderKey", orderKey},
        {"manifestKey", keys["manifest_key"]}, {"reportKey", keys["report_key"]}, {"season", world->season},
        {"events", events}, {"account", account.copy()}};
}

void Web::publish(const std::string& file, const std::string& bytes)
{
    const auto held = host->holdWorld();
    // Replaces an earlier file of this name; the next manifest request already lists the new
    // bytes.
    host->published[file] = bytes;
}

void Web::next(const std::string& path, const Mishap& mishap)
{
    const auto held = host->holdWorld();
    host->mishaps.emplace_back(path, mishap);
}

std::vector<std::string> Web::requests()
{
    const auto held = host->holdWorld();
    // Takes the list and leaves it empty, so each call returns what has been asked since the last
    // one, the oldest first.
    const auto asked = std::exchange(host->asked, {});
    return {asked.begin(), asked.end()};
}

}
