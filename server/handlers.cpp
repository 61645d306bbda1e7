/*
 * Collects what the files of the packages have to offer and calls it for a user. Their constants
 * of type Handlers, Happening and News enter functions in three lists while the program starts.
 * After that handle picks one handler by the message's name, letHappen runs all steps for each
 * user, and newsFor lets all tellers fill one record. Changes are made inside World::attempt, so
 * that a failure leaves nothing half done.
 */
#include "server/handlers.h"

#include <cstdio>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

#include "server/deeds.h"
#include "server/matches.h"
#include "server/refusal.h"

namespace server {

namespace {

std::map<std::string_view, Handler>& handlers()
{
    // Made on the first call, because the order in which constants of different files are built is
    // not fixed. The keys are views, so the names must last as long as the program, as literals
    // do.
    static std::map<std::string_view, Handler> handlers;
    return handlers;
}

std::vector<Happening::Step>& happenings()
{
    static std::vector<Happening::Step> happenings;
    return happenings;
}

std::vector<News::Teller>& tellers()
{
    static std::vector<News::Teller> tellers;
    return tellers;
}

// Time goes on for the others, and for him it is tried again.
void reportFault(const std::string& account, const std::string& what)
{
    std::fprintf(stderr, "game server: time can't go on for %s: %s\n", account.c_str(), what.c_str());
}

}

Handlers::Handlers(std::initializer_list<std::pair<std::string_view, Handler>> requests)
{
    for (const auto& [message, handler] : requests)
        if (!handlers().emplace(message, handler).second)
            throw std::logic_error(std::string(message) + " has two handlers");
}

Value handle(World& world, const std::string& account, const std::string& message, const Value& request)
{
    const auto handler = handlers().find(message);
    if (handler == handlers().end())
        throw std::logic_error("there is no handler");
    try {
        return world.attempt([&] {
            const User user = world.user(account);
            user["user"].set("last_seen", world.clock.now());
            const Value reply = handler->second(user, request);
            // Needs the reply, so it comes after the handler; being in the same attempt, a refused
            // request counts for nothing.
            countDeeds(user, message, request, reply);
            return reply;
        });
    } catch (const Refusal refusal) {
        // The refusal has undone the attempt above, so spoiling the match needs one of its own to
        // last. The client still gets the refusal.
        if (refusal == Refusal::matchIsVoid)
            world.attempt([&] {
                spoilMatch(world.user(account));
                return Value();
            });
        throw;
    }
}

Happening::Happening(Step step)
{
    happenings().push_back(step);
}

void letHappen(World& world)
{
    for (const User& each : world.users())
        try {
            // One attempt for each user: if one step fails, all steps of this user are undone, and
            // the others' stay.
            world.attempt([&] {
                const User user = world.user(each.account);
                for (const Happening::Step step : happenings())
                    step(user);
                return Value();
            });
        } catch (const Refusal refusal) {
            reportFault(each.account, "refusal " + std::to_string(int(refusal)));
        } catch (const std::exception& error) {
            reportFault(each.account, error.what());
        }
}

News::News(Teller teller)
{
    tellers().push_back(teller);
}

Value newsFor(const User& user)
{
    const Value news = Value::record();
    for (const News::Teller tell : tellers())
        tell(user, news);
    return news;
}

}
